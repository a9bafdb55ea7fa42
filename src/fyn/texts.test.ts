import { posix } from 'node:path';
import { expect, test } from 'vitest';

const sources = import.meta.glob<string>(['/src/**/*.ts', '!/src/**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
});
const files = Object.entries(sources);
const matches = (source: string, pattern: RegExp): string[] =>
  [...source.matchAll(pattern)].map(([, found = '']) => found);

/** Every text by its key, with the files that have words for it. */
const homes = new Map<string, string[]>();
for (const [file, source] of files.filter(([, content]) => content.includes('\naddTexts('))) {
  for (const key of matches(source, /^ {2}(\w+):/gm)) homes.set(key, [...(homes.get(key) ?? []), file]);
}

/** A file with all that is loaded before it runs. */
function loadedWith(file: string, loaded = new Set<string>()): Set<string> {
  if (loaded.has(file)) return loaded;
  loaded.add(file);
  const imports = /^(?:import (?!type)|export |\} from )[^;()=]*?'(\..+)';$/gm;
  for (const path of matches(sources[file] ?? '', imports)) {
    loadedWith(posix.join(posix.dirname(file), path), loaded);
  }
  return loaded;
}

test('no two rooms have words for one key', () => {
  const rooms = [...homes].filter(
    ([, found]) => found.filter((home) => home !== '/src/kp/texts.ts').length > 1,
  );
  expect(rooms).toEqual([]);
});

test('the words of a room are there when it opens', () => {
  const start = loadedWith('/src/pages/fyn5.ts');
  const doors = files.flatMap(([file, source]) =>
    matches(source, /import\('(\..+?)'\)/g).map((path) => posix.join(posix.dirname(file), path)),
  );
  const missing = doors.flatMap((room) => {
    const here = loadedWith(room);
    const words = [...here].flatMap((file) => matches(sources[file] ?? '', /'(\w+)'/g));
    const absent = words.filter((key) =>
      homes.get(key)?.every((home) => !start.has(home) && !here.has(home)),
    );
    return absent.map((key) => `${room} does not import the words of ${key}: ${homes.get(key)}`);
  });
  expect(start.size).toBeGreaterThan(100);
  expect(doors.length).toBeGreaterThan(3);
  expect(missing).toEqual([]);
});
