import { basename } from 'node:path';
import { EMOTES, GAME_KEYS, gameList, gamePath, shellList } from '../src/fyn/pictureList.ts';
import { baseList } from '../src/kp/pictures.ts';
import { CAT_PAGE } from './characters/cat.ts';
import { boards, fence, signLong, signSquare } from './pictures/boards.ts';
import { controls, states } from './pictures/controls.ts';
import { emotes } from './pictures/emotes.ts';
import { fishing } from './pictures/fishing.ts';
import { grounds } from './pictures/grounds.ts';
import { land } from './pictures/land.ts';
import { mascot } from './pictures/mascot.ts';
import { outdoors } from './pictures/outdoors.ts';
import { intro, scenes } from './pictures/scenes.ts';
import { seasons } from './pictures/seasons.ts';
import { spin } from './pictures/spin.ts';
import { sprites } from './pictures/sprites.ts';
import { sparkle } from './shapes/light.ts';
import { sunflower } from './shapes/plants.ts';
import { thing } from './shapes/thing.ts';
import { circle, type Drawing, draw, faded, group, oval, path, rect } from './svg.ts';
import { ACTIONS, BOARDS, CARDS, NEEDS, THINGS, VIP_THEMES } from './things.ts';

/** Maps the address of each picture that the game requests to its drawing. */

const rows = (table: string): [key: string, ...words: string[]][] =>
  table
    .split('\n')
    .filter(Boolean)
    .map((row) => row.split(' ') as [string, ...string[]]);

/** Draws a picture with an optional smaller one in its corner. `inset` is the margin, as a fraction of the size. */
function pair(size: number, name: string, corner?: string, inset = 0.02): string {
  const [edge, inner] = [size * inset, size * (1 - 2 * inset)];
  if (!corner) return thing(name, { x: edge, y: edge, size: inner });
  const badge = { x: edge + inner * 0.54, y: edge + inner * 0.54, size: inner * 0.46 };
  return thing(name, { x: edge, y: edge, size: inner * 0.9 }) + thing(corner, badge);
}

const SHOWN = 50;

const things = rows(THINGS).map(([key, name = '', ...more]): [string, Drawing] => {
  const shown = Number(more.at(-1));
  const corner = shown ? more[more.length - 2] : more[0];
  // Phone screens have two or three physical pixels per CSS pixel. The difference is visible only in large pictures.
  const size = shown > 100 ? 3 * shown : 2 * (shown || SHOWN);
  return [key, draw(size, size, pair(size, name, corner))];
});

/** Draws a picture on a round plate. */
const plate = (name: string, corner: string | undefined, top: string, face: string, edge: string): Drawing =>
  draw(
    144,
    144,
    [
      circle(72, 76, 67, edge),
      faded((fill) => circle(72, 71, 66, fill), top, face),
      circle(72, 71, 60, 'none', 'stroke="#ffffff" stroke-width="4" opacity=".6"'),
      group(pair(144, name, corner, 0.15), 0, -2),
    ].join(''),
  );

/** Background colours that show what a button or marker is about at first glance. */
const PLATES: Record<string, [top: string, face: string, edge: string]> = {
  sky: ['#c2ecfc', '#6cc3e8', '#22729c'],
  sun: ['#fff0a8', '#fcc63c', '#b06c05'],
  leaf: ['#d9f3a8', '#94cf55', '#3c7a20'],
  berry: ['#ffd9cf', '#f5957f', '#a8382b'],
  plum: ['#efe0fb', '#c3a0e6', '#6b4496'],
  wood: ['#fff3d6', '#ecc88c', '#96602f'],
  paper: ['#fffdf5', '#f3e4bf', '#b9a071'],
};
const plateOf = (colour: string): [string, string, string] => PLATES[colour] ?? ['', '', ''];

const actions = rows(ACTIONS).map(([key, colour = '', name = '', corner]): [string, Drawing] => [
  `action_${key}`,
  plate(name, corner, ...plateOf(colour)),
]);

const leaders = rows(BOARDS).map(([key, name = '', corner]): [string, Drawing] => [
  `LeaderIcon_Board${key}`,
  plate(name, corner, '#ffe9a3', '#fbc545', '#a05f05'),
]);

