import { expect, test, vi } from 'vitest';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { changePassword } from './password.ts';

test.each([
  ['', ''],
  ['carrot', 'carrots'],
])('a password typed as "%s" and "%s" is not sent', (...typed) => {
  const send = vi
    .spyOn(fyn.api, 'setPassword')
    .mockImplementation((_id, _word, _success, _fail?: (e: GameError) => void) => {});
  const refuse = vi.fn();
  changePassword(typed, vi.fn(), refuse);
  expect([send.mock.calls.length, refuse.mock.calls.length]).toEqual([0, 1]);
});
