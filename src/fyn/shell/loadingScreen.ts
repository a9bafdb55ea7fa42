import { string } from '../../core/strings.ts';
import { files } from '../../platform/address.ts';
import { make } from '../../platform/dom.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';

/** The page's first screen, and its honest bar. */

const WIDEST = 0.75;

export class LoadingBar {
  private done = 0;
  private total = 1;

  begin(total: number): void {
    this.done = 0;
    this.total = total;
    this.advance();
  }

  advance(): void {
    this.done++;
    const bar = document.getElementById('prog');
    if (!bar) return;
    const part = Math.trunc(Math.min(this.done / this.total, 1) * 100);
    const percent = `${part}%`;
    bar.ariaValueNow = String(part);
    const [filled] = bar.children;
    if (filled instanceof HTMLElement) filled.style.width = percent;
    const label = bar.querySelector('.overlay') ?? make('span', 'overlay');
    label.textContent = percent;
    bar.append(label);
  }
}

export function sayLoading(): void {
  const bar = document.getElementById('prog');
  if (bar?.nextElementSibling?.tagName !== 'P') bar?.after(make('p', '', string('msgLoading')));
}

/** Gives wide windows a game of a phone's shape, and the screen the picture and the logo of the configured theme. */
export function dressLoading(main: HTMLElement): void {
  const screen = document.getElementById('loading');
  document.getElementById('prog')?.classList.add('dir');
  const width = WIDEST * main.offsetHeight;
  if (screen && main.offsetWidth > width) {
    main.style.maxWidth = `${width}px`;
    screen.style.width = `${width}px`;
  }
  const { theme } = CONFIG;
  if (!theme) return;
  const themed = (name: string): string => files.staticUrl(`${getUrlPrefix()}${name}_${theme}.png`);
  if (screen) screen.style.backgroundImage = `url("${themed('/land/loading')}")`;
  for (const logo of document.querySelectorAll<HTMLImageElement>('img.logo'))
    logo.src = themed('/img/fyn_logo');
}

/** Takes the screen away: the game can be seen. */
export function endLoading(): void {
  document.getElementById('loading')?.remove();
}
