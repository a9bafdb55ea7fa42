/*
 * Builds each request of the game's screens with made-up ids and sends it to the local services as
 * one player. A server error or a message that starts with "There is no" counts as unsupported.
 * Other refusals pass, since the ids need not exist.
 */
import { expect, test } from 'vitest';
import type { Request } from '../src/fyn/api/request.ts';
import { serve, world } from './testing.ts';

serve();

/** All requests that the game's screens can send, by name. */
const modules = import.meta.glob<Record<string, Record<string, unknown>>>(
  ['../src/fyn/api/endpoints/*.ts', '!**/older.ts'],
  { eager: true },
);
const endpoints = Object.values(modules)
  .flatMap((module) => Object.values(module))
  .flatMap((group) => Object.entries(group));

test('the services support every request of the screens', async () => {
  const ask = world('endpoints');
  const unknown: string[] = [];
  // Failures are collected instead of thrown, so a single run names all unsupported requests.
  const look = async ([name, make]: [string, unknown]) => {
    if (typeof make !== 'function') return;
    const { method, url, body }: Request<unknown> = make(['1'], ['2'], ['3'], ['4'], ['5'], ['6']);
    const reply = await ask<{ message?: string; msg?: string }>(method, url, body, 'fern');
    const { message = reply.body?.msg } = reply.body ?? {};
    if (reply.status >= 500 || message?.startsWith('There is no')) unknown.push(`${name}: ${message}`);
  };
  await Promise.all(endpoints.map(look));
  expect(unknown).toEqual([]);
});
