import { make, remove } from '../platform/dom.ts';

/** Creates an element of the given size on an empty page. Removes those of earlier tests, with their widgets. */
export function stage(width = 300, height = 200, ...content: HTMLElement[]): HTMLElement {
  for (const element of [...document.body.children]) remove(element);
  const element = make('div', '', ...content);
  element.style.cssText = `width:${width}px;height:${height}px`;
  document.body.append(element);
  return element;
}

export function block(width: number, height: number): HTMLElement {
  const element = make('div');
  element.style.cssText = `width:${width}px;height:${height}px;flex:none`;
  return element;
}

export const pause = (ms: number): Promise<void> => new Promise((done) => setTimeout(done, ms));

/** Creates a loaded picture of the given size. */
export async function picture(width: number, height: number): Promise<HTMLImageElement> {
  const canvas = Object.assign(make('canvas'), { width, height });
  canvas.getContext('2d')?.fillRect(0, 0, width, height);
  const image = Object.assign(new Image(), { src: canvas.toDataURL() });
  await image.decode();
  return image;
}
