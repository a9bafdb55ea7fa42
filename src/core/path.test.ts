import { expect, test } from 'vitest';
import { below, path } from './path.ts';

/** Returns the path segments as a server decodes them, followed by the query. */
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

test.each(HOSTILE)('no id changes the target of a request: %j', (id) => {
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
  // Two adjacent values cannot form a ".." either.
  expect(arrive(path`/1/user/${id}${id}/plots`)).toMatchObject({ length: 5, 1: 'user', 3: 'plots' });
});

test('ids and lists arrive unchanged', () => {
  expect(arrive(path`/1/user/${'a b/é'}/items/${[7, 'x,y']}?q=${'a&b'}`)).toEqual([
    '1',
    'user',
    'a b/é',
    'items',
    '7,x,y',
    '?q=a%26b',
  ]);
});
