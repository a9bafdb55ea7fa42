/*
 * Enters a date in the birthday field, confirms each question that appears and compares the
 * published dates with the expected ones.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { now } from '../../core/clock.ts';
import { make } from '../../platform/dom.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { fyn_age } from './age.ts';
import '../texts.ts';

afterEach(() => stage());

const today = new Date(now()).toISOString().slice(0, 10);

test.each([
  ['1990-04-12', ['1990-04-12']],
  [today, []],
  ['2999-01-01', []],
  ['1807-06-05', []],
  ['', []],
])('the birthday "%s" is saved after a confirmation, or rejected', (day, kept) => {
  const field = fyn_age.on(make('label'));
  stage(300, 200, field.element);
  const agreed = vi.fn();
  field.agreed.addListener(agreed);
  field.set(day);
  // The field listens to either `change` or `blur`, depending on the pointer, so both are sent.
  // The second round must not open another question while the first is unanswered.
  for (let time = 0; time < 2; time++) {
    for (const left of ['change', 'blur']) field.input.dispatchEvent(new Event(left));
  }
  const questions = document.querySelectorAll<HTMLElement>('#confirmModal .yesConfirm');
  expect(questions).toHaveLength(kept.length);
  for (const yes of questions) press(yes);
  expect(agreed.mock.calls.flat()).toEqual(kept);
});
