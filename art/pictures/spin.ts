import { colour } from '../palette.ts';
import { barn, cloud, sky } from '../shapes/scenery.ts';
import { circle, type Drawing, draw, emoji, lettering, line, oval, path, rect } from '../svg.ts';

/** The mascot's slot-machine silo, by the file's name. */

const number = (digit: number): Drawing =>
  draw(
    64,
    96,
    lettering(String(digit), {
      x: 32,
      y: 80,
      size: 92,
      fill: '#fff',
      stroke: colour.woodDark,
      strokeWidth: 8,
    }),
  );

const ball = (face: string, edge: string): Drawing =>
  draw(
    96,
    96,
    circle(48, 50, 44, edge) + circle(48, 46, 42, face) + circle(34, 32, 12, '#fff', 'opacity=".5"'),
  );
const bar = (fill: string): Drawing => draw(64, 320, rect(0, 0, 64, 320, fill, 30));
const reel = (ground: string): Drawing =>
  draw(
    200,
    300,
    rect(0, 0, 200, 300, colour.woodDark, 20) +
      rect(10, 10, 180, 280, ground, 14) +
      rect(10, 10, 180, 60, colour.ink, 14, 'opacity=".12"'),
  );
const loot = (thing: string, corner = ''): Drawing =>
  draw(
    160,
    160,
    emoji(thing, { x: 10, y: 10, size: 140 }) + (corner && emoji(corner, { x: 96, y: 92, size: 64 })),
  );
const sign = (words: string, fill: string): Drawing =>
  draw(
    280,
    100,
    rect(0, 8, 280, 92, colour.ink, 28, 'opacity=".35"') +
      rect(0, 0, 280, 90, fill, 28) +
      lettering(words, { x: 140, y: 64, size: 50, fill: '#fff' }),
  );

function tower(face: string, edge: string): Drawing {
  return draw(
    400,
    640,
    [
      rect(40, 100, 320, 540, face),
      rect(280, 100, 80, 540, edge, 0, 'opacity=".5"'),
      path('M24 108Q24 0 200 0t176 108z', edge),
      line('M40 220h320M40 340h320M40 460h320M40 580h320', edge, 8),
    ].join(''),
  );
}

const hay = draw(
  400,
  160,
  oval(200, 110, 190, 50, '#e3b341') +
    oval(120, 84, 100, 46, '#f1c95c') +
    oval(280, 80, 110, 50, '#f6d677') +
    line('M60 110h60M180 70h70M250 118h80', '#c4912a', 5),
);

const puff = (size: number): Drawing =>
  draw(
    160,
    160,
    circle(80, 90, 30 * size, '#fff', 'opacity=".8"') +
      circle(54, 74, 22 * size, '#fff', 'opacity=".8"') +
      circle(108, 70, 24 * size, '#fff', 'opacity=".8"'),
  );
const rays = (turn: number): Drawing => {
  const beams = Array.from(
    { length: 10 },
    (_, i) =>
      `<path transform="rotate(${i * 36 + turn} 150 150)" d="M140 150 128 0h44l-12 150z" fill="#ffe9a3" opacity=".65"/>`,
  );
  return draw(300, 300, beams.join(''));
};

export const spin: Record<string, Drawing> = {
  ...Object.fromEntries(Array.from({ length: 10 }, (_, digit) => [String(digit), number(digit)])),
  background: draw(
    600,
    800,
    sky(600, 800) +
      cloud(60, 60, 160) +
      cloud(360, 120, 130) +
      rect(0, 560, 600, 240, '#8fce55') +
      barn(30, 580, 1),
  ),
  bg_hay: hay,
  silo_background: tower('#d9dde0', '#9aa7af'),
  silo_super: tower('#ffd873', '#d98a05'),
  meter_1: bar('#e7eef2'),
  meter_2: bar('#cfe0e8'),
  meter_3: bar('#b7d1dd'),
  meter_bracket: draw(96, 40, rect(0, 0, 96, 40, colour.woodDark, 10)),
  arm_normal: draw(40, 220, rect(8, 0, 24, 220, colour.greyDark, 12)),
  arm_superspin: draw(40, 220, rect(8, 0, 24, 220, colour.sunDark, 12)),
  knob_normal: ball(colour.berry, colour.berryDark),
  knob_superspin: ball(colour.sun, colour.sunDark),
  meter_fill: bar(colour.leafLight),
  meter_fill_water: bar(colour.skyDeep),
  nextspin_frame: draw(
    320,
    120,
    rect(0, 0, 320, 120, colour.woodDark, 26) + rect(10, 10, 300, 96, colour.paper, 20),
  ),
  reel_normal: reel(colour.paper),
  reel_disable: reel(colour.grey),
  reel_superspin: reel('#fff0b8'),
  reel_superdisable: reel('#d6c79a'),
  icon_animal: loot('cow-face'),
  icon_misc: loot('wrapped-gift'),
  icon_seeds: loot('seedling'),
  icon_bbs: loot('money-bag'),
  icon_animal2: loot('cow-face', 'star'),
  icon_misc2: loot('wrapped-gift', 'star'),
  icon_seeds2: loot('seedling', 'star'),
  icon_bbs2: loot('money-bag', 'star'),
  invite_active: sign('friends', colour.leaf),
  invite_pressed: sign('friends', colour.leafDark),
  sscounter_active: ball(colour.sun, colour.sunDark),
  sscounter_inactive: ball(colour.grey, colour.greyDark),
  superspin_active: sign('super', colour.sunDark),
  superspin_pressed: sign('super', '#a86a02'),
  paytable_active: sign('prizes', colour.skyDeep),
  paytable_pressed: sign('prizes', '#3a8db5'),
  tug: draw(160, 160, emoji('backhand-index-pointing-down', { x: 10, y: 10, size: 140 })),
  day: draw(120, 120, rect(0, 0, 120, 120, colour.white, 20) + rect(0, 0, 120, 34, colour.berry, 14)),
  puff_1: puff(1),
  puff_2: puff(1.3),
  puff_3: puff(1.6),
  shine_1: rays(0),
  shine_2: rays(18),
  water: draw(400, 200, path('M0 30q50-30 100 0t100 0 100 0 100 0v170H0z', colour.skyDeep, 'opacity=".8"')),
  sparkle: draw(96, 96, emoji('sparkles', { size: 96 })),
};
