/*
 * Builds the SVG markup of the farm buildings once, while the module loads, and exports it by name
 * in `buildings`. Workshops and glasshouses come from functions that take only colours and a
 * detail or two, while the barns reuse the imported `barnShape`, recoloured, scaled or stacked.
 * Each fragment is a plain string joined from layers, and what comes later in it is painted over
 * what came before. The helpers are constants that run during loading, so they must stand above
 * the table that calls them.
 */
import { recoloured } from '../palette.ts';
import { circle, emoji, faded, group, line, oval, path, rect } from '../svg.ts';
import { barnShape } from './places.ts';

/** Buildings that players can have on their farms. Each fills a square of 100 and stands on its lower edge. */

const shade = oval(50, 94, 46, 5, '#2b3a14', 'opacity=".3"');

interface House {
  roof: [light: string, face: string, dark: string];
  /**
   * `dark` is the side wall. It is drawn 72 wide beneath a front 60 wide, which leaves a strip of
   * 12 on the right. It also frames the window.
   */
  wall: [face: string, dark: string];
  /**
   * Name of an emoji. At size 26 and position 37, 20 its middle is 50, 33, which is the centre of
   * the round signboard.
   */
  sign: string;
}

/** Draws a workshop with a chimney. The sign over its door shows what it produces. */
const workshop = ({ roof: [light, face, dark], wall: [front, side], sign }: House): string =>
  [
    shade,
    rect(66, 10, 14, 30, '#8e4a32', 2) + rect(63, 6, 20, 8, '#b5654a', 3),
    rect(14, 42, 72, 51, side, 4) + rect(14, 42, 60, 51, front, 4),
    path('M4 48 22 18q2-4 7-4h42q5 0 7 4l18 30q2 6-5 6H9q-7 0-5-6z', dark),
    faded((fill) => path('M6 44 23 17q2-3 6-3h42q4 0 6 3l17 27q2 5-4 5H10q-6 0-4-5z', fill), light, face),
    rect(20, 62, 17, 17, '#8fd3f0', 3, `stroke="${side}" stroke-width="3"`),
    path('M50 93V72q0-10 11-10t11 10v21z', '#7a4a26') + circle(67, 80, 1.8, '#ffc83a'),
    circle(50, 33, 18, '#fffaf0', `stroke="${dark}" stroke-width="3"`),
    emoji(sign, { x: 37, y: 20, size: 26 }),
  ].join('');

/**
 * Colours of `barnShape` and their replacements. The keys are the same as in `TIMBER`, so a colour
 * added to one table probably belongs in the other too.
 */
const STONE = {
  '#d8483a': '#cfc4b0',
  '#b3352a': '#a89c86',
  '#5a7382': '#8a5038',
  '#7c98a8': '#b3704f',
  '#8e261d': '#6b4320',
  '#7d1c15': '#6b6056',
  '#5f2a17': '#4b3018',
};
/**
 * Both `#7d1c15` and `#5f2a17` become `#5f3a1a` here, so those two tones can't be told apart
 * afterwards. `STONE` keeps them distinct.
 */
const TIMBER = {
  '#d8483a': '#d09a58',
  '#b3352a': '#a9713d',
  '#5a7382': '#4f8a36',
  '#7c98a8': '#7cc04e',
  '#8e261d': '#7a4a26',
  '#7d1c15': '#5f3a1a',
  '#5f2a17': '#5f3a1a',
};

/**
 * The bars are painted after the flowers and the butterfly, so that these appear to be behind
 * glass. `top` comes last and lies over the roof; without it nothing is added.
 */
const glasshouse = (frame: string, dark: string, top = ''): string =>
  [
    shade,
    path('M10 92V48Q10 14 50 14t40 34v44z', dark),
    path('M14 88V48q0-30 36-30t36 30v40z', '#cdeefa'),
    emoji('tulip', { x: 18, y: 54, size: 32 }) +
      emoji('sunflower', { x: 50, y: 50, size: 36 }) +
      emoji('butterfly', { x: 36, y: 27, size: 27, rotate: -14 }),
    line('M14 88V48q0-30 36-30t36 30v40M14 50h72M38 20v30M62 20v30', frame, 4.5),
    path('M20 46q2-16 16-22v10q-8 4-8 12z', '#ffffff', 'opacity=".7"'),
    rect(7, 86, 86, 8, dark, 3) + rect(7, 84, 86, 7, frame, 3),
    top,
  ].join('');

