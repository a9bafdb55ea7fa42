import { settle } from './promises.ts';

/**
 * A pack brings many pictures with one request, so that a slow connection does not wait for each. Its first line lists
 * the addresses that each of the others stands for; those hold the pictures themselves, as data addresses.
 */
export type PackTable = string[][];

/** What the game shows first, what only new players see, and what all others need later. */
export type PackName = 'start' | 'landing' | 'later';

/** Pictures by their address. One that a broken connection has kept back is not there. */
type Pictures = Map<string, Promise<string | undefined>>;

const packs: Promise<Pictures>[] = [];

/** From now on, what this pack has comes from there, each picture as soon as it has arrived. */
export function openPack(address: string): void {
  packs.push(unpack(address).catch(() => new Map()));
}

/** Calls back with the address at which the browser has a picture already, or else with its own. */
export function locate(address: string, callback: (source: string) => void): void {
  if (!packs.length) return callback(address);
  const find = async (): Promise<string> => {
    for (const pack of packs) {
      const source = await (await pack).get(address);
      // Whoever looks into the page still sees which picture it is.
      if (source) return `${source}#${address}`;
    }
    return address;
  };
  settle(find(), callback, () => callback(address));
}

/** In milliseconds: a connection that brings nothing for so long has broken, though nobody says so. */
const PATIENCE = 20_000;

async function unpack(address: string): Promise<Pictures> {
  const connection = new AbortController();
  let silence: ReturnType<typeof setTimeout> | undefined;
  const listen = (): void => {
    clearTimeout(silence);
    silence = setTimeout(() => connection.abort(), PATIENCE);
  };
  listen();
  const { ok, body } = await fetch(address, connection);
  if (!ok || !body) throw new Error(`There is no pack at ${address}.`);
  const nextLine = linesOf(body, listen);
  const table: PackTable = JSON.parse(await nextLine());
  const found: Pictures = new Map();
  let last: Promise<unknown> = Promise.resolve();
  for (const addresses of table) {
    const source = last.then(nextLine).catch(() => undefined);
    for (const one of addresses) found.set(one, source);
    last = source;
  }
  return found;
}

function linesOf(stream: ReadableStream<BufferSource>, heard: () => void): () => Promise<string> {
  const reader = stream.pipeThrough(new TextDecoderStream()).getReader();
  let rest = '';
  return async () => {
    let end = rest.indexOf('\n');
    while (end < 0) {
      const { value, done } = await reader.read();
      heard();
      if (done) throw new Error('The pack ends too early.');
      rest += value;
      end = rest.indexOf('\n', rest.length - value.length);
    }
    const line = rest.slice(0, end);
    rest = rest.slice(end + 1);
    return line;
  };
}
