/*
 * Checks portraits by the pixels and events they produce. Each photo is a single plain colour, so
 * reading one pixel near the top and one near the bottom tells which picture was drawn and whether
 * the lower band covers it. The player "me" is the user, and "foe" is blocked.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { resources } from '../../../platform/images.ts';
import { theAlbums } from '../../../vod/caches/people.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import { theBlocks } from '../../models/blocks.ts';
import { fyn_portrait, portraitOf, showPortraits } from './portrait.ts';
import '../../texts.ts';

/**
 * The SVG is encoded because characters such as "<", quotes and spaces are not valid as they stand
 * in a URL.
 */
const plain = (colour: string): string =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path fill="${colour}" d="M0 0h9v9H0z"/></svg>`)}`;

/** Returns the colours near the upper and the lower edge. */
const colours = ({ g, photoSize }: fyn_portrait): string[] =>
  [1, photoSize - 2].map((y) => String(g?.getImageData(1, y, 1, 1).data.slice(0, 3)));

// Red stands for the user's own photo and blue for the blocked picture, so the two cannot be
// confused in the results.
beforeEach(() => {
  vi.restoreAllMocks();
  new User().photoUrl = plain('red');
  vi.spyOn(theUser, 'userId', 'get').mockReturnValue('me');
  vi.spyOn(theBlocks, 'get').mockImplementation((success) => success({ foe: 1 }));
  resources.images.BlockedProfilePic = plain('blue');
  for (const userId of ['me', 'foe']) theDisplays.set(userId, { display: userId, pic: 1, photoId: '1' });
});

function portrait(userId: string): fyn_portrait {
  const canvas = make('canvas');
  stage(80, 80, canvas);
  return fyn_portrait.on(canvas, { userId });
}

test("the player's own new photo is marked until it is approved", async () => {
  theAlbums.add('me', [{ pid: '1', pending: 1 }]);
  const face = portrait('me');
  // The band is black at half opacity over the lower quarter, which turns red 255 into 127 there
  // and leaves the top unchanged.
  await vi.waitFor(() => expect(colours(face)).toEqual(['255,0,0', '127,0,0']));
  theAlbums.add('me', [{ pid: '1', pending: 0 }]);
  // The event makes the portrait look the player up and draw again, this time with the album entry
  // no longer pending.
  raise(window, 'fyn.player', 'me');
  await vi.waitFor(() => expect(colours(face)).toEqual(['255,0,0', '255,0,0']));
});

test('the photo of a blocked player is hidden', async () => {
  const face = portrait('foe');
  await vi.waitFor(() => expect(colours(face)).toEqual(['0,0,255', '0,0,255']));
  expect(face.element.ariaLabel).toBe('Blocked farmer');
});

test('a long press on a portrait opens the farm, and a tap does not reach the element behind it', () => {
  const place = make('div', '', portraitOf('foe'));
  stage(80, 80, place);
  showPortraits(place);
  // The second call must skip portraits that already have a widget. Otherwise the button would get
  // its tap and hold handlers twice.
  showPortraits(place);
  const behind = vi.fn();
  place.addEventListener('gc.drag.click', behind);
  const [button] = place.querySelectorAll<HTMLElement>('.player');
  if (!button) return expect.fail('There is no portrait.');
  press(button);
  expect(behind).not.toHaveBeenCalled();
  const hold = { x: 0, y: 0, handled: false };
  // The hold handler is expected to change this object: `handled` starts as false and must be true
  // afterwards.
  raise(button, 'gc.drag.hold', hold as never);
  expect([location.hash, hold.handled]).toEqual(['#/user/foe', true]);
  location.hash = '';
});
