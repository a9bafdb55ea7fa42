import { normalizePath, type Rolldown } from 'vite';

type Groups = NonNullable<Exclude<Rolldown.OutputOptions['codeSplitting'], boolean | undefined>['groups']>;

/** Files that load one after another: each has all that these modules import, and none before it has. */
const STEPS = {
  pages: ['dl', 'downloads', 'idownload', 'invitedownload', 'paymentReturn'].map(
    (name) => `pages/${name}.ts`,
  ),
  game: ['pages/fyn5.ts'],
  farm: ['fyn/farm/farmView.ts'],
  // The first that new players see.
  landing: ['fyn/tutorial/landing.ts'],
};
/** A room of the game, such as the store. */
const ROOM = /\/src\/fyn\/(?!api\/|models\/|ui\/)([^/]+)\//;
const SHARED = /\/src\/(fyn\/(api|models|ui|[^/]+$)|(?!fyn\/|pages\/))/;

/**
 * Which file the code comes in. What the player needs at the same time is one file, because each further one costs a phone
 * another way there and back: those of the start, one for what the rooms share, and one for each room.
 */
export function files(root: string): Groups {
  const steps = Object.entries(STEPS).map(([name, modules], i) => {
    const starts = modules.map((module) => `${normalizePath(root)}/src/${module}`);
    let all: Set<string> | undefined;
    return {
      name: (id: string, context: Rolldown.ChunkingContext) => {
        all ??= loadedBy(starts, context);
        return all.has(id) ? name : null;
      },
      priority: 9 - i,
    };
  });
  return [
    ...steps,
    { name: (id) => ROOM.exec(id)?.[1] ?? null },
    { name: 'shared', test: SHARED, priority: 1 },
  ];
}

function loadedBy(starts: string[], context: Rolldown.ChunkingContext): Set<string> {
  const all = new Set(starts);
  for (const id of all) for (const next of context.getModuleInfo(id)?.importedIds ?? []) all.add(next);
  // What starts one page must not run on another.
  if (starts.length > 1) for (const id of starts) all.delete(id);
  return all;
}
