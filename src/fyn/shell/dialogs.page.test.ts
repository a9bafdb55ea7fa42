import { expect, test, vi } from 'vitest';
import { Alert } from '../../widgets/alert.ts';
import { Wait } from '../../widgets/wait.ts';
import { hideWait, styleAlert, styleWait } from './dialogs.ts';

test('an alert that arrives while another one is open ends when that one closes', () => {
  for (let run = 0; run < 2; run++) styleAlert();
  const signedOut = vi.fn();
  const first = Alert.start('Sorry!', 'The harvest has failed.');
  expect(first?.querySelectorAll('.modalwave')).toHaveLength(1);
  expect(Alert.start('Signed out', 'Somebody else plays.', undefined, signedOut)).toBeUndefined();
  expect(signedOut).not.toHaveBeenCalled();
  Alert.stop();
  expect(signedOut).toHaveBeenCalledOnce();
  expect(document.querySelectorAll('.gc_alert')).toHaveLength(0);
});

test('the busy indicator stays hidden until its picture is loaded, even if the startup runs again', () => {
  hideWait();
  expect(Wait.start('Loading...')).toBeUndefined();
  for (let run = 0; run < 2; run++) styleWait();
  const shown = Wait.start('Loading...');
  expect(shown).toBeInstanceOf(HTMLElement);
  expect(Wait.start('Still loading...')).toBe(shown);
  Wait.stop();
  expect(Wait.busy()).toBe(false);
});
