/*
 * Checks how the flat keys of a dictionary are merged into a table of texts and lists.
 */
import { expect, test, vi } from 'vitest';
import { mergeTexts } from './dictionary.ts';

test('a dictionary replaces texts, single entries of lists, and adds its own', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const table = { titleError: 'Error', msgWelcome: ['One', 'Two', 'Three'], 'a.b': ['x'] };
  // The number after the last dot is an index: "a.b.3" fills entry 3 of the list "a.b" and leaves
  // 1 and 2 undefined.
  const merged = mergeTexts(table, {
    'msgWelcome.0': 'Eins',
    'msgWelcome.1': 'Zwei',
    'a.b.3': 'y',
    'newList.2': 'third',
    'titleError.1': 'of its own',
    'version 1.x': 'no number',
  });
  expect(merged).toEqual({
    titleError: 'Error',
    msgWelcome: ['Eins', 'Zwei', 'Three'],
    'a.b': ['x', undefined, undefined, 'y'],
    newList: [undefined, undefined, 'third'],
    'titleError.1': 'of its own',
    'version 1.x': 'no number',
  });
  // `titleError` is a text, not a list, so "titleError.1" stays a separate key.
  expect(warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('titleError.1'));
});
