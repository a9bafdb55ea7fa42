/**
 * Resizes and clears a canvas, and returns its context. Coordinates are CSS pixels, at the full resolution of the
 * screen.
 */
export function brushOf(canvas: HTMLElement, width: number, height: number): CanvasRenderingContext2D {
  const brush = canvas instanceof HTMLCanvasElement && canvas.getContext('2d');
  if (!brush) throw new Error('This effect needs a canvas.');
  brush.canvas.width = width * devicePixelRatio;
  brush.canvas.height = height * devicePixelRatio;
  Object.assign(canvas.style, { width: `${width}px`, height: `${height}px` });
  brush.scale(devicePixelRatio, devicePixelRatio);
  return brush;
}