/**
 * Painted from back to front: pole, straw, shirt, head, hat. The brim has to follow the head,
 * whose upper part it covers.
 */
const scarecrow = [
  shade,
  rect(46, 40, 8, 54, '#8a5a2c', 3) + rect(8, 45, 84, 7, '#a9713d', 3),
  line('M9 44l-6-6M9 48H1M9 52l-6 6M91 44l6-6M91 48h8M91 52l6 6', '#f6c94f', 4),
  path('M22 42h56v14H68l2 26H30l2-26H22z', '#3f74b8') + path('M50 42h28v14H68l2 26H50z', '#2f5c98'),
  rect(36, 62, 12, 11, '#ffc83a', 2, 'transform="rotate(-8 42 67)"'),
  path('M32 82l4 8 5-8 5 8 5-8 5 8 5-8 5 8 4-8z', '#f6c94f'),
  circle(50, 27, 17, '#e9c184'),
  circle(44, 27, 2.6, '#33261d') + circle(56, 27, 2.6, '#33261d') + line('M43 34q7 6 14 0', '#33261d', 2.5),
  oval(50, 16, 29, 6, '#b8801a') +
    path('M32 15Q34-2 50 0t18 15q-18 6-36 0z', '#f0b93a') +
    path('M33 10q17 6 34 0l1 5q-18 6-36 0z', '#c23d2c'),
].join('');

/** The closed hut of a farm hand who is not available yet. */
const shut = [
  rect(18, 40, 64, 53, '#a9713d', 4) + line('M34 42v50M50 42v50M66 42v50', '#7a4a26', 2.5),
  path('M8 46 44 14q6-5 12 0l36 32q3 6-4 6H12q-7 0-4-6z', '#2b6114') +
    path('M9 42 44 12q6-5 12 0l35 30q2 5-4 5H13q-6 0-4-5z', '#5fae3a'),
  path('M36 93V66q0-12 14-12t14 12v27z', '#5f3a1a'),
  emoji('locked', { x: 34, y: 56, size: 32 }),
].join('');

/**
 * A barn scaled by 0.8 is 80 wide, so an offset of 10 centres it. In `barn-space3` the small barn
 * comes first because the large one stands in front of it.
 */
export const buildings: Record<string, string> = {
  bakery: workshop({
    roof: ['#ff8f6b', '#e0503f', '#96231b'],
    wall: ['#fff1d6', '#dfc79a'],
    sign: 'croissant',
  }),
  'pie-hut': workshop({ roof: ['#b78ae0', '#8a5cc0', '#54338a'], wall: ['#ffe9c4', '#d9b886'], sign: 'pie' }),
  'red-barn': shade + barnShape,
  'stone-barn': shade + recoloured(barnShape, STONE),
  'small-barn': shade + group(recoloured(barnShape, TIMBER), 10, 18, 0.8),
  'barn-space1': emoji('ladder', { x: 52, y: 10, size: 50 }) + group(barnShape, 0, 20, 0.8),
  'barn-space2':
    group(barnShape, 12, 0, 0.78) +
    rect(14, 66, 74, 28, '#b3352a', 3) +
    rect(40, 72, 22, 22, '#8e261d') +
    line('M41 73h20v20H41zM41 73l20 20M61 73 41 93', '#fff4df', 3),
  'barn-space3': shade + group(barnShape, 44, 36, 0.6) + group(barnShape, 0, 14, 0.85),
  'barn-space4': [
    shade,
    rect(10, 62, 80, 32, '#8f8576', 6),
    rect(10, 58, 80, 30, '#b9ae9a', 6),
    path('M22 84V56q0-34 28-34t28 34v28z', '#5f3a1a'),
    path('M27 84V56q0-29 23-29t23 29v28z', '#b57a42'),
    line('M50 28v56M38 31v53M62 31v53', '#7a4a26', 3),
    circle(56, 60, 3.5, '#ffc83a'),
  ].join(''),
  sanctuary: glasshouse('#fffaf0', '#8fae7c'),
  'grand-sanctuary': glasshouse('#ffd257', '#a9690a'),
  'royal-sanctuary': glasshouse('#c59be6', '#54338a', emoji('crown', { x: 34, y: -6, size: 32 })),
  scarecrow,
  'shut-hut': shut,
};
