import { stillCat } from '../characters/cat.ts';
import type { Mood } from '../characters/faces.ts';
import { cow, fox, raccoon } from '../characters/heads.ts';
import { emoji, group, isEmoji, type Place } from '../svg.ts';
import { buildings } from './buildings.ts';
import { goods } from './goods.ts';
import { kinds } from './kinds.ts';
import { money } from './money.ts';
import { places } from './places.ts';
import { seasonal } from './seasonal.ts';
import { signs } from './signs.ts';
import { stock } from './stock.ts';
import { tools } from './tools.ts';

const SIZE = 100;
const face = (head: string): string => group(head, SIZE / 2, 54, 0.42);
/** Smaller than the other faces, because its ears are wide. */
const cowFace = (mood: Mood): string => group(cow(mood), SIZE / 2, 54, 0.335);

/** The usual look of the sister game's cat. */
const FUR = '#f2a54c';
const FACE: Parameters<typeof stillCat>[0] = {
  Head: ['cat', FUR],
  Pattern_head: ['stripes', '#c9752a'],
  Eyes: ['open'],
  Mouth: ['default'],
};
const BODY: typeof FACE = {
  Tail: ['cat', FUR],
  Body: ['cat', FUR],
  Bib: ['default', '#fff3dc'],
  Paws: ['cat', FUR],
  Item_neck: ['bow', '#59b4e0'],
};

/** Pictures that the emoji set lacks, or has in a style that does not match the game. */
const own: Record<string, string> = {
  ...signs,
  ...money,
  ...places,
  ...goods,
  ...kinds,
  ...buildings,
  ...stock,
  ...tools,
  ...seasonal,
  'mewheist-cat': group(stillCat({ ...FACE, ...BODY }), 46, 94, 0.27),
  'mewheist-face': group(stillCat(FACE), 50, 137, 0.37),
  raccoon: face(raccoon('happy')),
  fox: face(fox('happy')),
  'cow-face': cowFace('happy'),
  'cow-love': cowFace('love'),
  'cow-worried': cowFace('worried'),
  'cow-grumpy': cowFace('grumpy'),
  'cow-talking': cowFace('talking'),
};

export const isThing = (name: string): boolean => Object.hasOwn(own, name) || isEmoji(name);

/** Draws any picture by name: one of the game's own, or else one of the emoji set. */
export function thing(name: string, place: Place): string {
  const shape = own[name];
  if (!shape) return emoji(name, place);
  const { x = 0, y = 0, size = SIZE, rotate = 0, opacity = 1 } = place;
  const turn = `translate(${x} ${y}) scale(${size / SIZE}) rotate(${rotate} ${SIZE / 2} ${SIZE / 2})`;
  return `<g transform="${turn}" opacity="${opacity}">${shape}</g>`;
}
