/*
 * Checks how a figure is dressed and animated by drawing it and reading pixels back. `squares`
 * gives each slot a bone and a white square, and `coloursOf` samples the middle of each place. A
 * position in its result therefore stands for a slot while nothing moves, and reveals the shift of
 * a bone when something does. Slots and colours live in module-wide objects, so they are reset
 * before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import type { Region, Skeleton } from './skeleton.ts';
import { defaultify, type Theme, ThemeColors, ThemeMeta } from './themes.ts';
import { VSpine } from './vspine.ts';

const SIZE = 10;
const SLOTS = ['fur', 'paw', 'claw', 'fur_lock', 'hat', 'shadow', 'always'];

/** Creates a figure in which each slot is a white square. The squares stand side by side, from the left. */
async function squares(): Promise<Skeleton> {
  const page = new Image();
  const canvas = Object.assign(make('canvas'), { width: SIZE, height: SIZE });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no canvas.');
  context.fillStyle = '#fff';
  context.fillRect(0, 0, SIZE, SIZE);
  page.src = canvas.toDataURL();
  await page.decode();
  const whole = { width: SIZE, height: SIZE, left: 0, bottom: 0 };
  const square: Region = { page, x: 0, y: 0, width: SIZE, height: SIZE, turned: false, whole };
  const worn = (...names: string[]): Skeleton['skins'][string] =>
    Object.fromEntries(names.map((name) => [name, { [name]: { path: 'square' } }]));
  // Pictures are centred on their bone and the y axis points up, so a root at (5, -5) puts the
  // first square at 0 to 10 on both canvas axes.
  return {
    bones: [
      { name: 'root', x: SIZE / 2, y: -SIZE / 2 },
      ...SLOTS.map((name, i) => ({ name, parent: 'root', x: i * SIZE })),
    ],
    slots: SLOTS.map((name) => ({ name, bone: name, attachment: name })),
    skins: { default: worn('always', 'shadow'), cat: worn('fur', 'paw', 'claw', 'fur_lock', 'hat') },
    regions: new Map([['square', square]]),
  };
}

const [red, white, none] = ['255 0 0 255', '255 255 255 255', '0 0 0 0'];

function coloursOf(spine: VSpine): string[] {
  const canvas = Object.assign(make('canvas'), { width: SLOTS.length * SIZE, height: SIZE });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('There is no canvas.');
  spine.draw(context, 0, 0);
  return SLOTS.map((_, i) => context.getImageData((i + 0.5) * SIZE, SIZE / 2, 1, 1).data.join(' '));
}

beforeEach(() => {
  vi.restoreAllMocks();
  // Creating a figure adds 'fur_lock' to the `ncset` of 'fur', but only once. Fresh slots and a
  // cleared `isAugmented` let that happen again in each test.
  Object.assign(ThemeMeta, {
    slots: [
      { slot: 'fur', set: ['paw'], cset: true, ncset: ['claw'] },
      { slot: 'hat', optional: true },
    ],
    preset: { fur: 'cat', hat: 'cat', '#fur': '0000FFFF' },
    remove: ['shadow'],
    isAugmented: false,
  });
  ThemeColors.clear();
});

test('a theme sets the skins and colours of a figure, and the preset adds missing ones', async () => {
  ThemeColors.set(7, 'FF0000FF').set('FF0000FF', 7);
  const skeleton = await squares();
  const worn = (theme: Theme): string[] => coloursOf(new VSpine(skeleton, defaultify(theme)));
  // Id 7 becomes red. 'paw' shares it through `cset`, 'claw' and 'fur_lock' keep the original
  // white, and the optional 'hat' is not filled in from the preset.
  expect(worn({ '#fur': 7 })).toEqual([red, red, white, white, none, none, white]);
  const green = { fur: 'cat', '#fur': 'no colour', hat: 'cat', '#hat': '00FF0080' };
  expect(worn(green)).toEqual([white, white, white, white, '0 255 0 128', none, white]);
  expect(worn({ fur: 'dog', hat: '' })).toEqual([none, none, none, none, none, none, white]);
  const spine = new VSpine(skeleton);
  spine.refresh(green, { slots: ['fur'] });
  expect(coloursOf(spine)).toEqual([white, white, white, white, none, none, white]);
});

test('a random theme from the catalogue works even before the colours are loaded', async () => {
  const spine = new VSpine(await squares());
  // At 0.4 the optional hat is skipped, at 0.6 it is worn.
  const chance = vi.spyOn(Math, 'random').mockReturnValue(0.4);
  expect(spine.randomize()).toEqual({ fur: 'cat' });
  chance.mockReturnValue(0.6);
  ThemeColors.set(7, 'FF0000FF').set('FF0000FF', 7);
  expect(spine.randomize()).toEqual({ fur: 'cat', '#fur': 'FF0000FF', hat: 'cat', '#hat': 'FF0000FF' });
});

test('a figure idles in random order, repeats a requested animation, and is deformed by its bones', async () => {
  const skeleton = await squares();
  const moved = (x: number) => ({
    duration: 2,
    bones: {
      always: {
        x: [
          [0, 0],
          [1, x],
          [2, 0],
        ] as [number, number][],
      },
    },
  });
  skeleton.animations = { idle: moved(-SIZE), idle2: moved(-2 * SIZE) };
  // Corner 0 is the upper left one. It lies at (-5, 5) from the bone, since v grows downwards but
  // y upwards.
  const corners = [0, 1, 2, 3].map((i) => {
    const [u, v] = [i % 2, i >> 1];
    return { u, v, pulls: [{ bone: 'always', x: (u - 0.5) * SIZE, y: (0.5 - v) * SIZE, weight: 1 }] };
  });
  const bent = { path: 'square', mesh: { triangles: [0, 1, 2, 1, 2, 3], corners } };
  skeleton.skins.default = { always: { always: bent } };
  const spine = new VSpine(skeleton, {});
  const place = (): number => coloursOf(spine).indexOf(white);
  const after = (seconds: number): [boolean, number] => [spine.advance(seconds), place()];
  vi.spyOn(Math, 'random').mockReturnValue(0.6);
  // The square rests at place 6. 'idle' has moved it by one place after 1 second and ends after 2;
  // then 0.6 picks 'idle2', which moves it by two.
  expect([place(), after(1), after(1), after(1)]).toEqual([6, [false, 5], [true, 6], [false, 4]]);
  spine.refresh({}, { animation: 'idle' });
  // In a loop of 2 seconds, 3 wrap to 1, and 2 more end at 1 again, so the square stays at 5 and
  // no end is reported.
  expect([after(3), after(2)]).toEqual([
    [false, 5],
    [false, 5],
  ]);
});
