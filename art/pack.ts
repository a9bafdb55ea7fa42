import { extname } from 'node:path';
import { gzipSync } from 'node:zlib';
import { groupsOf, inTurn, withoutGroups } from '../src/fyn/pictureGroups.ts';
import { EMOTES, gameList, LANDING, shellList } from '../src/fyn/pictureList.ts';
import type { Assets } from '../src/kp/pictures.ts';
import type { PackName, PackTable } from '../src/platform/pack.ts';
import type { Drawing } from './svg.ts';

export const TYPES: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
};

/** A simple drawing goes as it is where that saves so many bytes. For less, it would cost the browser more time. */
const WORTH = 4000;

const { XbuttonBlue, fb, ...shell } = shellList();
const all = { ...shell, ...gameList() };
const [first, later] = inTurn(withoutGroups(all, groupsOf(all)), undefined);
const filesOf = (pictures: Assets): string[] =>
  Object.keys(pictures).flatMap((key) => (EMOTES.includes(key) ? [] : (pictures[key] ?? [])));

/** The pictures that a start in the browser loads, by the moment: each pack has what none before it has. */
export const PACKS: Record<PackName, string[]> = {
  start: filesOf(first),
  landing: ['/fyn5/img/fyn_logo.png', ...Object.values(LANDING).map((file) => `/fyn5/land/${file}`)],
  later: filesOf(later),
};

/** Joins pictures in one file, those that look alike only once. */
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

/** A drawing as an address that may stand in style sheets, too. */
export const inline = (drawing: string): string =>
  `data:image/svg+xml,${encodeURIComponent(drawing).replaceAll("'", '%27')}`;
