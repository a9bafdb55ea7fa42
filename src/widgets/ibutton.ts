import { make, setContent } from '../platform/dom.ts';
import type { Html } from '../platform/markup.ts';
import { gc_resize, type ResizeOptions } from './resize.ts';

export type Picture = string | HTMLImageElement;

export interface IbuttonOptions extends ResizeOptions {
  inline: boolean | 0 | 1;
  /** One picture for both ends: the left shows its left half, the right its right half. */
  side?: Picture;
  left?: Picture;
  right?: Picture;
  /** Stretched behind the text. */
  mid?: Picture;
  text: string;
  html?: Html;
  focusSide?: Picture;
  focusLeft?: Picture;
  focusRight?: Picture;
  focusMid?: Picture;
}

/** A button made of pictures: two caps as high as the text between them. The pressed button shows others. */
export class gc_ibutton<O extends IbuttonOptions = IbuttonOptions> extends gc_resize<O> {
  static override defaults: IbuttonOptions = { ...gc_resize.defaults, inline: 1, text: '' };
  private readonly m_left = make('div', 'side auto');
  private readonly m_text = make('div', 'text flex1');
  private readonly m_right = make('div', 'side auto');
  private readonly observer = new ResizeObserver(() => this._draw());

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('gc_ibutton', options.inline ? 'inlineFlexBoxH' : 'flexBoxH');
    setContent(element, this.m_left, this.m_text, this.m_right);
    this.observer.observe(this.m_text);
    this.own(() => this.observer.disconnect());
    this.listen('gc.drag.focus', () => this.onFocus());
    this.listen('gc.drag.blur', () => this.onBlur());
    this.init();
  }

  text(): HTMLElement;
  text(text: string): void;
  text(text?: string): HTMLElement | undefined {
    if (text === undefined) return this.m_text;
    this._setOption('text', text as O['text']);
    return undefined;
  }

  left(): HTMLElement {
    return this.m_left;
  }

  right(): HTMLElement {
    return this.m_right;
  }

  override resize(): void {
    this.init();
  }

  override _setOption<K extends keyof O>(key: K, value: O[K]): void {
    super._setOption(key, value);
    this.resize();
  }

  protected init(): void {
    setContent(this.m_text, this.options.html ?? this.options.text);
    this.dress(this.options);
    this._draw();
  }

  protected onFocus(): void {
    const { side, left, right, mid, focusSide, focusLeft, focusRight, focusMid } = this.options;
    this.element.classList.add('gc_focus');
    this.dress({
      side: focusSide ?? side,
      left: focusLeft ?? left,
      right: focusRight ?? right,
      mid: focusMid ?? mid,
    });
  }

  protected onBlur(): void {
    this.element.classList.remove('gc_focus');
    this.dress(this.options);
  }

  private dress({ side, left, right, mid }: Pick<IbuttonOptions, 'side' | 'left' | 'right' | 'mid'>): void {
    const cap = (picture: Picture | undefined, place: string): string =>
      picture ? `url("${source(picture)}") ${place} / auto 100% no-repeat` : '';
    this.m_left.style.background = cap(side ?? left, 'left top');
    this.m_right.style.background = cap(side ?? right, 'right top');
    this.m_text.style.background = mid ? `url("${source(mid)}") 0 0 / 2px 100% repeat-x` : '';
  }

  /** Gives the caps the width that their pictures have at the height of the text. */
  private async _draw(): Promise<void> {
    const { side, left, right } = this.options;
    const height = this.m_text.offsetHeight;
    if (!height) return;
    for (const [cap, picture] of [
      [this.m_left, side ?? left],
      [this.m_right, side ?? right],
    ] as const) {
      const size = picture && (await sizeOf(picture));
      if (!size) continue;
      const width = (size.width * height) / size.height;
      cap.style.width = `${side ? Math.round(width / 2) : Math.trunc(width)}px`;
    }
  }
}

const source = (picture: Picture): string => (typeof picture === 'string' ? picture : picture.src);

const sizes = new Map<string, Promise<{ width: number; height: number } | undefined>>();

/** Measures each picture once. One that cannot be had has no size, and its button does without. */
function sizeOf(picture: Picture): Promise<{ width: number; height: number } | undefined> {
  const address = source(picture);
  const known = sizes.get(address);
  if (known) return known;
  const image = typeof picture === 'string' ? Object.assign(new Image(), { src: picture }) : picture;
  const size = image.decode().then(
    () => ({ width: image.naturalWidth, height: image.naturalHeight }),
    () => undefined,
  );
  sizes.set(address, size);
  return size;
}
