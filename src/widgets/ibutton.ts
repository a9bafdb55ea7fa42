import { make, setContent } from '../platform/dom.ts';
import type { Html } from '../platform/markup.ts';
import { pressable } from './pressable.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export type Picture = string | HTMLImageElement;

interface ButtonPictures {
  /** One picture for both ends: the left cap shows its left half, the right cap its right half. */
  side?: Picture;
  left?: Picture;
  right?: Picture;
  /** Stretched behind the text. */
  mid?: Picture;
}

export interface IbuttonOptions extends ResizeOptions, ButtonPictures {
  inline: boolean | 0 | 1;
  text: string;
  /** Replaces the text. */
  html?: Html;
  focusSide?: Picture;
  focusLeft?: Picture;
  focusRight?: Picture;
  focusMid?: Picture;
}

/** A button made of pictures: two caps, as high as the text between them. While it is pressed, it can show others. */
export class gc_ibutton<O extends IbuttonOptions = IbuttonOptions> extends gc_resize<O> {
  static override defaults: IbuttonOptions = { ...gc_resize.defaults, inline: 1, text: '' };
  /** As high as the caps and without a width, so that its size changes only with the height of the button. */
  private readonly strut = make('span', 'strut');
  private readonly m_left = make('span', 'side auto', this.strut);
  private readonly m_text = make('span', 'text flex1');
  private readonly m_right = make('span', 'side auto');
  private m_height = 0;
  private readonly loading = new Map<string, HTMLImageElement>();

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('gc_ibutton', options.inline ? 'inlineFlexBoxH' : 'flexBoxH');
    this.addCleanup(pressable(element));
    setContent(element, this.m_left, this.m_text, this.m_right);
    this.listenSize(() => {
      this.m_height = this.strut.offsetHeight;
      // Before Chrome 123 and Safari 17.4, `align-content` does not centre a text.
      this.m_text.style.lineHeight = `${this.m_height}px`;
      this._draw();
    }, this.strut);
    this.listen('gc.drag.focus', () => this.onFocus());
    this.listen('gc.drag.blur', () => this.onBlur());
    this.init();
  }

  text(): HTMLElement;
  text(text: string): void;
  text(text?: string): HTMLElement | undefined {
    if (text === undefined) return this.m_text;
    Object.assign(this.options, { text, html: undefined });
    this.init();
    return undefined;
  }

  left(): HTMLElement {
    return this.m_left;
  }

  right(): HTMLElement {
    return this.m_right;
  }

  override resize(): void {
    this._draw();
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    super._setOption(key, value);
    this.init();
  }

  protected init(): void {
    setContent(this.m_text, this.options.html ?? this.options.text);
    this.dress(this.options);
    this._draw();
  }

  protected onFocus(): void {
    const { side, left, right, mid, focusSide, focusLeft, focusRight, focusMid } = this.options;
    this.dress({
      side: focusSide ?? side,
      left: focusLeft ?? left,
      right: focusRight ?? right,
      mid: focusMid ?? mid,
    });
  }

  protected onBlur(): void {
    this.dress(this.options);
  }

  private dress({ side, left, right, mid }: ButtonPictures): void {
    const cap = (picture: Picture | undefined, place: string): string =>
      picture ? `url("${source(picture)}") ${place} / auto 100% no-repeat` : '';
    this.m_left.style.background = cap(side ?? left, 'left top');
    this.m_right.style.background = cap(side ?? right, 'right top');
    this.m_text.style.background = mid ? `url("${source(mid)}") 0 0 / 2px 100% repeat-x` : '';
  }

  /**
   * Sets the width of the caps from their pictures and the button's height. The button is hidden until the pictures
   * have loaded.
   */
  private _draw(): void {
    const { side, left, right } = this.options;
    const caps = [
      [this.m_left, this._load(side ?? left)],
      [this.m_right, this._load(side ?? right)],
    ] as const;
    const awaited = caps.find(([, image]) => image && !image.complete)?.[1];
    this.element.classList.toggle('awaited', Boolean(awaited));
    if (awaited) {
      for (const end of ['load', 'error'] as const)
        this.listenNative(awaited, end, () => this._draw(), { once: true });
      return;
    }
    for (const [cap, image] of caps) {
      // A picture that failed to load has no size. The button is shown without it.
      const width = image?.naturalWidth ? (image.naturalWidth * this.m_height) / image.naturalHeight : 0;
      cap.style.width = `${side ? Math.round(width / 2) : Math.trunc(width)}px`;
    }
  }

  private _load(picture: Picture | undefined): HTMLImageElement | undefined {
    if (typeof picture !== 'string') return picture;
    const image = this.loading.get(picture) ?? Object.assign(new Image(), { src: picture });
    this.loading.set(picture, image);
    return image;
  }
}

const source = (picture: Picture): string => (typeof picture === 'string' ? picture : picture.src);
