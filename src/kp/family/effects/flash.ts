import { remove } from '../../../platform/dom.ts';
import { Widget } from '../../../platform/widget.ts';
import { gc_center } from '../../../widgets/center.ts';
import { Fullscreen } from '../../../widgets/fullscreen.ts';
import type { ImageBuffer } from '../../media/imageBuffer.ts';
import { brushOf } from './brush.ts';

export interface FlashOptions {
  buffer: ImageBuffer;
  /** The sheet, and the position of the next frame in it. */
  key: string;
  row: number;
  col: number;
  /** The column after the last frame. */
  count: number;
}

/** Milliseconds for each frame. The last one stays longer. */
const FRAME_TIME = 500;
const LAST_FRAME_TIME = 1000;

/** Plays some frames of a sheet in the middle of the page, above everything else, then disappears. */
export class kp_flash extends Widget<FlashOptions> {
  static override defaults = { count: 1 };

  protected override create(): void {
    super.create();
    const { element } = this;
    Object.assign(element.style, {
      position: 'absolute',
      zIndex: String(Fullscreen.zIndex),
      pointerEvents: 'none',
    });
    if (!element.isConnected) document.body.append(element);
    this.next();
    gc_center.on(element, { horizontal: true });
  }

  /** Draws the next frame. */
  next(): void {
    const { element, options } = this;
    const { buffer, key, row } = options;
    buffer.draw(key, row, options.col, brushOf(element, buffer.width(key), buffer.height(key)), 0, 0);
    options.col++;
    this.later(() => {
      if (options.col < options.count) this.next();
      else this.later(() => remove(element), LAST_FRAME_TIME);
    }, FRAME_TIME);
  }
}
