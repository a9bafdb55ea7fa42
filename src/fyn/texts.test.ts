/*
 * Checks the text modules and dictionaries by reading source code as plain strings, without
 * running it. Regular expressions pick out text keys, imports and quoted words, so the tests
 * depend on the formatting of the sources. `homes` records which files define a key and
 * `loadedWith` follows static imports; the first two tests combine them to tell which texts are
 * present at a given moment. The later tests compare placeholders and spacing across languages.
 */
import { posix } from 'node:path';
import { expect, test } from 'vitest';

const sources = import.meta.glob<string>(['/src/**/*.ts', '!/src/**/*.test.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
});
/** Translations by language. */
const dictionaries: Record<string, Record<string, string>> = Object.fromEntries(
  Object.entries(
    import.meta.glob<Record<string, string>>('/services/dictionaries/fyn.*.json', {
      import: 'default',
      eager: true,
    }),
  ).map(([file, texts]) => [file.split('.').at(-2), texts]),
);
const files = Object.entries(sources);
/**
 * Returns the first group of each match. The pattern needs the `g` flag, as `matchAll` throws
 * without it.
 */
const matches = (source: string, pattern: RegExp): string[] =>
  [...source.matchAll(pattern)].map(([, found = '']) => found);

/** All text keys, each with the files that define it. */
const homes = new Map<string, string[]>();
for (const [file, source] of files.filter(([, content]) => content.includes('\naddTexts('))) {
  // Only names indented by exactly two spaces count as keys, so deeper lines of a list or a long
  // text are skipped.
  for (const key of matches(source, /^ {2}(\w+):/gm)) homes.set(key, [...(homes.get(key) ?? []), file]);
}

/** Returns a file and everything that is loaded before it runs. */
function loadedWith(file: string, loaded = new Set<string>()): Set<string> {
  if (loaded.has(file)) return loaded;
  // Added before its imports are followed, so that modules importing each other do not recurse
  // forever.
  loaded.add(file);
  // Package names do not start with a dot and are left out. Barring `=` and parentheses keeps out
  // exported constants and functions that contain a quoted path.
  const imports = /^(?:import (?!type)|export |\} from )[^;()=]*?'(\..+)';$/gm;
  for (const path of matches(sources[file] ?? '', imports)) {
    loadedWith(posix.join(posix.dirname(file), path), loaded);
  }
  return loaded;
}

test('no two modules define the same text, and no lazily loaded module replaces a shared one', () => {
  const start = loadedWith('/src/pages/fyn5.ts');
  const duplicates = [...homes].filter(([, found]) => {
    const comesLate = found.some((home) => !start.has(home));
    // A game text may replace the shared one if both load at the start: the shared file is not
    // counted, which leaves 1. If one of the homes loads late, both count, and 2 is reported.
    return found.filter((home) => comesLate || home !== '/src/kp/texts.ts').length > 1;
  });
  expect(duplicates).toEqual([]);
});

test('the texts of a module are loaded when it opens', () => {
  const start = loadedWith('/src/pages/fyn5.ts');
  const lazyModules = files.flatMap(([file, source]) =>
    matches(source, /import\('(\..+?)'\)/g).map((path) => posix.join(posix.dirname(file), path)),
  );
  const missing = lazyModules.flatMap((module) => {
    const here = loadedWith(module);
    // Any quoted word may be a key; words without a home drop out in the next step. Keys put
    // together at run time are not noticed.
    const used = [...here].flatMap((file) => matches(sources[file] ?? '', /'(\w+)'/g));
    const absent = used.filter((key) => homes.get(key)?.every((home) => !start.has(home) && !here.has(home)));
    return absent.map((key) => `${module} does not import the texts of ${key}: ${homes.get(key)}`);
  });
  // Without these lower bounds, a pattern that no longer matches would leave `missing` empty and
  // the test would pass.
  expect(start.size).toBeGreaterThan(100);
  expect(lazyModules.length).toBeGreaterThan(3);
  expect(missing).toEqual([]);
});

/** Returns the placeholders of a text. Texts for one and two may use words instead of the number. */
const fillsOf = (text: string, key = ''): string =>
  matches(text, /\{(\w+)/g)
    .toSorted()
    .join() || (/_[12]$/.test(key) ? 'words' : '');

test('every text exists in every language, with the same placeholders', () => {
  const { en = {}, ...others } = dictionaries;
  // The texts of the services and of the client, whose own texts take precedence over the shared ones.
  const english = new Map(Object.entries(en).map(([key, text]) => [key, fillsOf(text, key)]));
  for (const [file, source] of files) {
    if (!source.includes('\naddTexts(') || file.startsWith('/src/kp/family/')) continue;
    // Splits before each key, so a text that continues on deeper lines stays in one entry. The
    // first piece is the code above the keys.
    for (const entry of source.split(/^ {2}(?=\w+:)/m).slice(1)) {
      const key = entry.slice(0, entry.indexOf(':'));
      // URLs are the same in all languages.
      if (!english.has(key) && !key.endsWith('Url')) english.set(key, fillsOf(entry, key));
    }
  }
  const faults = Object.entries(others).flatMap(([language, texts]) => {
    // A list is stored by index, so `msgWelcome` is also found as `msgWelcome.0`.
    const missing = [...english.keys()].filter((key) => !(key in texts || `${key}.0` in texts));
    // Arabic needs two more plural forms: a key ending in `_s` must also exist with `_2` and `_3`.
    const forms = language === 'ar' ? [...english.keys()].filter((key) => key.endsWith('_s')) : [];
    const few = forms.flatMap((key) => [key.replace(/s$/, '2'), key.replace(/s$/, '3')]);
    const others = Object.entries(texts).filter(([key, text]) => {
      const stem = key.replace(/\.\d+$|_[23]$/, '');
      // A plural form or list item without an English text of its own is compared with its `_s`
      // form or its stem.
      const fills = english.get(key) ?? english.get(`${stem}_s`) ?? english.get(stem);
      return fills === undefined ? !homes.has(key) : ![fills, 'words'].includes(fillsOf(text, key));
    });
    return [...missing, ...few.filter((key) => !(key in texts)), ...others.map(([key]) => key)].map(
      (key) => `${language}: ${key}`,
    );
  });
  expect(faults).toEqual([]);
});

test('no line breaks between a sign and its number, or between a hint and its picture', () => {
  // Sources are split into lines so that a failure prints the line and not the whole file.
  const texts = [
    ...files
      .filter(([, source]) => source.includes('\naddTexts('))
      .flatMap(([, source]) => source.split('\n')),
    ...Object.values(dictionaries).flatMap((translated) => Object.values(translated)),
  ];
  // Non-breaking spaces, or a word joiner in Japanese, prevent the line break.
  expect(texts.filter((text) => /× \{| \{icon\}|レベル\{/.test(text))).toEqual([]);
});
