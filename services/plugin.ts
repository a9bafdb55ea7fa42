import type { IncomingMessage, ServerResponse } from 'node:http';
import type { HttpServer, Plugin, ViteDevServer } from 'vite';
import './boards/boards.ts';
import './boards/hallOfFame.ts';
import './boards/newsletter.ts';
import './controls.ts';
import './barn/shelves.ts';
import './barn/tokens.ts';
import './farms/account.ts';
import './farms/buildings.ts';
import './farms/contestants.ts';
import './farms/ownPlots.ts';
import './farms/gifts.ts';
import './farms/comments.ts';
import './farms/plots.ts';
import './farms/superGifts.ts';
import './farms/trades.ts';
import './forums/forums.ts';
import './forums/polls.ts';
import './goals/quests.ts';
import './goals/trophies.ts';
import './items/customs.ts';
import './items/items.ts';
import './items/loot.ts';
import './lobby/lobby.ts';
import './luck/calendars.ts';
import './luck/marathon.ts';
import './luck/spins.ts';
import './luck/workshop.ts';
import './outside/configs.ts';
import './outside/languages.ts';
import './outside/outside.ts';
import './outside/sister.ts';
import './market/auctions.ts';
import './market/tradingPost.ts';
import './market/wishList.ts';
import './payments/agreements.ts';
import './payments/credits.ts';
import './payments/orders.ts';
import './payments/phoneBills.ts';
import './payments/subscriptions.ts';
import './people/account.ts';
import './people/avatars.ts';
import './people/friends.ts';
import './people/invitations.ts';
import './people/messages.ts';
import './people/photos.ts';
import './people/profiles.ts';
import './people/tube.ts';
import './people/wallet.ts';
import './social/emotes.ts';
import './social/farmers.ts';
import './social/feeds.ts';
import './social/settings.ts';
import './store/personal.ts';
import './store/store.ts';
import './store/use.ts';
import './teams/boxes.ts';
import './teams/fishing.ts';
import './teams/perks.ts';
import './teams/teams.ts';
import { takeFailure } from './controls.ts';
import { closeSockets, serveDerbies } from './derby/socket.ts';
import { game } from './game/service.ts';
import { endAll, sessionOf } from './people/sessions.ts';
import { addSampleData } from './sampleData.ts';
import { acceptConnection, cutIfOrdered, exemptFromCuts } from './server/connections.ts';
import {
  type Call,
  HttpError,
  network,
  Raw,
  Redirect,
  readCookie,
  type Service,
  social,
} from './server/router.ts';
import { World } from './server/world.ts';

/** The paths that the services handle. All other paths are files of the game. The README lists them for operators. */
const SERVICES = /^\/(1|2|gc\/kp\/1|fynapi|local|token|sa|mh|s|im|ZelvPlay|ejs|portal|u)\//;
const LARGEST_BODY = 2 * 1024 * 1024;
const MOST_WORLDS = 100;

type Next = () => void;

const isControl = (path: string): boolean => path.startsWith('/local/');

/** Vite plugin that runs local copies of the game's servers, both for the dev server and for the built game. */
export function localServices(): Plugin {
  return {
    name: 'furrowfen-local-services',
    configureServer: attach,
    configurePreviewServer: attach,
  };
}

function attach({ middlewares, httpServer }: Pick<ViteDevServer, 'middlewares' | 'httpServer'>): void {
  middlewares.use(handle);
  if (httpServer) connect(httpServer);
}

/** Prepares an HTTP server that forwards requests to the services. */
export function connect(server: HttpServer): void {
  // With a timeout, a busy client could send a request on a connection that the server is just closing, and get an
  // error.
  if ('keepAliveTimeout' in server) server.keepAliveTimeout = 0;
  serveDerbies(server, worldOf);
}

export function handle(request: IncomingMessage, response: ServerResponse, next: Next): void {
  const url = new URL(`http://localhost${request.url}`);
  if (isControl(url.pathname)) exemptFromCuts(request);
  else if (!acceptConnection(worldOf(request), request)) return;
  if (SERVICES.test(url.pathname)) {
    answer(request, response, url).catch((error: unknown) => {
      // It is no error if a client disconnects during its request.
      if (!request.complete) return;
      console.error(error);
      reply(response, 500, {
        status: 500,
        msg: 'Unexpected error in the local services. See the console of the server.',
      });
    });
    return;
  }
  if (url.pathname === '/') return enter(request, response, url);
  // The phone app requests the same files under its own prefix, and the files of the framework as well.
  request.url = request.url?.replace(/^\/fyn5cap(\/gc\/|\/fyn5\/)?/, (_, own = '/fyn5') => own);
  next();
}

