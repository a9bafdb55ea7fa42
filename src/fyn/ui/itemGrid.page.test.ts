import { expect, test, vi } from 'vitest';
import { make } from '../../platform/dom.ts';
import { stage } from '../../widgets/testing.ts';
import { fyn_store } from './itemGrid.ts';

test('a player who flings the list always at its end still sees all of it', async () => {
  const choices = Array.from({ length: 400 }, (_, itemId) => ({
    itemId,
    itemDisplayName: `Corn ${itemId}`,
    itemImgUrl: '',
  }));
  const grid = fyn_store.on(make('div'), { choices, empty: '' });
  grid.element.style.cssText = 'height: 200px; overflow: auto';
  stage().append(grid.element);
  await vi.waitFor(
    () => {
      grid.element.scrollTop = grid.element.scrollHeight;
      expect(grid.element.querySelectorAll('.storeButton')).toHaveLength(choices.length);
    },
    { interval: 5, timeout: 20_000 },
  );
});
