/*
 * Checks how a portrait crops its picture, falls back to a default and ignores outdated answers.
 * The tests read single pixels from the canvas, with one-colour pictures standing for photos.
 * Profiles come from a prepared cache or, in the last test, from callbacks that are answered by
 * hand.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { make } from '../platform/dom.ts';
import { theDisplays } from '../vod/caches/profiles.ts';
import { User } from '../vod/user/user.ts';
import { pause, stage } from '../widgets/testing.ts';
import { cover, kp_portrait } from './portrait.ts';

/**
 * Twice as wide as high, so the picture must be cropped to cover a square.
 */
const plain = (colour: string): string =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"><path fill="${colour}" d="M0 0h20v10H0z"/></svg>`)}`;
const blank = (g: CanvasRenderingContext2D): void => {
  g.fillStyle = 'gray';
  g.fillRect(0, 0, 1000, 1000);
};
const gray = [128, 128, 128];

/** Returns the colour in the last corner, which is painted only if the picture fills the whole square. */
const corner = ({ g, photoSize }: kp_portrait): number[] => [
  ...(g?.getImageData(photoSize - 1, photoSize - 1, 1, 1).data.slice(0, 3) ?? []),
];

beforeEach(() => {
  stage();
  new User().avatarUrl = '{avatarId}.png';
  vi.spyOn(User.instance, 'nativePath').mockReturnValue('data:,nothing');
  theDisplays.reset().set('red', { pic: 1, photoId: 'red' }).set('nobody', {});
  User.instance.photoUrl = '{id}';
});

// Offsets are rounded down: a width of 181 leaves (90 - 181) / 2 = -45.5, which becomes -46. The
// shorter side always fits the square exactly, and small photos are enlarged.
test.each([
  [200, 100, {}, [-45, 0, 180, 90]],
  [100, 200, {}, [0, -45, 90, 180]],
  [45, 45, {}, [0, 0, 90, 90]],
  [181, 90, {}, [-46, 0, 181, 90]],
  [200, 100, { topleft: true }, [0, 0, 180, 90]],
  [200, 100, { bottomright: true }, [-90, 0, 180, 90]],
])('a photo of %i x %i covers a square of 90', (width, height, options, place) => {
  expect(cover(width, height, 90, options)).toEqual(place);
});

test('a portrait fills its place as soon as it has one, with or without a photo', async () => {
  // The placeholder goes in after encoding, which would otherwise escape its braces.
  User.instance.photoUrl = plain('red').replace('red', '{id}');
  const canvas = make('canvas');
  const face = kp_portrait.on(canvas, { userId: 'red', profile: blank });
  await vi.waitFor(() => expect(face.$photo).toBeInstanceOf(HTMLImageElement));
  // Only now does the canvas get a height, and the photo loaded earlier is drawn again at the new
  // size.
  stage(50, 50, canvas);
  await vi.waitFor(() => expect(corner(face)).toEqual([255, 0, 0]));
  expect(canvas.width).toBe(Math.round(50 * devicePixelRatio));
  face.setPlayer('nobody');
  expect(corner(face)).toEqual(gray);
  // The drawing function becomes $photo only once loading has failed; until then it is painted
  // while $photo is undefined.
  await vi.waitFor(() => expect(face.$photo).toBe(blank));
  expect(corner(face)).toEqual(gray);
});

test('if two photos are loading, the one requested last is shown', async () => {
  const canvas = make('canvas');
  stage(50, 50, canvas);
  const face = kp_portrait.on(canvas, { profile: blank });
  const found: ((profile: object) => void)[] = [];
  vi.spyOn(theDisplays, 'get').mockImplementation((_: unknown, take: unknown) => {
    found.push(take as (profile: object) => void);
  });
  face.setPlayer('slow');
  face.setPlayer('quick');
  User.instance.photoUrl = plain('lime');
  // Answers the second request first. The address is built when the profile arrives, so photoUrl
  // must be set before this call.
  found[1]?.({ pic: 1, photoId: 'quick' });
  await vi.waitFor(() => expect(corner(face)).toEqual([0, 255, 0]));
  User.instance.photoUrl = plain('red');
  found[0]?.({ pic: 1, photoId: 'slow' });
  // Leaves time for the outdated red photo to appear, if its answer were still accepted.
  await pause(100);
  expect(corner(face)).toEqual([0, 255, 0]);
});
