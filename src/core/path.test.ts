import { expect, test } from 'vitest';
import { below, path } from './path.ts';

/** Where a browser sends the request, with its pieces decoded as a server reads them. */
function arrive(address: string): string[] {
  const { pathname, search, hash } = new URL(address, 'https://farm.example/fyn5/');
  return [...pathname.slice(1).split('/').map(decodeURIComponent), search + hash];
}

const HOSTILE = [
  '..',
  '.',
  '',
  '%2e%2e',
  '..\\..\\a',
  '../../a',
  '/',
  '//evil.example',
  '?x=1',
  '#a',
  '%2f',
  'a;b',
  '\ud800',
];

test.each(HOSTILE)('no id changes where a request goes: %j', (id) => {
  const user = path`/1/user/${id}`;
  for (const address of [user, path`/1/user/${id}?x=${id}`, path`/1/user/${[id]}`]) {
    expect(arrive(address).slice(0, -1)).toEqual(['1', 'user', expect.stringMatching(/./)]);
  }
  expect(arrive(path`/1/user/${id}/plot/${id}/pet`)).toMatchObject({
    length: 7,
    1: 'user',
    3: 'plot',
    5: 'pet',
  });
  expect(arrive(below(user)`/plots`)).toMatchObject({ length: 5, 1: 'user', 3: 'plots' });
  // Two pieces beside each other are no way up either.
  expect(arrive(path`/1/user/${id}${id}/plots`)).toMatchObject({ length: 5, 1: 'user', 3: 'plots' });
});

test('ids and lists arrive as they are', () => {
  expect(arrive(path`/1/user/${'a b/é'}/items/${[7, 'x,y']}?q=${'a&b'}`)).toEqual([
    '1',
    'user',
    'a b/é',
    'items',
    '7,x,y',
    '?q=a%26b',
  ]);
});
