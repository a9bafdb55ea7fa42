import { daisy, person, ruvarer, vorev } from '../characters/people.ts';
import {
  barn,
  cloud,
  crops,
  fence,
  field,
  hills,
  pond,
  silo,
  sky,
  sun,
  tree,
  tufts,
} from '../shapes/scenery.ts';
import { thing } from '../shapes/thing.ts';
import { nail, planks, WALNUT } from '../shapes/wood.ts';
import { circle, type Drawing, draw, emoji, group, lettering, line, oval, path, rect } from '../svg.ts';

/** The pictures that players see before they sign in, by file name. */

const FAR = '#c0ea93';
const MIDDLE = '#a6dd6c';
const NEAR = '#8fce55';

/** Draws a farm on a sunny day, in any size. */
export function farm(width: number, height: number, ground: number): string {
  const size = width / 800;
  return [
    sky(width, height),
    sun(width * 0.82, height * 0.1, 46 * size),
    cloud(width * 0.06, height * 0.08, 170 * size),
    cloud(width * 0.44, height * 0.17, 120 * size),
    hills(width, ground - 210 * size, ground + 10, FAR, 3, 0.3),
    hills(width, ground - 120 * size, ground + 10, MIDDLE, 4, 0.7),
    rect(0, ground - 6, width, height - ground + 6, NEAR),
    silo(width * 0.31, ground + 4 * size, 0.95 * size),
    barn(width * 0.06, ground + 10 * size, 1.1 * size),
    tree(width * 0.91, ground + 16 * size, 160 * size),
    tree(width * 0.77, ground + 4 * size, 115 * size, 'evergreen-tree'),
  ].join('');
}

/**
 * The fields behind the first screen. An upright window shows only their middle, a wide one also what is next to the
 * fence.
 */
const ground = draw(
  1600,
  1600,
  [
    sky(1600, 1600),
    cloud(404, 128, 190),
    cloud(746, 272, 135),
    cloud(150, 560, 210) + cloud(1080, 590, 170) + cloud(700, 640, 120, 0.8),
    hills(1600, 820, 1020, FAR, 4, 0.3),
    hills(1600, 900, 1020, MIDDLE, 6, 0.7),
    rect(0, 1004, 1600, 600, NEAR),
    tree(130, 1040, 205) + tree(290, 1016, 150, 'evergreen-tree'),
    silo(629, 1014, 1.07),
    barn(404, 1020, 1.24),
    tree(1043, 1014, 129, 'evergreen-tree') + tree(1169, 1028, 180),
    tree(1370, 1022, 170, 'evergreen-tree') + tree(1500, 1046, 205),
    field(1600, 1200, 1600),
    crops('sunflower', 1600, 1210, 1640, 4, 11),
    fence(1600, 1130, 84),
  ].join(''),
);

const greeters = [person(vorev, { right: 'sunflower' }), person(daisy, { left: 'watermelon' })];

/** The complete loading screen as one picture. Its middle stays free for the logo and the progress bar. */
export const loading = draw(
  900,
  1600,
  [
    farm(900, 1600, 1010),
    field(900, 1200, 1600),
    crops('sunflower', 900, 1210, 1640, 4, 6),
    fence(900, 1130, 84),
    ...greeters.map((greeter, i) => group(greeter, 60 + i * 440, 850, 0.98)),
  ].join(''),
);

/** Draws one plot of a farm. */
function plot(x: number, y: number, size: number, name: string, wet: boolean): string {
  const furrow = (at: number): string =>
    line(`M${x + size * 0.15} ${y + size * at}h${size * 0.7}`, wet ? '#6d4420' : '#8a5a30', size * 0.055);
  return [
    rect(x, y + size * 0.07, size, size, '#5f3a1a', size * 0.15),
    rect(x, y, size, size, wet ? '#8c5a30' : '#b57a42', size * 0.15),
    rect(x + size * 0.05, y + size * 0.04, size * 0.9, size * 0.06, '#ffffff', size * 0.03, 'opacity=".18"'),
    furrow(0.32) + furrow(0.58) + furrow(0.84),
    thing(name, { x: x + size * 0.1, y: y - size * 0.06, size: size * 0.8 }),
  ].join('');
}

