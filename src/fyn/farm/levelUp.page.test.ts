/*
 * Plays through the chain of dialogs that showLevelUp starts, closing each one as a player would.
 * The tests cover the money held back until its reward is closed, the order of several levels, and
 * a change of player halfway.
 */
import { expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { html } from '../../platform/markup.ts';
import { requests } from '../../vod/testing.ts';
import { theUser } from '../../vod/users.ts';
import { stage } from '../../widgets/testing.ts';
import { fyn, type TheGame } from '../fyn.ts';
import { theItem } from '../models/items.ts';
import { theWallet } from '../models/wallet.ts';
import { MoneyBox } from '../ui/money/money.ts';
import '../texts.ts';
import { showLevelUp } from './levelUp.ts';

/** Players who come to watch a video see no tutorial. It would open dialogs of its own between the levels. */
fyn.theGame = { url: { query: { rewardedVideo: '' } } } as unknown as TheGame;

/** Closes a dialog as soon as it contains a text. */
async function close(id: string, text: string): Promise<void> {
  const card = (): HTMLElement | null => document.querySelector<HTMLElement>(`#${id}.revealed`);
  await vi.waitFor(() => expect(card()?.textContent).toContain(text));
  // A click counts only once the shield is gone, so this wait has to come before raising it.
  await vi.waitFor(() => expect(document.querySelector('.shield')).toBeNull());
  const message = card()?.querySelector('.msg');
  if (message) raise(message, 'gc.drag.click');
}

test('a level brings its reward even if its trophies cannot be loaded', async () => {
  requests();
  vi.spyOn(theItem, 'all').mockImplementation((_, _success, fail) => fail?.({ status: 500 }));
  const purse = make('div', 'moneyBox', html`<b class="bb"><span></span></b>`);
  stage(300, 50, purse);
  fyn.user = { bb: 100 };
  MoneyBox.on(purse);

  showLevelUp({
    newlyCompletedTrophyIds: [800],
    numTrophiesCompleted: 2,
    newCreditLevelRewards: { levels: 2, bbs: 50 },
  });
  // The wallet has 150, but the reward of 50 is held back until its dialog closes, so the purse
  // shows 100. Spending 30 gives 120 - 50 = 70, and closing the reward releases the 50 to show
  // 120.
  theWallet.update({ bb: 150 });
  await close('levelUp', 'level 2');
  expect(purse.textContent).toBe('100');
  // Money that the player spends meanwhile is deducted at once.
  theWallet.update({ bb: 120 });
  await vi.waitFor(() => expect(purse.textContent).toBe('70'));
  await close('notification', '50');
  await vi.waitFor(() => expect(purse.textContent).toBe('120'));
});

test('several new levels are announced in order, and never to the next player', async () => {
  requests();
  const known: (() => void)[] = [];
  vi.spyOn(theItem, 'all').mockImplementation((_, success) => known.push(() => success([])));
  fyn.user = {};
  showLevelUp({ numTrophiesCompleted: 2, newCreditLevelRewards: { levels: 2, bbs: 50 } });
  showLevelUp({ numTrophiesCompleted: 3 });
  // Answers level 3 before level 2. The order must still hold, because each level waits for the
  // dialogs of the previous one.
  for (const tell of known.reverse()) tell();
  await close('levelUp', 'level 2');
  await close('notification', '50');
  await close('levelUp', 'level 3');

  showLevelUp({ numTrophiesCompleted: 4, newCreditLevelRewards: { levels: 4, bbs: 50 } });
  showLevelUp({ numTrophiesCompleted: 5 });
  // The list still contains the two earlier callbacks. Calling them again changes nothing, since
  // their promises are already settled, and emptying it makes known[0] the lookup for level 6
  // below.
  for (const tell of known.splice(0)) tell();
  await vi.waitFor(() => expect(document.body.textContent).toContain('level 4'));
  // The player changes while level 4 is open, so its reward and all of level 5 must be skipped. If
  // level 5 did appear, nobody would close it and level 6 would never be shown.
  theUser.set({ userId: 'moss' });
  await close('levelUp', 'level 4');
  showLevelUp({ numTrophiesCompleted: 6 });
  known[0]?.();
  await close('levelUp', 'level 6');
});
