import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Plugin } from 'vite';
import './controls.ts';
import './forums.ts';
import './games.ts';
import './money.ts';
import './people.ts';
import './pictures.ts';
import './session.ts';
import './tube.ts';
import { find, Raw, Refusal } from './router.ts';
import { World } from './world.ts';

/** What the services answer for; all other addresses are files of the game. */
const SERVICES = /^\/(1|2|gc\/kp\/1|fynapi|local|im|ZelvPlay|ejs|portal)\//;
const LARGEST_BODY = 8 * 1024 * 1024;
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
  const url = new URL(request.url ?? '/', 'http://localhost');
  if (SERVICES.test(url.pathname)) {
    answer(request, response, url).catch((error: unknown) => {
      console.error(error);
      reply(response, 500, { status: 500, msg: 'The local services have a fault: see their console.' });
    });
    return;
  }
  if (url.pathname === '/') {
    response.writeHead(302, { Location: `/fyn5/${url.search}` }).end();
    return;
  }
  // The phone app asks under a prefix of its own for the same files.
  request.url = request.url?.replace(/^\/fyn5cap(?=\/)/, '/fyn5');
  next();
}

async function answer(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
  const method = request.method ?? 'GET';
  const name = /(?:^|; )world=([^;]*)/.exec(request.headers.cookie ?? '')?.[1] ?? '';
  if (url.pathname === '/local/reset') worlds.delete(name);
  const world = worldOf(name);
  const failure = world.failures.find(({ path }) => url.pathname.includes(path));
  if (failure && !url.pathname.startsWith('/local/')) {
    failure.times--;
    if (failure.times <= 0) world.failures.splice(world.failures.indexOf(failure), 1);
    await new Promise((done) => setTimeout(done, failure.delay));
    if (failure.status && failure.status !== 200)
      return reply(response, failure.status, failure.body ?? { status: failure.status });
  }
  const { status, body } = await run(request, response, url, method, world);
  if (failure?.status === 0) return breakOff(response, body);
  reply(response, status, body);
}

async function run(
  request: IncomingMessage,
  response: ServerResponse,
  url: URL,
  method: string,
  world: World,
): Promise<{ status: number; body: unknown }> {
  try {
    if (url.pathname === '/local/reset') return { status: 200, body: {} };
    const route = find(method, url.pathname);
    if (!route) throw new Refusal(404, `There is no ${method} ${url.pathname} here.`);
    const apiKey = request.headers['api-key']?.toString();
    const body = await read(request);
    const call = { world, query: url.searchParams, parts: route.parts, body, apiKey, request, response };
    return { status: 200, body: await route.handler({ ...call, player: world.byKey(apiKey) }) };
  } catch (error) {
    if (error instanceof Refusal) return { status: error.status, body: error.body };
    throw error;
  }
}

const worlds = new Map<string, World>();

/** The world that a cookie names, made when it is first seen. The longest unused one makes room. */
function worldOf(name: string): World {
  const world = worlds.get(name) ?? new World();
  worlds.delete(name);
  worlds.set(name, world);
  const [oldest] = worlds.keys();
  if (worlds.size > MOST_WORLDS && oldest !== undefined) worlds.delete(oldest);
  return world;
}

async function read(request: IncomingMessage): Promise<unknown> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request) {
    size += chunk.length;
    if (size > LARGEST_BODY) throw new Refusal(413, 'This is too much.');
    chunks.push(chunk);
  }
  const content = Buffer.concat(chunks).toString();
  try {
    return content ? JSON.parse(content) : undefined;
  } catch {
    return content;
  }
}

function reply(response: ServerResponse, status: number, body: unknown): void {
  if (response.destroyed) return;
  const raw = body instanceof Raw ? body : new Raw('application/json', JSON.stringify(body ?? {}));
  response.writeHead(status, { 'Content-Type': raw.type, 'Cache-Control': 'no-store' });
  response.end(status === 304 ? undefined : raw.content);
}

function breakOff(response: ServerResponse, body: unknown): void {
  const content = JSON.stringify(body ?? {});
  response.writeHead(200, { 'Content-Type': 'application/json', 'Content-Length': content.length });
  response.write(content.slice(0, content.length / 2), () => response.destroy());
}
