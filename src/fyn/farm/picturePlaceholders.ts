import { make, remove } from '../../platform/dom.ts';
import { createImage } from '../../platform/images.ts';
import { Widget } from '../../platform/widget.ts';
import { setBackground } from '../pictures.ts';

const ATTEMPTS = 3;
const PAUSE = 500;

/** Placeholder for a picture that is still loading. Repeats the request if it fails. */
class fyn_wait extends Widget<{ picture: HTMLImageElement; before?: Element | null }> {
  private attempts = 1;

  protected override create(): void {
    super.create();
    const { picture, before } = this.options;
    if (before) this.element.append(before);
    else setBackground(this.element, 'farm_50').append(createImage('ajaxLoader'));
    picture.after(this.element);
    this.listenNative(picture, 'load', () => remove(this.element));
    this.listenNative(picture, 'error', () => this.onError(picture));
  }

  private onError(picture: HTMLImageElement): void {
    if (this.attempts++ === ATTEMPTS) return;
    this.later(() => picture.setAttribute('src', picture.src), PAUSE);
  }
}

/** Covers each plot picture that is still loading with a placeholder, or with the previous picture. */
export function awaitPictures(place: Element, before?: Element | null): void {
  for (const picture of place.querySelectorAll<HTMLImageElement>('img:is(.land, .itemImage)')) {
    const old = picture.matches('.itemImage') ? before : undefined;
    if (!picture.complete)
      fyn_wait.on(make('span', `arriving ${old ? 'changing' : ''}`), { picture, before: old });
  }
}
