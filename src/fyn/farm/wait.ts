import { make, remove } from '../../platform/dom.ts';
import { copyOf } from '../../platform/images.ts';
import { Widget } from '../../platform/widget.ts';
import { setBackground } from '../pictures.ts';

const ATTEMPTS = 3;
const PAUSE = 500;

/** Stands in the place of a picture until it has arrived. One that fails is asked for again. */
class fyn_wait extends Widget<{ picture: HTMLImageElement; before?: Element | null }> {
  private attempts = 1;

  protected override create(): void {
    super.create();
    const { picture, before } = this.options;
    if (before) this.element.append(before);
    else setBackground(this.element, 'farm_50').append(copyOf('ajaxLoader'));
    picture.after(this.element);
    this.listenNative(picture, 'load', () => remove(this.element));
    this.listenNative(picture, 'error', () => this.onError(picture));
  }

  private onError(picture: HTMLImageElement): void {
    if (this.attempts++ === ATTEMPTS) return;
    this.later(() => picture.setAttribute('src', picture.src), PAUSE);
  }
}

/** Tells the player which pictures of plots are still on their way. What stood there before stays until then. */
export function awaitPictures(place: Element, before?: Element | null): void {
  for (const picture of place.querySelectorAll<HTMLImageElement>('img:is(.land, .itemImage)')) {
    const old = picture.matches('.itemImage') ? before : undefined;
    if (!picture.complete)
      fyn_wait.on(make('span', `arriving ${old ? 'changing' : ''}`), { picture, before: old });
  }
}
