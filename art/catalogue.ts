import { basename } from 'node:path';
import { baseList, EMOTES, GAME_KEYS, gameList, gamePath, shellList } from '../src/fyn/manifest.ts';
import { colour } from './palette.ts';
import { controls, round } from './pictures/controls.ts';
import { land, scenes } from './pictures/scenes.ts';
import { spin } from './pictures/spin.ts';
import { farmSign, fenceTile, surfaces } from './pictures/surfaces.ts';
import { circle, type Drawing, draw, emoji, rect } from './svg.ts';
import { ACTIONS, BOARDS, CARDS, THINGS, VIP_THEMES } from './things.ts';

/** Which drawing stands behind each address that the game asks for. */

const rows = (table: string): [key: string, ...words: string[]][] =>
  table
    .split('\n')
    .filter(Boolean)
    .map((row) => row.split(' ') as [string, ...string[]]);

/** One thing, with a smaller one in its corner. */
function pair(size: number, thing: string, corner?: string, inset = 0.06): string {
  const badge = corner ? emoji(corner, { x: size * 0.56, y: size * 0.56, size: size * 0.42 }) : '';
  return emoji(thing, { x: size * inset, y: size * inset, size: size * (1 - 2 * inset) }) + badge;
}

/** Keys may end in the size in which a screen shows them; phones have twice as many dots. */
function sizeOf(key: string): number {
  const shown = Number(/_?(\d{2,3})(_\w+)?$/.exec(key)?.[1] ?? 48);
  return Math.min(shown * 2, 400);
}

const things = rows(THINGS).map(([key, thing = '', corner]): [string, Drawing] => {
  const size = sizeOf(key);
  return [key, draw(size, size, pair(size, thing, corner))];
});

const actions = rows(ACTIONS).map(([key, thing = '', corner]): [string, Drawing] => [
  `action_${key}`,
  round(colour.paper, colour.wood, pair(128, thing, corner, 0.2), 128),
]);

const boards = rows(BOARDS).map(([key, thing = '']): [string, Drawing] => [
  `LeaderIcon_Board${key}`,
  round('#ffe08a', colour.sunDark, pair(128, thing, undefined, 0.2), 128),
]);

const cardGround = (edge: string): string =>
  rect(0, 0, 200, 280, edge, 22) + rect(10, 10, 180, 260, colour.paper, 14);
const cards = rows(CARDS).flatMap(([key, thing = '', corner]): [string, Drawing][] => [
  [
    `derby_card_${key}`,
    draw(
      200,
      280,
      `${cardGround(colour.skyDeep)}<g transform="translate(30 70)">${pair(140, thing, corner)}</g>`,
    ),
  ],
  [`derby_action_${key}`, round('#d8f3fc', colour.skyDeep, pair(128, thing, corner, 0.2), 128)],
]);
const cardBacks = {
  derby_cardback: '#3d9fd1',
  derby_cardbg_Fish: '#58b7de',
  derby_cardbg_NaturalDisasters: '#8a7fb8',
  derby_cardbg_Offense: '#d9796b',
};

const vipThemes = rows(VIP_THEMES).flatMap(([theme, thing, face = '', edge = '']): [string, Drawing][] => [
  [`vipThemes_${theme}_fenceTile`, fenceTile(face, edge, thing)],
  [`vipThemes_${theme}_fenceTileSnow`, fenceTile(face, edge, thing, true)],
  [`vipThemes_${theme}_farmSignRectangle`, farmSign(false, face, edge, thing)],
  [`vipThemes_${theme}_farmSignSquare`, farmSign(true, face, edge, thing)],
]);

const FACES =
  `grinning-face grinning-face-with-big-eyes winking-face smiling-face-with-heart-eyes face-blowing-a-kiss
  face-savoring-food grinning-squinting-face rolling-on-the-floor-laughing smiling-face-with-sunglasses thinking-face
  neutral-face unamused-face pensive-face sleepy-face crying-face loudly-crying-face angry-face flushed-face
  face-screaming-in-fear star-struck`.split(/\s+/);

