import { make, remove, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { Attempt } from '../../api/fynAPI.ts';
import type { Milliseconds } from '../../api/records.ts';
import { CONFIG } from '../../config.ts';
import { readableSeconds } from '../words/durations.ts';

/** Lines over the game for whoever looks for a fault on a device, while its setting "debug" is on. */

const ANSWERED = 5000;
const SLOW = 1000;

/** Writes a line, or writes one anew. It goes after a while where that is told, and with a tap. */
export function showSysInfo(text: Html, id: string, life?: Milliseconds): HTMLElement | undefined {
  if (!CONFIG.debug) return undefined;
  const line = document.getElementById(id) ?? addLine(id);
  setContent(line, text);
  if (life) setTimeout(() => remove(line), life);
  return line;
}

function addLine(id: string): HTMLElement {
  const line = make('div');
  line.id = id;
  onClick(line, () => remove(line));
  const overlay = document.querySelector('.sysInfo') ?? make('div', 'sysInfo overlay');
  document.body.append(overlay);
  overlay.append(line);
  return line;
}

/** One line for each call to the services: the numbers before and after, how long it took, and how it ended. */
export function showCall({ id, url, known, answer }: Attempt): void {
  if (!answer) return void showSysInfo(html`(${known}) ${url}`, id);
  const { status, number, took, said } = answer;
  const start = `(${known}-${number}) ${url}`;
  if (status === 200) {
    const line = html`${start} [${took}ms] 200 <i class="fi-check"></i>`;
    showSysInfo(line, id, ANSWERED)?.classList.toggle('slow', took > SLOW);
  } else {
    const line = html`${start} [${readableSeconds(took / 1000)}] ${status} ${said}`;
    showSysInfo(line, id)?.classList.add('failed');
  }
}
