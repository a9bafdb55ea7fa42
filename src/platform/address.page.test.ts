import { expect, test } from 'vitest';
import { safeUrl } from './address.ts';

test('links lead to web pages and to places of our own, and run no scripts', () => {
  const safe = ['https://farm.example/a?b', 'HTTP://farm.example', '/fyn5/', '#/store'];
  expect(safe.map(safeUrl)).toEqual(safe);
  const others = [
    'javascript:alert(1)',
    ' javascript:alert(1)',
    'data:text/html,x',
    '//evil.example',
    '/\\evil.example',
  ];
  expect(
    [...others, '/\t/evil.example', 'https://', 'store', '', undefined].map(safeUrl).filter(Boolean),
  ).toEqual([]);
});
