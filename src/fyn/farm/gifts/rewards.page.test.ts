/*
 * Checks how showSuperGiftRewards behaves when answers come late, come twice or already contain
 * the announcement. Item lookups are mocked, so each test decides when the items arrive, and the
 * results are read from the dialogs in the document.
 */
import { expect, test, vi } from 'vitest';
import { raise } from '../../../platform/events.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn } from '../../fyn.ts';
import { type Item, theItem } from '../../models/items.ts';
import '../../texts.ts';
import { showSuperGiftRewards } from './rewards.ts';

test('a reward is offered only once, and not while the player is elsewhere', async () => {
  stage();
  const answers: ((items: Item[]) => void)[] = [];
  // Keeps the callbacks instead of answering, so that the player can move elsewhere between the
  // question and the answer.
  vi.spyOn(theItem, 'all').mockImplementation((_, success) => answers.push(success));
  const reward = { itemId: 7, itemDisplayName: 'Hay', itemImgUrl: '', itemStringKey: 'Hay' } as Item;
  const offered = (): number => {
    // Taking the callbacks out of the list answers each request once and leaves the list empty for
    // the last check.
    for (const answer of answers.splice(0)) answer([reward]);
    return document.querySelectorAll('.modal-container').length;
  };
  const ask = async (): Promise<void> => {
    showSuperGiftRewards(1, [7]);
    await Promise.resolve();
  };

  fyn.currentFarm = { userId: theUser.userId, refresh: () => {} };
  await ask();
  location.hash = '#/forums';
  expect(offered()).toBe(0);
  await ask();
  // Both requests are answered together. The second finds the first dialog by its id and opens
  // nothing.
  await ask();
  expect(offered()).toBe(1);
  fyn.currentFarm = undefined;
  showSuperGiftRewards(1, [7]);
  // Without a current farm the function returns before it even asks for the items.
  expect(answers).toHaveLength(0);
});

test('a reward that the response already announces is celebrated only once', async () => {
  stage();
  const reward = { itemId: 7, itemDisplayName: 'Hay', itemImgUrl: '', itemStringKey: 'Hay' } as Item;
  vi.spyOn(theItem, 'all').mockImplementation((_, found) => found([reward]));
  vi.spyOn(fyn.api, 'claimSuperGiftReward').mockImplementation((_, __, done) =>
    done({ Notification: [{ type: 'rewardInfo', itemId: 7, count: 1 }] }),
  );
  fyn.currentFarm = { userId: theUser.userId, refresh: () => {} };
  showSuperGiftRewards(1, [7]);
  await vi.waitFor(() => {
    const choice = document.querySelector('#superGift .item');
    // The choice may take a moment to appear, so the click is part of the retried step. With
    // rewardInfo in the response, showItemWon is skipped, so the one festive element comes from
    // elsewhere.
    if (choice) raise(choice, 'gc.drag.click');
    expect(document.querySelectorAll('.festive')).toHaveLength(1);
  });
  expect(document.getElementById('superGift')).toBeNull();
});
