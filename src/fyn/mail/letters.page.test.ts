import { beforeEach, expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import type { MessageContent } from '../../vod/records.ts';
import { fyn } from '../fyn.ts';
import { drawLetter } from './letters.ts';
import '../shell/texts.ts';
import '../ui/texts.ts';

beforeEach(() => {
  vi.spyOn(fyn.api, 'send').mockImplementation(() => {});
});

const read = (content: MessageContent): string =>
  make(
    'div',
    '',
    drawLetter(content, () => undefined),
  )
    .textContent?.replace(/\s+/g, ' ')
    .trim() ?? '';

test.each<[string, MessageContent, RegExp]>([
  ['a sold item', { type: 304, winBidAmount: 1000, feePercentage: 5 }, /1,000.*Fee \(5%\): 50.*receive: 950/],
  ['a won auction', { type: 305, winBidAmount: 1000, maxBidAmount: 1200 }, /1,000.*back: 200/],
  [
    'a reward of barn bucks and credits',
    { type: 324, levels: 2, bbs: 500, vc: 5 },
    /reward: 500 barn bucks and 5 credits/,
  ],
  ['a reward in the older format', { type: 324, levels: 1, totalCredits: 3, bbs: 9 }, /reward: 3 credits/],
  ['a reward without an amount', { type: 324, levels: 1, text: 'Reward' }, /^Reward$/],
  ['text that looks like HTML', { type: 101, text: '<img src=x>' }, /^<img src=x>$/],
  ['a link', { type: 101, text: 'Look', url: '/fyn5/?a=1' }, /^Look \/fyn5\/$/],
  ['a link to another site', { type: 101, text: 'Look', url: '//evil.example' }, /^Look$/],
  ['a disguised link to another site', { type: 101, text: 'Look', url: '/\t/evil.example' }, /^Look$/],
  ['an invitation link', { type: 101, text: 'Look', url: '/fyn5/?icode=5#/team' }, /^Look \/fyn5\/$/],
])('the content of a letter: %s', (_, content, says) => {
  expect(read(content)).toMatch(says);
});

test.each([
  '/fyn5/?signout',
  '/fyn5/?x=1&sig\nnout=1',
  '/fyn5/?%2561piKey=evil',
  '/fyn5/?ak=evil&uid=evil#/mhmarathon',
  '/fyn5/?lang=ar',
  '/fyn5/#/logout/login',
  '/?from=%2Ffyn5%2F%3FapiKey%3Devil',
])('no link in a letter changes the reader’s session or settings: %j', (url) => {
  const fills = [{ type: 'link', label: 'Look', href: url }];
  for (const content of [
    { text: 'Look', url },
    { type: 103, key: 'Error', fills },
  ])
    expect(
      make(
        'div',
        '',
        drawLetter(content, () => undefined),
      ).querySelector('a'),
    ).toBeNull();
});