const PLOTS = 'tomato ear-of-corn strawberry carrot seedling eggplant watermelon grapes sunflower'.split(' ');
const SHOT = { width: 596, height: 800 };

/** The picture for "Grow your farm". */
const growing = draw(
  SHOT.width,
  SHOT.height,
  [
    farm(SHOT.width, SHOT.height, 250),
    tufts(SHOT.width, 300, 80, '#7cbf43') + tufts(SHOT.width, 770, 74, '#7cbf43'),
    ...PLOTS.map((name, i) =>
      plot(46 + (i % 3) * 172, 304 + Math.floor(i / 3) * 158, 146, name, i % 2 === 0),
    ),
    ...[
      [152, 290, 'droplet'],
      [498, 448, 'harvest'],
    ].map(([x, y, name]) => need(Number(x), Number(y), String(name))),
  ].join(''),
);

/** Draws the need of a plot in a small speech bubble. */
function need(x: number, y: number, name: string): string {
  return (
    path(`M${x + 8} ${y + 56}l-6 22 26-16z`, '#fffdf5', 'stroke="#d9c391" stroke-width="3"') +
    circle(x + 32, y + 32, 34, '#fffdf5', 'stroke="#d9c391" stroke-width="4"') +
    thing(name, { x: x + 10, y: y + 10, size: 44 })
  );
}

/** The picture for "Trade with friends". */
const trading = draw(
  SHOT.width,
  SHOT.height,
  [
    farm(SHOT.width, SHOT.height, 330),
    tufts(SHOT.width, 400, 90, '#7cbf43'),
    thing('stall', { x: 98, y: 150, size: 400 }),
    oval(298, 700, 290, 40, '#e3c98f') + oval(298, 694, 290, 40, '#f3dfae'),
    group(person(ruvarer, { right: 'ear-of-corn' }), -26, 330, 0.92),
    group(person(daisy, { left: 'strawberry' }), 306, 330, 0.92),
    thing('swap', { x: 252, y: 446, size: 92 }),
    thing('harvest', { x: 214, y: 610, size: 168 }),
  ].join(''),
);

/** The picture for "Play as a team". */
const team = draw(
  SHOT.width,
  SHOT.height,
  [
    sky(SHOT.width, 330),
    sun(110, 90, 40),
    cloud(330, 50, 170),
    hills(SHOT.width, 170, 350, FAR, 3, 0.6),
    hills(SHOT.width, 250, 350, MIDDLE, 4, 0.2),
    pond(SHOT.width, SHOT.height, 344),
    group(person(ruvarer, { left: 'trophy' }), 12, 168, 0.9),
    group(person(vorev, { mood: 'talking', right: 'fish' }), 278, 168, 0.9),
    path('M14 470h568q-10 168-150 168H164Q24 638 14 470z', '#7a4a26'),
    path('M14 462h568q-6 130-150 130H164Q20 592 14 462z', '#c08a4c'),
    line('M34 506q264 40 528 0M58 550q240 34 480 0', '#8f5f2e', 5, 'opacity=".6"'),
    rect(2, 446, 592, 30, '#8f5f2e', 15) + rect(2, 442, 592, 25, '#d9a566', 13),
    thing('crest', { x: 238, y: 484, size: 120 }),
    path('M0 610q37-24 75 0t75 0 75 0 75 0 75 0 75 0 75 0 75 0V800H0z', '#58b7de'),
    path('M0 610q37-24 75 0t75 0 75 0 75 0 75 0 75 0 75 0 75 0', 'none', 'stroke="#c9effb" stroke-width="7"'),
    emoji('tropical-fish', { x: 70, y: 664, size: 104 }),
    emoji('fish', { x: 380, y: 680, size: 96, flip: true }),
    emoji('lotus', { x: 250, y: 700, size: 76 }),
  ].join(''),
);

