/*
 * Puts together whole figures from a `Person`, which holds colours and parts, and a `Pose`, which
 * holds what changes between pictures. `person` lists the layers from back to front and uses
 * `sides` to place a left and a right half around the middle line. Sleeve and hand both read the
 * same entry of `ARMS`, which keeps them joined. Hats and tails are finished strings, while the
 * head is drawn anew for each mood.
 */
import { colour } from '../palette.ts';
import { circle, emoji, group, line, oval, path, rect } from '../svg.ts';
import type { Mood } from './faces.ts';
import { cow, fox, raccoon } from './heads.ts';

/** The people of the farm. Each drawing is 340 wide and 450 high, and stands on its lower edge. */
interface Person {
  head: (mood: Mood) => string;
  fur: string;
  shirt: string;
  shirtShade: string;
  trousers: string;
  trousersShade: string;
  /**
   * Uses the coordinates of the head, so that it tilts with it. An empty string means no hat.
   */
  hat: string;
  /**
   * Uses the coordinates of the figure and is drawn before the body, which covers its root.
   */
  tail: string;
}

/** A mood, and either things to hold up or the position of the arms. */
interface Pose {
  mood?: Mood;
  left?: string;
  right?: string;
  /**
   * A position given here takes precedence over the one that follows from `left` or `right`.
   */
  arms?: { left?: Arm; right?: Arm };
  /** The rotation of the head in degrees. */
  tilt?: number;
}
/**
 * Follows the keys of `ARMS`, so a new entry there can be used in a pose at once.
 */
type Arm = keyof typeof ARMS;

const STRAW_HAT = [
  oval(0, -64, 128, 24, '#d99a2b'),
  oval(0, -70, 128, 23, '#f6cf6b'),
  oval(0, -73, 104, 15, '#e3b144'),
  path('M-66-76c0-46 26-68 66-68s66 22 66 68c-30 14-102 14-132 0z', '#f9dc86'),
  path('M26-141c26 10 40 30 40 65-10 5-26 8-42 9 8-22 10-50 2-74z', '#eec45c'),
  path('M-67-92c40 16 94 16 134 0v18c-36 16-98 16-134 0z', colour.berry),
].join('');

/**
 * The rings are a dashed stroke on the same path as the tail, so both paths must change together.
 * Dashes of 18 and gaps of 24 repeat every 42. An offset of -34 starts 8 into a dash, so the first
 * ring is 10 long.
 */
const RACCOON_TAIL = [
  line('M196 372C262 384 292 336 268 286', '#7d828d', 44),
  path(
    'M196 372C262 384 292 336 268 286',
    'none',
    'stroke="#4c4f59" stroke-width="44" stroke-dasharray="18 24" stroke-dashoffset="-34"',
  ),
].join('');
const FOX_TAIL = [
  line('M196 372C262 384 286 340 266 300', '#f47b20', 46),
  path('M243 300c4-24 16-40 26-50 16 14 26 32 20 52-12 12-36 12-46-2z', '#fff1dc'),
].join('');
const COW_TAIL = line('M200 360C240 372 258 340 252 312', '#fffaf0', 12) + oval(251, 304, 13, 20, '#5a4640');

export const ruvarer: Person = {
  head: raccoon,
  fur: '#9fa4ae',
  shirt: '#ef5b45',
  shirtShade: '#cf3f30',
  trousers: '#3f86d0',
  trousersShade: '#2d69ab',
  hat: STRAW_HAT,
  tail: RACCOON_TAIL,
};

export const vorev: Person = {
  head: fox,
  fur: '#ff9136',
  shirt: '#fff3d6',
  shirtShade: '#ecd5a6',
  trousers: '#4f9d35',
  trousersShade: '#397a24',
  hat: emoji('hibiscus', { x: 30, y: -118, size: 62, rotate: 12 }),
  tail: FOX_TAIL,
};

export const daisy: Person = {
  head: cow,
  fur: '#fffaf0',
  shirt: '#ffcf4f',
  shirtShade: '#e5a927',
  trousers: '#8461b8',
  trousersShade: '#664793',
  hat: '',
  tail: COW_TAIL,
};

