import { make } from './dom.ts';

export type LoadedImage = HTMLImageElement | HTMLImageElement[];

/** Files that the start, or a screen, has loaded, by their key in the manifest: addresses, and what came from them. */
export const resources = {
  images: {} as Record<string, string | string[]>,
  $images: {} as Record<string, LoadedImage>,
  sounds: {} as Record<string, string | string[]>,
  $sounds: {} as Record<string, unknown>,
  templates: {} as Record<string, string>,
};

/** A loaded image; of a list, its first. */
export function image(key: string): HTMLImageElement | undefined {
  const found = resources.$images[key];
  return Array.isArray(found) ? found[0] : found;
}

/** A new copy of a loaded image, to be put into the page. */
export function copyOf(key: string, classes = ''): HTMLImageElement {
  const copy = image(key)?.cloneNode();
  const made = copy instanceof HTMLImageElement ? copy : new Image();
  made.className = classes;
  made.alt = '';
  return made;
}

/** A picture from its address. It only decorates: what it means is said beside it. */
export const imageAt = (address: string, classes = ''): HTMLImageElement =>
  Object.assign(make('img', classes), { src: address, alt: '' });

/** The address of a picture; of a list, that of its first. */
export function addressOf(key: string): string | undefined {
  const found = resources.images[key];
  return Array.isArray(found) ? found[0] : found;
}