/** Small faces in rows, from which texts take theirs. */
function faces(width: number, height: number, cell: number, gap: number): Drawing {
  const across = Math.floor(width / (cell + gap));
  const down = Math.floor(height / (cell + gap));
  const all = Array.from({ length: across * down }, (_, i) =>
    emoji(FACES[i % FACES.length] ?? '', {
      x: (i % across) * (cell + gap),
      y: Math.floor(i / across) * (cell + gap),
      size: cell,
    }),
  );
  return draw(width, height, all.join(''));
}

const byKey: Record<string, Drawing> = {
  ...Object.fromEntries([...things, ...actions, ...boards, ...cards, ...vipThemes]),
  ...Object.fromEntries(
    Object.entries(cardBacks).map(([key, fill]) => [
      key,
      draw(200, 280, cardGround(fill) + circle(100, 140, 60, fill, 'opacity=".6"')),
    ]),
  ),
  emote: faces(160, 128, 32, 0),
  emotesBasic: faces(1516, 116, 54, 0),
  emotesBasic2: faces(1516, 116, 54, 0),
  ...surfaces,
  ...controls,
  ...scenes,
};

/** Pictures for which the manifest has lists, by their file. */
const byFile: Record<string, Drawing> = {
  ...spin,
  'icon-mag': draw(96, 96, pair(96, 'magnifying-glass-tilted-left')),
  'icon-x': draw(96, 96, pair(96, 'cross-mark')),
  'btn-select-all': draw(96, 96, pair(96, 'check-box-with-check')),
  'btn-select-all-pressed': draw(96, 96, pair(96, 'check-box-with-check')),
  'btn-select-none': draw(
    96,
    96,
    rect(14, 14, 68, 68, colour.white, 14, `stroke="${colour.wood}" stroke-width="8"`),
  ),
  'btn-select-none-pressed': draw(
    96,
    96,
    rect(14, 14, 68, 68, colour.paperShade, 14, `stroke="${colour.wood}" stroke-width="8"`),
  ),
  'radiobtn-unselected': draw(
    96,
    96,
    circle(48, 48, 34, colour.white, `stroke="${colour.wood}" stroke-width="8"`),
  ),
  'radiobtn-selected': draw(
    96,
    96,
    circle(48, 48, 34, colour.white, `stroke="${colour.wood}" stroke-width="8"`) +
      circle(48, 48, 18, colour.leaf),
  ),
};

/** Addresses outside of the manifest: what widgets ask for by themselves, and the pages' own. */
const others: Record<string, Drawing> = {
  '/fyn5/img/fyn_logo.png': scenes.fyn_logo as Drawing,
  '/fyn5/img/favicon.png': draw(
    192,
    192,
    rect(0, 0, 192, 192, colour.leafLight, 40) + pair(192, 'sunflower', undefined, 0.1),
  ),
  '/fyn5/img/icon_bbs.png': draw(96, 96, pair(96, 'dollar-banknote')),
  '/fyn5/img/cow_help.png': draw(200, 200, pair(200, 'cow-face', 'red-question-mark')),
  ...Object.fromEntries(Object.entries(land).map(([file, drawing]) => [`/fyn5/land/${file}`, drawing])),
};

/** Every picture by its address. One without a drawing stops the build: it would stop the game's start, too. */
export function catalogue(): Map<string, Drawing> {
  const found = new Map(Object.entries(others));
  const missing: string[] = [];
  const add = (path: string, drawing: Drawing | undefined): void => {
    if (drawing) found.set(path, drawing);
    else missing.push(path);
  };
  const files = Object.entries({ ...baseList(), ...shellList(), ...gameList() });
  for (const [key, file] of files) {
    if (typeof file === 'string') add(file, byKey[key] ?? byFile[nameOf(file)]);
    else for (const one of file) add(one, byFile[nameOf(one)]);
  }
  // Keys that stand twice have a file in both places.
  for (const [key, file] of [...Object.entries(baseList()), ...Object.entries(shellList())])
    add(String(file), byKey[key] ?? found.get(String(file)));
  for (const key of [...GAME_KEYS, ...EMOTES]) add(gamePath(key), byKey[key]);
  if (missing.length) throw new Error(`These pictures have no drawing: ${[...new Set(missing)].join(', ')}`);
  return found;
}

const nameOf = (file: string): string => basename(file).replace(/\.\w+$/, '');
