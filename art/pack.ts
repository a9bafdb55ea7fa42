import { extname } from 'node:path';
import { gzipSync } from 'node:zlib';
import { groupsOf, splitStartupPictures, withoutGroups } from '../src/fyn/pictureGroups.ts';
import { EMOTES, gameList, LANDING, shellList } from '../src/fyn/pictureList.ts';
import type { Assets } from '../src/kp/pictures.ts';
import type { PackName, PackTable } from '../src/platform/picturePack.ts';
import type { Drawing } from './svg.ts';

export const TYPES: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
};

/**
 * Bytes. A simple drawing stays an SVG if this saves at least as many. For less, rendering it would cost the browser
 * more time.
 */
const WORTH = 4000;

const { XbuttonBlue, fb, ...shell } = shellList();
const all = { ...shell, ...gameList() };
const [first, later] = splitStartupPictures(withoutGroups(all, groupsOf(all)), undefined);
const filesOf = (pictures: Assets): string[] =>
  Object.keys(pictures).flatMap((key) => (EMOTES.includes(key) ? [] : (pictures[key] ?? [])));

/**
 * The pictures that the game loads in the browser, by phase. Each pack contains only those that are not in an earlier
 * one.
 */
export const PACKS: Record<PackName, string[]> = {
  start: filesOf(first),
  landing: ['/fyn5/img/fyn_logo.png', ...Object.values(LANDING).map((file) => `/fyn5/land/${file}`)],
  later: filesOf(later),
};

/** Combines pictures in one file. Identical ones are included only once. */
export async function joined(
  addresses: string[],
  drawings: Map<string, Drawing>,
  pictureAt: (address: string) => Promise<Buffer>,
): Promise<string> {
  const alike = new Map<string, string[]>();
  for (const address of new Set(addresses)) {
    const look = JSON.stringify(drawings.get(address));
    alike.set(look, [...(alike.get(look) ?? []), address]);
  }
  const table: PackTable = [...alike.values()];
  const lines = table.map(async ([address = '']) => {
    const picture = await pictureAt(address);
    const [drawing = '', ...more] = drawings.get(address)?.frames ?? [];
    const simple = !more.length && drawing.length < 2 * picture.length;
    if (simple && gzipSync(drawing).length + WORTH < picture.length) return inline(drawing);
    return `data:${TYPES[extname(address)]};base64,${picture.toString('base64')}`;
  });
  return [JSON.stringify(table), ...(await Promise.all(lines)), ''].join('\n');
}

/** Returns a drawing as a data URL that also works in style sheets. */
export const inline = (drawing: string): string =>
  `data:image/svg+xml,${encodeURIComponent(drawing).replaceAll("'", '%27')}`;
