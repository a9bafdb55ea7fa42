/*
 * Checks how names and level badges are drawn. The clock is set to a fixed noon before each test,
 * because VIP status and anniversaries depend on it. Names go through `getDisplay` or `drawNames`,
 * levels through `getTrophyLevel` and `userLevelBadge`, and the results are placed in elements to
 * be inspected or measured.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setClock } from '../../../core/clock.ts';
import { make } from '../../../platform/dom.ts';
import type { Html } from '../../../platform/markup.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { stage } from '../../../widgets/testing.ts';
import type { FarmerProfile } from '../../api/records.ts';
import { theBlocks } from '../../models/blocks.ts';
import { theFarmerProfile } from '../../models/farmers.ts';
import type { Membership } from '../../models/membership.ts';
import { setStaticVar } from '../screen/deviceSettings.ts';
import { drawNames, getDisplay, getTrophyLevel, userLevelBadge } from './names.ts';
import '../../texts.ts';

const TODAY = new Date(2026, 4, 9, 12).getTime();
/**
 * In seconds, while TODAY is in milliseconds. The hour is 20, after the noon of TODAY, so the 2024
 * case expects a cake by calendar date, although two full years have not yet passed.
 */
const seconds = (year: number, day = 9): number => new Date(year, 4, day, 20).getTime() / 1000;

beforeEach(() => setClock(TODAY));
afterEach(() => setClock(Date.now()));

test.each<[string, Membership, string]>([
  ['an ordinary player', {}, ''],
  ['a VIP player', { isVIP: 1 }, 'vipName'],
  ['a VIP status that ends in one second', { vipExpireTime: TODAY / 1000 + 1 }, 'vipName'],
  ['a VIP status that has just ended', { vipExpireTime: TODAY / 1000 }, ''],
  ['the anniversary of joining', { createTimeStamp: seconds(2024) }, 'cakeBadge'],
  ['the day after the anniversary', { createTimeStamp: seconds(2024, 8) }, ''],
  ['the day of joining', { createTimeStamp: seconds(2026) }, ''],
])('VIP players have golden names, and anniversaries a cake: %s', (_, farmer, mark) => {
  const place = make('div', '', getDisplay(farmer, 'Moss'));
  // Any string contains the empty mark, so for plain names it is the count below that proves
  // nothing was added.
  expect(
    [...place.querySelectorAll('.vipName, .cakeBadge')].map(({ className }) => className).join(),
  ).toContain(mark);
  expect(place.querySelectorAll('.vipName, .cakeBadge').length).toBe(mark ? 1 : 0);
});

// Markup must stay text, direction controls are removed, and a name with nothing visible left
// becomes "Someone". The long names have no spaces at which a line could break.
test.each([
  ['<img src=x onerror=alert(1)>', '<img src=x onerror=alert(1)>'],
  ['"><b>', '"><b>'],
  ['\u202eevil\u202c', 'evil'],
  [' \u2067 ', 'Someone'],
  ['M'.repeat(60), 'M'.repeat(60)],
  ['👩‍🌾'.repeat(20), '👩‍🌾'.repeat(20)],
])('the name %j is shown as plain text in one line', async (display, shown) => {
  vi.spyOn(theBlocks, 'get').mockImplementation((success) => success({}));
  vi.spyOn(theFarmerProfile, 'all').mockImplementation((_, found) =>
    found({ odd: { isVIP: 1 } as FarmerProfile }),
  );
  theDisplays.set('odd', { display });
  const { odd } = await new Promise<Record<string, Html>>((found) => drawNames(['odd'], found));
  const place = make('p', '', 'By ', odd ?? '', ' today');
  stage(200, 200, place);
  expect(place.textContent).toBe(`By ${shown} today`);
  // The one element is the name's own span. A name parsed as markup would add another.
  expect(place.querySelectorAll('*').length).toBe(1);
  expect(place.scrollWidth).toBeLessThanOrEqual(200);
  expect(place.querySelector('.display')?.getBoundingClientRect().height).toBeLessThan(40);
});

test('the level counts heirlooms if the player has chosen that and there are any', () => {
  // Returns `drawn` at once, so `getTrophyLevel` has to call back before it returns; a later
  // answer would leave the empty string.
  const level = (numHBlings: number): string => {
    let drawn = '';
    getTrophyLevel({ numCompletedTrophies: 12, numHBlings } as FarmerProfile, (found) => {
      const badge = make('span', '', userLevelBadge(found));
      drawn = `${badge.textContent?.trim()} ${badge.querySelector('.heirloomTrophy') ? 'heirloom' : ''}`;
    });
    return drawn;
  };
  setStaticVar('heirloom', 0);
  expect(level(2)).toBe('★ 12 ');
  setStaticVar('heirloom', 1);
  // With the setting on, 2 heirlooms replace the 12 trophies, but 0 heirlooms fall back to them.
  expect([level(2), level(0)]).toEqual(['2 heirloom', '★ 12 ']);
});
