/*
 * Checks how keys become texts, from English defaults and dictionaries to filled placeholders,
 * speeches and error messages. The functions share module state in `strings.ts`, so the setup
 * before each test registers the English texts again and drops earlier translations. A test then
 * loads its own dictionaries, if it needs some, and reads through the exported functions.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { addTexts, dict, error, isText, serverText, string, stringList, translate } from './strings.ts';

beforeEach(() => {
  addTexts({
    titleError: 'Error',
    bodyError: '{0} ({1})',
    error405: 'Not now.',
    error500: 'Oops',
    error502: 'Closed',
    errorAccept404: 'Too late.',
    msgTurn: 'took a turn in <b>{game}</b>, at {0}.',
    msgWelcome: ['One', 'Two'],
  });
  // `addTexts` only merges English texts; this call without dictionaries is what clears the
  // translations of the previous test.
  translate();
});

test('dictionaries override the English texts, and later dictionaries override earlier ones', () => {
  // The empty `error405` replaces "Nicht jetzt." in the merge and then counts as missing, so the
  // English text is shown, not the earlier dictionary's.
  translate({ titleError: 'Fehler', error405: 'Nicht jetzt.' }, { titleError: 'Oje', error405: '' });
  expect([string('titleError'), string('error405'), string('error500')]).toEqual(['Oje', 'Not now.', 'Oops']);
  translate({});
  expect(string('titleError')).toBe('Error');
});

test('an unknown key from the server is shown itself', () => {
  translate({ errorNew: 'New: {0}' });
  expect([serverText('errorNew', 1), serverText('constructor'), isText('constructor')]).toEqual([
    'New: 1',
    'constructor',
    false,
  ]);
});

test('a speech is translated bubble by bubble, and may be longer in another language', () => {
  // Bubble 2 lies past the two English ones, but the dictionary has it, so the loop continues and
  // ends at 3.
  translate({ 'msgWelcome.1': 'Zwei', 'msgWelcome.2': 'Drei' });
  expect(stringList('msgWelcome')).toEqual(['One', 'Zwei', 'Drei']);
});

test('a warning is logged if a dictionary has a bubble for a text that is not a speech', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  translate({ 'titleError.1': 'Oje', 'msgWelcome.0': 'Eins', 'unknown.3': 'Drei', titleError: 'Fehler' });
  expect(warn.mock.calls).toEqual([[expect.stringContaining('titleError.1'), 'Error']]);
  warn.mockRestore();
});

test('special characters in named and numbered values are not interpreted', () => {
  expect(string('msgTurn', { game: '$& {0}' })).toBe('took a turn in <b>$& {0}</b>, at {0}.');
  expect(string('msgTurn', 'noon')).toBe('took a turn in <b>{game}</b>, at noon.');
  expect(String(dict('msgTurn', { game: '<img>' }))).toBe('took a turn in <b>&lt;img&gt;</b>, at {0}.');
  expect(String(dict('msgTurn', dict('msgTurn', '<')))).toContain(
    'at took a turn in <b>{game}</b>, at &lt;.',
  );
});

// Status 409 has no text, so `bodyError` combines `error405` with the full key. NaN is falsy and
// gives `error405` at once, and 503 falls back to `error502`.
test.each([
  ['Accept', 404, 'Too late.'],
  ['Accept', 409, 'Not now. (errorAccept409)'],
  ['Accept', Number.NaN, 'Not now.'],
  ['Accept', 503, 'Closed'],
  ['', 500, 'Oops'],
] as const)('a failure of "%s" with status %d reads "%s"', (context, status, text) => {
  expect(error(context, status)).toBe(text);
});
