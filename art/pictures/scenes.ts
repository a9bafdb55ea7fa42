import { daisy, person, ruvarer, vorev } from '../characters/people.ts';
import { colour } from '../palette.ts';
import { barn, cloud, crops, fence, field, hills, silo, sky, sun, tree, tufts } from '../shapes/scenery.ts';
import { circle, type Drawing, draw, emoji, group, line, oval, path, rect } from '../svg.ts';
import { logo, wordmark } from './logo.ts';
import { planks } from './surfaces.ts';

/** Whole pictures: what greets the player, and the grounds of single screens. */

const FAR = '#b9e58a';
const NEAR = '#8fce55';

const MELONS = { left: 'watermelon', right: 'watermelon' };
const FLOWER = { right: 'sunflower' };

/** The farm on a fine day, as wide and high as it is needed. */
function farm(width: number, height: number, ground: number): string {
  const size = width / 800;
  return [
    sky(width, height),
    sun(width * 0.8, height * 0.14, 46 * size),
    cloud(width * 0.08, height * 0.1, 150 * size),
    cloud(width * 0.46, height * 0.05, 110 * size),
    hills(width, ground - 190 * size, ground + 10, FAR, 3, 0.3),
    hills(width, ground - 110 * size, ground + 10, NEAR, 4, 0.7),
    rect(0, ground - 6, width, height - ground + 6, NEAR),
    silo(width * 0.3, ground + 4 * size, 0.95 * size),
    barn(width * 0.06, ground + 10 * size, 1.1 * size),
    tree(width * 0.9, ground + 16 * size, 150 * size),
    tree(width * 0.77, ground + 4 * size, 110 * size),
  ].join('');
}

const splash = draw(
  900,
  760,
  [
    farm(900, 760, 430),
    field(900, 520, 760),
    crops('ear-of-corn', 900, 520, 800, 3, 7),
    fence(900, 468, 68),
  ].join(''),
);

/** A tall picture whose middle stays free for the loading bar's logo. */
const loading = draw(
  900,
  1400,
  [
    farm(900, 1400, 860),
    field(900, 1010, 1400),
    crops('carrot', 900, 1010, 1420, 4, 6),
    fence(900, 950, 78),
    group(person(ruvarer, MELONS), 90, 690, 1.05),
    group(person(vorev, FLOWER), 500, 700, 1.02),
  ].join(''),
);

const SIZE = { width: 596, height: 800 };

/** One plot of a farm, seen from above the gate. */
function plot(x: number, y: number, size: number, thing: string, wet = false): string {
  return [
    rect(x, y + 8, size, size, '#6b4320', size * 0.14),
    rect(x, y, size, size, wet ? '#8c5a30' : '#a86f3e', size * 0.14),
    line(
      `M${x + size * 0.16} ${y + size * 0.32}h${size * 0.68}M${x + size * 0.16} ${y + size * 0.58}h${size * 0.68}M${x + size * 0.16} ${y + size * 0.84}h${size * 0.68}`,
      '#7a4d28',
      size * 0.06,
    ),
    thing && emoji(thing, { x: x + size * 0.14, y: y + size * 0.04, size: size * 0.72 }),
  ].join('');
}

const PLOTS = [
  'tomato',
  'ear-of-corn',
  'seedling',
  'carrot',
  'strawberry',
  'cow-face',
  'sunflower',
  'seedling',
  'pumpkin',
  'grapes',
  'chicken',
  'potted-plant',
];

const growing = draw(
  SIZE.width,
  SIZE.height,
  [
    sky(SIZE.width, 260),
    cloud(60, 40, 130),
    cloud(380, 70, 110),
    hills(SIZE.width, 110, 230, FAR, 3, 0.4),
    rect(0, 220, SIZE.width, 580, NEAR),
    barn(30, 236, 0.8),
    tree(500, 240, 110),
    ...PLOTS.map((thing, i) =>
      plot(
        48 + (i % 3) * 172,
        262 + Math.floor(i / 3) * 132,
        116,
        thing === 'pumpkin' ? 'jack-o-lantern' : thing,
        i % 2 === 0,
      ),
    ),
  ].join(''),
);

