import type { Animation, Attachment, Mesh, SkeletonData } from '../../src/fyn/blings/persona/skeleton.ts';
import { mixed, recoloured } from '../palette.ts';
import { circle, type Drawing, draw, group, line, oval, path } from '../svg.ts';
import { eyes, mouth } from './faces.ts';

/**
 * The cat of the sister game, in the format in which that game exports its figures: a texture with all pieces, an atlas
 * with their positions, and a skeleton that attaches them to bones. The fur is drawn in white and grey, so that themes
 * can give it a colour.
 */

const FOLDER = '/assets/theme/';
const NAME = 'persona_assets_export';
/** The pieces are drawn at half the size of the figure. */
const DETAIL = 0.5;
const GAP = 4;

const EDGE = '#8d8d8d';
const fur = (d: string): string =>
  path(d, '#ffffff', `stroke="${EDGE}" stroke-width="5" stroke-linejoin="round"`);
const both = (half: string): string => `${half}<g transform="scale(-1 1)">${half}</g>`;
const PAW =
  fur('M0-24c24 0 38 14 38 30 0 14-16 18-38 18s-38-4-38-18c0-16 14-30 38-30z') +
  line('M-10 10v8M10 10v8', EDGE, 3);

interface Piece {
  width: number;
  height: number;
  /** Drawn around its centre. */
  body: string;
  mesh?: Mesh;
}
const piece = (width: number, height: number, body: string, mesh?: Mesh): Piece => ({
  width,
  height,
  body,
  mesh,
});

const TAIL = { width: 120, height: 190 };
/** The point where the tail is attached to the body, relative to the centre of the tail. */
const TAIL_ROOT = { x: -40, y: -165 };

/** Returns a mesh along the tail. Its upper half follows the tip. */
function bending(): Mesh {
  const rungs = 6;
  const corners = Array.from({ length: 2 * (rungs + 1) }, (_, i) => {
    const [u, v] = [i % 2, 1 - Math.floor(i / 2) / rungs];
    const [x, y] = [((u - 0.5) * TAIL.width) / DETAIL, ((0.5 - v) * TAIL.height) / DETAIL];
    const weight = Math.min(Math.max((0.75 - v) / 0.5, 0), 1);
    const pulls = [
      { bone: 'tail', x: x - TAIL_ROOT.x, y: y - TAIL_ROOT.y, weight: 1 - weight },
      { bone: 'tip', x, y, weight },
    ];
    return { u, v, pulls };
  });
  const triangles = Array.from({ length: rungs }, (_, rung) =>
    [0, 1, 2, 1, 2, 3].map((corner) => 2 * rung + corner),
  );
  return { corners, triangles: triangles.flat() };
}

const PIECES: Record<string, Piece> = {
  tail: piece(
    TAIL.width,
    TAIL.height,
    fur('M-40 84C10 92 30 50 14 6 0-34 2-62 30-84c16 6 22 22 16 40-8 28 8 44 4 76C44 76 10 96-30 92z'),
    bending(),
  ),
  body: piece(200, 210, fur('M0-98c46 0 60 50 76 98 16 50 6 98-76 98s-92-48-76-98c16-48 30-98 76-98z')),
  bib: piece(100, 120, oval(0, 0, 44, 56, '#ffffff')),
  paws: piece(180, 60, both(group(PAW, 40, 0))),
  head: piece(
    260,
    220,
    fur(
      'M-96-6c-8-40-10-74-2-96 26 4 48 18 62 34 24-6 48-6 72 0 14-16 36-30 62-34 8 22 6 56-2 96 14 58-34 98-96 98S-110 52-96-6z',
    ) + both(path('M84-82c4 18 4 34 0 48-8-14-18-24-32-32 8-6 18-14 32-16z', '#ffb9b9')),
  ),
  stripes: piece(
    260,
    220,
    line('M0-66v34M-22-62l4 26M22-62l-4 26M-92 20l26 4M-92 42l26-2M92 20l-26 4M92 42l-26-2', '#ffffff', 11),
  ),
  spots: piece(260, 220, oval(-52, -8, 36, 40, '#ffffff') + oval(60, 52, 24, 20, '#ffffff')),
  open: piece(180, 70, eyes('happy', 48, 1.5)),
  sleepy: piece(180, 70, line('M-66-4q20 20 40 0M26-4q20 20 40 0', '#2b1d16', 7)),
  mouth: piece(
    110,
    70,
    mouth('happy', 0) + path('M0-14c10 0 15 3 15 8 0 6-8 12-15 12s-15-6-15-12c0-5 5-8 15-8z', '#e8788a'),
  ),
  straw: piece(
    260,
    110,
    oval(0, 24, 118, 24, '#e2b04a') +
      path('M-62 22c0-46 16-66 62-66s62 20 62 66c-30 12-94 12-124 0z', '#f3cb6b') +
      path('M-63 6c30 12 96 12 126 0l1 16c-30 12-98 12-128 0z', '#c8392f'),
  ),
  bow: piece(
    120,
    80,
    both(path('M0 0l50-28v56z', '#ffffff', `stroke="${EDGE}" stroke-width="4" stroke-linejoin="round"`)) +
      circle(0, 0, 12, '#ffffff', `stroke="${EDGE}" stroke-width="4"`),
  ),
  yarn: piece(
    110,
    110,
    circle(0, 0, 48, '#ffffff', `stroke="${EDGE}" stroke-width="4"`) +
      line('M-34-20q30-22 62 0M-42 4q40-26 82 0M-30 28q30-20 60 0', EDGE, 4),
  ),
  shade: piece(200, 40, oval(0, 0, 92, 14, '#000000', 'opacity=".3"')),
};

