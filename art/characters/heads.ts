/*
 * Draws animal heads as SVG strings, from back to front: ears or horns, the shaded skull,
 * markings, and then the face. The mood reaches only the functions for eyes and mouth, so fur and
 * markings stay the same in each mood. Coordinates are relative to the point between the eyes, and
 * the caller places the head on a body.
 */
import { circle, oval, path } from '../svg.ts';
import { cheeks, eyes, type Mood, mouth } from './faces.ts';

/** Draws a shape twice, the lighter one slightly above the darker one, as if it were lit from above. */
const lit = (d: string, fill: string, shade: string, lift = 9): string =>
  `${path(d, shade)}<g transform="translate(0 ${-lift / 2}) scale(1 ${1 - lift / 160})">${path(d, fill)}</g>`;

/**
 * The raccoon and the fox share this outline. The pale lower face of the fox repeats its curve
 * from (112, 36) to (-112, 36), so a change to the jaw has to be made there as well.
 */
const HEAD =
  'M0-88c60 0 98 36 96 86 0 16 6 28 16 38-18 34-60 48-112 48s-94-14-112-48c10-10 16-22 16-38 -2-50 36-86 96-86z';
/**
 * Reaches from y = 10 to y = 37, which leaves room for the mouths that start at 42 and 44.
 */
const NOSE = 'M0 10c12 0 19 4 19 11 0 8-11 16-19 16s-19-8-19-16c0-7 7-11 19-11z';

/**
 * The dark patches are written out once for each side with the signs of x swapped, so they must be
 * changed in pairs. They come before the eyes, which would otherwise be covered.
 */
export function raccoon(mood: Mood): string {
  return [
    ear(-1, '#8a8f99', '#4c4f59'),
    ear(1, '#8a8f99', '#4c4f59'),
    lit(HEAD, '#9fa4ae', '#7d828d'),
    path(
      'M0-58c40-6 84 10 92 46 6 24-2 44-26 46-30 2-40-20-66-20s-36 22-66 20c-24-2-32-22-26-46 8-36 52-52 92-46z',
      '#eef0f2',
    ),
    path('M18-14c14-24 62-22 72 10 8 26-10 42-32 36-20-6-30-8-40-16-8-8-8-18 0-30z', '#4c4f59'),
    path('M-18-14c-14-24-62-22-72 10-8 26 10 42 32 36 20-6 30-8 40-16 8-8 8-18 0-30z', '#4c4f59'),
    oval(0, 40, 46, 36, '#eef0f2'),
    eyes(mood, 46),
    cheeks(74, 44),
    mouth(mood, 44),
    path(NOSE, '#2b1d16') + oval(-5, 16, 5, 3, '#fff', 'opacity=".6"'),
  ].join('');
}

/**
 * The mouth is 19 wide to each side instead of the usual 22, which suits the narrower muzzle.
 */
export function fox(mood: Mood): string {
  return [
    point(-1, '#f47b20', '#3b2a25'),
    point(1, '#f47b20', '#3b2a25'),
    lit(HEAD, '#ff9136', '#dd6a17'),
    path(
      'M-112 36c18-8 44-30 66-22 18 6 30 10 46 10s28-4 46-10c22-8 48 14 66 22-18 34-60 48-112 48s-94-14-112-48z',
      '#fff1dc',
    ),
    eyes(mood, 44),
    cheeks(72, 34),
    mouth(mood, 42, 19),
    path(NOSE, '#2b1d16') + oval(-5, 16, 5, 3, '#fff', 'opacity=".6"'),
  ].join('');
}

export function cow(mood: Mood): string {
  // Horn and ear are drawn for the right side, and a scale of -1 mirrors them. They come before
  // the skull, which hides their roots.
  const side = (x: number): string =>
    `<g transform="scale(${x} 1)">${path('M40-72c-6-26 6-46 26-50 8 20 6 40-2 60z', '#f3d592') + path('M56-110q6-10 10-12 8 20 6 40 -10-8-16-28z', '#fff3cf')}${path('M84-40c14-26 44-34 62-22 2 24-26 46-56 44z', '#4a3a36')}${path('M94-38c12-14 28-20 40-14 0 14-18 26-36 26z', '#ffb3a4')}</g>`;
  // The tuft of hair follows the eyes in the list, so that it lies in front of them where they
  // meet.
  return [
    side(-1),
    side(1),
    lit('M0-92c56 0 90 30 90 78 0 60-30 98-90 98s-90-38-90-98c0-48 34-78 90-78z', '#fffaf0', '#e2d3c0'),
    path('M20-90c44 4 70 32 70 74 0 16-2 28-6 40-34 4-56-14-58-44-2-26-12-44-6-70z', '#5a4640'),
    path('M-22-88c10 12 8 30-6 34-14 3-26-8-30-18 9-8 21-14 36-16z', '#5a4640'),
    oval(0, 48, 78, 44, '#f59a8a'),
    oval(0, 44, 78, 42, '#ffb8a8'),
    eyes(mood, 40),
    path('M-30-84c4-18 20-24 30-14 8-10 24-6 26 10-6 18-48 20-56 4z', '#5a4640'),
    oval(-28, 28, 8, 6, '#c65b52') + oval(28, 28, 8, 6, '#c65b52'),
    mouth(mood, 50, 24),
  ].join('');
}

/**
 * Circles look the same when mirrored, so changing the sign of x is enough here.
 */
const ear = (side: -1 | 1, fur: string, inside: string): string =>
  circle(side * 74, -66, 32, fur) + circle(side * 72, -60, 18, inside);

/**
 * These outlines are not symmetrical, so the left ear needs a mirrored group.
 */
const point = (side: -1 | 1, fur: string, tip: string): string =>
  `<g transform="scale(${side} 1)">${path('M30-76C40-120 66-142 84-140c16 22 18 66 8 100z', fur)}${path('M62-128q10-12 22-12 10 14 12 32-16-6-34-20z', tip)}${path('M52-74c4-20 14-34 26-40 6 16 6 38 0 56z', '#ffd9b0')}</g>`;
