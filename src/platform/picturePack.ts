import { settle } from './promises.ts';

/**
 * A pack contains many pictures in one file, so that a slow connection needs only one request. The first line is a
 * table: for each of the following lines, it lists the addresses of the picture in that line, which is a data URL.
 */
export type PackTable = string[][];

/** The pictures that the game shows first, those that only new players see, and all others. */
export type PackName = 'start' | 'landing' | 'later';

/**
 * Data URLs by the address of the picture. A picture that did not arrive, because the connection broke, is undefined.
 */
type Pictures = Map<string, Promise<string | undefined>>;

const packs: Promise<Pictures>[] = [];

/** Loads a pack. From now on, its pictures are used as soon as they have arrived. */
export function openPack(address: string): void {
  packs.push(unpack(address).catch(() => new Map()));
}

/** Calls back with the data URL of a picture or, if no pack contains it, with its own address. */
export function findInPacks(address: string, callback: (source: string) => void): void {
  if (!packs.length) return callback(address);
  const find = async (): Promise<string> => {
    for (const pack of packs) {
      const source = await (await pack).get(address);
      // Developers who inspect the page can still see which picture it is.
      if (source) return `${source}#${address}`;
    }
    return address;
  };
  settle(find(), callback, () => callback(address));
}

/** Milliseconds. A connection without any data for this time counts as broken. Browsers do not always report it. */
const TIMEOUT = 20_000;

async function unpack(address: string): Promise<Pictures> {
  const connection = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const restartTimer = (): void => {
    clearTimeout(timer);
    timer = setTimeout(() => connection.abort(), TIMEOUT);
  };
  restartTimer();
  const { ok, body } = await fetch(address, connection);
  if (!ok || !body) throw new Error(`Cannot load the picture pack ${address}.`);
  const nextLine = linesOf(body, restartTimer);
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

function linesOf(stream: ReadableStream<BufferSource>, onData: () => void): () => Promise<string> {
  const reader = stream.pipeThrough(new TextDecoderStream()).getReader();
  let rest = '';
  return async () => {
    let end = rest.indexOf('\n');
    while (end < 0) {
      const { value, done } = await reader.read();
      onData();
      if (done) throw new Error('The picture pack is incomplete.');
      rest += value;
      end = rest.indexOf('\n', rest.length - value.length);
    }
    const line = rest.slice(0, end);
    rest = rest.slice(end + 1);
    return line;
  };
}
