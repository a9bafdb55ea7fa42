import { string } from '../../core/strings.ts';
import { files } from '../../platform/address.ts';
import { make } from '../../platform/dom.ts';
import { loadImage } from '../../platform/images.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';

/** The loading screen of the page, with its progress bar. */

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
    const [filled] = bar?.children ?? [];
    const part = Math.trunc(Math.min(this.done / this.total, 1) * 100);
    const percent = `${part}%`;
    if (!bar || !(filled instanceof HTMLElement) || filled.style.width === percent) return;
    bar.ariaValueNow = String(part);
    filled.style.width = percent;
    const label = bar.querySelector('.overlay') ?? make('span', 'overlay');
    label.textContent = percent;
    bar.append(label);
  }
}

export function showLoadingText(): void {
  const bar = document.getElementById('prog');
  if (bar?.nextElementSibling?.tagName !== 'P') bar?.after(make('p', '', string('msgLoading')));
}

/** Shows the picture and the logo of the configured theme. If they are missing, the default ones stay. */
export function themeLoadingScreen(): void {
  document.getElementById('prog')?.classList.add('dir');
  const { theme } = CONFIG;
  if (!theme) return;
  const load = (name: string, show: (picture: HTMLImageElement) => void): void =>
    void loadImage(files.staticUrl(`${getUrlPrefix()}${name}_${theme}.png`), show);
  load('/land/loading', ({ src }) => {
    const screen = document.getElementById('loading');
    // In a wide window, shows the part of the portrait picture with the farmers.
    if (screen) screen.style.background = `url("${src}") center 66% / cover`;
  });
  load('/img/fyn_logo', ({ src }) => {
    for (const logo of document.querySelectorAll<HTMLImageElement>('img.logo')) logo.src = src;
  });
}

export function endLoading(): void {
  document.getElementById('loading')?.remove();
}