const together = draw(
  SIZE.width,
  SIZE.height,
  [
    sky(SIZE.width, 400),
    sun(480, 90, 40),
    cloud(60, 60, 140),
    hills(SIZE.width, 220, 420, FAR, 2, 0.2),
    rect(0, 400, SIZE.width, 400, NEAR),
    tree(80, 430, 150),
    tree(530, 420, 120),
    fence(SIZE.width, 388, 62),
    tufts(SIZE.width, 520, 90, '#7dbf43'),
    emoji('cow-face', { x: 60, y: 470, size: 170 }),
    emoji('pig-face', { x: 360, y: 480, size: 150 }),
    emoji('rooster', { x: 230, y: 590, size: 150 }),
    emoji('baby-chick', { x: 420, y: 660, size: 76 }),
    emoji('baby-chick', { x: 110, y: 680, size: 70, flip: true }),
    emoji('red-heart', { x: 206, y: 420, size: 60, rotate: -14 }),
    emoji('red-heart', { x: 490, y: 430, size: 52, rotate: 16 }),
  ].join(''),
);

function pond(width: number, height: number, shore: number): string {
  const waves = Array.from({ length: 9 }, (_, i) => {
    const [x, y] = [((i * 173) % width) - 30, shore + 30 + ((i * 97) % (height - shore - 50))];
    return line(`M${x} ${y}q16-12 32 0t32 0`, '#9bdcf5', 6);
  });
  return rect(0, shore, width, height - shore, '#58b7de') + waves.join('');
}

const fishing = draw(
  SIZE.width,
  SIZE.height,
  [
    sky(SIZE.width, 320),
    sun(120, 100, 42),
    cloud(330, 60, 150),
    hills(SIZE.width, 170, 330, FAR, 3, 0.6),
    hills(SIZE.width, 240, 330, NEAR, 4, 0.2),
    pond(SIZE.width, SIZE.height, 322),
    emoji('canoe', { x: 120, y: 330, size: 330 }),
    emoji('fishing-pole', { x: 250, y: 230, size: 200, flip: true }),
    emoji('tropical-fish', { x: 60, y: 620, size: 120 }),
    emoji('fish', { x: 300, y: 660, size: 110, flip: true }),
    emoji('trophy', { x: 420, y: 520, size: 140 }),
    emoji('lotus', { x: 20, y: 470, size: 90 }),
  ].join(''),
);

/** A picture frame of wood; the picture shows through. */
function frame(): Drawing {
  const [width, height] = [800, 1000];
  const inner = { x: 112, y: 70, width: 596, height: 800 };
  const hole = `M0 40Q0 0 40 0H760Q800 0 800 40V960Q800 1000 760 1000H40Q0 1000 0 960zM${inner.x} ${inner.y}v${inner.height}h${inner.width}v-${inner.height}z`;
  return draw(
    width,
    height,
    [
      `<defs><clipPath id="frame"><path d="${hole}" clip-rule="evenodd"/></clipPath></defs>`,
      `<g clip-path="url(#frame)">${planks(width, height, colour.wood, colour.woodDark, 9)}</g>`,
      path(hole, 'none', `stroke="${colour.woodDark}" stroke-width="14" fill-rule="evenodd"`),
      rect(
        inner.x - 12,
        inner.y - 12,
        inner.width + 24,
        inner.height + 24,
        'none',
        10,
        `stroke="${colour.woodLight}" stroke-width="10"`,
      ),
      rect(300, 888, 200, 60, colour.woodDark, 30, 'opacity=".4"'),
      ...[
        [44, 44],
        [756, 44],
        [44, 956],
        [756, 956],
      ].map(([x = 0, y = 0]) => circle(x, y, 14, colour.woodLight) + circle(x, y, 6, colour.woodDark)),
    ].join(''),
  );
}

const ribbon = draw(
  620,
  130,
  path('M0 26h90v96H0l30-48zM620 26h-90v96h90l-30-48z', colour.berryDark) +
    rect(50, 4, 520, 100, colour.berry, 14) +
    line('M66 16h488M66 92h488', '#ffffff', 3, 'opacity=".55" stroke-dasharray="10 9"'),
);

function underwater(width: number, height: number): Drawing {
  const bubbles = Array.from({ length: 16 }, (_, i) =>
    circle((i * 97) % width, (i * 61) % height, 4 + (i % 4) * 3, '#fff', 'opacity=".35"'),
  );
  return draw(
    width,
    height,
    pond(width, height, 0) +
      bubbles.join('') +
      emoji('coral', { x: 20, y: height - 140, size: 130 }) +
      emoji('fish', { x: width * 0.6, y: height * 0.4, size: 90, opacity: 0.7 }),
  );
}

const interior = (face: string, edge: string, ...things: string[]): Drawing =>
  draw(
    600,
    800,
    planks(600, 640, face, edge, 9) +
      planks(600, 0, face, edge) +
      rect(0, 640, 600, 160, edge) +
      oval(300, 650, 280, 26, colour.ink, 'opacity=".2"') +
      things.map((thing, i) => emoji(thing, { x: 40 + i * 170, y: 500, size: 150 })).join(''),
  );

