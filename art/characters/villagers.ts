/*
 * Turns a sex, a number and a mood into one SVG string by stacking text fragments. villager()
 * finds the person in WOMEN or MEN, and portrait() uses that entry's keys to pick parts from
 * SKINS, CUTS, BEARDS and HATS, while the mood picks the eyes and mouth from MOODS. The parts
 * share one set of coordinates with the face centred on x 100, so a part that is moved or resized
 * must still fit the others. Later fragments cover earlier ones, which makes the order in
 * portrait() part of the drawing.
 */
import { colour, mixed } from '../palette.ts';
import { circle, emoji, group, line, oval, path, rect, svg } from '../svg.ts';
import { fox } from './heads.ts';

/**
 * The players' avatars, in a square of 200. Each colour of clothes belongs to a different person, who can have any
 * mood.
 */

interface Look {
  skin: keyof typeof SKINS;
  /**
   * For the cut "scarf", this is the colour of the cloth, because the cut receives it as its only
   * colour.
   */
  hair: string;
  cut: keyof typeof CUTS;
  clothes: string;
  hat?: keyof typeof HATS;
  glasses?: boolean;
  beard?: 'full' | 'moustache';
  freckles?: boolean;
  /**
   * Adds wrinkles only. Grey or white hair has to be chosen separately in `hair`.
   */
  isOld?: boolean;
}

const SKINS = {
  pale: '#ffe0c7',
  light: '#f6cfa3',
  tan: '#e3ab7b',
  olive: '#c98f5f',
  brown: '#9d653b',
  dark: '#74472b',
};
/**
 * The names take their colours by position, so a new colour must go to the same place in both
 * lists.
 */
const [BLACK, BROWN, CHESTNUT, GINGER, BLOND, GREY, WHITE] = [
  '#33261d',
  '#5f3d24',
  '#8a4f27',
  '#d4702a',
  '#efc35c',
  '#b9b2a5',
  '#f1ece0',
];
const INK = '#33261d';
/**
 * Mixes a share of dark brown into a colour, which must be written as "#rrggbb". For the pale skin
 * '#ffe0c7' and a share of 0.22, red becomes 255 * 0.78 + 59 * 0.22 = 212, and the result is
 * '#d4b59f'.
 */
const darker = (fill: string, by = 0.28): string => mixed(fill, '#3b1d10', by);

