// Checks the architecture: files import only from lower layers, features import one another only through `doors.ts`,
// and there are no circular imports. Dynamic imports and type imports are allowed everywhere.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize, sep } from 'node:path';
import { root } from './setup.mjs';

/** Contains a folder for each feature, next to the layers of the game. */
const FEATURES = 'src/fyn';
/** The layers, from bottom to top. Features do not import from one another. */
const LAYERS = [
  'src/platform',
  'src/core',
  'src/widgets',
  'src/vod',
  'src/kp',
  'src/fyn/api',
  'src/fyn/models',
  'src/fyn/ui',
  FEATURES,
  'src/fyn/shell',
  'src/pages',
];
/** Code that only other games of the family use. This game does not import it. */
const FAMILY = 'src/kp/family/';
/** Files outside of the layers, such as `doors.ts`. They may import anything, and every layer may import them. */
const SHARED = /^src\/fyn\/\w+\.ts$/;

const IMPORT = /^(?:import|export) (?!type )[^;]*?from '(\.[^']+)';|^import '(\.[^']+)';/gm;

const importsOf = new Map(['src', 'services'].flatMap(filesIn).map((file) => [file, [...readImports(file)]]));
const errors = [...wrongLayers(), ...familyImports(), ...circularImports()];
for (const error of errors) console.error(error);
process.exit(errors.length ? 1 : 0);

function filesIn(folder) {
  return readdirSync(join(root, folder), { recursive: true })
    .map((file) => join(folder, file).split(sep).join('/'))
    .filter((file) => file.endsWith('.ts') && !/\.test(ing)?\.ts$/.test(file));
}

function* readImports(file) {
  for (const [statement, from, bare] of readFileSync(join(root, file), 'utf8').matchAll(IMPORT)) {
    const onlyTypes = /^\w+ \{(\s*type [^,}]+,?)+\s*\}/.test(statement);
    if (!onlyTypes)
      yield normalize(join(dirname(file), from ?? bare))
        .split(sep)
        .join('/');
  }
}

/** Returns a file's layer, and the folder within which its files may import one another. */
function locate(file) {
  const layer = LAYERS.findIndex((folder) => folder !== FEATURES && file.startsWith(`${folder}/`));
  if (layer >= 0) return { layer, folder: LAYERS[layer] };
  const feature = /^src\/fyn\/\w+/.exec(file)?.[0];
  return feature && { layer: LAYERS.indexOf(FEATURES), folder: feature };
}

function* wrongLayers() {
  for (const [file, imports] of importsOf) {
    const from = locate(file);
    if (!from || SHARED.test(file)) continue;
    for (const target of imports) {
      const to = locate(target);
      if (!to || SHARED.test(target) || to.folder === from.folder || to.layer < from.layer) continue;
      yield `${file} must not import ${target}: ${to.layer > from.layer ? 'it belongs to a higher layer' : 'features open one another through doors.ts'}.`;
    }
  }
}

function* familyImports() {
  for (const [file, imports] of importsOf)
    for (const target of imports)
      if (target.startsWith(FAMILY) && !file.startsWith(FAMILY))
        yield `${file} must not import ${target}: only other games of the family use it.`;
}

/** Finds circular imports with Tarjan's algorithm. */
function* circularImports() {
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
    for (const member of circle) seen.get(member).open = false;
    if (circle.length > 1) yield `Circular import: ${circle.join(', ')}.`;
  }
  for (const file of importsOf.keys()) if (!seen.has(file)) yield* visit(file);
}
