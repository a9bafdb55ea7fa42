import { afterEach, beforeEach, expect, test } from 'vitest';
import { dict, error, string, strings } from './strings.ts';

beforeEach(() => {
  strings.table = {
    titleError: 'Error',
    bodyError: '{0} ({1})',
    error405: 'Not now.',
    error500: 'Oops',
    error502: 'Closed',
    errorAccept404: 'Too late.',
    errorSilent400: '',
    hello: '<b>{0}</b> &amp; {1}',
    empty: '',
  };
});
afterEach(() => {
  strings.table = {};
});

test('a text is found by its key, by the default key, or shows its key', () => {
  expect([string('titleError'), string('none', 'titleError'), string('none')]).toEqual([
    'Error',
    'Error',
    'none',
  ]);
  expect([string('empty'), string('empty', 'titleError'), string('constructor')]).toEqual([
    'empty',
    'Error',
    'constructor',
  ]);
});

test.each([
  ['Accept', 404, 'Too late.'],
  ['Accept', 409, 'Not now. (errorAccept409)'],
  ['Game', 503, 'Closed'],
  ['Game', 500, 'Oops'],
  ['', 500, 'Oops'],
  ['Silent', 400, ''],
])('a failure of "%s" with status %d reads "%s"', (context, status, text) => {
  expect(error(context, status)).toBe(text);
});

test('what fills a text of markup stays text', () => {
  expect(String(dict('hello', null, '<script>', dict('titleError')))).toBe(
    '<b>&lt;script&gt;</b> &amp; Error',
  );
  expect(String(dict('<img>'))).toBe('&lt;img&gt;');
});