/** A picture frame with a hole, behind which the pictures move. */
function frame(): Drawing {
  const [width, height] = [800, 1000];
  const hole = { x: 112, y: 70, width: 596, height: 800 };
  const cut = `M0 44Q0 0 44 0H756Q800 0 800 44V956Q800 1000 756 1000H44Q0 1000 0 956zM${hole.x} ${hole.y}v${hole.height}h${hole.width}v-${hole.height}z`;
  const around = (by: number, stroke: string, thick: number): string =>
    rect(
      hole.x - by,
      hole.y - by,
      hole.width + 2 * by,
      hole.height + 2 * by,
      'none',
      12,
      `stroke="${stroke}" stroke-width="${thick}"`,
    );
  return draw(
    width,
    height,
    [
      `<defs><clipPath id="frame"><path d="${cut}" clip-rule="evenodd"/></clipPath></defs>`,
      `<g clip-path="url(#frame)">${planks(width, height, WALNUT, 9)}</g>`,
      rect(7, 7, 786, 986, 'none', 38, 'stroke="#553114" stroke-width="14"'),
      rect(18, 18, 764, 964, 'none', 30, 'stroke="#d9a566" stroke-width="6" opacity=".7"'),
      around(16, '#553114', 14) + around(7, '#ffd257', 10),
      rect(300, 878, 200, 62, '#553114', 31, 'opacity=".65"'),
      nail(52, 52, 13) + nail(748, 52, 13) + nail(52, 948, 13) + nail(748, 948, 13),
      emoji('hibiscus', { x: 640, y: -6, size: 110, rotate: 14 }),
      emoji('herb', { x: 716, y: 50, size: 84, rotate: 40 }),
    ].join(''),
  );
}

const ribbon = draw(
  640,
  140,
  [
    path('M8 36h100v94H8l30-47zM632 36H532v94h100l-30-47z', '#96231b'),
    path('M62 112h46v22zM578 112h-46v22z', '#4d0f0a'),
    rect(60, 10, 520, 104, '#a83224', 16) + rect(60, 5, 520, 101, '#ef5b45', 16),
    line('M78 18h484M78 93h484', '#ffe3b0', 3.5, 'stroke-dasharray="11 10"'),
  ].join(''),
);

const standing = (body: string): Drawing => draw(340, 450, body);

/** Draws the badge of an app store. */
const shop = (words: string, name: string): Drawing =>
  draw(
    480,
    144,
    rect(0, 0, 480, 144, '#1f1a17', 26) +
      rect(3, 3, 474, 138, 'none', 24, 'stroke="#8d857c" stroke-width="3"') +
      thing(name, { x: 22, y: 22, size: 100 }) +
      lettering(words, { x: 300, y: 92, size: 56, fill: '#ffffff' }),
  );

export const land: Record<string, Drawing> = {
  'loading.png': loading,
  'ground.png': ground,
  'sun.png': draw(180, 180, sun(90, 90, 52)),
  ...Object.fromEntries(greeters.map((greeter, i) => [`greeter${i}.png`, standing(greeter)])),
  'bg_sky.jpg': draw(1200, 560, sky(1200, 560) + sun(980, 130, 56)),
  'bg_hills.png': draw(
    1200,
    560,
    hills(1200, 200, 570, FAR, 3, 0.35) + hills(1200, 330, 570, MIDDLE, 4, 0.7),
  ),
  'bg_cloud.png': draw(
    1200,
    560,
    cloud(60, 60, 230) + cloud(420, 190, 160) + cloud(700, 30, 250) + cloud(1010, 160, 160),
  ),
  'bg_field.png': draw(
    1200,
    560,
    [
      hills(1200, 420, 600, NEAR, 3, 0.1),
      rect(0, 500, 1200, 60, NEAR),
      silo(330, 482, 0.95),
      barn(110, 496, 1.15),
      tree(1050, 506, 200) + tree(900, 476, 130, 'evergreen-tree'),
      fence(1200, 474, 76),
      tufts(1200, 556, 70, '#7cbf43'),
    ].join(''),
  ),
  'frame.png': frame(),
  'sh0.jpg': growing,
  'sh1.jpg': trading,
  'sh2.jpg': team,
  'char0.png': standing(person(ruvarer, { left: 'watermelon', right: 'watermelon' })),
  'char1.png': standing(person(vorev, { right: 'sunflower' })),
  'char2.png': standing(person(daisy, { right: 'trophy' })),
  'ribbon.png': ribbon,
  'ios.png': shop('App Store', 'mobile-phone'),
  'android.png': shop('Android', 'mobile-phone'),
};
