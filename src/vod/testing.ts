import { vi } from 'vitest';
import { setClock } from '../core/clock.ts';
import { theCrons } from '../core/cron.ts';
import type { ApiError } from '../core/http.ts';
import { forgetLooks } from '../core/line.ts';
import { caches } from './cache.ts';
import { http } from './http.ts';

/** Asks the local services for something, as whoever holds the key. */
export async function ask<T>(method: string, path: string, body?: unknown, key?: string): Promise<T> {
  const headers: Record<string, string> = key ? { 'api-key': key } : {};
  const response = await fetch(path, {
    method,
    headers,
    body: body === undefined ? undefined : JSON.stringify(body),
  });
  return response.json();
}

const { fetch, setTimeout } = window;
/** Questions of the page without an answer, or with one that may lead to the next question. */
let open = 0;
/** In milliseconds: before it leaves, a question may have to be signed. */
const SIGNED = 20;

window.fetch = async (...question) => {
  // The player's channel waits for news.
  if (String(question[0]).includes('/tubes/')) return fetch(...question);
  open++;
  try {
    const response = await fetch(...question);
    await response
      .clone()
      .arrayBuffer()
      .catch(() => {});
    return response;
  } finally {
    setTimeout(() => open--, SIGNED);
  }
};

/** What earlier tests have begun would go on in the next world, and ask there for what only theirs has had. */
async function comeToRest(): Promise<void> {
  for (const id of theCrons.mJobs.keys()) theCrons.stop(id);
  forgetLooks();
  await vi.waitUntil(() => !open, { interval: 5, timeout: 25_000 });
}

/** Files run side by side, and two of them may call their worlds the same. */
const FILE = Math.random();

/** Begins a world of the test's own, on a device that remembers nothing. */
export async function newWorld(name: string): Promise<void> {
  await comeToRest();
  // They may hold what the tests of another file have left in the storage.
  for (const cache of caches) cache.reset();
  localStorage.clear();
  setClock(Date.now());
  for (const cookie of document.cookie.split('; ')) {
    // biome-ignore lint/suspicious/noDocumentCookie: the test plays a browser without any
    document.cookie = `${cookie.split('=')[0]}=; Path=/; Max-Age=0`;
  }
  // biome-ignore lint/suspicious/noDocumentCookie: the services read it with every request
  document.cookie = `world=${name}${FILE}; Path=/`;
  await ask('POST', '/local/reset', {});
}

interface Asked {
  url: string;
  answer: (reply?: unknown) => void;
  refuse: (status: number, error: ApiError) => void;
}

/** Keeps requests until the test answers them, in its own order. */
export function requests(): Asked[] {
  const asked: Asked[] = [];
  vi.spyOn(http, 'request').mockImplementation((_method, url, _headers, _body, answer, refuse) => {
    asked.push({ url, answer, refuse });
    return { abort: () => {}, header: () => null };
  });
  return asked;
}

/** What the services, or another player's client, may write where something else belongs. */
const ODD = [null, 7, 'constructor', '__proto__', ['x'], { toString: 1, valueOf: 1 }];

/** The same value with each of its parts, however deep, replaced by each odd one. */
export function variants(whole: unknown): unknown[] {
  if (typeof whole !== 'object' || whole === null) return ODD;
  const parts = Object.entries(whole).flatMap(([name, part]) =>
    variants(part).map((odd) =>
      Array.isArray(whole) ? whole.with(Number(name), odd) : { ...whole, [name]: odd },
    ),
  );
  return [...ODD, ...parts];
}
