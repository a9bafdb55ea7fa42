/*
 * Checks that addresses survive parsing and rebuilding, and pins down the edge cases of queries
 * and percent escapes. Parsing decodes parameters and rebuilding escapes them again, so both
 * directions must agree.
 */
import { expect, test } from 'vitest';
import { decodeUrl, parseQuery, parseUrl, urlToString, withQuery } from './url.ts';

test('an address is parsed and put together again', () => {
  const address = parseUrl('https://play.example:8443/fyn5/index.html?x=1&y#/farm');
  expect(address).toEqual({
    scheme: 'https',
    host: 'play.example',
    port: '8443',
    path: '/fyn5/index.html',
    filename: 'index.html',
    query: { x: '1', y: true },
    fragment: '/farm',
  });
  delete address.query.y;
  expect(urlToString(address)).toBe('https://play.example:8443/fyn5/index.html?x=1#/farm');
  // Port 80 is not the default of https, so it must stay visible.
  for (const text of ['http://play.example/a', 'https://play.example:80/', '/a?x=%C3%A9']) {
    expect(urlToString(parseUrl(text))).toBe(text);
  }
  expect(parseUrl('no address at all').query).toEqual({});
});

test('parameters are decoded, and none of them can change the prototype', () => {
  // A piece that starts with "=" has no name before it, so "=c" as a whole becomes a key with the
  // value true.
  expect(parseQuery('a=1&b&=c&a=2')).toEqual({ a: '2', b: true, '=c': true });
  expect(parseQuery('__proto__=x').toString).toBeUndefined();
});

test('parameters are added to existing ones, unless they are empty', () => {
  expect(withQuery('/a', { x: 'a b', y: 0, z: undefined, n: 1 })).toBe('/a?x=a%20b&y=0&n=1');
  expect(withQuery('/a?x=1', { y: '&' })).toBe('/a?x=1&y=%26');
  expect(withQuery('/a', { y: '' })).toBe('/a');
});

test('percent escapes are read as UTF-8, broken ones as single characters', () => {
  // Decoding repeats until nothing changes: "%2541" becomes "%41", then "A". A lone "%E9" is not
  // valid UTF-8 and is read as character 0xE9.
  const cases = {
    '%41%2b+': 'A++',
    'caf%C3%A9': 'café',
    'caf%E9 caf%C3%A9': 'café café',
    'caf%25C3%25A9': 'café',
    '%2541': 'A',
    '100%': '100%',
    '%zz': '%zz',
  };
  for (const [escaped, text] of Object.entries(cases)) expect(decodeUrl(escaped)).toBe(text);
});
