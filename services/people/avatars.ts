import { guide, LOOKS, MOOD_NAMES, villager } from '../../art/characters/villagers.ts';
import { png } from '../../art/rendering.ts';
import type { AvatarParts } from '../../src/vod/records.ts';
import { network, Raw } from '../server/router.ts';

/** Built-in avatars. Their IDs contain the sex, the facial expression and the number of the look, as in "f-nice-04". */

const codeOf = (number: number): string => String((number % LOOKS) + 1).padStart(2, '0');

export const avatarId = (sex: 0 | 1, face: string, number: number): string =>
  `${sex ? 'f' : 'm'}-${face}-${codeOf(number)}`;

/** The avatar of the guide. Players cannot choose it. */
export const FOX = 'fox';

network.on(
  'GET',
  '/1/avatars',
  (): AvatarParts => ({
    faces_r: Object.fromEntries(MOOD_NAMES.map((face) => [face, 1])),
    colors_r: Object.fromEntries(Array.from({ length: LOOKS }, (_, i) => [codeOf(i), 1])),
  }),
);
network.on('GET', '/ZelvPlay/avatars/:file', ({ params }) => pngResponse(avatar(params.file)));

/** Returns the drawing of an avatar. Ignores anything after the ID. Unknown IDs also give a face. */
export function avatar(id: string): string {
  const [, sex, face = '', code = '1'] = /^([fm])-(\w+?)-(\d+)/.exec(id) ?? [];
  if (id.startsWith(FOX)) return guide;
  return villager(sex === 'm' ? 'm' : 'f', Number(code) + LOOKS - 1, face);
}

/** Sends a drawing as PNG, because lists of friends render bitmaps much faster than SVG. */
export const pngResponse = async (drawing: string): Promise<Raw> => new Raw('image/png', await png(drawing));
