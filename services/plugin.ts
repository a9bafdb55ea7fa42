import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Plugin } from 'vite';
import './avatars.ts';
import './configs.ts';
import './controls.ts';
import './forums.ts';
import './friends.ts';
import './invitations.ts';
import './languages.ts';
import './lobby.ts';
import './messages.ts';
import './outside.ts';
import './photos.ts';
import './profiles.ts';
import './session.ts';
import './tube.ts';
import './wallet.ts';
import { find, Moved, Raw, Refusal } from './router.ts';
import { type Failure, World } from './world.ts';

/** What the services answer for; all other addresses are files of the game. */
const SERVICES = /^\/(1|2|gc\/kp\/1|fynapi|local|token|sa|mh|s|im|ZelvPlay|ejs|portal)\//;
const LARGEST_BODY = 2 * 1024 * 1024;
const MOST_WORLDS = 100;

type Next = () => void;

/** Plays the game's servers on this machine, for the dev server and for the built game alike. */
export function localServices(): Plugin {
  return {
    name: 'furrowfen-local-services',
    configureServer: ({ middlewares }) => void middlewares.use(handle),
    configurePreviewServer: ({ middlewares }) => void middlewares.use(handle),
  };
}

export function handle(request: IncomingMessage, response: ServerResponse, next: Next): void {
  const url = new URL(`http://localhost${request.url}`);
  if (SERVICES.test(url.pathname)) {
    answer(request, response, url).catch((error: unknown) => {
      // A client that leaves in the middle of its request is no fault.
      if (!request.complete) return;
      console.error(error);
      reply(response, 500, { status: 500, msg: 'The local services have a fault: see their console.' });
    });
    return;
  }
  if (url.pathname === '/') return enter(request, response, url);
  // The phone app asks under a prefix of its own for the same files, and has those of the framework there as well.
  request.url = request.url?.replace(/^\/fyn5cap(\/gc\/|\/fyn5\/)?/, (_, own = '/fyn5') => own);
  next();
}

/** The front door leads into the game, or signs in with a key and goes on to another page of this server. */
function enter(request: IncomingMessage, response: ServerResponse, url: URL): void {
  const apiKey = url.searchParams.get('apiKey') ?? undefined;
  const wanted = url.searchParams.get('from') ?? '';
  const target = URL.canParse(wanted, url.origin) ? new URL(wanted, url.origin) : url;
  if (!wanted.startsWith('/') || target.origin !== url.origin) {
    return reply(response, 200, new Moved(`/fyn5/${url.search}`));
  }
  if (worldOf(request).byKey(apiKey)) {
    response.setHeader('Set-Cookie', `ZelvAPIKey=${apiKey}; Path=/; SameSite=Lax`);
  }
  reply(response, 200, new Moved(target.pathname + target.search + target.hash));
}

async function answer(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
  if (url.pathname === '/local/reset') {
    reset(request);
    return reply(response, 200, {});
  }
  const world = worldOf(request);
  const failure = url.pathname.startsWith('/local/') ? undefined : ordered(world, url.pathname);
  if (failure) {
    await new Promise((done) => setTimeout(done, failure.delay));
    const { status, body } = failure;
    const page = typeof body === 'string' ? new Raw('text/html', body) : body;
    if (status > 200 || page) return reply(response, status, page ?? { status });
  }
  const { status, body } = await run(request, response, url, world);
  if (failure?.status === 0) breakOff(response, body);
  else reply(response, status, body);
}

/** The failure that a test wants for a path, as often as it was ordered. */
function ordered(world: World, path: string): Failure | undefined {
  const failure = world.failures.find((one) => path.includes(one.path));
  if (failure && --failure.times <= 0) world.failures.splice(world.failures.indexOf(failure), 1);
  return failure;
}

async function run(
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
  world: World,
): Promise<{ status: number; body: unknown }> {
  try {
    const route = find(request.method ?? 'GET', url.pathname);
    if (!route) throw new Refusal(404, `There is no ${request.method} ${url.pathname} here.`);
    const apiKey = request.headers['api-key']?.toString();
    const body = await read(request);
    const player = world.byKey(apiKey);
    const call = { world, query: url.searchParams, parts: route.parts, body, apiKey, player };
    return { status: 200, body: await route.handler({ ...call, request, response }) };
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, body: error.body };
    throw error;
  }
}

const worlds = new Map<string, World>();
const nameOf = (request: IncomingMessage): string =>
  /(?:^|; )world=([^;]*)/.exec(request.headers.cookie ?? '')?.[1] ?? '';

/** The world that a request names, made when it is first seen. The longest unused one makes room, never the common. */
function worldOf(request: IncomingMessage): World {
  const name = nameOf(request);
  const world = worlds.get(name) ?? new World();
  worlds.delete(name);
  worlds.set(name, world);
  if (worlds.size > MOST_WORLDS) worlds.delete([...worlds.keys()].find(Boolean) ?? '');
  return world;
}

function reset(request: IncomingMessage): void {
  const name = nameOf(request);
  for (const { channel } of worlds.get(name)?.players.values() ?? []) channel.close();
  worlds.delete(name);
}

/** The body of a request. What is too long is read to its end, so that the client hears the refusal. */
async function read(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size <= LARGEST_BODY) chunks.push(chunk);
  }
  if (size > LARGEST_BODY) throw new Refusal(413, 'This is too much.');
  const content = Buffer.concat(chunks).toString();
  try {
    return content ? JSON.parse(content) : undefined;
  } catch {
    return content;
  }
}

function reply(response: ServerResponse, status: number, body: unknown): void {
  if (response.destroyed) return;
  if (body instanceof Moved) {
    response.writeHead(302, { Location: body.location }).end();
    return;
  }
  const raw = body instanceof Raw ? body : new Raw('application/json', JSON.stringify(body ?? {}));
  const keep = raw.type.startsWith('image/') ? 'max-age=3600' : 'no-store';
  response.writeHead(status, { 'Content-Type': raw.type, 'Cache-Control': keep });
  response.end(status === 304 ? undefined : raw.content);
}

function breakOff(response: ServerResponse, body: unknown): void {
  const content = Buffer.from(JSON.stringify(body ?? {}));
  response.writeHead(200, { 'Content-Type': 'application/json', 'Content-Length': content.length });
  response.write(content.subarray(0, content.length / 2), () => response.destroy());
}
