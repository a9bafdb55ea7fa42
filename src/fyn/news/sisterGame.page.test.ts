import { expect, test } from 'vitest';
import { pause, stage } from '../../widgets/testing.ts';
import { opening } from '../ui/screen/opening.ts';
import { showSisterGame } from './sisterGame.ts';

test('the other game introduces itself only where nothing that the player has tapped is on its way', async () => {
  stage();
  localStorage.removeItem('mewheistAd');
  const isShown = (): boolean => Boolean(document.getElementById('mewheistAd'));
  const answered = opening()(() => {});
  await pause(20);
  showSisterGame();
  expect(isShown()).toBe(false);
  answered();
  showSisterGame();
  expect(isShown()).toBe(true);
});
