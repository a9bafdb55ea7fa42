/*
 * Draws the symbols for actions and states as SVG strings when the module loads. Outlines are kept
 * as path data without colour or width, so one outline can serve several signs, either on a round
 * button or standing free with a darker stroke below it. The finished strings go into one record,
 * which thing.ts merges with others.
 */
import { line, oval, path } from '../svg.ts';
import { BLUE, crossLines, GREEN, knob, RED, SUN, WOOD } from './buttons.ts';

/** Symbols, with or without a round button. Each fills a square of 100. */

const SIZE = 100;
const white = (d: string, width = 13): string => line(d, '#ffffff', width);

const TICK = 'M29 52 43 67 71 36';
const PLUS = 'M50 27v46M27 50h46';
const UP = 'M50 74V30M30 48 50 28 70 48';
/**
 * The two arcs are each other's half-turn around the centre, and so are the tips below. Move one
 * end and its partner at 100 minus x, 100 minus y has to move too.
 */
const CYCLE = 'M70 40A24 24 0 0 0 28 42M30 60A24 24 0 0 0 72 58';
/**
 * The tips are filled, while the arcs are stroked. They are therefore drawn separately and need
 * the same colour as the arcs.
 */
const CYCLE_TIPS = 'M74 26v17H57zM26 74V57h17z';
const SWAP = 'M30 38h40M60 26 72 38 60 50M70 62H30M40 50 28 62 40 74';
/**
 * Reaches from 12 to 88, wider than SWAP, because no button surrounds it.
 */
const SWAP_WIDE = 'M12 32h72M68 14 86 32 68 50M88 68H16M32 50 14 68 32 86';
/**
 * The final stroke of 0.1 is the dot of the question mark. It shows only with round line ends,
 * which swell it to the full line width.
 */
const ASKING = 'M36 40q0-16 15-16t15 14q0 9-10 13-6 3-6 10M50 76v.1';
const CALLING = 'M50 24v30M50 74v.1';
const TELLING = 'M50 46v30M50 26v.1';

/** Draws a stroke with a darker one below it. */
const thick = (d: string, fill: string, shade: string, width: number): string =>
  line(d, shade, width, 'transform="translate(0 6)"') + line(d, fill, width);

/**
 * The signs here and away have no symbol, so only their colour tells them apart. The target goes
 * from the largest disc to the smallest, because each one covers the middle of the one before.
 */
export const signs: Record<string, string> = {
  plus: knob(GREEN, white(PLUS), SIZE),
  done: knob(GREEN, white(TICK), SIZE),
  no: knob(RED, white(crossLines(SIZE)), SIZE),
  up: knob(BLUE, white(UP, 12), SIZE),
  cycle: knob(BLUE, white(CYCLE, 10) + path(CYCLE_TIPS, '#ffffff'), SIZE),
  swap: knob(BLUE, white(SWAP, 9), SIZE),
  asking: knob(SUN, line(ASKING, '#6b3d07', 12), SIZE),
  calling: knob(RED, white(CALLING, 14), SIZE),
  telling: knob(BLUE, white(TELLING, 14), SIZE),
  here: knob(GREEN, '', SIZE),
  away: knob({ top: '#d9d2c4', face: '#b9b2a5', edge: '#877f71' }, '', SIZE),
  go: knob(GREEN, white('M28 50h42M52 30 72 50 52 70', 12), SIZE),
  'cycle-ice': knob(
    { top: '#e6f5fb', face: '#8fc4da', edge: '#4a7a92' },
    line(CYCLE, '#2f6c8a', 10) + path(CYCLE_TIPS, '#2f6c8a'),
    SIZE,
  ),
  'cycle-frost': thick(CYCLE, '#5aa0c0', '#2f6c8a', 10) + path(CYCLE_TIPS, '#5aa0c0'),
  'swap-arrows': thick(SWAP_WIDE, '#f58a2a', '#8a4512', 14),
  'telling-wood': knob(WOOD, white(TELLING, 14), SIZE),
  tick: thick('M20 52 42 74 82 28', '#5db32f', '#2b6114', 19),
  cross: thick(crossLines(SIZE, 0.28), '#ef5b45', '#96231b', 19),
  'cycle-wood': thick(CYCLE, '#96602f', '#663d1b', 10) + path(CYCLE_TIPS, '#96602f'),
  target: [44, 31, 18, 7].map((r, i) => oval(50, 50, r, r, i % 2 ? '#ffffff' : '#ef5b45')).join(''),
};