/** The parts of the hair behind and in front of the head. */
const CUTS = {
  // Each cut returns two layers: portrait() draws the first before the body and the second after
  // the face and glasses. An empty first layer is dropped there.
  short: (hair: string) => [
    '',
    path('M55 98Q46 42 102 41 154 42 145 98 140 80 128 69 98 74 76 65 62 78 55 98z', hair) +
      path('M70 56q26-16 56-6-26-2-50 10z', '#ffffff', 'opacity=".16"'),
  ],
  parted: (hair: string) => [
    '',
    path('M55 100Q46 46 92 41 154 36 145 100 142 82 132 73 98 78 82 54 78 80 55 100z', hair) +
      path('M92 50q26-6 42 12-22-10-42-12z', '#ffffff', 'opacity=".16"'),
  ],
  // Each row holds the x, y and radius of a curl. Its shine is derived from these, up and to the
  // left: the curl 58, 80, 14 gets a circle of radius 4.9 at 53.8, 75.1.
  curls: (hair: string) => [
    '',
    [
      [58, 80, 14],
      [66, 60, 16],
      [84, 47, 17],
      [106, 43, 17],
      [126, 52, 16],
      [140, 68, 15],
      [143, 86, 11],
      [84, 62, 11],
      [112, 60, 12],
    ]
      .map(
        ([x = 0, y = 0, r = 0]) =>
          circle(x, y, r, hair) + circle(x - r * 0.3, y - r * 0.35, r * 0.35, '#ffffff', 'opacity=".12"'),
      )
      .join(''),
  ],
  cloud: (hair: string) => [
    circle(100, 78, 60, hair) + circle(54, 100, 26, hair) + circle(146, 100, 26, hair),
    path('M57 94Q58 52 100 52T143 94Q134 70 118 72 104 62 90 72 70 66 57 94z', hair),
  ],
  long: (hair: string) => [
    path('M50 98Q42 36 100 37T150 98q0 34 10 66-60 16-120 0 10-32 10-66z', darker(hair)),
    path('M56 104Q48 44 100 43T144 104Q142 78 112 62 90 90 56 104z', hair),
  ],
  bob: (hair: string) => [
    path('M47 98Q42 36 100 37T153 98q2 26-8 44H55q-10-18-8-44z', darker(hair)),
    path('M54 104Q48 43 100 42T146 104l-8-24Q100 66 62 80z', hair),
  ],
  bun: (hair: string) => [
    circle(100, 34, 20, darker(hair)) + circle(100, 32, 17, hair),
    path('M55 100Q48 44 100 43T145 100Q136 64 100 62T55 100z', hair),
  ],
  // Each plait is four circles that go down by 16, move outwards by 2 and shrink by 1, in
  // alternating shades. The last one on the left is at 42, 160, and the ribbon from 33 to 51 is
  // centred on it, so both must move together.
  plaits: (hair: string) => [
    [0, 1, 2, 3]
      .map(
        (i) =>
          circle(48 - i * 2, 112 + i * 16, 13 - i, i % 2 ? hair : darker(hair, 0.12)) +
          circle(152 + i * 2, 112 + i * 16, 13 - i, i % 2 ? hair : darker(hair, 0.12)),
      )
      .join('') +
      rect(33, 164, 18, 7, colour.berry, 3) +
      rect(149, 164, 18, 7, colour.berry, 3),
    path('M54 104Q48 43 100 43T146 104Q140 76 100 54 60 76 54 104z', hair) +
      line('M100 44v10', darker(hair), 3),
  ],
  tail: (hair: string) => [
    path('M132 46q44-6 40 44-2 36 8 56-40-4-40-52 0-26-16-36z', darker(hair)),
    path('M55 102Q46 44 98 42 154 42 145 102 140 74 120 60 96 78 55 102z', hair),
  ],
  // The hair at the sides belongs to the back layer, so that the ears and the face cover its inner
  // part.
  bald: (hair: string) => [
    oval(58, 96, 11, 18, hair) + oval(142, 96, 11, 18, hair),
    path('M76 62q22-12 40-4-20-2-36 10z', '#ffffff', 'opacity=".3"'),
  ],
  // The front layer covers the whole head, so it needs a hole for the face. The second outline in
  // the path is that hole, and it stays open because of the "evenodd" rule.
  scarf: (cloth: string) => [
    path('M46 100Q40 32 100 32T154 100q4 40 16 76H30q12-36 16-76z', darker(cloth, 0.18)),
    `<path d="M46 100Q42 34 100 34T154 100 142 164 100 168 46 140 46 100zM61 100q0 42 39 44 39-2 39-44-2-42-39-42T61 100z" fill="${cloth}" fill-rule="evenodd"/>` +
      line('M60 146q38 24 82-2M56 62q16-20 44-20', darker(cloth, 0.18), 3, 'opacity=".7"'),
  ],
} satisfies Record<string, (hair: string) => [string, string]>;

/**
 * Hats come last in portrait(), on top of the hair. Each is called with the colour of the clothes,
 * but "straw" and "flower" ignore it and keep their own colours.
 */
const HATS = {
  straw: () =>
    oval(100, 66, 80, 15, '#d99a2b') +
    oval(100, 62, 80, 14, '#f6cf6b') +
    path('M60 60q2-42 40-42t40 42q-40 14-80 0z', '#f9dc86') +
    path('M59 50q41 16 82 0v11q-41 14-82 0z', colour.berry),
  cap: (clothes: string) =>
    path('M54 74Q52 30 100 30t46 44q-46-12-92 0z', clothes) +
    path('M54 74q46-14 92 0 22 2 30 12-64-2-122-2z', darker(clothes)) +
    circle(100, 31, 5, darker(clothes)),
  // The first four dots alternate between y 58 and 48. The fifth, in the middle, has an even index
  // and is raised by 18 to y 40.
  kerchief: (clothes: string) =>
    path('M52 78Q52 32 100 32t48 46Q100 54 52 78z', clothes) +
    [72, 88, 112, 128, 100]
      .map((x, i) => circle(x, i % 2 ? 48 : 58 - (i === 4 ? 18 : 0), 3.4, '#ffffff', 'opacity=".8"'))
      .join(''),
  flower: () => emoji('hibiscus', { x: 112, y: 34, size: 42, rotate: 12 }),
  wool: (clothes: string) =>
    circle(100, 26, 12, '#fff9ea') +
    path('M55 70Q54 28 100 28t45 42z', clothes) +
    rect(50, 62, 100, 17, '#fff9ea', 8) +
    line('M64 64v13M78 64v13M92 64v13M106 64v13M120 64v13M134 64v13', '#dcc48f', 2.5),
};

/**
 * Draws a shape at both eyes, 18 to the left and right of the centre. The shape is shifted, not
 * mirrored, so anything symmetrical has to use `side`: `x + side * 8` gives 74 and 126.
 */
