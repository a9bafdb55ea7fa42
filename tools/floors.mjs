// Checks the architecture: files import only from lower layers, features import one another only through `doors.ts`,
// and there are no circular imports. Dynamic imports and type imports are allowed everywhere.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize, sep } from 'node:path';
import { root } from './setup.mjs';

/** The layers, from bottom to top. Folders of the same layer do not import from one another. */
const FLOORS = [
  ['src/platform'],
  ['src/core'],
  ['src/widgets'],
  ['src/vod'],
  ['src/kp'],
  ['src/fyn/api'],
  ['src/fyn/models'],
  ['src/fyn/ui'],
  // The features: all other folders of the game.
  ['src/fyn'],
  ['src/fyn/shell'],
  ['src/pages'],
];
/** Code that only other games of the family use. This game does not import it. */
const FAMILY = 'src/kp/family/';
/** Files outside of the layers: the state and settings of the game, and `doors.ts`. */
const STAIRS = /^src\/fyn\/\w+\.ts$/;

const IMPORT = /^(?:import|export) (?!type )[^;]*?from '(\.[^']+)';|^import '(\.[^']+)';/gm;

const importsOf = new Map(['src', 'services'].flatMap(filesIn).map((file) => [file, [...targets(file)]]));
const faults = [...wrongFloors(), ...strangers(), ...circles()];
for (const fault of faults) console.error(fault);
process.exit(faults.length ? 1 : 0);

function filesIn(folder) {
  return readdirSync(join(root, folder), { recursive: true })
    .map((file) => join(folder, file).split(sep).join('/'))
    .filter((file) => file.endsWith('.ts') && !/\.test(ing)?\.ts$/.test(file));
}

function* targets(file) {
  for (const [whole, from, bare] of readFileSync(join(root, file), 'utf8').matchAll(IMPORT)) {
    const onlyTypes = /^\w+ \{(\s*type [^,}]+,?)+\s*\}/.test(whole);
    if (!onlyTypes)
      yield normalize(join(dirname(file), from ?? bare))
        .split(sep)
        .join('/');
  }
}

/** Returns the folder of a file that counts for the order, and its layer. */
function placeOf(file) {
  const floor = FLOORS.findLastIndex((folders) =>
    folders.some((folder) => folder !== 'src/fyn' && file.startsWith(`${folder}/`)),
  );
  if (floor >= 0) return { floor, folder: FLOORS[floor][0] };
  const room = /^src\/fyn\/\w+/.exec(file)?.[0];
  return room && { floor: FLOORS.findIndex(([folder]) => folder === 'src/fyn'), folder: room };
}

function* wrongFloors() {
  for (const [file, targets] of importsOf) {
    const from = placeOf(file);
    if (!from || STAIRS.test(file)) continue;
    for (const target of targets) {
      const to = placeOf(target);
      if (!to || STAIRS.test(target) || to.folder === from.folder || to.floor < from.floor) continue;
      yield `${file} must not import ${target}: ${to.floor > from.floor ? 'it belongs to a higher layer' : 'features open one another through doors.ts'}.`;
    }
  }
}

function* strangers() {
  for (const [file, targets] of importsOf)
    for (const target of targets)
      if (target.startsWith(FAMILY) && !file.startsWith(FAMILY))
        yield `${file} must not import ${target}: only other games of the family use it.`;
}

/** Finds circular imports with Tarjan's algorithm. */
function* circles() {
  const seen = new Map();
  const path = [];
  function* visit(file) {
    const mark = { order: seen.size, lowest: seen.size, open: true };
    seen.set(file, mark);
    path.push(file);
    for (const target of importsOf.get(file) ?? []) {
      if (!seen.has(target)) yield* visit(target);
      const other = seen.get(target);
      if (other.open) mark.lowest = Math.min(mark.lowest, other.lowest);
    }
    if (mark.lowest < mark.order) return;
    const circle = path.splice(path.indexOf(file));
    for (const one of circle) seen.get(one).open = false;
    if (circle.length > 1) yield `Circular import: ${circle.join(', ')}.`;
  }
  for (const file of importsOf.keys()) if (!seen.has(file)) yield* visit(file);
}
