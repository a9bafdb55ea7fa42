/*
 * Checks the bubble that announces a team invitation, by delivering three of them around two moves
 * aside. The first arrives while the screen is in view, so `deliver` returns true and no bubble
 * appears; the second arrives while it is aside and shows one.
 */
import { expect, test } from 'vitest';
import { requests } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { deliver } from '../models/gameEvents.ts';
import { teamAside } from './teamActions.ts';
import { showTeam } from './teamView.ts';
import '../texts.ts';

test('while it is moved aside, the team screen leaves messages to the menu and alerts the player to only one invitation', () => {
  const place = stage(390, 600);
  place.id = 'main';
  new User();
  requests();
  showTeam();
  const invite = (userId: string): boolean =>
    deliver('teamInvitation', {
      msgId: userId,
      userId,
      created: 0,
      system: { guildId: 'owls', guildName: 'Owls' },
    });
  const alert = (): HTMLElement | null => place.querySelector('.teamAlert');
  expect([invite('moss'), alert()]).toEqual([true, null]);
  teamAside.publish(true);
  expect([invite('reed'), alert()?.textContent]).toEqual([false, 'A team would like to have you!']);
  const bubble = alert();
  if (bubble) press(bubble);
  // Pressing the bubble publishes false to `teamAside`, which also takes the class `aside` off the
  // screen.
  expect([alert(), place.querySelector('.aside')]).toEqual([null, null]);
  teamAside.publish(true);
  invite('fern');
  // The screen is aside again, but its `alerted` flag stays set after the first bubble.
  expect(alert()).toBe(null);
});
