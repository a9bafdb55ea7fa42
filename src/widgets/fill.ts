import { make, remove } from '../platform/dom.ts';

/** Returns the original size of a picture. */
const natural = (image: HTMLImageElement): { width: number; height: number } => ({
  width: image.naturalWidth,
  height: image.naturalHeight,
});

/** Button backgrounds, painted once for each size and colour, and gradients for a glossy look. */
export const Fill = {
  Styles: { Plastic: 0, Glass: 1 },
  m_buffer: new Map<string, HTMLCanvasElement>(),

  /**
   * Paints a background of three parts: the halves of the side picture at the ends, and the middle picture stretched
   * between them.
   */
  load(
    key: string,
    width: number,
    height: number,
    side: HTMLImageElement,
    middle: HTMLImageElement,
    parent: Element = document.body,
  ): HTMLCanvasElement {
    return cached(`${key}_${width}_${height}`, width, height, parent, (context) => {
      const picture = natural(side);
      const half = Math.trunc(picture.width / 2);
      const cap = (half * height) / picture.height;
      context.drawImage(side, 0, 0, half, picture.height, 0, 0, cap, height);
      context.drawImage(side, half, 0, half, picture.height, width - cap, 0, cap, height);
      // One column of the middle picture. It overlaps each cap by a pixel, so that no gap shows.
      const between = width - 2 * Math.trunc(cap) + 2;
      context.drawImage(middle, 0, 0, 1, natural(middle).height, cap - 1, 0, between, height);
    });
  },

  /** Paints a colour in the shape of such a background. */
  color(
    key: string,
    width: number,
    height: number,
    side: HTMLImageElement,
    middle: HTMLImageElement,
    colour: string,
    parent: Element = document.body,
  ): HTMLCanvasElement {
    const name = `${key}_${width}_${height}_${colour}`;
    return cached(name, width, height, parent, (context) => {
      context.fillStyle = colour;
      context.fillRect(0, 0, width, height);
      context.globalCompositeOperation = 'destination-in';
      context.drawImage(Fill.load(key, width, height, side, middle, parent), 0, 0);
      context.globalCompositeOperation = 'source-over';
    });
  },

  reset(): void {
    for (const canvas of Fill.m_buffer.values()) remove(canvas);
    Fill.m_buffer.clear();
  },

  gradient(element: HTMLElement, stops: number[], colours: string[]): HTMLElement {
    if (!stops.length || stops.length !== colours.length) return element;
    const parts = stops.map((stop, i) => `${colours[i]} ${stop * 100}%`);
    element.style.backgroundImage = `linear-gradient(to bottom, ${parts.join(', ')})`;
    return element;
  },

  glass: (element: HTMLElement): HTMLElement =>
    Fill.gradient(
      element,
      [0, 0.5, 1],
      ['rgba(255,255,255,0.5)', 'rgba(255,255,255,0.1)', 'rgba(0,0,0,0.1)'],
    ),

  plastic: (element: HTMLElement): HTMLElement =>
    Fill.gradient(element, [0, 1], ['rgba(255,255,255,0.5)', 'rgba(0,0,0,0.05)']),
};

function cached(
  key: string,
  width: number,
  height: number,
  parent: Element,
  paint: (context: CanvasRenderingContext2D) => void,
): HTMLCanvasElement {
  const present = Fill.m_buffer.get(key);
  if (present) return present;
  const canvas = make('canvas');
  Object.assign(canvas, { width, height });
  canvas.style.cssText = `position:absolute;visibility:hidden;width:${width}px;height:${height}px`;
  parent.append(canvas);
  const context = canvas.getContext('2d');
  if (context) paint(context);
  Fill.m_buffer.set(key, canvas);
  return canvas;
}
