import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Utils } from '../../../core/language.ts';
import { translate } from '../../../core/strings.ts';
import { translateCountries } from './countries.ts';
import { momentInWords } from './durations.ts';
import { kilo } from './formats.ts';
import * as helpers from './helpers.ts';

beforeEach(() => {
  vi.spyOn(Utils, 'languageId').mockReturnValue('en');
  translate({
    labelThousand: 'thousand',
    labelMillion: 'million',
    labelQuadrillion: 'quadrillion',
    labelK: '{0}K',
    labelB: '{0}B',
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('numbers have commas, and short forms mark omitted digits', () => {
  const cases: [value: number | string | null | undefined, plain: string, short: string][] = [
    [undefined, '0', '0'],
    [Number.NaN, '0', '0'],
    [999, '999', '999'],
    [-1234, '-1,234', '-1,234'],
    [1000, '1,000', '1 thousand'],
    [1050, '1,050', '1 thousand+'],
    [1500, '1,500', '1.5 thousand'],
    [1550, '1,550', '1.5 thousand+'],
    ['0012345678', '12,345,678', '12.3 million+'],
    ['12a', '12a', '12a'],
    [1234500000000000000, '1,234,500,000,000,000,000', '1234.5 quadrillion'],
  ];
  for (const [value, plain, short] of cases) {
    expect([helpers.commas(value), helpers.commasSimple(value)]).toEqual([plain, short]);
  }
});

test('Japanese numbers are grouped by ten thousands', () => {
  vi.mocked(Utils.languageId).mockReturnValue('ja');
  expect([999, 1234, 19_999, 1_239_999].map(helpers.commasSimple)).toEqual(['999', '1234', '1.9万', '123万']);
});

test('counters show one decimal place and round down', () => {
  expect([999, 1000, 1999, 2_500_000_000].map(kilo)).toEqual(['999', '1.0K', '1.9K', '2.5B']);
  vi.mocked(Utils.languageId).mockReturnValue('ja');
  expect([999, 1999, 19_999, 2_500_000_000].map(kilo)).toEqual(['999', '1999', '1.9万', '25億']);
});

test('levels have a colour and a badge', () => {
  const cases = [
    [0, 'rgb(255,255,100)', 'rgba(255,255,100,0.9)', 'fi-puzzle'],
    [10, 'rgb(255,245,100)', 'rgba(255,245,100,0.9)', 'fi-shield'],
    [49, 'rgb(255,206,100)', 'rgba(255,206,100,0.9)', 'fi-unlock'],
    [300, 'rgb(255, 100,-45)', 'rgba(255, 100,-45,0.9)', 'fi-anchor'],
  ] as const;
  for (const [level, colour, transparent, badge] of cases) {
    expect(helpers.getLevelColor(level)).toBe(colour);
    expect(helpers.getLevelColorTransparent(level)).toBe(transparent);
    expect(helpers.getLevelBadge(level)).toBe(badge);
  }
});

test('the suggested bid of an auction is always higher than the current one', () => {
  const cases: [amount: number, bids: number | undefined, next: number][] = [
    [0, 0, 1],
    [100, 0, 101],
    [100, 3, 125],
    [100, undefined, 125],
    [1, 2, 2],
    [2, 5, 3],
  ];
  for (const [amount, bids, next] of cases) expect(helpers.quickBid(amount, bids)).toBe(next);
});

test('a time today is shown without the date', () => {
  const noon = new Date(2030, 4, 5, 12).getTime();
  vi.useFakeTimers({ now: noon });
  const inHours = (hours: number): string => momentInWords(noon + hours * 3_600_000).replace(/\s/g, ' ');
  expect([inHours(3), inHours(24)]).toEqual(['3:00 PM', 'May 6, 2030, 12:00 PM']);
});

test('a country that the browser does not know keeps its name from the server', () => {
  const countries = ['DE', 'zz1', 'toString', 'AX'].map((id) => ({ id, name: `The land ${id}` }));
  expect(translateCountries(countries).map(({ name }) => name)).toEqual([
    'Åland Islands',
    'Germany',
    'The land toString',
    'The land zz1',
  ]);
});
