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

/** Creates letters with a link: one as other players write them, and one as the game writes them. */
function linksTo(url: string): (string | null | undefined)[] {
  const fills = [{ type: 'link', label: 'Look', href: url }];
  const contents: MessageContent[] = [
    { text: 'Look', url },
    { type: 103, key: 'labelMultiplyBy', fills },
  ];
  return contents.map((content) => {
    const letter = make(
      'div',
      '',
      drawLetter(content, () => undefined),
    );
    return letter.querySelector('a')?.getAttribute('href');
  });
}

test.each([
  '/fyn5/?signout',
  '/fyn5/?x=1&sig\nnout=1',
  '/fyn5/?%2561piKey=evil',
  '/fyn5/?pin=evil',
  '/fyn5/?ak=evil&uid=evil#/mhmarathon',
  '/fyn5/?lang=ar',
  '/fyn5/#/logout/login',
  '/?from=%2Ffyn5%2F%3FapiKey%3Devil',
  // After decoding, this looks like the address of another site.
  '/%2f/fyn5/?lang=ar',
  // The escape of a letter, split by a line break that disappears in the redirect.
  '/?from=/fyn5/%3F%256%0A1k%3Devil%26u%256%0A9d%3Devil',
  `https://${location.hostname}/fyn5/?lang=ar`,
  `https://portal.example/?from=${encodeURIComponent(`${location.origin}/fyn5/?lang=ar`)}`,
])('no link in a letter changes the reader’s session or settings: %j', (url) => {
  expect(linksTo(url)).toEqual([undefined, undefined]);
});

test('letters can link to screens of the game, and those from the game to other sites as well', () => {
  for (const url of ['/fyn5/#/team', '/fyn5/?icode=5']) expect(linksTo(url)).toEqual([url, url]);
  for (const url of ['#/store', 'https://video.example/?v=1&lang=ar&uid=5'])
    expect(linksTo(url)).toEqual([undefined, url]);
});