const both = (shape: (x: number, side: -1 | 1) => string): string => shape(82, -1) + shape(118, 1);
const open = both((x) => oval(x, 101, 5.2, 6.8, INK) + circle(x - 1.6, 98.4, 2, '#fff'));
const smile = line('M87 121q13 12 26 0', INK, 4);

/**
 * Eyes and mouth only: the brows, nose and cheeks are the same in every mood and come from
 * portrait(). The keys are also the public names of the moods, in this order.
 */
const MOODS: Record<string, string> = {
  nice: open + smile,
  happy:
    both((x) => line(`M${x - 7} 102q7-10 14 0`, INK, 4)) +
    path('M84 118h32q-3 18-16 18t-16-18z', '#7a1f24') +
    path('M86 118h28l-1 6H87z', '#fff'),
  cool:
    both(
      (x) =>
        path(`M${x - 15} 92h30q0 20-14 20t-16-20z`, INK) +
        line(`M${x - 8} 98l6 8`, '#ffffff', 3, 'opacity=".5"'),
    ) +
    line('M94 95h12M60 92h8M132 92h8', INK, 4) +
    line('M90 124q14 6 22-5', INK, 4),
  shy:
    both((x) => oval(x + 2, 102, 5, 6.2, INK) + circle(x + 3.4, 99.6, 2, '#fff')) +
    line('M94 123q6 4 12 0', INK, 4) +
    both((x, side) => oval(x + side * 7, 114, 10, 6, '#f0604d', 'opacity=".45"')),
  sleepy: both((x) => line(`M${x - 7} 101q7 6 14 0`, INK, 4)) + oval(100, 125, 6, 7.5, '#7a1f24'),
  cheeky:
    oval(82, 101, 5.2, 6.8, INK) +
    circle(80.4, 98.4, 2, '#fff') +
    line('M111 102q7-8 14 0', INK, 4) +
    path('M100 123q10 0 12-3 2 14-6 14t-6-11z', '#ff8a80') +
    line('M86 119q14 9 28 0', INK, 4),
};

/**
 * The lines depend on the lenses: with a radius of 14 around 82 and 118, the inner edges are at 96
 * and 104, where the bridge starts and ends, and the outer ones at 68 and 132, where the side
 * pieces begin.
 */
const GLASSES =
  both((x) => circle(x, 101, 14, '#ffffff', `fill-opacity=".25" stroke="${INK}" stroke-width="3.5"`)) +
  line('M96 99q4-3 8 0M58 96l10 3M142 96l-10 3', INK, 3.5);

/**
 * Beards are drawn before the nose and the mood, so that both stay visible. The full beard has a
 * dark opening under the mood's mouth.
 */
const BEARDS = {
  full: (hair: string) =>
    path('M58 104q2 52 42 54t42-54q-6 16-20 14-12-8-22-2-10-6-22 2-14 2-20-14z', hair) +
    path('M86 124q14-8 28 0-14 12-28 0z', '#7a1f24'),
  moustache: (hair: string) => path('M100 114q-14-6-24 8 14 6 24-2 10 8 24 2-10-14-24-8z', hair),
};

const { berry, leaf, skyDeep, sun, wood, leafLight } = colour;
const [PLUM, ROSE, TEAL, ORANGE] = ['#8a5fb0', '#e07a9b', '#3f7d86', '#e8863c'];

/**
 * The position in the list is the number that callers pass to villager(). Inserting or moving an
 * entry therefore gives existing numbers another person.
 */
const WOMEN: Look[] = [
  { clothes: berry, skin: 'dark', hair: BLACK, cut: 'cloud', hat: 'flower' },
  { clothes: leaf, skin: 'pale', hair: GINGER, cut: 'plaits', freckles: true },
  { clothes: skyDeep, skin: 'light', hair: WHITE, cut: 'bun', glasses: true, isOld: true },
  { clothes: leafLight, skin: 'light', hair: BROWN, cut: 'long', hat: 'straw' },
  { clothes: wood, skin: 'olive', hair: BLACK, cut: 'bob' },
  { clothes: sun, skin: 'brown', hair: TEAL, cut: 'scarf' },
  { clothes: PLUM, skin: 'pale', hair: BLOND, cut: 'tail', glasses: true },
  { clothes: ROSE, skin: 'tan', hair: CHESTNUT, cut: 'long', hat: 'kerchief' },
  { clothes: TEAL, skin: 'brown', hair: GREY, cut: 'curls', glasses: true, isOld: true },
  { clothes: ORANGE, skin: 'tan', hair: BLACK, cut: 'tail', hat: 'cap' },
];

/**
 * Must be as long as WOMEN, because LOOKS counts only that list. The same ten colours of clothes
 * occur here, once each, but not all at the same positions.
 */