/** Speech bubbles that point down to the plot with the need. */
const needs = rows(NEEDS).map(([key, colour = '', name = '']): [string, Drawing] => {
  const [top, face, edge] = plateOf(colour);
  return [
    `status_${key}`,
    draw(
      96,
      104,
      [
        path('M28 76h40L48 103z', edge) + oval(48, 47, 47, 46, edge),
        path('M34 78h28L48 95z', face) + faded((fill) => oval(48, 45, 41, 40, fill), '#ffffff', top),
        thing(name, { x: 16, y: 12, size: 64 }),
      ].join(''),
    ),
  ];
});

const cards = rows(CARDS).flatMap(([key, name = '', corner]): [string, Drawing][] => [
  [`derby_card_${key}`, draw(200, 200, pair(200, name, corner, 0.05))],
  [`derby_action_${key}`, plate(name, corner, '#e9f8fe', '#a9e2f8', '#22729c')],
]);

const vipThemes = rows(VIP_THEMES).flatMap(([theme, name, light = '', face = '', dark = '']) => {
  const timber = { light, face, dark };
  return Object.entries({
    fenceTile: fence(timber, name),
    fenceTileSnow: fence(timber, name, true),
    farmSignRectangle: signLong(timber, name),
    farmSignSquare: signSquare(timber, name),
  }).map(([part, drawing]): [string, Drawing] => [`vipThemes_${theme}_${part}`, drawing]);
});

const byKey: Record<string, Drawing> = {
  ...Object.fromEntries([...things, ...actions, ...leaders, ...needs, ...cards, ...vipThemes]),
  ...grounds,
  ...boards,
  ...controls,
  ...fishing,
  ...emotes,
  ...sprites,
  ...mascot,
  ...scenes,
  ...outdoors,
};

/** Pictures that the manifest contains in lists, by file name. */
const byFile: Record<string, Drawing> = { ...spin, ...states };

const icon = draw(
  192,
  192,
  faded((fill) => rect(0, 0, 192, 192, fill, 42), '#a6e05a', '#3f9420') + group(sunflower(84), 96, 96),
);

/** The pictures next to the first ranks, and the light around the first one. */
const ranking = Object.fromEntries([
  ...['trophy', '2nd-place-medal', '3rd-place-medal', 'rosette'].map((name, i): [string, Drawing] => [
    `/gc/kp/static/images/rank${i + 1}.png`,
    draw(200, 200, pair(200, name)),
  ]),
  ['/gc/kp/static/images/sparkle.png', draw(96, 96, sparkle(48, 48, 96))],
]);

/** Addresses that are not in the manifest, because widgets or pages request them directly. */
const others: Record<string, Drawing | undefined> = {
  '/fyn5/img/fyn_logo.png': scenes.fyn_logo,
  '/fyn5/img/favicon.png': icon,
  // Browsers request this file if a page does not name an icon. It may be a PNG.
  '/favicon.ico': icon,
  '/fyn5/img/icon_bbs.png': byKey.icon_bb,
  '/fyn5/img/cow_help.png': byKey.cow_help,
  '/fyn5/img_ar/tutorial_intro_bg.jpg': intro,
  '/gc/kp/static/images/xhtml/logo-horiz.gif': scenes.title,
  [CAT_PAGE.address]: CAT_PAGE.drawing,
  ...ranking,
  ...seasons,
  ...Object.fromEntries(Object.entries(land).map(([file, drawing]) => [`/fyn5/land/${file}`, drawing])),
};

/** Returns all drawings by address. Throws if one is missing, because the game could not start without it. */
export function catalogue(): Map<string, Drawing> {
  const found = new Map<string, Drawing>();
  const missing = new Set<string>();
  const add = (address: string, drawing: Drawing | undefined): void => {
    if (drawing) found.set(address, drawing);
    else if (!found.has(address)) missing.add(address);
  };
  for (const [address, drawing] of Object.entries(others)) add(address, drawing);
  // A key that is in several lists has a file in each place.
  for (const list of [baseList(), shellList(), gameList()]) {
    for (const [key, files] of Object.entries(list)) {
      if (typeof files === 'string') add(files, byKey[key] ?? byFile[nameOf(files)]);
      else for (const file of files) add(file, byFile[nameOf(file)]);
    }
  }
  for (const key of [...GAME_KEYS, ...EMOTES]) add(gamePath(key), byKey[key]);
  if (missing.size) throw new Error(`These pictures have no drawing: ${[...missing].join(', ')}`);
  return found;
}

const nameOf = (file: string): string => basename(file).replace(/\.\w+$/, '');
