/*
 * Tests when showSisterGame displays its ad, with a fake clock and synthetic pointer events on the
 * window. Each test starts on a farm, then moves the clock by whole seconds and looks for the ad
 * by its id.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { raise } from '../../platform/events.ts';
import { stage } from '../../widgets/testing.ts';
import { fyn } from '../fyn.ts';
import { opening } from '../ui/screen/opening.ts';
import { showSisterGame } from './sisterGame.ts';

const farm = { userId: 'fern', refresh: () => {} };
const isShown = (): boolean => Boolean(document.getElementById('mewheistAd'));
const seconds = (count: number): Promise<unknown> => vi.advanceTimersByTimeAsync(count * 1000);
const input = (type: string): boolean =>
  window.dispatchEvent(new PointerEvent(type, { buttons: type === 'pointerdown' ? 1 : 0 }));

beforeEach(() => {
  vi.useFakeTimers();
  stage();
  // Showing the ad stores an expiry one day ahead, which would silence it in the next test.
  localStorage.removeItem('mewheistAd');
  fyn.currentFarm = farm;
  // The fake clock starts at 0 in each test, so the last input of the previous test would be in the future.
  input('pointerup');
});
afterEach(() => void vi.useRealTimers());

test('the ad for the sister game waits until no dialog is about to open and the player stops tapping', async () => {
  const answered = opening()(() => {});
  showSisterGame();
  await seconds(5);
  answered();
  // The gaps of 1 second are shorter than the required pause of 2 seconds, so they don't add up to
  // one.
  for (let taps = 0; taps < 5; taps++) {
    input('pointerdown');
    input('pointerup');
    await seconds(1);
  }
  // A pointer that stays down counts as activity, even for 4 seconds without an event.
  input('pointerdown');
  await seconds(4);
  expect(isShown()).toBe(false);
  input('pointerup');
  await seconds(3);
  expect(isShown()).toBe(true);
});

test('the ad also reaches players who start on another screen and never rest the mouse', async () => {
  fyn.currentFarm = undefined;
  showSisterGame();
  await seconds(5);
  expect(isShown()).toBe(false);
  fyn.currentFarm = farm;
  raise(window, 'fyn.farmDrawn', 'fern');
  // These moves have no button pressed, so they must not restart the pause.
  for (let moves = 0; moves < 5; moves++) {
    await seconds(1);
    input('pointermove');
  }
  expect(isShown()).toBe(true);
});
