import { expect, test } from 'vitest';
import { type Friend, type FriendOrder, filterByName, inOrder } from './friendOrder.ts';

const HOUR = 3_600_000;
const friend = (display: string, online: number, more: Partial<Friend> = {}): Friend => ({
  userId: display,
  display,
  online,
  favorite: false,
  ...more,
});
const cared = (needsAttn: number, helpCounts: number): Partial<Friend> => ({
  status: { farmStatus: 'good', needsAttn, helpCounts },
});

const FRIENDS = [
  friend('Guide', 1, { who: 'guide' }),
  friend('old', -9 * HOUR, cared(3, 0)),
  friend('bob', 1, { favorite: true, ...cared(1, 5) }),
  friend('late', -HOUR, { favorite: true, ...cared(0, 5) }),
  friend('Alice', 1, cared(1, 0)),
  friend('Me', -2 * HOUR, { who: 'me' }),
];

test.each<[FriendOrder, string]>([
  ['online', 'Me Alice bob late old Guide'],
  ['status', 'old Alice bob Me late Guide'],
  ['help', 'bob late Me Alice old Guide'],
  ['fav', 'bob late'],
])('sorted by "%s", friends are listed as %s', (order, names) => {
  const ordered = inOrder(FRIENDS, order).map(({ display }) => display);
  expect(ordered.join(' ')).toBe(names);
});

test('a part of a name finds friends regardless of upper and lower case', () => {
  expect(filterByName(FRIENDS, ' AL').map(({ display }) => display)).toEqual(['Alice']);
  expect(filterByName(FRIENDS, '')).toHaveLength(FRIENDS.length);
});
