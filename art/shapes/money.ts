/*
 * Draws the currencies as SVG strings, once, when the module loads. Each picture is a list of
 * shapes joined from back to front, so a later shape covers an earlier one. The credit, the
 * handful, the bag and the chest reuse one gem at different scales, and both coins share one frame
 * and one ear of wheat. The finished strings go into a record that thing.ts merges with others and
 * searches by key.
 */
import { circle, faded, group, line, oval, path, rect } from '../svg.ts';
import { barnShape } from './places.ts';

/** The currencies of the game. Each fills a square of 100. */

function note(): string {
  // The note is 84 wide and starts at the origin, so it does not fill the square until the table
  // below places it. At scale 0.24 the barn takes 24 units from x 30 to 54, which centres it on
  // the circle at 42.
  return [
    rect(0, 5, 84, 46, '#1f5c2b', 8),
    faded((fill) => rect(0, 0, 84, 46, fill, 8), '#7fd45e', '#46a83f'),
    rect(5, 5, 74, 36, 'none', 5, 'stroke="#d8f5b8" stroke-width="2.5"'),
    circle(42, 23, 15.5, '#f4fbe2'),
    group(barnShape, 30, 11, 0.24),
    circle(13, 23, 4, '#d8f5b8') + circle(71, 23, 4, '#d8f5b8'),
  ].join('');
}

/**
 * The edge disc lies 5 units below the face and shows as the thickness of the coin. The inner disc
 * is 1 smaller than the dark one and 1.5 lower, so a dark crescent stays visible at the top only,
 * and its two colours are swapped to make it look sunken.
 */
const coin = (inside: string, [light, face, dark, edge]: [string, string, string, string]): string =>
  [
    circle(50, 54, 43, edge),
    faded((fill) => circle(50, 49, 43, fill), light, face),
    circle(50, 49, 34, dark),
    faded((fill) => circle(50, 50.5, 33, fill), face, light),
    inside,
    path('M22 36q8-16 24-19', 'none', 'stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".75"'),
  ].join('');

/**
 * The order is light, face, dark, edge, as coin unpacks it. Without the tuple type this would be a
 * plain string[], which coin does not accept.
 */
const GOLD: [string, string, string, string] = ['#ffe27a', '#fdbb2b', '#d98a05', '#a85f05'];
const SILVER: [string, string, string, string] = ['#f4f7f9', '#c3cdd4', '#8d9aa3', '#65727b'];

/**
 * The pairs of grains sit at y 40, 50 and 60, mirrored around x 50. Each rotation repeats the
 * centre of its own grain, so the grain tilts in place instead of swinging around the origin.
 */
const wheat = (fill: string): string =>
  [
    line('M50 74V38', fill, 6),
    ...[0, 1, 2].flatMap((i) => [
      oval(41, 40 + i * 10, 6, 9, fill, `transform="rotate(-32 41 ${40 + i * 10})"`),
      oval(59, 40 + i * 10, 6, 9, fill, `transform="rotate(32 59 ${40 + i * 10})"`),
    ]),
    oval(50, 31, 5.5, 9, fill),
  ].join('');

const gem = [
  path('M26 16h48l22 26-46 48L4 42z', '#3a1d78'),
  path('M28 14h44l22 24-44 46L6 38z', '#9a5cf0'),
  path('M28 14h22l-16 24H6z', '#c9a2ff'),
  path('M72 14H50l16 24h28z', '#b684fb'),
  path('M50 14 66 38H34z', '#e6d3ff'),
  path('M6 38h28l16 46z', '#8344e0'),
  path('M94 38H66L50 84z', '#6a2fc4'),
].join('');

const gems = (...places: [x: number, y: number, scale: number, turn: number][]): string =>
  places.map(([x, y, scale, turn]) => group(gem, x, y, scale, turn)).join('');

const ground = oval(50, 92, 42, 6, '#43301d', 'opacity=".2"');

const handful = [ground, gems([28, 16, 0.46, 0], [2, 50, 0.5, -10], [50, 42, 0.5, 12])].join('');

/** An open bag that is completely full. */
const bag = [
  ground,
  oval(50, 30, 25, 7, '#8a5a2c'),
  gems([20, 12, 0.34, -16], [50, 6, 0.36, 14], [34, 0, 0.36, 0]),
  path('M26 36q-24 22-20 42 3 14 20 14h48q17 0 20-14 4-20-20-42z', '#a8703a'),
  faded(
    (fill) => path('M28 34q-22 22-18 40 3 13 18 13h44q15 0 18-13 4-18-18-40z', fill),
    '#e6b877',
    '#cf9550',
  ),
  path('M24 28q26 12 52 0l-4 14q-22 8-44 0z', '#cf9550'),
  path('M26 38q24 8 48 0v7q-24 8-48 0z', '#c8392f'),
  gems([33, 50, 0.34, 0]),
].join('');

/** A chest with its lid open. */
const chest = [
  ground,
  path('M8 36Q8 8 30 8h40q22 0 22 28v14H8z', '#663d1b'),
  path('M14 38q0-22 18-22h36q18 0 18 22v12H14z', '#43280f'),
  gems([8, 20, 0.38, -14], [56, 20, 0.38, 14], [30, 10, 0.42, 0], [22, 28, 0.34, 8], [46, 28, 0.34, -8]),
  rect(6, 46, 88, 46, '#663d1b', 8),
  faded((fill) => rect(9, 48, 82, 38, fill, 6), '#b57a42', '#96602f'),
  rect(6, 46, 88, 8, '#ffc83a', 4),
  rect(18, 46, 9, 46, '#d98a05') + rect(73, 46, 9, 46, '#d98a05'),
  rect(40, 50, 20, 20, '#d98a05', 5) + rect(42, 50, 16, 17, '#ffc83a', 4) + circle(50, 57, 3.5, '#663d1b'),
].join('');

export const money: Record<string, string> = {
  'credit-handful': handful,
  'credit-bag': bag,
  'credit-chest': chest,
  barnbuck: group(note(), 13, 24, 0.94, -14) + group(note(), 4, 42, 0.98, -4),
  cropcoin: coin(wheat('#a85f05'), GOLD),
  silver: coin(wheat('#65727b'), SILVER),
  credit: gem,
};
