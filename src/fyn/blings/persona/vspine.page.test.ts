import { expect, test } from 'vitest';
import { make } from '../../../platform/dom.ts';
import type { Region, Skeleton } from './skeleton.ts';
import { defaultify, type Theme, ThemeMeta } from './themes.ts';
import { VSpine } from './vspine.ts';

const SIZE = 10;
const SLOTS = ['fur', 'paw', 'claw', 'fur_lock', 'hat', 'shadow', 'always'];

/** Every slot is a white square of its own, side by side from the left. */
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

test('a theme dresses a figure in its skins and colours, and the preset fills what is missing', async () => {
  Object.assign(ThemeMeta, {
    slots: [
      { slot: 'fur', set: ['paw'], cset: true, ncset: ['claw'] },
      { slot: 'hat', optional: true },
    ],
    preset: { fur: 'cat', hat: 'cat', '#fur': '0000FFFF' },
    remove: ['shadow'],
    colours: new Map([[7, 'FF0000FF']]),
    isAugmented: false,
  });
  const skeleton = await squares();
  const coloursOf = (theme: Theme): string[] => {
    const canvas = Object.assign(make('canvas'), { width: SLOTS.length * SIZE, height: SIZE });
    const context = canvas.getContext('2d');
    if (!context) throw new Error('There is no canvas.');
    new VSpine(skeleton, defaultify(theme)).draw(context, 0, 0, 1);
    return SLOTS.map((_, i) => context.getImageData((i + 0.5) * SIZE, SIZE / 2, 1, 1).data.join(' '));
  };
  const [red, white, none] = ['255 0 0 255', '255 255 255 255', '0 0 0 0'];
  expect(coloursOf({ '#fur': 7 })).toEqual([red, red, white, white, none, none, white]);
  const green = { fur: 'cat', '#fur': 'no colour', hat: 'cat', '#hat': '00FF0080' };
  expect(coloursOf(green)).toEqual([white, white, white, white, '0 255 0 128', none, white]);
  expect(coloursOf({ fur: 'dog', hat: '' })).toEqual([none, none, none, none, none, none, white]);
});
