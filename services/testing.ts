import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll } from 'vitest';
import type { UserRecord } from '../src/vod/records.ts';
import { handle } from './plugin.ts';

export interface Reply<T> {
  status: number;
  body: T;
}

/** Asks the services of one world, as whoever holds the key. */
export type Ask = <T = unknown>(
  method: string,
  path: string,
  body?: unknown,
  key?: string,
) => Promise<Reply<T>>;

let origin = '';

/** Runs the services for the tests of a file. Gives their address once they run. */
export function serve(): () => string {
  let server: Server;
  beforeAll(async () => {
    server = createServer((request, response) =>
      handle(request, response, () => response.writeHead(404).end('a file of the game')),
    );
    await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
    origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  });
  afterAll(() => {
    server.closeAllConnections();
    server.close();
  });
  return () => origin;
}

export function world(name: string): Ask {
  return async (method, path, body, key) => {
    const headers = { cookie: `world=${name}`, ...(key && { 'api-key': key }) };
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
