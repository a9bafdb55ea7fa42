/*
 * Builds five pictures of buildings and land as SVG strings when the module loads, painted from
 * back to front. The barn is split into a bare shape and a shadow, because banknotes and
 * landscapes reuse the shape alone. The colour codes matter beyond this module: seasonal.ts
 * repaints roofs by looking for certain codes, so a roof colour changed here has to change there
 * as well.
 */
import { circle, faded, line, oval, path, rect } from '../svg.ts';

/** Buildings; each fills a square of 100 and stands on its lower edge. */

/** A barn without its shadow, for use in other pictures. */
export const barnShape = [
  path('M14 92V44l14-22h44l14 22v48z', '#d8483a'),
  path('M72 22l14 22v48H70V32z', '#b3352a'),
  path('M15 53l17-30h36l17 30v7L67 30H33L15 60z', '#7d1c15', 'opacity=".3"'),
  path('M5 48 24 14q2-4 6-4h40q4 0 6 4l19 34q1 3-2 5l-5 2L68 22H32L12 55l-5-2q-3-2-2-5z', '#5a7382'),
  path('M24 14q2-4 6-4h40q4 0 6 4l2 4H22z', '#7c98a8'),
  rect(40, 30, 20, 16, '#5f2a17', 3),
  line('M41 31h18v14H41zM50 31v14', '#fff4df', 3.4),
  rect(32, 56, 36, 36, '#8e261d', 2),
  line('M33.5 57.5h33v33h-33zM34 58l32 32M66 58 34 90', '#fff4df', 4),
].join('');

/**
 * The shadow comes first and is centred at 93, just below the walls that end at 92, so that only
 * its rim shows around the foot of the barn.
 */
const barn = oval(50, 93, 48, 5, '#2b6114', 'opacity=".3"') + barnShape;

/**
 * Five stripes widen from 13.6 at the top to 17.6 at the bottom, which makes the awning lean
 * forward. The top edge runs from 16 to 84 and the bottom edge from 6 to 94. Stripe 1, for
 * example, goes from 29.6–43.2 down to 23.6–41.2.
 */
const awning = Array.from({ length: 5 }, (_, i) => {
  const x = 6 + i * 17.6;
  // Stripes 0, 2 and 4 are red, so both ends of the awning match.
  const fill = i % 2 ? '#fffaf0' : '#ef5b45';
  const shade = i % 2 ? '#e4d6be' : '#c23d2c';
  // The arc has a radius of 8.8, half the stripe's width, so each flap ends in a full half-round
  // and meets its neighbour without a gap.
  return (
    path(`M${16 + i * 13.6} 12h13.6L${x + 17.6} 38H${x}z`, fill) +
    path(`M${x} 38h17.6v4a8.8 9 0 0 1-17.6 0z`, shade)
  );
}).join('');

/**
 * The order gives the depth. The fruit comes before the counter, which hides its lower part from y
 * 64 on, and the awning comes after the posts and covers their tops. The last bar hides the upper
 * edge of the stripes at y 12.
 */
const stall = [
  oval(50, 94, 46, 5, '#2b6114', 'opacity=".3"'),
  rect(13, 40, 7, 52, '#7a4a26') + rect(80, 40, 7, 52, '#7a4a26'),
  rect(20, 40, 60, 30, '#5b3418', 0, 'opacity=".45"'),
  circle(32, 62, 8, '#ef5b45') +
    circle(46, 61, 9, '#ff9a2e') +
    circle(60, 62, 8, '#7fc63f') +
    circle(72, 63, 6.5, '#ffc83a'),
  circle(39, 56, 7, '#d8483a') + circle(54, 55, 7, '#5db32f'),
  rect(8, 64, 84, 9, '#d7a468', 3) + rect(8, 70, 84, 3, '#b07a42', 1),
  rect(13, 73, 74, 20, '#b57a42', 2),
  line('M31 74v18M50 74v18M69 74v18', '#8a5a2c', 2.5),
  awning,
  rect(14, 8, 72, 6, '#a83224', 3),
].join('');

/** The mascot's slot machine in a silo. */
const silo = [
  oval(50, 94, 34, 5, '#2b6114', 'opacity=".3"'),
  path('M20 34h60v54q0 5-5 5H25q-5 0-5-5z', '#e3e8ea'),
  path('M66 34h14v54q0 5-5 5h-9z', '#b9c4ca'),
  faded((fill) => path('M16 36Q18 6 50 6t34 30q0 3-3 3H19q-3 0-3-3z', fill), '#ff8570', '#d8483a'),
  circle(50, 6, 5, '#ffc83a'),
  rect(26, 46, 48, 26, '#663d1b', 6),
  ...[0, 1, 2].map((i) => rect(29.5 + i * 14.2, 50, 12.6, 18, '#fff9ea', 3)),
  circle(35.8, 59, 4.4, '#ef5b45') + circle(50, 59, 4.4, '#ffb21f') + circle(64.2, 59, 4.4, '#5db32f'),
  rect(32, 78, 36, 7, '#9aa7af', 3.5),
  line('M82 66h7V50', '#877f71', 5) + circle(89, 46, 6.5, '#ef5b45'),
].join('');

/** A ploughed field with seedlings. */
const field = [
  path('M10 46q40-12 80 0l8 40q-48 14-96 0z', '#5f3a1a'),
  path('M10 42q40-12 80 0l8 38q-48 14-96 0z', '#a9713d'),
  line('M24 46 14 78M42 41 38 82M60 41l4 41M77 46l11 32', '#7d4e26', 5),
  ...[
    [22, 62],
    [48, 58],
    [76, 62],
    [35, 80],
    [64, 80],
  ].map(
    ([x = 0, y = 0]) =>
      path(`M${x} ${y}q-1-9-11-12 0 10 11 12zM${x} ${y}q1-12 13-15 1 12-13 15z`, '#5db32f') +
      line(`M${x} ${y}v4`, '#3c8520', 3),
  ),
].join('');

/**
 * The soil is painted after the house and covers the foot of its walls at y 80. The five seedlings
 * follow last, 17 units apart, so they stand in front of the soil.
 */
const farm = [
  oval(50, 94, 48, 5, '#2b6114', 'opacity=".3"'),
  path('M62 44h6V20h-12v24z', '#b3352a'),
  path('M22 46h56v34H22z', '#fff1d6') + path('M62 46h16v34H62z', '#e8d2a6'),
  path('M12 48 46 16q4-4 8 0l34 32q2 4-3 5H15q-5-1-3-5z', '#4f9d35'),
  path('M12 48q-2 4 3 5h70q5-1 3-5l-2-2H14z', '#2b6114', 'opacity=".55"'),
  rect(30, 56, 13, 12, '#8fd3f0', 2, 'stroke="#b07a42" stroke-width="3"'),
  rect(52, 56, 14, 24, '#a3602a', 3) + circle(62, 69, 1.6, '#ffc83a'),
  path('M4 80q46-8 92 0l2 12q-48 8-96 0z', '#a9713d'),
  path('M2 88q48 8 96 0v4q-48 8-96 0z', '#6b4320'),
  ...[16, 33, 50, 67, 84].map((x) =>
    path(`M${x} 88q-1-10-10-12 0 10 10 12zM${x} 88q1-12 11-14 1 11-11 14z`, '#5db32f'),
  ),
].join('');

/**
 * The keys are also used by seasonal.ts, which falls back to an empty string for an unknown place.
 * A renamed key would therefore lose its building there without an error.
 */
export const places: Record<string, string> = { barn, stall, silo, field, farm };
