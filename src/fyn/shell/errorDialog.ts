import { string } from '../../core/strings.ts';
import { _stack, unexpectedErrorText } from '../../kp/errors.ts';
import { make } from '../../platform/dom.ts';
import { settings } from '../../platform/settings.ts';
import { ask } from '../ui/dialogs/ask.ts';

let dialog: HTMLElement | undefined;

/** Apologises for an error, and offers to reload the game. Only one such dialog is open at a time. */
export function report(message: string): void {
  const { error, stack } = _stack.submit(message);
  if (dialog?.isConnected) return;
  const fill = (body: HTMLElement): void => {
    body.append(make('p', 'msg', unexpectedErrorText()));
    if (location.host === settings.productionHost) return;
    body.append(make('p', 'msg', error), make('pre', '', stack.join('\n')));
  };
  dialog = ask({ title: string('titleError'), text: fill }, () => location.reload());
}
