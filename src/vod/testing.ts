import { vi } from 'vitest';
import { setClock } from '../core/clock.ts';
import { cancelRetries } from '../core/connection.ts';
import { theCrons } from '../core/cron.ts';
import type { ApiError } from '../core/http.ts';
import { caches } from './cache.ts';
import { http } from './http.ts';

/** Sends a request to the local services, with a player's API key if given. */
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
/** Number of the page's requests that are pending, or whose response may lead to another request. */
let pending = 0;
/** Milliseconds. A request may have to be signed before it is sent. */
const SIGNING_TIME = 20;

window.fetch = async (...args) => {
  // The message channel always has a pending poll.
  if (String(args[0]).includes('/tubes/')) return fetch(...args);
  pending++;
  try {
    const response = await fetch(...args);
    await response
      .clone()
      .arrayBuffer()
      .catch(() => {});
    return response;
  } finally {
    setTimeout(() => pending--, SIGNING_TIME);
  }
};

/**
 * Ends what earlier tests have started. Otherwise it would go on in the next test's world, and request data that exist
 * only in the earlier one.
 */
async function stopEarlierTests(): Promise<void> {
  for (const id of theCrons.mJobs.keys()) theCrons.stop(id);
  cancelRetries();
  await vi.waitUntil(() => !pending, { interval: 5, timeout: 25_000 });
}

/** Test files run in parallel and may use the same names for their worlds. */
const FILE = Math.random();

/** Starts a world: fresh data in the local services, for this test only, and a device without stored data. */
export async function newWorld(name: string): Promise<void> {
  await stopEarlierTests();
  // The caches may hold data that the tests of another file have stored.
  for (const cache of caches) cache.reset();
  localStorage.clear();
  setClock(Date.now());
  for (const cookie of document.cookie.split('; ')) {
    // biome-ignore lint/suspicious/noDocumentCookie: removes the cookies of earlier tests
    document.cookie = `${cookie.split('=')[0]}=; Path=/; Max-Age=0`;
  }
  // biome-ignore lint/suspicious/noDocumentCookie: the local services read it with every request
  document.cookie = `world=${name}${FILE}; Path=/`;
  await ask('POST', '/local/reset', {});
}

interface Asked {
  url: string;
  answer: (reply?: unknown) => void;
  refuse: (status: number, error: ApiError) => void;
}

/** Intercepts all requests, so that the test can answer them in any order. */
export function requests(): Asked[] {
  const asked: Asked[] = [];
  vi.spyOn(http, 'request').mockImplementation((_method, url, _headers, _body, answer, refuse) => {
    asked.push({ url, answer, refuse });
    return { abort: () => {}, header: () => null };
  });
  return asked;
}

/** Wrong values that a server or another player's client may send. */
const WRONG_VALUES = [null, 7, 'constructor', '__proto__', ['x'], { toString: 1, valueOf: 1 }];

/** Returns copies of a value in which each part, at any depth, is replaced by each of the wrong values. */
export function variants(whole: unknown): unknown[] {
  if (typeof whole !== 'object' || whole === null) return WRONG_VALUES;
  const parts = Object.entries(whole).flatMap(([name, part]) =>
    variants(part).map((odd) =>
      Array.isArray(whole) ? whole.with(Number(name), odd) : { ...whole, [name]: odd },
    ),
  );
  return [...WRONG_VALUES, ...parts];
}
