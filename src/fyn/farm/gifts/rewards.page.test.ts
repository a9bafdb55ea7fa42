import { expect, test, vi } from 'vitest';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn } from '../../fyn.ts';
import { type Item, theItem } from '../../models/items.ts';
import '../../texts.ts';
import { showSuperGiftRewards } from './rewards.ts';

test('a reward is offered once, and waits for a player who has left the farm', async () => {
  stage();
  const answers: ((items: Item[]) => void)[] = [];
  vi.spyOn(theItem, 'all').mockImplementation((_, success) => answers.push(success));
  const reward = { itemId: 7, itemDisplayName: 'Hay', itemImgUrl: '', itemStringKey: 'Hay' } as Item;
  const offered = (): number => {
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
  await ask();
  expect(offered()).toBe(1);
  fyn.currentFarm = undefined;
  showSuperGiftRewards(1, [7]);
  expect(answers).toHaveLength(0);
});