const MEN: Look[] = [
  { clothes: berry, skin: 'light', hair: GINGER, cut: 'short', beard: 'full' },
  { clothes: leaf, skin: 'dark', hair: BLACK, cut: 'curls' },
  { clothes: skyDeep, skin: 'tan', hair: BLACK, cut: 'parted', glasses: true },
  { clothes: sun, skin: 'brown', hair: BLACK, cut: 'short', hat: 'straw', beard: 'moustache' },
  { clothes: wood, skin: 'pale', hair: WHITE, cut: 'bald', glasses: true, beard: 'moustache', isOld: true },
  { clothes: leafLight, skin: 'olive', hair: BROWN, cut: 'curls', beard: 'full' },
  { clothes: PLUM, skin: 'pale', hair: BLOND, cut: 'parted', freckles: true },
  { clothes: ROSE, skin: 'dark', hair: GREY, cut: 'short', beard: 'full', isOld: true },
  { clothes: TEAL, skin: 'light', hair: CHESTNUT, cut: 'short', hat: 'wool' },
  { clothes: ORANGE, skin: 'brown', hair: BLACK, cut: 'short', hat: 'cap', glasses: true },
];

export const MOOD_NAMES = Object.keys(MOODS);
/** The number of people to choose from. */
export const LOOKS = WOMEN.length;

const GROUNDS = ['#cfeefb', '#fdeec2', '#dff2c4', '#ffe0d6', '#ebe0f8'];

/** Draws a person in a mood. Numbers that are too high start over, and an unknown mood becomes the default one. */
export function villager(sex: 'f' | 'm', number: number, mood: string): string {
  const people = sex === 'f' ? WOMEN : MEN;
  // With ten people, number 12 gives position 2. The background also follows from the position, so
  // with five backgrounds the people at 2 and 7 share one.
  const at = number % people.length;
  const look = people[at];
  const ground = rect(0, 0, 200, 200, GROUNDS[at % GROUNDS.length] ?? '');
  // If there is no entry at the position, as for -1, only the background is drawn. The offset of
  // -14 keeps the enlarged person centred: 100 * 1.14 - 14 = 100.
  return svg(200, 200, ground + (look ? group(portrait(look, mood), -14, -8, 1.14) : ''));
}

function portrait(
  { clothes, skin, hair, cut, hat, glasses, beard, freckles, isOld }: Look,
  mood: string,
): string {
  const face = SKINS[skin];
  // Used for the neck, the ears, the wrinkles and a copy of the face that reaches 5 further down,
  // which leaves a shadow under the chin.
  const shade = darker(face, 0.22);
  const [behind = '', before = ''] = CUTS[cut](hair);
  // A scarf's colour says nothing about the hair, so the brows use the ink colour instead.
  const brow = cut === 'scarf' ? INK : darker(hair);
  // The layers from back to front. Options that are not set leave undefined or false in the list,
  // and the filter removes these before joining. Ordinary glasses are left out for "cool", because
  // that mood brings its own dark pair. The freckles use `i % 3` to repeat the heights 110, 113
  // and 116 on each cheek.
  return [
    behind,
    path('M22 204q0-50 78-50t78 50z', darker(clothes)) + path('M26 208q0-50 74-50t74 50z', clothes),
    path('M84 128h32v30q-16 14-32 0z', shade),
    path('M76 158q24 20 48 0l6 4q-30 26-60 0z', '#ffffff', 'opacity=".85"'),
    circle(57, 103, 9, shade) + circle(143, 103, 9, shade),
    path('M57 92Q58 50 100 50t43 42q2 54-43 54T57 92z', shade),
    path('M57 90Q58 50 100 50t43 40q2 51-43 51T57 90z', face),
    both((x, side) => oval(x + side * 8, 114, 9, 5.5, '#f0705a', 'opacity=".28"')),
    freckles &&
      [74, 82, 90, 110, 118, 126].map((x, i) => circle(x, 110 + (i % 3) * 3, 1.7, '#c9713a')).join(''),
    isOld && line('M64 108l6 3M136 108l-6 3M88 76q12-4 24 0', shade, 2.5),
    beard && BEARDS[beard](hair),
    line('M95 112q5 4 10 0', darker(face, 0.35), 3.5),
    MOODS[mood] ?? MOODS.nice,
    both((x, side) => line(`M${x - 8} ${89 + side}q8-6 16 ${-side}`, brow, 3.5)),
    glasses && mood !== 'cool' && GLASSES,
    before,
    hat && HATS[hat](clothes),
  ]
    .filter(Boolean)
    .join('');
}

/** The fox who guides new players. */
export const guide = svg(
  200,
  200,
  rect(0, 0, 200, 200, GROUNDS[2] ?? '') + group(fox('happy'), 100, 116, 0.78),
);
