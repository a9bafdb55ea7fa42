import { colour } from '../palette.ts';
import {
  BLUE,
  backEnd,
  backMiddle,
  backStart,
  closing,
  crossLines,
  ends,
  GREEN,
  knob,
  middle,
  mould,
  RED,
  toggle,
  WOOD,
} from '../shapes/buttons.ts';
import { sunflower } from '../shapes/plants.ts';
import { thing } from '../shapes/thing.ts';
import { circle, type Drawing, draw, lettering, line, path, rect } from '../svg.ts';

/** Buttons, arrows, speech bubbles and other controls. */

const SIZE = 96;
const square = (body: string, size = SIZE): Drawing => draw(size, size, body);

const CHEVRON = 'M34 18 66 48 34 78';
const chevron = (stroke: string, shade: string, turn = 0): Drawing =>
  square(
    `<g transform="translate(0 5) rotate(${turn} 48 48)">${line(CHEVRON, shade, 19)}</g><g transform="rotate(${turn} 48 48)">${line(CHEVRON, stroke, 19)}</g>`,
  );
const next = (paint: typeof GREEN): Drawing => square(knob(paint, line('M40 28 60 48 40 68', '#ffffff', 13)));

const pairOf = (up: string, down: string): Drawing =>
  draw(SIZE * 2, SIZE, `${up}<g transform="translate(${SIZE} 0)">${down}</g>`);

/** Style sheets slice it 40 pixels from each edge. */
const bubble = draw(
  120,
  120,
  rect(2, 6, 116, 112, '#d9c391', 36) +
    rect(2, 2, 116, 112, '#fffdf5', 36) +
    rect(5, 5, 110, 106, 'none', 33, 'stroke="#f0e2bd" stroke-width="3"'),
);
const TAIL = 'M0 0h64C52 20 40 42 6 52 22 34 24 16 8 0z';
const tail = draw(64, 56, path(TAIL, '#d9c391', 'transform="translate(0 3)"') + path(TAIL, '#fffdf5'));
const BUBBLE_EDGE = '#d9c391';
const POINTER = 'M34 10h28q4 0 4 4v48h16q8 0 3 7L52 112q-4 5-8 0L11 69q-5-7 3-7h16V14q0-4 4-4z';

/** Returns an animation that rotates a drawing. */
export const turning = (body: string, size: number, steps = 12, turn = 360): Drawing => {
  const half = size / 2;
  const frames = Array.from(
    { length: steps },
    (_, i) => `<g transform="rotate(${(i * turn) / steps} ${half} ${half})">${body}</g>`,
  );
  return draw(size, size, ...frames);
};
/** After turning by one petal, the flower looks the same again. So the animation is short. */
const spinner = (size: number): Drawing =>
  turning(`<g transform="translate(${size / 2} ${size / 2})">${sunflower(size * 0.47)}</g>`, size, 6, 60);

/** Returns an animation of a hopping turnip. */
function turnip(size: number): Drawing {
  const shape = [
    path(
      'M46 30C36 14 26 8 14 8q2 16 24 26zM50 28C48 12 52 4 60-2q10 14-2 32zM56 30c6-12 18-18 30-16-4 12-16 20-28 22z',
      '#5db32f',
    ),
    path(
      'M50 28c26-4 42 8 40 28-2 18-22 26-34 36-2 4-4 6-6 6s-4-2-6-6C32 82 12 74 10 56 8 36 24 24 50 28z',
      '#d9c8ea',
    ),
    path('M50 28c26-4 42 8 40 28q-40 14-80 0C8 36 24 24 50 28z', '#a95cc0'),
    path('M22 44q4-8 14-9', 'none', 'stroke="#ffffff" stroke-width="5" stroke-linecap="round" opacity=".6"'),
    circle(38, 58, 4.5, '#2b1d16') + circle(62, 58, 4.5, '#2b1d16') + line('M44 66q6 6 12 0', '#2b1d16', 3.5),
  ].join('');
  const frames = Array.from({ length: 10 }, (_, i) => {
    const up = Math.abs(Math.sin((i / 10) * Math.PI));
    const squeeze = i === 0 ? 0.9 : 1;
    const lean = Math.sin((i / 10) * 2 * Math.PI) * 9;
    const scale = size / 140;
    return `<ellipse cx="${size / 2}" cy="${size * 0.95}" rx="${size * (0.26 - 0.1 * up)}" ry="${size * 0.035}" fill="#2b6114"/><g transform="translate(${size / 2} ${size * 0.94 - up * size * 0.2}) scale(${scale} ${scale * squeeze}) rotate(${lean}) translate(-50 -98)">${shape}</g>`;
  });
  return draw(size, size, ...frames);
}

