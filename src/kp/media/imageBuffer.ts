import { parseUrl } from '../../core/url.ts';
import { empty, make } from '../../platform/dom.ts';

interface Sheet {
  $image: HTMLImageElement;
  rows: number;
  cols: number;
  /** Size of a cell when it is drawn. */
  width: number;
  height: number;
}

/** Sheets of equal cells. Each sheet is scaled once, then single cells are drawn from it. */
export class ImageBuffer {
  private readonly $buffer: HTMLElement;
  private images: Record<string, Sheet> = {};
  private canvas: Record<string, HTMLCanvasElement> = {};

  constructor(holder: HTMLElement) {
    this.$buffer = holder;
  }

  reset(): this {
    this.images = {};
    return this;
  }

  /**
   * Adds a sheet; `create` prepares it for drawing. If only one of width and height is given, the cell keeps its
   * proportions.
   */
  add(
    key: string,
    $image: HTMLImageElement,
    rows: number,
    cols: number,
    width?: number,
    height?: number,
  ): void {
    const w = $image.naturalWidth / cols;
    const h = $image.naturalHeight / rows;
    this.images[key] = {
      $image,
      rows,
      cols,
      width: Math.trunc(width ?? (height ? (height * w) / h : w)),
      height: Math.trunc(height ?? (width ? (width * h) / w : h)),
    };
  }

  create(): void {
    empty(this.$buffer);
    this.canvas = {};
    for (const [key, { $image, rows, cols, width, height }] of Object.entries(this.images)) {
      const canvas = Object.assign(make('canvas'), { width: cols * width, height: rows * height });
      canvas.getContext('2d')?.drawImage($image, 0, 0, canvas.width, canvas.height);
      this.$buffer.append(canvas);
      this.canvas[key] = canvas;
    }
  }

  /** Draws one cell. Clears the background first, unless `noClear` is set. */
  draw(
    key: string,
    row: number,
    col: number,
    brush: CanvasRenderingContext2D,
    x: number,
    y: number,
    { width = 0, height = 0, noClear = false } = {},
  ): void {
    const sheet = this.images[key];
    if (!sheet) return;
    if (!noClear) brush.clearRect(x, y, sheet.width, sheet.height);
    const canvas = this.canvas[key];
    try {
      if (!canvas) throw new Error('Call create() before draw().');
      const [left, top] = [col * sheet.width, row * sheet.height];
      const size = [width || sheet.width, height || sheet.height] as const;
      brush.drawImage(canvas, left, top, sheet.width, sheet.height, x, y, ...size);
    } catch (error) {
      if (parseUrl(location.href).query.debug)
        throw new Error(`${error}@${[key, x, y, width, height].join()}`);
    }
  }

  width(key: string): number {
    return this.images[key]?.width ?? 0;
  }

  height(key: string): number {
    return this.images[key]?.height ?? 0;
  }

  __width(key: string): number {
    return this.images[key]?.$image.naturalWidth ?? 0;
  }

  __height(key: string): number {
    return this.images[key]?.$image.naturalHeight ?? 0;
  }
}
