import { colour } from '../../art/palette.ts';
import type { AvatarParts } from '../../src/vod/records.ts';
import { network, Raw } from '../ground/router.ts';

/** Stock avatars. Their ids tell the sex, the face and the colour of the clothes, as in "f-nice-04". */

const EYES = '<path d="M42 52h0M58 52h0" stroke-width="6"/>';
const FACES: Record<string, string> = {
  nice: `${EYES}<path d="M41 61q9 8 18 0"/>`,
  happy: '<path d="M38 53q4-6 8 0M54 53q4-6 8 0"/><path fill="#fff" d="M40 60h20q-10 14-20 0z"/>',
  cool: '<path fill="currentColor" d="M34 48h14l-2 7H36zM52 48h14l-2 7H54z"/><path d="M46 49h8M43 64h12"/>',
  shy: `${EYES}<path d="M46 64h8"/><path stroke="#ef9a8c" stroke-width="5" d="M36 60h3M61 60h3"/>`,
  sleepy: '<path d="M38 53h8M54 53h8M47 63q3 5 6 0"/>',
  cheeky: '<path d="M42 52h0" stroke-width="6"/><path d="M54 52h8M42 61q10 6 17-2"/>',
};
const { berry, leaf, skyDeep, sun, wood, leafLight } = colour;
const COLOURS = [berry, leaf, skyDeep, sun, wood, leafLight, '#8a5fb0', '#e07a9b', '#3f7d86', '#e8863c'];

network.on(
  'GET',
  '/1/avatars',
  (): AvatarParts => ({
    faces_r: Object.fromEntries(Object.keys(FACES).map((face) => [face, 1])),
    colors_r: Object.fromEntries(COLOURS.map((_, i) => [String(i + 1).padStart(2, '0'), 1])),
  }),
);
network.on('GET', '/ZelvPlay/avatars/:file', ({ params }) => avatar(params.file));

/** The picture of an avatar, whatever comes after its id. Any other id gives a face, too. */
export function avatar(id: string): Raw {
  const [, sex = 'f', face = 'nice', code = '1'] = /^([fm])-(\w+?)-(\d+)/.exec(id) ?? [];
  const at = (i: number): string => COLOURS[i % COLOURS.length] ?? berry;
  const hat = at(Number(code) - 1);
  const hair = sex === 'f' ? '<path d="M26 44q-5 26 4 34h40q9-8 4-34z"/>' : '<path d="M29 44h42v10H29z"/>';
  return new Raw(
    'image/svg+xml',
    `<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200" viewBox="0 0 100 100">
    <path fill="${colour.sky}" d="M0 0h100v100H0z"/>
    <g fill="${colour.woodDark}">${hair}</g>
    <path fill="${at(Number(code) + 1)}" d="M18 100c0-20 14-26 32-26s32 6 32 26z"/>
    <circle cx="50" cy="53" r="22" fill="#f6cfa3"/>
    <path fill="${hat}" d="M12 41c10-8 66-8 76 0 2 5-78 5-76 0zM30 37c0-27 40-27 40 0z"/>
    <g color="${colour.ink}" fill="none" stroke="${colour.ink}" stroke-width="2.5" stroke-linecap="round">
      ${FACES[face] ?? FACES.nice}
    </g>
  </svg>`,
  );
}
