import { colour, mixed } from '../palette.ts';
import { circle, type Drawing, draw, faded, line, oval, path, rect } from '../svg.ts';

/** Raised buttons. Wide ones consist of several slices (see gc_ibutton). */

const HEIGHT = 96;

export interface Paint {
  top: string;
  face: string;
  edge: string;
}

export const GREEN: Paint = { top: '#6fc13a', face: colour.leaf, edge: '#265411' };
export const BLUE: Paint = { top: '#58b9e6', face: '#2787b5', edge: '#16506f' };
export const RED: Paint = { top: '#ef6a58', face: '#c8392f', edge: '#7d1c15' };
export const WOOD: Paint = { top: '#bd844a', face: '#8f5a2a', edge: '#553114' };
export const SUN: Paint = { top: '#ffdc6e', face: '#fbb91f', edge: '#b06c05' };

/** The space above and below the face of a button. A pressed one is lower. */
const GAPS = { up: { above: 4, below: 13 }, down: { above: 11, below: 5 } };
type State = keyof typeof GAPS;

const face = (shape: (fill: string) => string, { top, face: low }: Paint, state: State = 'up'): string =>
  state === 'up' ? faded(shape, top, low) : faded(shape, low, low, top);
const gloss = (x: number, width: number, round = 7): string =>
  rect(x, 11, width, 13, '#ffffff', round, 'opacity=".32"');

/**
 * Draws a part of a button that matches those of the style sheets: a thin light edge above, a thick dark one below.
 * Like them, it only moves down when it is pressed.
 */
function block(x: number, width: number, round: number, { face: high, edge }: Paint): string {
  const above = 4;
  const below = 10;
  const shape = (fill: string): string => rect(x, above, width, HEIGHT - above - below, fill, round);
  return [
    rect(x, 0, width, HEIGHT, mixed(edge, '#000000', 0.22), round),
    rect(x, 0, width, HEIGHT - below, mixed(high, '#ffffff', 0.35), round),
    faded(shape, high, high, mixed(high, edge, 0.6)),
  ].join('');
}

/** Both ends in one picture. */
export const ends = (paint: Paint): Drawing => draw(HEIGHT, HEIGHT, block(0, HEIGHT, 21, paint));

export const middle = (paint: Paint): Drawing => draw(8, HEIGHT, block(-1, 10, 0, paint));

/** The left end of the back button, which has the shape of an arrow. */
export function backEnd(paint: Paint): Drawing {
  const { above, below } = GAPS.up;
  const half = (HEIGHT - below - above) / 2;
  const outline = `M56 0H52Q42 0 35 8L5 41q-6 7 0 14l30 33q7 8 17 8h4z`;
  const inner = (fill: string): string =>
    path(`M56 ${above}H53q-9 0-15 7L10 ${above + half - 5}q-5 5 0 10l28 ${half - 12}q6 7 15 7h3z`, fill);
  return draw(56, HEIGHT, path(outline, paint.edge) + face(inner, paint) + gloss(44, 14, 4));
}

export function backStart(paint: Paint): Drawing {
  const { above, below } = GAPS.up;
  const high = HEIGHT - above - below;
  const inner = (fill: string): string => path(`M0 ${above}h6q22 0 22 22v${high - 44}q0 22-22 22H0z`, fill);
  return draw(
    32,
    HEIGHT,
    path('M0 0h6q26 0 26 26v44q0 26-26 26H0z', paint.edge) + face(inner, paint) + gloss(-6, 16),
  );
}

export function backMiddle(paint: Paint): Drawing {
  const { above, below } = GAPS.up;
  const shape = (fill: string): string => rect(-1, above, 10, HEIGHT - above - below, fill);
  return draw(8, HEIGHT, rect(0, 0, 8, HEIGHT, paint.edge) + face(shape, paint) + gloss(-1, 10, 0));
}

/** Draws a round button with something on it. */
export function knob(paint: Paint, inside: string, size = HEIGHT, state: State = 'up'): string {
  const [middleOf, unit] = [size / 2, size / HEIGHT];
  const low = state === 'up' ? -3.5 * unit : 2 * unit;
  const disc = (fill: string): string => circle(middleOf, middleOf + low, 41 * unit, fill);
  return [
    circle(middleOf, middleOf, 47 * unit, paint.edge),
    face(disc, paint, state),
    state === 'up' ? oval(middleOf, 20 * unit, 22 * unit, 8 * unit, '#ffffff', 'opacity=".32"') : '',
    `<g transform="translate(0 ${low})">${inside}</g>`,
  ].join('');
}

/** Returns the lines of a cross. `share` is half its width, as a fraction of the size. */
export const crossLines = (size: number, share = 0.17): string => {
  const [near, far] = [size * (0.5 - share), size * (0.5 + share)];
  return `M${near} ${near}L${far} ${far}M${far} ${near}L${near} ${far}`;
};

export const closing = (paint: Paint = RED, state: State = 'up'): string =>
  knob(paint, line(crossLines(HEIGHT), '#ffffff', 13), HEIGHT, state);

/** Only the outline matters, because the game fills it with other colours. */
export const mould = (width: number, round: number): Drawing =>
  draw(width, HEIGHT, rect(0, 0, width, HEIGHT, colour.leaf, round));

/** A switch in both states, off and on, side by side. */
export function toggle(): Drawing {
  const one = (x: number, fill: string, shade: string, at: number): string =>
    [
      rect(x + 4, 4, 112, 64, shade, 32),
      rect(x + 7, 9, 106, 56, fill, 28),
      circle(x + at, 37, 27, 'rgb(0 0 0 / .25)'),
      circle(x + at, 34, 27, '#ffffff'),
    ].join('');
  return draw(240, 72, one(0, '#c9c0b0', '#9d9382', 36) + one(120, '#5db32f', colour.leafDark, 84));
}

/** Draws a wide button in one piece, with something on it. */
export function plate(
  width: number,
  height: number,
  paint: Paint,
  inside: string,
  state: State = 'up',
): Drawing {
  const { above, below } = GAPS[state];
  const round = height * 0.4;
  const shape = (fill: string): string => rect(4, above, width - 8, height - above - below, fill, round - 3);
  const shine = state === 'up' ? rect(round, 11, width - 2 * round, 12, '#ffffff', 6, 'opacity=".32"') : '';
  const lift = state === 'up' ? -4 : 3;
  return draw(
    width,
    height,
    `${rect(0, 0, width, height, paint.edge, round)}${face(shape, paint, state)}${shine}<g transform="translate(0 ${lift})">${inside}</g>`,
  );
}