/** Redirects the root URL to the game, or signs in with a key and redirects to another page of this server. */
function enter(request: IncomingMessage, response: ServerResponse, url: URL): void {
  const apiKey = url.searchParams.get('apiKey') ?? undefined;
  // A browser keeps the invitation until its player signs up.
  const invitation = url.searchParams.get('token') ?? '';
  if (/^[\w-]+$/.test(invitation)) setCookie(response, 'invitation', invitation);
  const wanted = url.searchParams.get('from') ?? '';
  const target = URL.canParse(wanted, url.origin) ? new URL(wanted, url.origin) : url;
  if (!wanted.startsWith('/') || target.origin !== url.origin) {
    return reply(response, 200, new Redirect(`/fyn5/${url.search}`));
  }
  if (apiKey && sessionOf(worldOf(request), apiKey)) setCookie(response, 'ZelvAPIKey', apiKey);
  reply(response, 200, new Redirect(target.pathname + target.search + target.hash));
}

const setCookie = (response: ServerResponse, name: string, value: string): unknown =>
  response.setHeader('Set-Cookie', `${name}=${value}; Path=/; SameSite=Lax`);

async function answer(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
  // Otherwise, a form on any website could set up a response that runs as a page of this server.
  if (isControl(url.pathname) && request.headers['sec-fetch-site'] === 'cross-site') {
    return reply(response, 403, { status: 403, msg: 'Pages of other sites cannot use this endpoint.' });
  }
  if (url.pathname === '/local/reset') {
    forget(nameOf(request));
    worlds.set(nameOf(request), new World());
    return reply(response, 200, {});
  }
  const world = worldOf(request);
  world.runDueEvents();
  response.setHeader('Date', new Date(world.now()).toUTCString());
  const service = [game, social].find(({ prefix }) => url.pathname.startsWith(prefix)) ?? network;
  try {
    const call = { world, params: {}, query: url.searchParams, body: await read(request), request, response };
    const session = sessionOf(world, request.headers['api-key']?.toString());
    await run(service, { ...call, session }, url.pathname);
  } catch (error) {
    if (!(error instanceof HttpError)) throw error;
    reply(response, error.status, service.errorBody(error));
  }
}

/** Processes a request, or makes it fail if a test has set this up. */
async function run(service: Service, call: Call, path: string): Promise<void> {
  const { world, response, request } = call;
  service.checkRequest(call);
  const failure = isControl(path) ? undefined : takeFailure(world, path);
  if (failure) {
    await pause(failure.delay);
    const { status, body } = failure;
    const page = typeof body === 'string' ? new Raw('text/html', body) : body;
    if (status > 200 || page) return reply(response, status, page ?? { status });
  }
  // Serializes before the pause: a delayed response describes the state at the time of processing.
  const body = written(await service.answer(call, request.method ?? 'GET', path));
  cutIfOrdered(world, `${request.method} ${path}`);
  if (failure) await pause(failure.late);
  if (failure?.status !== 0) reply(response, 200, body);
  else if (failure.silent) response.destroy();
  else breakOff(response, body);
}

const pause = (time: number): Promise<void> => new Promise((done) => setTimeout(done, time));

const worlds = new Map<string, World>();
const nameOf = (request: IncomingMessage): string => readCookie(request, 'world');

/**
 * Returns the world that the request's cookie names, and creates it on first access. If there are too many, the least
 * recently used one is removed, but never the default world.
 */
export function worldOf(request: IncomingMessage): World {
  const name = nameOf(request);
  const world = worlds.get(name) ?? addSampleData(new World());
  worlds.delete(name);
  worlds.set(name, world);
  if (worlds.size > MOST_WORLDS) forget([...worlds.keys()].find(Boolean) ?? '');
  return world;
}

function forget(name: string): void {
  const world = worlds.get(name);
  if (world) {
    endAll(world);
    closeSockets(world);
  }
  worlds.delete(name);
}

/**
 * Reads the body of a request. A body that is too long is still read to its end, so that the client receives the error.
 */
async function read(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size <= LARGEST_BODY) chunks.push(chunk);
  }
  if (size > LARGEST_BODY) throw new HttpError(413, 'The request is too long.');
  const content = Buffer.concat(chunks).toString();
  try {
    return content ? JSON.parse(content) : undefined;
  } catch {
    return content;
  }
}

/** Serializes the body of a response. */
function written(body: unknown): Redirect | Raw {
  if (body instanceof Redirect || body instanceof Raw) return body;
  return new Raw('application/json', JSON.stringify(body ?? {}));
}

function reply(response: ServerResponse, status: number, body: unknown): void {
  if (response.destroyed) return;
  const answer = written(body);
  if (answer instanceof Redirect) {
    response.writeHead(302, { Location: answer.location }).end();
    return;
  }
  const { type, content } = answer;
  const keep = type.startsWith('image/') ? 'max-age=3600' : 'no-store';
  response.writeHead(status, { 'Content-Type': type, 'Cache-Control': keep });
  response.end(status === 304 ? undefined : content);
}

function breakOff(response: ServerResponse, body: Redirect | Raw): void {
  const content = Buffer.from(body instanceof Raw ? body.content : '');
  response.writeHead(200, { 'Content-Type': 'application/json', 'Content-Length': content.length });
  response.write(content.subarray(0, content.length / 2), () => response.destroy());
}
