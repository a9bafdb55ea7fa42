/*
 * Feeds `safeUrl` addresses that it must return unchanged, then ones that it must reject.
 */
import { expect, test } from 'vitest';
import { safeUrl } from './address.ts';

test('links may lead to web pages and to pages of this site, but never run scripts', () => {
  const safe = ['https://farm.example/a?b', 'HTTP://farm.example', '/fyn5/', '#/store'];
  expect(safe.map(safeUrl)).toEqual(safe);
  const others = [
    'javascript:alert(1)',
    ' javascript:alert(1)',
    'data:text/html,x',
    '//evil.example',
    '/\\evil.example',
  ];
  // The URL parser drops the tab, so the first added address becomes `//evil.example`, which has
  // another origin.
  expect(
    [...others, '/\t/evil.example', 'https://', 'store', '', undefined].map(safeUrl).filter(Boolean),
  ).toEqual([]);
});
