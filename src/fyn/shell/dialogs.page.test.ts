import { expect, test, vi } from 'vitest';
import { Alert } from '../../widgets/alert.ts';
import { Wait } from '../../widgets/wait.ts';
import { dressAlert, dressWait, silenceWait } from './dialogs.ts';

test('a message that comes while another is up ends with that one', () => {
  for (let run = 0; run < 2; run++) dressAlert();
  const signedOut = vi.fn();
  const first = Alert.start('Sorry!', 'The harvest has failed.');
  expect(first?.querySelectorAll('.modalwave')).toHaveLength(1);
  expect(Alert.start('Signed out', 'Somebody else plays.', undefined, signedOut)).toBeUndefined();
  expect(signedOut).not.toHaveBeenCalled();
  Alert.stop();
  expect(signedOut).toHaveBeenCalledOnce();
  expect(document.querySelectorAll('.gc_alert')).toHaveLength(0);
});

test('the busy indicator is silent until its picture has come, however often the start runs', () => {
  silenceWait();
  expect(Wait.start('Loading...')).toBeUndefined();
  for (let run = 0; run < 2; run++) dressWait();
  const shown = Wait.start('Loading...');
  expect(shown).toBeInstanceOf(HTMLElement);
  expect(Wait.start('Still loading...')).toBe(shown);
  Wait.stop();
  expect(Wait.busy()).toBe(false);
});
