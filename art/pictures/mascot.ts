/*
 * Turns lists of poses into strips of frames, and adds a meadow as their background. A strip calls
 * its drawing function with a time, from which the speaker and the animals look up their frame,
 * while the chicks compute their height from it directly. The length of a list therefore sets the
 * number of frames.
 */
import { person, ruvarer } from '../characters/people.ts';
import { crops, fence, tufts } from '../shapes/scenery.ts';
import { thing } from '../shapes/thing.ts';
import { type Drawing, draw, group, oval } from '../svg.ts';
import { farm } from './land.ts';
import { strip } from './sprites.ts';

/** The speaking mascot and the animals around him, as frames side by side. */

const DETAIL = 1.5;
const SIZE = { width: 340, height: 450 };

type Pose = Parameters<typeof person>[1];

/**
 * Multiplying the time by the number of poses gives the index back, and rounding removes
 * floating-point error: with six poses, 0.5 picks index 3. The same factor enlarges the frame and
 * the person, so he still fills it.
 */
const speaker = (...poses: Pose[]): Drawing =>
  strip(poses.length, SIZE.width * DETAIL, SIZE.height * DETAIL, (time) =>
    group(person(ruvarer, poses[Math.round(time * poses.length)]), 0, 0, DETAIL),
  );

/** Draws an animal that leans and stretches while its feet stand still. */
const animal = (name: string, frames: [lean: number, stretch: number][]): Drawing =>
  strip(frames.length, 200, 200, (time) => {
    const [lean, stretch] = frames[Math.round(time * frames.length)] ?? [0, 1];
    // The middle of the lower edge lies at the origin, so the turn and the stretch below leave the
    // feet in place. The shadow stays outside that group and doesn't move.
    const body = thing(name, { x: -88, y: -176, size: 176 });
    return (
      oval(100, 186, 78, 10, '#2b6114', 'opacity=".25"') +
      `<g transform="translate(100 188) rotate(${lean}) scale(1 ${stretch})">${body}</g>`
    );
  });

/** Three chicks that hop one after another. */
const chicks = strip(8, 300, 200, (time) =>
  [0, 1, 2]
    .map((i) => {
      // Each chick follows a third of a cycle after the one before, and negative values become 0,
      // which keeps it on the ground for half the time. At 0.25 the first is at its full height of
      // 34 and its shadow shrinks from 34 to 24, while the other two stand.
      const jump = Math.max(Math.sin(2 * Math.PI * (time - i / 3)), 0);
      const [x, y] = [8 + i * 92, 78 + (i % 2) * 16];
      return (
        oval(x + 50, y + (i % 2 ? 88 : 98), 34 - 10 * jump, 7, '#2b6114', 'opacity=".25"') +
        thing(i % 2 ? 'hatching-chick' : 'baby-chick', { x, y: y - 34 * jump, size: 100 })
      );
    })
    .join(''),
);

/** Positions in the meadow. */
const FLOWERS = [
  [70, 1120],
  [640, 1170],
  [330, 1230],
  [800, 1330],
  [120, 1390],
  [520, 1450],
] as const;

export const mascot: Record<string, Drawing> = {
  /** He waves while he speaks, and looks happy at the end. */
  dov1: speaker(
    {},
    { arms: { right: 'raised' }, tilt: 2 },
    { arms: { right: 'waving' }, tilt: 5 },
    { mood: 'talking', arms: { right: 'waving', left: 'raised' }, tilt: 3 },
    { arms: { right: 'raised', left: 'raised' } },
    { mood: 'glad' },
  ),
  dov2: speaker(
    { tilt: -5 },
    { arms: { right: 'raised' }, tilt: -2 },
    { arms: { right: 'waving' }, tilt: 4 },
    { mood: 'glad', arms: { right: 'waving' }, tilt: 6 },
    { mood: 'talking', arms: { right: 'raised', left: 'raised' }, tilt: 2 },
    { mood: 'glad', arms: { right: 'waving' }, tilt: -4 },
    { mood: 'glad' },
  ),
  cow: animal('cow', [
    [0, 1],
    [-2, 0.98],
    [-5, 0.96],
    [-6, 0.95],
    [-3, 0.98],
  ]),
  lamb: animal('lamb', [
    [0, 1],
    [3, 0.93],
  ]),
  chicks,
  newBG: draw(
    900,
    1600,
    [
      farm(900, 1600, 900),
      crops('sunflower', 900, 910, 1010, 1, 8),
      fence(900, 990, 84),
      tufts(900, 1150, 70, '#7cbf43'),
      tufts(900, 1300, 90, '#7cbf43'),
      tufts(900, 1480, 110, '#7cbf43'),
      ...FLOWERS.map(([x, y]) => thing('blossom', { x, y, size: 46 })),
    ].join(''),
  ),
};