/** The slots of the figure: the name, the bone, and the piece that each skin has for it. */
const SLOTS: [slot: string, bone: string, skins: Record<string, string>][] = [
  ['Item_floor', 'floor', { yarn: 'yarn' }],
  ['Tail', 'tail', { cat: 'tail' }],
  ['Body', 'body', { cat: 'body' }],
  ['Bib', 'bib', { default: 'bib' }],
  ['Paws', 'paws', { cat: 'paws' }],
  ['Shadow_head', 'neck', { default: 'shade' }],
  ['Head', 'head', { cat: 'head' }],
  ['Pattern_head', 'head', { stripes: 'stripes', spots: 'spots' }],
  ['Eyes', 'eyes', { open: 'open', sleepy: 'sleepy' }],
  ['Mouth', 'mouth', { default: 'mouth' }],
  ['Item_neck', 'collar', { bow: 'bow' }],
  ['Item_head', 'crown', { straw: 'straw' }],
];

const BONES: SkeletonData['bones'] = [
  { name: 'root', scaleX: 1.25, scaleY: 1.25 },
  { name: 'floor', parent: 'root', x: -330, y: 100 },
  { name: 'body', parent: 'root', y: 210 },
  { name: 'tail', parent: 'body', x: 127, y: -173, rotation: -12 },
  { name: 'tip', parent: 'tail', x: -TAIL_ROOT.x, y: -TAIL_ROOT.y },
  { name: 'bib', parent: 'body', y: 10 },
  { name: 'paws', parent: 'root', y: 40 },
  { name: 'neck', parent: 'body', y: 160 },
  { name: 'collar', parent: 'body', y: 124 },
  { name: 'head', parent: 'neck', y: 150 },
  { name: 'eyes', parent: 'head', y: -10 },
  { name: 'mouth', parent: 'head', y: -84 },
  { name: 'crown', parent: 'head', y: 190, rotation: 6 },
];

const blink = (time: number): [number, number][] => [
  [time, 1],
  [time + 0.08, 0.1],
  [time + 0.2, 1],
];
const there = (value: number, from: number, to: number): [number, number][] => [
  [from, 0],
  [from + 0.35, value],
  [to - 0.35, value],
  [to, 0],
];

/** In `idle`, the cat breathes and moves its tail. In `idle2`, it looks at something beside it. */
const ANIMATIONS: Record<string, Animation> = {
  idle: {
    duration: 2.8,
    bones: {
      body: {
        scaleY: [
          [0, 1],
          [1.2, 1.03],
          [2.8, 1],
        ],
      },
      head: {
        y: [
          [0.2, 0],
          [1.4, 5],
          [2.8, 0],
        ],
      },
      tail: {
        rotation: [
          [0, 0],
          [1.3, 5],
          [2.8, 0],
        ],
      },
      tip: {
        rotation: [
          [0, 0],
          [0.8, -14],
          [2, 16],
          [2.8, 0],
        ],
      },
      eyes: { scaleY: blink(1.5) },
    },
  },
  idle2: {
    duration: 3,
    bones: {
      head: { rotation: there(8, 0.2, 2.6), y: there(-6, 0.2, 2.6) },
      eyes: { x: there(10, 0.1, 2.5), scaleY: [...blink(0.2), ...blink(2.2)] },
      tip: {
        rotation: [
          [0.6, 0],
          [0.9, 26],
          [1.2, -12],
          [1.5, 22],
          [2.2, 0],
        ],
      },
    },
  },
};

