import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import type { AdSlot, AdTags } from '../../../platform/outside/ads.ts';
import { settings } from '../../../platform/settings.ts';
import { CONFIG } from '../../config.ts';
import { fyn } from '../../fyn.ts';
import { getTag, insertScrollerTag, placeOfAd, startAds } from './ads.ts';

/** The calls to the ad service, and the listeners for its events. */
const asked: unknown[] = [];
const listeners: Partial<Record<string, (elementId: string) => void>> = {};
const service: AdTags = {
  defineSlot(path, sizes, elementId) {
    asked.push([path, sizes.length]);
    const slot: AdSlot & { elementId: string } = {
      elementId,
      setTargeting: () => slot,
      attach: () => slot,
    };
    return slot;
  },
  configure: () => {},
  enable: () => {},
  display: (elementId) => asked.push(`show ${elementId}`),
  refresh: (slots) => asked.push(slots.length),
  on(event, listener) {
    listeners[event] = listener;
  },
};

beforeEach(() => {
  vi.useFakeTimers();
  window.adQueue = { push: (command) => command(service) };
  Object.assign(settings, { adTagsUrl: '/ads.js', adNetworkCode: '77' });
  CONFIG.googleAds = 1;
});
afterEach(() => {
  vi.useRealTimers();
  window.adQueue = undefined;
  settings.adTagsUrl = '';
  fyn.user.isVIP = false;
  setContent(document.body);
  asked.length = 0;
});

test('every list has a slot for ads, and an ad that was seen is replaced a minute later', () => {
  Object.assign(window, { innerWidth: 400, innerHeight: 800 });
  startAds();
  expect(asked).toHaveLength(8);
  expect(asked[0]).toEqual(['/77/fyn_web-h5_all_atf1_336x280ms/fyn_web-h5_barn_atf1_336x280ms', 4]);
  expect(asked[5]).toMatchObject([/profilemodal/, 2]);
  expect(asked[7]).toBe(7);
  listeners.viewable?.('div-gpt-ad-mail');
  vi.advanceTimersByTime(59_999);
  expect(asked).toHaveLength(8);
  vi.advanceTimersByTime(1);
  expect(asked[8]).toBe(1);
});

test.each([
  ['rows of one height', Array.from({ length: 30 }, (_, i) => (i + 1) * 50), 500, 6],
  ['two rows in a line', Array.from({ length: 30 }, (_, i) => (Math.floor(i / 2) + 1) * 50), 460, 10],
  ['rows of different heights', [100, 250, 450], 400, 1],
  ['a short list', [50, 100], 500, 2],
  ['no space for an ad', [200, 400], 300, 0],
])('an ad is visible without scrolling: %s', (_, ends, height, place) => {
  expect(placeOfAd(ends, height)).toBe(place);
});

test('a list has one ad, and VIP players see none', () => {
  const rows = html`${Array.from({ length: 9 }, () => html`<li class="row" style="height: 50px"></li>`)}`;
  setContent(document.body, html`<ul id="box" style="height: 300px; margin: 0">${rows}</ul>`);
  const box = document.getElementById('box') ?? document.body;
  insertScrollerTag('mail', box, 'row');
  insertScrollerTag('mail', box, 'row');
  expect([...box.children].findIndex(({ id }) => id === 'div-gpt-ad-mail')).toBe(2);
  // A list may only contain list items.
  expect(box.querySelectorAll(':scope > li')).toHaveLength(10);
  vi.advanceTimersByTime(200);
  expect(asked).toEqual(['show div-gpt-ad-mail']);
  insertScrollerTag('mail', box, 'row');
  setContent(document.body);
  vi.advanceTimersByTime(200);
  expect(asked).toHaveLength(1);
  fyn.user.isVIP = true;
  expect(getTag('mail')).toBeUndefined();
});