export function person(who: Person, { mood = 'happy', left, right, arms = {}, tilt = 0 }: Pose = {}): string {
  const { shirt, shirtShade, trousers, trousersShade } = who;
  // The defaults apply only to arms that the pose leaves out. With `left` set and no `arms`, the
  // left arm is raised; with `arms.left` as `waving`, it waves and still holds the thing.
  const { left: leftArm = left ? 'raised' : 'hanging', right: rightArm = right ? 'raised' : 'hanging' } =
    arms;
  // Sleeves come before the shirt, which covers the shoulders. Hands come after the head, so that
  // held things lie in front of the face and hat.
  const parts = [
    oval(150, 438, 104, 11, colour.ink, 'opacity=".18"'),
    who.tail,
    // Boots and legs.
    sides(leg(trousersShade), leg(trousersShade)),
    sides(sleeve(who, leftArm), sleeve(who, rightArm)),
    // Shirt, then overalls with straps, bib and pocket.
    path('M94 276c2-24 22-36 56-36s54 12 56 36l4 60H90z', shirt),
    path('M100 256h100c0 18-20 28-50 28s-50-10-50-28z', shirtShade),
    path('M86 330q0-16 14-22l8-24h84l8 24q14 6 14 22v36q0 20-20 20h-88q-20 0-20-20z', trousers),
    path('M86 352q64 22 128 0v14q0 20-20 20h-88q-20 0-20-20z', trousersShade),
    line('M112 290 106 254M188 290 194 254', trousers, 15),
    circle(113, 292, 7, colour.sun),
    circle(187, 292, 7, colour.sun),
    path('M126 306h48v18q0 14-14 14h-20q-14 0-14-14z', trousersShade),
    line('M130 313h40', '#ffffff', 2.5, 'stroke-dasharray="5 6" opacity=".7"'),
    group(who.head(mood) + who.hat, 150, 160, 0.98, tilt),
    sides(hand(who, leftArm, left), hand(who, rightArm, right)),
  ];
  // The parts are drawn around x = 150. The shift by 20 moves them to 170, the middle of a drawing
  // 340 wide.
  return group(parts.join(''), 20, 0);
}

/**
 * Drawn for the right half, with x counted from the middle line. Starting at 6 leaves a gap of 12
 * between the legs.
 */
const leg = (trousers: string): string =>
  path('M6 372h48v50H6z', trousers) +
  path('M6 410h48q16 4 18 18 0 8-8 8H6q-4 0-4-6v-14q0-6 4-6z', '#7a4a26') +
  rect(2, 430, 70, 8, '#563015', 4);

/**
 * `way` is the line of the sleeve, and `x` and `y` are the centre of the hand. Keep the hand near
 * the end of the line, or it comes off the arm.
 */
const ARMS = {
  raised: { way: 'M42 264Q94 302 118 276', x: 122, y: 268 },
  hanging: { way: 'M42 264Q82 284 80 322', x: 79, y: 336 },
  waving: { way: 'M42 264Q104 292 130 240', x: 134, y: 228 },
};

const sleeve = ({ shirt, shirtShade }: Person, arm: Arm): string => {
  const { way } = ARMS[arm];
  // The darker stroke is 7 wider, so 3.5 of it shows as an edge on each side.
  return line(way, shirtShade, 34) + line(way, shirt, 27);
};

const hand = ({ fur }: Person, arm: Arm, thing?: string): string => {
  const { x, y } = ARMS[arm];
  const held = thing ? emoji(thing, { x: x - 36, y: y - 84, size: 88, rotate: 12 }) : '';
  // The hand is painted last, so that it seems to grip the thing.
  return held + circle(x, y, 17, fur);
};

/** Draws the left half mirrored. */
const sides = (left: string, right: string): string =>
  `<g transform="translate(150 0) scale(-1 1)">${left}</g><g transform="translate(150 0)">${right}</g>`;
