import { make, remove } from '../../../platform/dom.ts';
import { createImage, image, resources } from '../../../platform/images.ts';
import { gc_fullscreen } from '../../../widgets/layer.ts';
import { gc_scroll } from '../../../widgets/scroll.ts';
import { closeBy } from '../screen.ts';

/** Pixels from the pointer up to the top of the label. */
const LABEL_OFFSET = 32;

/** Shows a developer all pictures that the game has loaded, with the name of the one under the pointer. */
export class kp_resources extends gc_fullscreen {
  private readonly $sheet = make('div', 'sheet');
  private readonly $label = make('div', 'label');
  /** Functions that return the label of each picture. */
  private readonly labels = new Map<Element, () => string>();

  protected override create(): void {
    super.create();
    const { element, $sheet, $label } = this;
    element.classList.add('kp_resources');
    for (const [key, address] of Object.entries(resources.images).sort(([a], [b]) => (a < b ? -1 : 1))) {
      if (typeof address === 'string') this.add(key, key);
      else for (const index of address.keys()) this.add(`${key}.${index}`, key, index);
    }
    const exit = make('button');
    element.append($sheet, $label, exit);
    closeBy(this, exit, () => this.dismiss());
    gc_scroll.on(element, { scrollbar: 1 });
    // A tap shows the label, too.
    for (const event of ['pointermove', 'pointerdown'] as const)
      this.listenNative($sheet, event, ({ clientX, clientY }) => this.hover(clientX, clientY));
  }

  protected override dismiss(): void {
    remove(this.element);
  }

  /** Adds a picture by its key. If the key stands for several pictures, `index` selects one. */
  add(name: string, key: string, index = 0): void {
    const picture = createImage(key, '', index);
    this.labels.set(picture, () => {
      const { naturalWidth = 0, naturalHeight = 0 } = image(key, index) ?? {};
      return `${name} @${naturalWidth}x${naturalHeight}`;
    });
    this.$sheet.append(picture);
  }

  /** Shows the label of the picture at a point of the window. */
  hover(x: number, y: number): void {
    const { element, $label } = this;
    const label = this.labels.get(document.elementFromPoint(x, y) ?? element);
    if (!label) return;
    $label.textContent = label();
    $label.style.left = `${Math.min(x, element.clientWidth - $label.offsetWidth)}px`;
    $label.style.top = `${Math.max(y - LABEL_OFFSET, 0)}px`;
  }
}