const poster = (ground: string, ...things: string[]): Drawing =>
  draw(
    600,
    300,
    rect(0, 0, 600, 300, ground, 30) +
      circle(300, 150, 240, '#fff', 'opacity=".16"') +
      things
        .map((thing, i) => emoji(thing, { x: 40 + i * (520 / things.length), y: 70, size: 160 }))
        .join(''),
  );

/** Somebody in a straw hat, whom nobody has seen yet. */
const stranger = [
  rect(0, 0, 200, 200, colour.paperShade),
  path('M34 200q0-58 66-58t66 58z', colour.woodLight),
  circle(100, 100, 42, '#e9c9a0'),
  oval(100, 74, 78, 14, colour.wood),
  path('M62 72q2-44 38-44t38 44q-38 12-76 0z', colour.wood),
].join('');

/** By the key of the manifest. */
export const scenes: Record<string, Drawing> = {
  title: wordmark(),
  fyn_logo: logo(),
  header_logo: wordmark(),
  splash,
  profile: draw(200, 200, stranger),
  no_avatar: draw(200, 200, stranger),
  BlockedProfilePic: draw(200, 200, stranger + emoji('prohibited', { x: 100, y: 100, size: 90 })),
  splashDov: draw(340, 450, person(ruvarer, MELONS)),
  tutorial_ruvarer: draw(340, 450, person(ruvarer, { mood: 'talking' })),
  tutorial_vorev: draw(340, 450, person(vorev, FLOWER)),
  mike_melons: draw(340, 450, person(daisy, MELONS)),
  zedoBackground: interior('#b5834d', '#8a5c2f', 'package', 'sheaf-of-rice', 'basket'),
  zedoBackground_winter: interior('#8fb6c9', '#5f8aa0', 'package', 'snowflake', 'basket'),
  zedoBgNoSide: interior('#b5834d', '#8a5c2f'),
  zedoBgNoSide_winter: interior('#8fb6c9', '#5f8aa0'),
  timeMachineBg: interior('#5a6f8c', '#38495f', 'gear', 'mantelpiece-clock', 'gear'),
  workshop_premium_bg: interior('#c9975c', '#94683a', 'hammer', 'toolbox', 'wrench'),
  fish_bg: underwater(600, 800),
  derby_bg: underwater(600, 800),
  derby_Background3: underwater(600, 800),
  derby_Background4: underwater(600, 800),
  mewheist_bg: poster('#5c4b8a', 'cat-face', 'night-with-stars', 'key'),
  mewheist_fynbg: poster(colour.leaf, 'sunflower', 'cat-face', 'tractor'),
  mewheist_bannerEn: poster('#5c4b8a', 'cat-face', 'money-bag', 'paw-prints'),
  mewheist_bannerEs: poster('#5c4b8a', 'cat-face', 'money-bag', 'paw-prints'),
  invSuper: poster('#c8392f', 'slot-machine', 'busts-in-silhouette', 'wrapped-gift'),
  invDaily: poster('#59b4e0', 'spiral-calendar', 'wrapped-gift', 'sparkles'),
};

/** The pages before sign-in ask for these by their file. */
export const land: Record<string, Drawing> = {
  'loading.png': loading,
  'bg_sky.jpg': draw(1200, 560, sky(1200, 560) + sun(980, 130, 60)),
  'bg_hills.png': draw(
    1200,
    560,
    hills(1200, 200, 570, FAR, 3, 0.35) + hills(1200, 330, 570, '#a0d968', 4, 0.7),
  ),
  'bg_cloud.png': draw(
    1200,
    400,
    cloud(60, 40, 210) + cloud(420, 120, 150) + cloud(700, 20, 230) + cloud(1010, 110, 140),
  ),
  'bg_field.png': draw(
    1200,
    560,
    [
      hills(1200, 420, 600, NEAR, 3, 0.1),
      rect(0, 500, 1200, 60, NEAR),
      silo(330, 478, 0.95),
      barn(120, 490, 1.1),
      tree(1040, 500, 190),
      tree(900, 470, 130),
      fence(1200, 476, 70),
    ].join(''),
  ),
  'frame.png': frame(),
  'sh0.jpg': growing,
  'sh1.jpg': together,
  'sh2.jpg': fishing,
  'char0.png': draw(340, 450, person(ruvarer, MELONS)),
  'char1.png': draw(340, 450, person(vorev, FLOWER)),
  'char2.png': draw(340, 450, person(daisy, { right: 'trophy' })),
  'ribbon.png': ribbon,
};
