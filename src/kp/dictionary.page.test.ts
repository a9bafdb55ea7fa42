import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { string } from '../core/strings.ts';
import { loadDictionaries } from './dictionary.ts';
import './texts.ts';
import { User } from './user.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('the start goes on without a dictionary that fails, which comes later, in its place', () => {
  const user = new User();
  let closed = true;
  vi.spyOn(user, 'dictionaries').mockImplementation((name, language, _, success, fail) => {
    if (name === 'common' && closed) fail(503, {});
    else success({ titleError: `${name} ${language}`, ...(name === 'common' && { buttonOk: 'Vale' }) });
  });
  const next = vi.fn();
  loadDictionaries(user, 'es', ['common', 'own'], next);
  expect(next).toHaveBeenCalledOnce();
  expect([string('titleError'), string('buttonOk')]).toEqual(['own es', 'Ok']);
  closed = false;
  vi.runAllTimers();
  expect([string('titleError'), string('buttonOk')]).toEqual(['own es', 'Vale']);

  closed = true;
  loadDictionaries(user, 'es', ['common'], next);
  closed = false;
  loadDictionaries(user, 'ja', ['own'], next);
  vi.runAllTimers();
  expect(string('titleError')).toBe('own ja');
});
