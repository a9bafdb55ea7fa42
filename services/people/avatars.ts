import { guide, LOOKS, MOOD_NAMES, villager } from '../../art/characters/villagers.ts';
import { png } from '../../art/making.ts';
import type { AvatarParts } from '../../src/vod/records.ts';
import { network, Raw } from '../ground/router.ts';

/** Stock avatars. Their ids tell the sex, the face and the colour of the clothes, as in "f-nice-04". */

const codeOf = (number: number): string => String((number % LOOKS) + 1).padStart(2, '0');

export const avatarId = (sex: 0 | 1, face: string, number: number): string =>
  `${sex ? 'f' : 'm'}-${face}-${codeOf(number)}`;

/** Only the guide has this one. */
export const FOX = 'fox';

network.on(
  'GET',
  '/1/avatars',
  (): AvatarParts => ({
    faces_r: Object.fromEntries(MOOD_NAMES.map((face) => [face, 1])),
    colors_r: Object.fromEntries(Array.from({ length: LOOKS }, (_, i) => [codeOf(i), 1])),
  }),
);
network.on('GET', '/ZelvPlay/avatars/:file', ({ params }) => sent(avatar(params.file)));

/** The drawing of an avatar, whatever comes after its id. Any other id gives a face, too. */
export function avatar(id: string): string {
  const [, sex, face = '', code = '1'] = /^([fm])-(\w+?)-(\d+)/.exec(id) ?? [];
  if (id.startsWith(FOX)) return guide;
  return villager(sex === 'm' ? 'm' : 'f', Number(code) + LOOKS - 1, face);
}

/** A drawing goes out as a picture of dots, which a list of friends draws far faster. */
export const sent = async (drawing: string): Promise<Raw> => new Raw('image/png', await png(drawing));
