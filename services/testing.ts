import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll } from 'vitest';
import type {
  ActionReply,
  BarnStack,
  FarmAccount,
  GameError,
  InventoryReply,
  PlotRecord,
} from '../src/fyn/api/records.ts';
import type { TubeMessage, UserRecord } from '../src/vod/records.ts';
import { connect, handle } from './plugin.ts';

export interface Reply<T> {
  status: number;
  body: T;
}

/** Sends a request to the services of one world, with a player's API key. */
export type Ask = <T = unknown>(
  method: string,
  path: string,
  body?: unknown,
  key?: string,
) => Promise<Reply<T>>;

let origin = '';

/** Runs the services for the tests of a file. Returns a function that gives their address once they are running. */
export function serve(): () => string {
  let server: Server;
  beforeAll(async () => {
    server = createServer((request, response) =>
      handle(request, response, () => response.writeHead(404).end('a file of the game')),
    );
    connect(server);
    await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
    origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  });
  afterAll(() => {
    server.closeAllConnections();
    server.close();
  });
  return () => origin;
}

/** Creates an empty world, without messages or other sample data, and returns a function that sends requests to it. */
export function world(name: string): Ask {
  let begun: Promise<unknown> | undefined;
  return async (method, path, body, key) => {
    const cookie = `world=${name}`;
    begun ??= fetch(`${origin}/local/reset`, { method: 'POST', headers: { cookie } });
    await begun;
    const headers = { cookie, ...(key && { 'api-key': key }) };
    const sent = body === undefined ? undefined : JSON.stringify(body);
    const response = await fetch(origin + path, { method, headers, body: sent });
    const content = await response.text();
    return { status: response.status, body: content ? JSON.parse(content) : undefined };
  };
}

export async function who(ask: Ask, key: string): Promise<UserRecord & { userId: string; tubeId: string }> {
  const { body } = await ask<{ user: UserRecord }>('GET', '/1/me?device=1', undefined, key);
  const { userId = '', tubeId = '' } = body.user;
  return { ...body.user, userId, tubeId };
}

/** The time of the latest message that each player has received. */
const marks = new WeakMap<Ask, Map<string, number>>();

/** Returns the messages that a player has received since the previous call. */
export async function newMessages(ask: Ask, key: string): Promise<TubeMessage[]> {
  const known = marks.get(ask) ?? new Map<string, number>();
  marks.set(ask, known);
  const { tubeId } = await who(ask, key);
  const path = `/1/tubes/${tubeId}?la=${known.get(key) ?? 0}`;
  const { body } = await ask<TubeMessage[]>('GET', path, undefined, key);
  known.set(key, Date.parse(`${body.at(-1)?.created}Z`));
  return body;
}

/** Returns a test client for one player on one farm. The clock is stopped, and only `wait` advances it. */
export async function farmClient(ask: Ask, key: string, ownerKey = key) {
  await ask('POST', '/local/clock', { stop: true });
  const { userId: me } = await who(ask, key);
  const { userId: owner } = await who(ask, ownerKey);
  const act = async (method: string, path: string, body?: object) => {
    const reply = await ask<ActionReply & GameError>(method, `/fynapi${path}`, body, key);
    return { ...reply, ...reply.body };
  };
  const plot = async (crd: string): Promise<PlotRecord | undefined> =>
    (await act('GET', `/1/user/${owner}/plot/${crd}?plotType=sector`)).Accounts?.[owner]?.sectors?.[
      `sector_${crd}`
    ];
  return {
    me,
    owner,
    act,
    plot,
    account: async (): Promise<Partial<FarmAccount>> => (await act('GET', '/user')).Accounts?.[me] ?? {},
    status: async (crd: string) => (await plot(crd))?.occupant.status,
    barn: async (): Promise<BarnStack[]> =>
      Object.values(
        (await ask<InventoryReply>('GET', `/fynapi/1/user/${me}/inventory`, undefined, key)).body.zedo
          .itemHash,
      ),
    wait: (seconds: number) => ask('POST', '/local/clock', { advance: seconds * 1000 }),
    on: (crd: string, action: string, body: object = {}) =>
      act('POST', `/1/user/${owner}/plot/${crd}/${action}`, body),
  };
}
