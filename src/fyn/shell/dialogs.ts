import { listen } from '../../platform/events.ts';
import { Alert } from '../../widgets/alert.ts';
import { gc_center } from '../../widgets/center.ts';
import { gc_popup } from '../../widgets/popup.ts';
import { Wait } from '../../widgets/wait.ts';
import { getAssetImage } from '../pictures.ts';
import { fyn_xclose } from '../ui/controls/buttons.ts';
import { waveStrip } from '../ui/dialogs/popup.ts';

/** Adapts the framework's dialogs to the design of the game. Each is adapted once, however often the startup runs. */

let originalStart: typeof Wait.start | undefined;
let waitStyled = false;
let alertStyled = false;

/** Hides the busy indicator while the loading bar is the only thing on the page. */
export function hideWait(): void {
  originalStart ??= Wait.start;
  Wait.start = () => undefined;
}

/** Shows the busy indicator again, now with the game's own picture. */
export function styleWait(): void {
  if (originalStart) Wait.start = originalStart;
  originalStart = undefined;
  if (waitStyled) return;
  waitStyled = true;
  const { start } = Wait;
  Wait.start = () => {
    const present = Wait.dlg();
    if (present) return present;
    const dialog = start('', getAssetImage('loading'));
    dialog?.classList.add('newload');
    return dialog;
  };
}

/** Gives alerts the game's frame. While an alert is open, others are not shown; their callbacks run when it closes. */
export function styleAlert(): void {
  if (alertStyled) return;
  alertStyled = true;
  const { start } = Alert;
  Alert.start = (...args) => {
    const [, , , ended] = args;
    if (Alert.$alert) {
      if (ended) gc_popup.of(Alert.$alert)?.closed.addListener(ended);
      return undefined;
    }
    const alert = start(...args);
    if (alert) addFrame(alert);
    return alert;
  };
}

function addFrame(alert: HTMLElement): void {
  const popup = gc_popup.of(alert);
  if (!popup) return;
  alert.append(waveStrip());
  const exit = alert.querySelector<HTMLElement>('.exit');
  if (exit) {
    fyn_xclose.on(exit);
    alert.append(exit);
  }
  gc_center.on(alert, { horizontal: true });
  const shade = alert.parentElement;
  if (shade) listen(shade, 'gc.drag.click', (_, { target }) => target === shade && popup.cancel());
}
