/*
 * Checks the step log, the removal of secrets and the path of an uncaught error from the window
 * event to the server and the player. The last test runs all of these together: steps are logged,
 * an error event triggers the handler, and the report is read back from the test world. The log is
 * shared by the tests, so each one that uses it must leave it empty.
 */
import { expect, test, vi } from 'vitest';
import { string } from '../core/strings.ts';
import { api, http } from '../vod/http.ts';
import { ask, newWorld } from '../vod/testing.ts';
import { Alert } from '../widgets/alert.ts';
import { _stack, failureText, redact, unexpectedErrorText, watchErrors } from './errors.ts';
import { User } from './user.ts';

test('the log keeps the last twenty steps, and is cleared when it is read', () => {
  for (let step = 1; step <= 25; step++) _stack.add(`step ${step}`);
  const trail = _stack.get();
  expect([trail.length, trail[0], trail.at(-1)]).toEqual([20, 'step 6', 'step 25']);
  expect(_stack.get()).toEqual([]);
});

// A value ends at the next separator, even an escaped one, so `uid` survives. In a path, the query
// is removed with the code. Whole names count: `spin` is not `pin`, and "token" without "=" or ":"
// stays.
test.each([
  ['https://x/?apiKey=k1&lang=en#/store', 'https://x/?apiKey=...&lang=en#/store'],
  ['https://x/?lang=en&upin=k1', 'https://x/?lang=en&upin=...'],
  ['https://x/#access_token=k1&spin=2', 'https://x/#access_token=...&spin=2'],
  ['/?from=https%3A%2F%2Fy%2F%3Fak%3Dk1%26uid%3D7', '/?from=https%3A%2F%2Fy%2F%3Fak%3D...%26uid%3D7'],
  ['/?from=%252F%253FapiKey%253Dk1', '/?from=%252F%253FapiKey%253D...'],
  ['no answer to {"apiKey":"k1","lang":"en"}', 'no answer to {"apiKey":"...","lang":"en"}'],
  ['POST /1/updates/1234', 'POST /1/updates/...'],
  ['GET /1/zelv/t0ken?x=1', 'GET /1/zelv/...'],
  ['GET /2/icodes/fyn/5678', 'GET /2/icodes/fyn/...'],
  ["Unexpected token '<' in line 3", "Unexpected token '<' in line 3"],
])('%s is reported as %s', (text, reported) => {
  expect(redact(text)).toBe(reported);
});

test('if a proxy replaces a response with its own page, the player reads about the connection, not a text key', () => {
  // The failure is not marked `unreachable`, so the status 200 alone must lead to the network
  // message.
  expect(failureText('Pin', 200, { status: 200, code: -1 })).toBe(string('errorNetwork'));
});

test('an uncaught error is reported without secrets, and the player sees a message', async () => {
  await newWorld('errors');
  const page = location.href;
  new User();
  const alert = vi.spyOn(Alert, 'start').mockReturnValue(undefined);
  history.replaceState(null, '', '?pin=1234&x=1');
  watchErrors();
  _stack.add('opened by icode=5678');
  await new Promise((done) => http.get(api`/emails/${'me@farm.example'}?search=Moss`, done, done));
  location.hash = '#/store';
  // The browser fires `hashchange` later, so the errors must wait until all three steps are
  // logged.
  await vi.waitUntil(() => _stack._list.length === 3);
  // Dispatched instead of thrown, because the test runner would report a thrown error as a failed test.
  for (const message of ['Script error.', 'x is not a function'])
    window.dispatchEvent(new ErrorEvent('error', { message }));
  // The report took its address while the error was handled, so the page's own address can return
  // now.
  history.replaceState(null, '', page);
  const bugs = await vi.waitUntil(async () => {
    const found = await ask<{ url: string }[]>('GET', '/local/bugs');
    return found.length > 0 && found;
  });
  // "Script error." is ignored and must not appear as a second report.
  expect(bugs).toEqual([
    {
      error: 'x is not a function',
      url: expect.stringMatching(/\?pin=\.\.\.&x=1#\/store$/),
      stack: ['opened by icode=...', 'GET /1/emails/...', '#/store'],
    },
  ]);
  expect(alert.mock.lastCall?.[1]).toMatchObject({
    msg: unexpectedErrorText(),
    detail: 'x is not a function',
  });
  expect(unexpectedErrorText()).toMatch(/^Oopsies!/);
});