const envelope = rect(10, 22, 76, 54, '#ffffff', 9) + line('M16 30 48 56 80 30', '#48535d', 7);
const phone =
  rect(27, 6, 42, 84, '#ffffff', 10) + rect(33, 16, 30, 54, '#f37d00', 3) + circle(48, 80, 5, '#f37d00');
const bird =
  'M88 26q-8 4-10 8 2 40-34 48-20 4-36-6 14 0 22-8-14-2-16-14h8Q8 46 10 32l8 3q-10-8-4-20 14 16 32 17 0-20 18-22 8 0 13 6l11-4-7 8z';
const letterOf = (letter: string): string => lettering(letter, { x: 48, y: 80, size: 92, fill: '#ffffff' });

const box = (fill: string): string =>
  rect(14, 14, 68, 68, fill, 16, `stroke="${colour.woodDark}" stroke-width="7"`);
const ring = (fill: string): string =>
  circle(48, 48, 34, fill, `stroke="${colour.woodDark}" stroke-width="7"`);

/** By their key in the manifest. */
export const controls: Record<string, Drawing> = {
  grip: square(line('M20 32h56M20 48h56M20 64h56', '#69523a', 7)),
  buttonSide: ends(GREEN),
  buttonMid: middle(GREEN),
  _buttonSide: ends(GREEN),
  _buttonMid: middle(GREEN),
  bluebtn_s: ends(BLUE),
  bluebtn_m: middle(BLUE),
  bluebtn_s2: ends(BLUE),
  bluebtn_m2: middle(BLUE),
  fish_button_side: ends(BLUE),
  fish_button_m: middle(BLUE),
  fish_button_side2: ends(BLUE),
  fish_button_m2: middle(BLUE),
  fish_go_s: ends(GREEN),
  fish_go_m: middle(GREEN),
  fish__go_s: ends(GREEN),
  fish__go_m: middle(GREEN),
  header_s: ends(WOOD),
  header_m: middle(WOOD),
  backL: backEnd(WOOD),
  backM: backMiddle(WOOD),
  backR: backStart(WOOD),
  _backL: backEnd(WOOD),
  _backM: backMiddle(WOOD),
  _backR: backStart(WOOD),
  grassSide: mould(SIZE, 36),
  grassMid: mould(8, 0),
  _grassSide: mould(SIZE, 36),
  _grassMid: mould(8, 0),
  rightArrow: square(line(CHEVRON, '#ffffff', 17)),
  rightArrowG: chevron('#5db32f', colour.leafDark),
  leftArrowG: chevron('#5db32f', colour.leafDark, 180),
  downArrow: chevron(colour.woodLight, '#b07a42', 90),
  arrowRight: next(WOOD),
  arrowLeft: square(knob(WOOD, line('M56 28 36 48 56 68', '#ffffff', 13))),
  arrowRight_winter: next(BLUE),
  arrowLeft_winter: square(knob(BLUE, line('M56 28 36 48 56 68', '#ffffff', 13))),
  triangle_down_16_brown: square(
    path(
      'M5 10h22L16 25z',
      colour.woodDark,
      `stroke="${colour.woodDark}" stroke-width="4" stroke-linejoin="round"`,
    ),
    32,
  ),
  tutorial_arrow: draw(
    SIZE,
    124,
    path(POINTER, '#ffffff', 'stroke="#7d1c15" stroke-width="16" stroke-linejoin="round"') +
      path(POINTER, '#ffc83a', 'stroke="#ffffff" stroke-width="7" stroke-linejoin="round"'),
  ),
  arrowCross: square(
    line('M48 16v64M16 48h64', colour.woodDark, 8) +
      line('M36 26 48 14 60 26M36 70 48 82 60 70M26 36 14 48 26 60M70 36 82 48 70 60', colour.woodDark, 8),
  ),
  xclose: pairOf(closing(), closing(RED, 'down')),
  close: square(closing()),
  cross: square(line(crossLines(SIZE, 0.25), '#ef5b45', 17)),
  delete_icon: square(closing()),
  delete_icon_winter: square(closing(BLUE)),
  x_blue: square(closing(BLUE)),
  XbuttonBlue: square(closing(BLUE)),
  Xbutton: square(closing()),
  dialog_btn_close: square(closing()),
  dialog_btn_arrow: next(WOOD),
  derby_finalStanding_close_button: square(closing()),
  derby_finalStanding_next_button: next(GREEN),
  fb: square(knob({ top: '#6f93d6', face: '#3f66ad', edge: '#24407a' }, letterOf('f'))),
  invite: square(knob(GREEN, line('M48 28v40M28 48h40', '#ffffff', 14))),
  bubble,
  bubbleDialogue: bubble,
  bubbleTail: tail,
  bubbleTail2: tail,
  talkingbubble_tail: tail,
  bubbleCorner: draw(
    32,
    32,
    path('M32 0v32H0Q0 0 32 0z', BUBBLE_EDGE) + path('M32 4v28H4Q4 4 32 4z', '#fffdf5'),
  ),
  bubbleTop: draw(8, 32, rect(0, 0, 8, 32, BUBBLE_EDGE) + rect(0, 4, 8, 28, '#fffdf5')),
  bubbleBottom: draw(8, 32, rect(0, 0, 8, 32, BUBBLE_EDGE) + rect(0, 0, 8, 28, '#fffdf5')),
  bubbleLeft: draw(32, 8, rect(0, 0, 32, 8, BUBBLE_EDGE) + rect(4, 0, 28, 8, '#fffdf5')),
  bubbleRight: draw(32, 8, rect(0, 0, 32, 8, BUBBLE_EDGE) + rect(0, 0, 28, 8, '#fffdf5')),
  iconFB: square(letterOf('f')),
  iconZelv: square(letterOf('Z')),
  iconTW: square(path(bird, '#ffffff')),
  iconEmail: square(envelope),
  iconinvSms: square(phone),
  invSms: square(phone),
  invEmail: square(envelope),
  invFB: square(letterOf('f')),
  loading: spinner(160),
  ajaxLoader: spinner(64),
  turnipLoading: turnip(260),
  settingToggle: toggle(),
  selection_glow: square(
    rect(10, 10, 180, 180, 'none', 34, `stroke="${colour.skyDeep}" stroke-width="12" opacity=".85"`),
    200,
  ),
  selection_glow_gold: square(
    rect(10, 10, 180, 180, 'none', 34, `stroke="${colour.sun}" stroke-width="12"`),
    200,
  ),
};

/** By file name, because their keys in the manifest stand for several pictures. */
export const states: Record<string, Drawing> = {
  'icon-mag': square(thing('magnifying-glass-tilted-left', { x: 6, y: 6, size: 84 })),
  'icon-x': square(line(crossLines(SIZE, 0.2), colour.inkSoft, 13)),
  'btn-select-all': square(box('#5db32f') + line('M30 48 43 61 67 34', '#ffffff', 12)),
  'btn-select-all-pressed': square(box(colour.leaf) + line('M30 48 43 61 67 34', '#ffffff', 12)),
  'btn-select-none': square(box('#ffffff')),
  'btn-select-none-pressed': square(box(colour.paperShade)),
  'radiobtn-unselected': square(ring('#ffffff')),
  'radiobtn-selected': square(ring('#ffffff') + circle(48, 48, 19, '#5db32f')),
};
