import { person, ruvarer } from '../characters/people.ts';
import { rays } from '../shapes/light.ts';
import { hills, pond } from '../shapes/scenery.ts';
import { thing } from '../shapes/thing.ts';
import { circle, type Drawing, draw, emoji, faded, group, line, oval, path, rect } from '../svg.ts';

/** Pictures for team fishing and the derby. */

/**
 * Width and height of the pictures of a float. In the water, it consists of three layers: the rings behind it, the float
 * itself, and the water in front of it.
 */
const FLOAT = 160;
const rings = [74, 54].map((r, i) =>
  oval(80, 112, r, r * 0.32, 'none', `stroke="#d8f3fc" stroke-width="${5 - i}" opacity="${0.6 + i * 0.3}"`),
);

const FRAMES = 8;
const WIDE = 190;
/** Rising and falling drops, as eight frames side by side. */
function splash(): Drawing {
  const frames = Array.from({ length: FRAMES }, (_, frame) => {
    const time = (frame + 0.6) / FRAMES;
    const drops = Array.from({ length: 9 }, (_, i) => {
      const way = (i - 4) / 4;
      const x = 95 + way * 84 * time;
      const y = 128 - (1 - way * way * 0.55) * 330 * time * (1 - time);
      return circle(x, y, (1 - time * 0.6) * (9 + (i % 3) * 3), i % 2 ? '#ffffff' : '#9bdcf5');
    });
    const ring = oval(
      95,
      132,
      20 + 62 * time,
      7 + 14 * time,
      'none',
      `stroke="#ffffff" stroke-width="${7 * (1 - time) + 1}" opacity="${1.1 - time}"`,
    );
    return group(ring + drops.join(''), frame * WIDE, 0);
  });
  return draw(FRAMES * WIDE, 160, frames.join(''));
}

const rod = draw(
  200,
  300,
  line('M176 296C150 200 96 90 20 16', '#5f3a1a', 13) +
    line('M176 296C150 200 96 90 20 16', '#b57a42', 8) +
    line('M182 300 160 232', '#3f66ad', 20) +
    circle(146, 214, 19, '#24407a') +
    circle(146, 211, 17, '#6f93d6') +
    circle(146, 211, 6, '#ffffff'),
);

const LOGS = [0, 1, 2, 3, 4];
const raft = (wood: string, dark: string): string =>
  [
    oval(150, 176, 146, 24, '#d8f3fc', 'opacity=".7"'),
    ...LOGS.map(
      (i) =>
        rect(12 + i * 6, 118 + i * 11, 276 - i * 12, 20, dark, 10) +
        rect(12 + i * 6, 115 + i * 11, 276 - i * 12, 17, wood, 8),
    ),
    rect(64, 110, 13, 66, '#e9d3a0', 4) + rect(222, 110, 13, 66, '#e9d3a0', 4),
  ].join('');

/** Draws a plant that sways from the ground. */
const weed = (x: number, y: number, height: number): string =>
  [-26, 0, 24]
    .map((lean, i) => {
      const tall = height * (1 - 0.22 * Math.abs(i - 1));
      const blade = `M${x + lean} ${y}q-${tall * 0.16}-${tall * 0.3} 0-${tall * 0.5}t${lean / 2}-${tall * 0.5}`;
      return line(blade, i === 1 ? '#3f9d5c' : '#2f7f52', 13);
    })
    .join('');

/** The view under water. An upright phone shows only the middle, a wide window all of it. */
function water(): Drawing {
  const [width, height, middle] = [2000, 1000, 1000];
  const bubbles = Array.from({ length: 44 }, (_, i) =>
    circle((i * 297) % width, (i * 211) % height, 4 + (i % 4) * 3, '#ffffff', 'opacity=".28"'),
  );
  const beams = [-720, -330, 90, 470, 800].map((x, i) =>
    path(
      `M${middle + x} 0h${90 + (i % 3) * 40}l-220 1000h-${190 + (i % 2) * 60}z`,
      '#ffffff',
      'opacity=".07"',
    ),
  );
  const swimmers: [string, number, number, number, boolean][] = [
    ['tropical-fish', 72, 360, 96, false],
    ['fish', -240, 620, 84, true],
    ['fish', -760, 300, 90, false],
    ['tropical-fish', -560, 520, 74, true],
    ['blowfish', 420, 560, 88, false],
    ['fish', 760, 250, 78, true],
    ['tropical-fish', 820, 640, 66, false],
  ];
  return draw(
    width,
    height,
    [
      faded((fill) => rect(0, 0, width, height, fill), '#7fd0f0', '#3aa0d8', '#22729c'),
      pond(width, height, 0, 0.25),
      ...beams,
      ...bubbles,
      ...swimmers.map(([name, x, y, size, flip]) =>
        emoji(name, { x: middle + x, y, size, flip, opacity: 0.8 }),
      ),
      hills(width, 880, 1010, '#c7ad72', 7, 0.2),
      weed(middle - 820, 960, 260) + weed(middle - 520, 950, 180) + weed(middle + 470, 955, 220),
      weed(middle + 860, 960, 280),
      emoji('coral', { x: middle - 276, y: height - 180, size: 130 }),
      emoji('coral', { x: middle + 600, y: height - 210, size: 160, flip: true }),
      emoji('rock', { x: middle - 720, y: height - 160, size: 150 }),
      hills(width, 940, 1020, '#e8cf94', 9, 0.6),
      emoji('spiral-shell', { x: middle + 180, y: height - 92, size: 70 }),
      emoji('crab', { x: middle - 450, y: height - 84, size: 62 }),
    ].join(''),
  );
}

