/*
 * Checks where `download` and `invited` send visitors, with `page.go` replaced by a spy so that no
 * test leaves the page. Before each test the body is emptied and the address gets a campaign
 * referrer. The device comes from the flags in `GC` for `download`, but from the user agent for
 * `invited`.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { GC } from '../core/gc.ts';
import { page } from '../platform/address.ts';
import { setContent } from '../platform/dom.ts';
import { ask, newWorld } from '../vod/testing.ts';
import { download, invited } from './landing.ts';

const { apple, android } = GC;
const before = location.href;
const go = vi.spyOn(page, 'go').mockImplementation(() => {});
/**
 * Already has a query, so the page's `?referrer=…` must be joined to it as `&referrer=…`.
 */
const ios = { url: 'https://store.example/app?id=1' };
const market = { url: 'market://details?id=fyn' };

beforeEach(async () => {
  await newWorld('landing');
  go.mockClear();
  setContent(document.body);
  history.replaceState(null, '', '?referrer=utm_campaign%3Dspring');
});
afterAll(() => {
  Object.assign(GC, { apple, android });
  history.replaceState(null, '', before);
});

const BROUGHT = 'referrer=utm_campaign%3Dspring';
test.each<[who: string, device: object, config: object, badge: string | undefined, address: string]>([
  ['an iPhone', { apple: 1 }, { ios }, 'ios', `${ios.url}&${BROUGHT}`],
  ['an Android phone', { android: 1 }, { ios, android: market }, 'android', `${market.url}&${BROUGHT}`],
  ['a phone whose store has no game', { apple: 1 }, { android: market }, undefined, `/fyn5/?${BROUGHT}`],
  ['a computer', {}, { ios }, undefined, `/fyn5/?${BROUGHT}`],
])('%s is sent to the game or its store', async (_, device, config, badge, address) => {
  Object.assign(GC, { apple: 0, android: 0 }, device);
  await ask('POST', '/local/config', { ios: undefined, android: undefined, ...config });
  await download(document.body);
  const link = document.querySelector('a');
  // Without a badge there is no link, so the address is taken from the last redirect instead.
  expect(link?.getAttribute('href') ?? go.mock.lastCall?.[0]).toBe(address);
  expect(link?.querySelector('img')?.getAttribute('src')).toBe(badge && `/fyn5/land/${badge}.png`);
});

test('visitors still reach the game when the server is down', async () => {
  Object.assign(GC, { apple: 1, android: 0 });
  await ask('POST', '/local/fail', { path: '/1/gameconfigs', status: 503 });
  await download(document.body);
  // The referrer is missing here because a failed answer returns the plain game address before the
  // page's parameters are added.
  expect(go).toHaveBeenCalledWith('/fyn5/');
});

test.each(['iPhone', 'Android', 'Linux'])(
  'an invitation sends a %s to the web game if no store is configured',
  async (device) => {
    const agent = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(device);
    invited('I');
    // The redirect waits for a 500 ms timer, so the call has to be polled for.
    await vi.waitFor(() => expect(go).toHaveBeenCalledWith('/fyn5/'));
    agent.mockRestore();
  },
);
