import { normalizePath, type Rolldown } from 'vite';

type Groups = NonNullable<Exclude<Rolldown.OutputOptions['codeSplitting'], boolean | undefined>['groups']>;

/**
 * Files in the order in which they load. Each contains everything that its modules import, except for what an earlier
 * file contains.
 */
const STEPS = {
  pages: ['dl', 'downloads', 'idownload', 'invitedownload', 'paymentReturn'].map(
    (name) => `pages/${name}.ts`,
  ),
  game: ['pages/fyn5.ts'],
  farm: ['fyn/farm/farmView.ts'],
  // The first screen that new players see.
  landing: ['fyn/tutorial/landing.ts'],
};
/** A feature of the game, such as the store, with its own folder. */
const FEATURE = /^src\/fyn\/(?!api\/|models\/|ui\/)([^/]+)\//;
const SHARED = /^src\/(fyn\/(api|models|ui|[^/]+$)|(?!fyn\/|pages\/))/;

/**
 * Assigns the modules to files. Code that is needed at the same time is in one file, since each further file costs a
 * phone another round trip: the files of the start, one with the code that the features share, and one for each
 * feature.
 */
export function chunks(root: string): Groups {
  const folder = `${normalizePath(root)}/`;
  // The project itself may be below a folder named `src`.
  const pathOf = (id: string): string => (id.startsWith(folder) ? id.slice(folder.length) : '');
  const steps = Object.entries(STEPS).map(([name, modules], i) => {
    const starts = modules.map((module) => `${folder}src/${module}`);
    let all: Set<string> | undefined;
    return {
      name: (id: string, context: Rolldown.ChunkingContext) => {
        all ??= loadedBy(starts, `${folder}src/pages/`, context);
        return all.has(id) ? name : null;
      },
      priority: 9 - i,
    };
  });
  return [
    ...steps,
    { name: (id) => FEATURE.exec(pathOf(id))?.[1] ?? null },
    { name: (id) => (SHARED.test(pathOf(id)) ? 'shared' : null), priority: 1 },
  ];
}

function loadedBy(starts: string[], pages: string, context: Rolldown.ChunkingContext): Set<string> {
  const all = new Set(starts);
  for (const id of all) for (const next of context.getModuleInfo(id)?.importedIds ?? []) all.add(next);
  // The entry module of one page must not run on another, and the game does not need the pages' own code.
  if (starts.length > 1) for (const id of all) if (id.startsWith(pages)) all.delete(id);
  return all;
}
