/*
 * Builds the name as SVG markup, either alone or beneath the mascot's head. Both exports take it
 * from one helper, which sets the letters along a shallow arc, stacks widened copies as outlines
 * and lays the flower on top. In the larger picture the head comes before the name and the paws
 * after it, so the name lies between them.
 */
import { ruvarer } from '../characters/people.ts';
import { sunflower } from '../shapes/plants.ts';
import { circle, type Drawing, draw, emoji, faded, group, lettersOf, oval } from '../svg.ts';

const WIDTH = 790;
const HEIGHT = 222;
const SIZE = 158;
const BASE = 154;
/** How much higher the middle of the name is than its ends. */
const RISE = 36;
const FLOWER = 50;

/** Draws only the name, for toolbars and lines of text. */
export const wordmark = (): Drawing => draw(WIDTH, HEIGHT, name());

/** Draws the name with the mascot looking over it, high enough to fill a phone's screen. */
export function logo(): Drawing {
  const paw = (x: number): string =>
    [-20, 0, 20]
      .map((dx) => oval(x + dx, 352, 15, 24, ruvarer.fur, 'stroke="#7d828d" stroke-width="3"'))
      .join('');
  return draw(
    WIDTH,
    540,
    [
      emoji('ear-of-corn', { x: 70, y: 190, size: 200, rotate: -12, flip: true }),
      emoji('carrot', { x: 530, y: 158, size: 200, rotate: 8 }),
      group(ruvarer.head('happy') + ruvarer.hat, WIDTH / 2, 222, 1.5),
      group(name(), 0, 316),
      paw(300) + paw(490),
    ].join(''),
  );
}

/** Draws the name. The "o" is a sunflower. */
function name(): string {
  const letters = lettersOf('Furrowfen', SIZE, 5).map((one) =>
    one.letter === 'o' ? { ...one, width: FLOWER * 1.9 } : one,
  );
  const width = letters.reduce((sum, letter) => sum + letter.width, 0);
  const shapes: string[] = [];
  let flower = '';
  let x = (WIDTH - width) / 2;
  for (const { letter, path, width: wide } of letters) {
    const middle = x + wide / 2;
    // Distance from the centre as a share of half the picture, -1 at the left edge and 1 at the
    // right. At 0 a letter stands at 154 - 18 = 136, upright; at 1 it would stand at 172, turned
    // by 8 degrees.
    const out = (middle - WIDTH / 2) / (WIDTH / 2);
    const place = `translate(${middle.toFixed(1)} ${(BASE + RISE * (out * out - 0.5)).toFixed(1)}) rotate(${(out * 8).toFixed(1)})`;
    if (letter === 'o') {
      shapes.push(`<g transform="${place}">${circle(0, -42, FLOWER - 12, 'inherit')}</g>`);
      flower = `<g transform="${place} translate(0 -42)">${sunflower(FLOWER)}</g>`;
    } else shapes.push(`<path transform="${place} translate(${-wide / 2} 0)" d="${path}"/>`);
    x += wide;
  }
  // Without its own fill, the disc behind the flower takes the colour of each group around it, as
  // the letters do. One replacement is enough for one "o".
  const word = shapes.join('').replace('fill="inherit"', '');
  const outlined = (fill: string, stroke: number, down = 0): string =>
    `<g fill="${fill}" stroke="${fill}" stroke-width="${stroke}" stroke-linejoin="round" stroke-linecap="round" transform="translate(0 ${down})">${word}</g>`;
  // Later layers cover earlier ones, so the widest outlines come first.
  return [
    outlined('#1f4009', 44, 10),
    outlined('#1f4009', 44),
    outlined('#5fb52f', 30),
    outlined('#2f6b17', 16, 4),
    faded((fill) => `<g fill="${fill}">${word}</g>`, '#ffffff', '#fff3c0', '#ffcf4a'),
    flower,
  ].join('');
}