const CARD = { width: 240, height: 336 };
const cardOf = (top: string, face: string, dark: string, inside = ''): Drawing =>
  draw(
    CARD.width,
    CARD.height,
    [
      rect(0, 0, 240, 336, dark, 28),
      faded((fill) => rect(6, 5, 228, 322, fill, 23), top, face),
      rect(18, 18, 204, 296, 'none', 16, 'stroke="#ffffff" stroke-width="4" opacity=".5"'),
      inside,
    ].join(''),
  );

/** The frame of a progress bar. The level is visible through it. */
const bar = (tick: string): Drawing =>
  draw(
    360,
    48,
    [
      path(
        'M24 0h312a24 24 0 0 1 0 48H24a24 24 0 0 1 0-48zM24 7a16 16 0 0 0 0 32h312a16 16 0 0 0 0-32z',
        '#553114',
        'fill-rule="evenodd"',
      ),
      line('M26 3.5h308', '#b57a42', 3),
      ...[1, 2, 3, 4].map((i) => rect(i * 72 - 1.5, 8, 3, 30, tick, 0, 'opacity=".5"')),
      rect(24, 11, 312, 7, '#ffffff', 3.5, 'opacity=".35"'),
    ].join(''),
  );

const plaque = (name: string): Drawing =>
  draw(
    240,
    240,
    rect(10, 14, 220, 216, '#7a4a26', 30) +
      faded((fill) => rect(10, 8, 220, 210, fill, 30), '#ffe27a', '#f2a91c') +
      rect(26, 24, 188, 178, 'none', 20, 'stroke="#a05f05" stroke-width="5" opacity=".5"') +
      thing(name, { x: 50, y: 42, size: 140 }),
  );

export const fishing: Record<string, Drawing> = {
  fish_floatBg: draw(FLOAT, FLOAT, oval(80, 112, 46, 15, '#22729c', 'opacity=".45"') + rings.join('')),
  fish_float: draw(FLOAT, FLOAT, thing('bobber', { x: 36, y: 22, size: 92 })),
  fish_floatFg: draw(
    FLOAT,
    FLOAT,
    path('M36 104q11 9 22 0t22 0 22 0 22 0v8q-6 20-44 20t-44-20z', '#58b7de', 'opacity=".85"') +
      line('M36 104q11 9 22 0t22 0 22 0 22 0', '#ffffff', 4),
  ),
  fish_splash: splash(),
  fish_rod: rod,
  fish_bg: water(),
  derby_bg: water(),
  derby_Background3: water(),
  derby_Background4: water(),
  derby_raft: draw(
    300,
    210,
    group(person(ruvarer, { mood: 'happy' }), 92, -4, 0.34) + raft('#c98f52', '#8a5a2c'),
  ),
  derby_raft_empty: draw(300, 210, raft('#b9b2a5', '#877f71')),
  derby_woodenBoat: draw(
    300,
    210,
    oval(150, 176, 140, 20, '#d8f3fc', 'opacity=".7"') +
      path('M10 96h280q-10 82-70 82H80q-60 0-70-82z', '#8a5a2c') +
      path('M10 92h280q-6 40-30 58H40Q16 132 10 92z', '#c98f52') +
      rect(4, 84, 292, 16, '#e2b07a', 8),
  ),
  derby_cardback: cardOf('#58b9e6', '#2787b5', '#16506f', thing('bobber', { x: 60, y: 108, size: 120 })),
  derby_cardbg_Fish: cardOf('#8fdcf7', '#3aa0d8', '#16506f'),
  derby_cardbg_NaturalDisasters: cardOf('#b9a3e8', '#7d60bd', '#452d7d'),
  derby_cardbg_Offense: cardOf('#ff9a86', '#d8483a', '#7d1c15'),
  derby_mysterybox_rays: draw(
    240,
    240,
    rays(240, 0, '#ffe27a') + thing('wrapped-gift', { x: 48, y: 44, size: 144 }),
  ),
  derby_powerBar: bar('#16506f'),
  derby_wormbar: bar('#7d1c15'),
  derby_finalStanding_goldenplaque: plaque('trophy'),
  derby_finalStanding_goldenplaque2: plaque('crown'),
};
