import { expect, test } from 'vitest';
import type { GameConfig } from '../vod/records.ts';
import { CONFIG, endRights, grant, readAbilities, readConfig, versionNumber } from './config.ts';

test('the service and the URL of the page determine the settings', () => {
  const cases: [game: GameConfig, query: Record<string, string>, expected: object][] = [
    [{}, {}, { iab: 0, quests: 1, me: 0, beta: 0, rows: 5, cols: 4, fishingLevel: 10, imgServer: '/images' }],
    [
      { disableIab: 0, quests: false, beta: 1, disableAH: 1 },
      { beta: '0' },
      { iab: 1, quests: 1, beta: 0, ah: 0 },
    ],
    [
      { quests: 0, carrierBilling: 1, me: 1 },
      { me: '0', beta: '1' },
      { quests: 0, carrier: 1, me: 1, beta: 1 },
    ],
  ];
  for (const [game, query, expected] of cases) expect(readConfig(game, query)).toMatchObject(expected);
  expect(readConfig({}, {})).not.toHaveProperty('ah');
});

test('the version of the phone app determines its features', () => {
  expect(versionNumber('1.2.47mobi')).toBe(1_002_047);
  expect(versionNumber('1.2')).toBeUndefined();
  expect(readAbilities('1.2.46', 'android')).toEqual({ ads: 1 });
  expect(readAbilities('1.1.64', 'ios')).toEqual({ video: 1, ads: 1 });
  expect(readAbilities('1.2.56mobi', 'android')).toEqual({ mobi: 1, video: 1, ads: 1, wall: 1 });
  expect(readAbilities('9.9.9', 'other')).toEqual({});
});

test('the additional rights of a player can be taken away again', () => {
  const before = { ...CONFIG };
  grant({ beta: 1 });
  grant({ wallet: 1, beta: 1 });
  expect(CONFIG).toMatchObject({ beta: 1, wallet: 1 });
  endRights();
  expect(CONFIG).toEqual(before);
});
