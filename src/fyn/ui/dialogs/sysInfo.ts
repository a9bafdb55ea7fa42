import { make, remove, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { RequestTrace } from '../../api/fynAPI.ts';
import type { Milliseconds } from '../../api/records.ts';
import { CONFIG } from '../../config.ts';
import { readableSeconds } from '../words/durations.ts';

/** Debugging information over the game, while the device's setting "debug" is on. */

const ANSWERED = 5000;
const SLOW = 1000;

/**
 * Shows a line, or updates the one with the same id. A tap removes it. With `life`, it also disappears after this time.
 */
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

/**
 * Shows a line for each request to the servers: the sequence numbers before and after it, its duration, and its result.
 */
export function showCall({ id, url, numberBefore, response }: RequestTrace): void {
  if (!response) return void showSysInfo(html`(${numberBefore}) ${url}`, id);
  const { status, number, duration, bodyType } = response;
  const start = `(${numberBefore}-${number}) ${url}`;
  if (status === 200) {
    const line = html`${start} [${duration}ms] 200 <i class="fi-check"></i>`;
    showSysInfo(line, id, ANSWERED)?.classList.toggle('slow', duration > SLOW);
  } else {
    const line = html`${start} [${readableSeconds(duration / 1000)}] ${status} ${bodyType}`;
    showSysInfo(line, id)?.classList.add('failed');
  }
}
