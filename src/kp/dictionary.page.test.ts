/*
 * Checks the dictionary loader through the texts that `string` returns afterwards. A mocked
 * `dictionaries` calls back immediately, so each load has finished when the next line runs. Fake
 * timers let the retry delays pass at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { string } from '../core/strings.ts';
import { loadDictionaries } from './dictionary.ts';
import './texts.ts';
import { User } from './user.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the start does not wait for a failed dictionary, which keeps its rank when it is loaded later', () => {
  const user = new User();
  let closed = true;
  vi.spyOn(user, 'dictionaries').mockImplementation((name, language, _, success, fail) => {
    if (name === 'common' && closed) fail(503, {});
    else success({ titleError: `${name} ${language}`, ...(name === 'common' && { buttonOk: 'Vale' }) });
  });
  const next = vi.fn();
  loadDictionaries(user, 'es', ['common', 'own'], next);
  expect(next).toHaveBeenCalledOnce();
  // The second dictionary is in use although the first has failed, and "Ok" is still the client's
  // own text.
  expect([string('titleError'), string('buttonOk')]).toEqual(['own es', 'Ok']);
  closed = false;
  vi.runAllTimers();
  // "common es" arrives last but has the lower rank, so only `buttonOk` changes.
  expect([string('titleError'), string('buttonOk')]).toEqual(['own es', 'Vale']);

  closed = true;
  loadDictionaries(user, 'es', ['common'], next);
  closed = false;
  // Changing the language must cancel the pending Spanish retry, or "common es" would replace "own
  // ja".
  loadDictionaries(user, 'ja', ['own'], next);
  vi.runAllTimers();
  expect(string('titleError')).toBe('own ja');
});

test('short Japanese texts break between their phrases in every browser', () => {
  const user = new User();
  const shown = (text: string): string => {
    vi.spyOn(user, 'dictionaries').mockImplementation((...[, , , success]) => success({ titleError: text }));
    loadDictionaries(user, 'ja', ['own'], () => {});
    // Makes the invisible zero-width spaces visible in the expected values.
    return string('titleError').replaceAll('\u200b', '|');
  };
  const words = ['区画を動かす', '肥料をやる', '写真に使う', 'お知らせ', 'もっと大きな保護区'];
  expect(words.map(shown)).toEqual(words);
  const supports = vi.spyOn(CSS, 'supports').mockReturnValue(false);
  expect(words.map(shown)).toEqual([
    '区画を|動かす',
    '肥料を|やる',
    '写真に|使う',
    'お知らせ',
    'もっと|大きな|保護区',
  ]);
  supports.mockRestore();
});
