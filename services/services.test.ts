/*
 * Sends requests to running services to check what lies outside single features: errors, limits,
 * forced failures, resets and the redirects of the root URL. world gives a test a function that
 * asks within a world of that name, so changes in one leave the others alone; origin gives the
 * address for tests that need a bare fetch.
 */
import { expect, test } from 'vitest';
import { serve, world } from './testing.ts';

const origin = serve();

test('unknown paths return a 404 with a JSON body', async () => {
  const ask = world('unknown');
  for (const path of [
    '/1/nothing',
    '/2/nothing',
    '/gc/kp/1/nothing',
    '/fynapi/1/nothing',
    '/local/nothing',
  ]) {
    expect(await ask('GET', path, undefined, 'fern')).toMatchObject({ status: 404, body: { status: 404 } });
  }
  expect(await (await fetch(`${origin()}/fyn5/app.js`)).text()).toBe('a file of the game');
});

test('a test can make requests fail in its own world only', async () => {
  const [ask, other] = [world('failing'), world('fine')];
  const status = async (path: string) => (await ask('GET', path)).status;
  // The path /1/lang is only a part of /1/languages, and that suffices. Of the two failures
  // ordered here, the next line uses one and the first request for languages in the list below
  // takes the other, so the last one succeeds; /1/countries uses none.
  await ask('POST', '/local/fail', { path: '/1/lang', status: 503, body: { msg: 'closed' }, times: 2 });
  expect(await ask('GET', '/1/languages?_=1')).toEqual({ status: 503, body: { msg: 'closed' } });
  expect((await other('GET', '/1/languages')).status).toBe(200);
  expect([await status('/1/countries'), await status('/1/languages'), await status('/1/languages')]).toEqual([
    200, 503, 200,
  ]);
  await ask('POST', '/local/fail', { path: '/1/lang', status: 200, body: [] });
  expect((await ask('GET', '/1/languages')).body).toEqual([]);
});

test('pages of other sites cannot use the endpoints for tests', async () => {
  const ask = world('foreign');
  const languages = await ask('GET', '/1/languages');
  // The cookie puts this request in the same world as ask, so a foreign order that took effect
  // would show in the next answer.
  const order = (site: string): Promise<Response> =>
    fetch(`${origin()}/local/fail`, {
      method: 'POST',
      headers: { cookie: 'world=foreign', 'sec-fetch-site': site },
      body: JSON.stringify({ path: '/1/languages', status: 200, body: '<script>steal()</script>' }),
    });
  expect((await order('cross-site')).status).toBe(403);
  expect(await ask('GET', '/1/languages')).toEqual(languages);
  expect((await order('same-origin')).status).toBe(200);
});

test('a reset restores the initial state of the world', async () => {
  const ask = world('reset');
  await ask('POST', '/1/bugs', { error: 'x', stack: [] });
  // Shows that the entry was stored, without which the empty list after the reset would prove
  // nothing.
  expect((await ask('GET', '/local/bugs')).body).toEqual([{ error: 'x', stack: [] }]);
  await ask('POST', '/local/reset', {});
  expect((await ask('GET', '/local/bugs')).body).toEqual([]);
});

test('a request that is too long gets a 413, and a dictionary request cannot read other files', async () => {
  const ask = world('limits');
  expect((await ask('POST', '/1/bugs', 'x'.repeat(3_000_000))).status).toBe(413);
  expect((await ask('GET', '/gc/kp/1/dictionaries/..%2F..%2Fpackage/en')).body).toEqual({});
  const texts = async (path: string) => (await ask<object>('GET', `/gc/kp/1/dictionaries/fyn/${path}`)).body;
  expect(await texts('de')).toEqual(await texts('en'));
  expect(await texts('de?merge=0')).not.toEqual(await texts('en'));
});

// A row without a third value expects no cookie. The unknown key still leads to /help but sets
// none, and in the last three rows from points to another host, so the query goes to the game's
// page unchanged.
test.each([
  ['/?x=1', '/fyn5/?x=1'],
  ['/?app=fyn&apiKey=fern&from=%2Fhelp%3FnoMenu%3D1', '/help?noMenu=1', 'ZelvAPIKey=fern'],
  ['/?apiKey=unknown&from=/help', '/help'],
  ['/?token=t1&login=1', '/fyn5/?token=t1&login=1', 'invitation=t1'],
  ['/?apiKey=fern&from=//evil.example/', '/fyn5/?apiKey=fern&from=//evil.example/'],
  ['/?apiKey=fern&from=/%5Cevil.example/', '/fyn5/?apiKey=fern&from=/%5Cevil.example/'],
  ['/?apiKey=fern&from=https://evil.example/', '/fyn5/?apiKey=fern&from=https://evil.example/'],
])('the root URL redirects from %s to %s', async (path, target, cookie?: string) => {
  const { status, headers } = await fetch(origin() + path, { redirect: 'manual' });
  expect([status, headers.get('location')]).toEqual([302, target]);
  expect(headers.get('set-cookie')?.split(';')[0]).toBe(cookie);
});
