/*
 * Uses a raw broadcast channel to play a second tab, and checks that an address opens at most once
 * here, and not at all when the other tab has taken it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { joinTabs } from '../../vod/browserTabs.ts';
import { theUser } from '../../vod/users.ts';
import { expectPaymentPage, followPaymentPages, takePaymentPage } from './paymentPage.ts';

test('a page to pay at opens once, in the tab that has ordered, whichever hears of it first', async () => {
  const open = vi.fn();
  const said = vi.fn();
  const other = new BroadcastChannel('tabs');
  onTestFinished(() => other.close());
  other.onmessage = ({ data: { content } }) => said(content.address, content.taken);
  const tell = (address: string, taken: boolean): void =>
    other.postMessage({ userId: 'fern', kind: 'payment', content: { address, taken } });
  theUser.set({ userId: 'fern' });
  joinTabs();
  followPaymentPages(open);

  expectPaymentPage();
  // An order is pending, so this message opens the page and clears the order. The later call for
  // the same address finds it taken.
  tell('/heard-there-first', false);
  await vi.waitFor(() => expect(open).toHaveBeenCalledTimes(1));
  takePaymentPage('/heard-there-first', open);
  expectPaymentPage();
  takePaymentPage('/heard-here-first', open);
  tell('/heard-here-first', false);
  // No order is pending now, so the page waits 1500 ms. The next message marks it taken, and the
  // timer then opens nothing.
  takePaymentPage('/ordered-there', open);
  tell('/ordered-there', true);
  takePaymentPage('/ordered-in-a-tab-that-is-gone', open);

  await vi.waitFor(() => expect(open).toHaveBeenCalledTimes(3));
  expect(open.mock.calls.flat()).toEqual([
    '/heard-there-first',
    '/heard-here-first',
    '/ordered-in-a-tab-that-is-gone',
  ]);
  expect(said).toHaveBeenCalledWith('/heard-here-first', true);
});