/** The pieces are placed one below the other. The browser blurs their edges, so there are gaps between them. */
const places = new Map<string, number>();
let depth = GAP;
for (const [name, { height }] of Object.entries(PIECES)) {
  places.set(name, depth);
  depth += height + GAP;
}
const width = Math.max(...Object.values(PIECES).map((one) => one.width)) + 2 * GAP;

function skins(): SkeletonData['skins'] {
  const found: SkeletonData['skins'] = {};
  for (const [slot, , looks] of SLOTS) {
    for (const [skin, name] of Object.entries(looks)) {
      const { width: wide = 0, height = 0, mesh } = PIECES[name] ?? {};
      const attachment: Attachment = { path: name, width: wide / DETAIL, height: height / DETAIL, mesh };
      found[skin] = { ...found[skin], [slot]: { [slot]: attachment } };
    }
  }
  return found;
}

const atlas = (): string =>
  [
    `${NAME}.png`,
    `size: ${width},${depth}`,
    'format: RGBA8888',
    'filter: Linear,Linear',
    'repeat: none',
    ...Object.entries(PIECES).flatMap(([name, one]) => [
      name,
      '  rotate: false',
      `  xy: ${GAP}, ${places.get(name)}`,
      `  size: ${one.width}, ${one.height}`,
      `  orig: ${one.width}, ${one.height}`,
      '  offset: 0, 0',
      '  index: -1',
    ]),
    '',
  ].join('\n');

/** The slots that a theme can change, and the default look of a cat. */
const META = {
  slots: [
    { slot: 'Body', set: ['Tail', 'Paws'], cset: true },
    { slot: 'Head', pattern: 'Pattern_head' },
    { slot: 'Eyes', color: 'eye' },
    { slot: 'Item_neck', color: 'item', optional: true },
    { slot: 'Item_head', color: 'item', optional: true },
    { slot: 'Item_floor', color: 'item', optional: true },
  ],
  remove: ['Shadow_head'],
  preset: { Body: 'cat', '#Body': 'F2B25CFF', Head: 'cat', '#Head': 'F2B25CFF', Eyes: 'open' },
};

/** Returns the position and rotation of a bone, relative to the root. */
function standing(name: string): { x: number; y: number; rotation: number } {
  const bone = BONES.find((one) => one.name === name);
  if (!bone) return { x: 0, y: 0, rotation: 0 };
  const { x, y, rotation } = standing(bone.parent ?? '');
  const turn = (rotation * Math.PI) / 180;
  const [right, up] = [bone.x ?? 0, bone.y ?? 0];
  return {
    x: x + right * Math.cos(turn) - up * Math.sin(turn),
    y: y + right * Math.sin(turn) + up * Math.cos(turn),
    rotation: rotation + (bone.rotation ?? 0),
  };
}

/** Draws the cat for other pictures. Expects the skin and colour for each slot, and leaves all others empty. */
export const stillCat = (worn: Record<string, [skin: string, colour?: string]>): string =>
  SLOTS.map(([slot, bone, skins]) => {
    const [skin = '', colour = '#ffffff'] = worn[slot] ?? [];
    const drawn = PIECES[skins[skin] ?? ''];
    if (!drawn) return '';
    // The centre of the tail is at the bone of its tip.
    const { x, y, rotation } = standing(drawn.mesh ? 'tip' : bone);
    const body = recoloured(drawn.body, { '#ffffff': colour, [EDGE]: mixed(colour, '#2b1d16', 0.5) });
    return group(body, x * DETAIL, -y * DETAIL, 1, -rotation);
  }).join('');

export const CAT_PAGE: { address: string; drawing: Drawing } = {
  address: `${FOLDER}${NAME}.png`,
  drawing: draw(
    width,
    depth,
    Object.entries(PIECES)
      .map(([name, one]) => group(one.body, GAP + one.width / 2, (places.get(name) ?? 0) + one.height / 2))
      .join(''),
  ),
};

export const CAT_FILES: Record<string, string> = {
  [`${FOLDER}meta.json`]: JSON.stringify(META),
  [`${FOLDER}${NAME}.json`]: JSON.stringify({
    bones: BONES,
    slots: SLOTS.map(([name, bone]) => ({ name, bone, attachment: name })),
    skins: skins(),
    animations: ANIMATIONS,
  }),
  [`${FOLDER}${NAME}.atlas`]: atlas(),
};
