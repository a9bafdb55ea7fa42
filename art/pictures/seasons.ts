import { type Drawing, draw, emoji } from '../svg.ts';
import { loading } from './land.ts';
import { logo } from './logo.ts';

/** The loading screen and the logo in each season: the usual ones with additional pictures. */

const SEASONS: Record<string, [falling: string, large: string]> = {
  spring: ['cherry-blossom', 'tulip'],
  summer: ['sunflower', 'beach-with-umbrella'],
  fall: ['fallen-leaf', 'jack-o-lantern'],
  winter: ['snowflake', 'snowman-without-snow'],
};
/** Positions as fractions of the screen's width and height, and the size of each picture. */
const FALLING = [
  [0.06, 0.05, 70],
  [0.8, 0.03, 90],
  [0.42, 0.02, 54],
  [0.9, 0.2, 60],
  [0.02, 0.26, 84],
  [0.14, 0.42, 50],
  [0.84, 0.4, 76],
  [0.55, 0.37, 44],
] as const;

const over = ({ width, height, frames: [plain = ''] }: Drawing, ...things: string[]): Drawing =>
  draw(width, height, plain.replace(/^<svg[^>]*>|<\/svg>$/g, '') + things.join(''));

const scene = (falling: string, large: string): Drawing =>
  over(
    loading,
    ...FALLING.map(([x, y, size], i) =>
      emoji(falling, { x: x * loading.width, y: y * loading.height, size, rotate: i * 47 }),
    ),
    emoji(large, { x: loading.width * 0.4, y: loading.height * 0.71, size: 170 }),
  );

const sign = (falling: string): Drawing =>
  over(
    logo(),
    emoji(falling, { x: 14, y: 150, size: 104, rotate: -14 }),
    emoji(falling, { x: 680, y: 160, size: 90, rotate: 20 }),
  );

/** By address. */
export const seasons: Record<string, Drawing> = Object.fromEntries(
  Object.entries(SEASONS).flatMap(([season, [falling, large]]): [string, Drawing][] => [
    [`/fyn5/land/loading_${season}.png`, scene(falling, large)],
    [`/fyn5/img/fyn_logo_${season}.png`, sign(falling)],
  ]),
);
