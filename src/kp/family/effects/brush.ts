/** Gives a canvas a size on the page, empties it, and lets it be drawn on in these units, as sharp as the screen is. */
export function brushOf(canvas: HTMLElement, width: number, height: number): CanvasRenderingContext2D {
  const brush = canvas instanceof HTMLCanvasElement && canvas.getContext('2d');
  if (!brush) throw new Error('This effect is drawn on a canvas.');
  brush.canvas.width = width * devicePixelRatio;
  brush.canvas.height = height * devicePixelRatio;
  Object.assign(canvas.style, { width: `${width}px`, height: `${height}px` });
  brush.scale(devicePixelRatio, devicePixelRatio);
  return brush;
}
