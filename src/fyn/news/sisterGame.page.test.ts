import { afterEach, expect, test, vi } from 'vitest';
import { stage } from '../../widgets/testing.ts';
import { fyn } from '../fyn.ts';
import { opening } from '../ui/screen/opening.ts';
import { showSisterGame } from './sisterGame.ts';

afterEach(() => void vi.useRealTimers());

test('the ad for the sister game appears only when the player pauses and nothing is about to open', async () => {
  vi.useFakeTimers();
  stage();
  localStorage.removeItem('mewheistAd');
  fyn.currentFarm = { userId: 'fern', refresh: () => {} };
  const isShown = (): boolean => Boolean(document.getElementById('mewheistAd'));
  const answered = opening()(() => {});
  showSisterGame();
  await vi.advanceTimersByTimeAsync(5000);
  expect(isShown()).toBe(false);
  answered();
  showSisterGame();
  for (let touches = 0; touches < 5; touches++) {
    await vi.advanceTimersByTimeAsync(1000);
    window.dispatchEvent(new PointerEvent('pointermove'));
  }
  expect(isShown()).toBe(false);
  await vi.advanceTimersByTimeAsync(5000);
  expect(isShown()).toBe(true);
});
