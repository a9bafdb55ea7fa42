import { make } from './dom.ts';
import { findInPacks } from './picturePack.ts';

export type LoadedImage = HTMLImageElement | HTMLImageElement[];

/**
 * Files that have been loaded at the start or for a screen, by their key in the manifest. `images` and `sounds` contain
 * addresses, `$images` and `$sounds` the loaded objects.
 */
export const resources = {
  images: table<string | string[]>(),
  $images: table<LoadedImage>(),
  sounds: table<string | string[]>(),
  $sounds: table<unknown>(),
  templates: table<string>(),
};

/** The server chooses the keys. Without a prototype, "constructor" is a missing key like any other. */
function table<T>(): Record<string, T> {
  return Object.create(null);
}

/** Returns a loaded image. If a key stands for several images, `index` selects one. */
export function image(key: string, index = 0): HTMLImageElement | undefined {
  return [resources.$images[key]].flat()[index];
}

/** Creates a new image element for the page. If the image is still loading, uses its original address. */
export function createImage(key: string, classes = '', index = 0): HTMLImageElement {
  const source = image(key, index)?.src ?? addressOf(key, index);
  if (source) return imageAt(source, classes);
  logMissingPicture(key);
  return Object.assign(make('img', classes), { alt: '' });
}

/**
 * Logs a missing picture for developers; production hosts show no log. Before the start has loaded any picture, none
 * counts as missing.
 */
export function logMissingPicture(key: string): void {
  if (Object.keys(resources.images).length)
    console.debug(
      `Picture "${key}" is not loaded. Is it in the manifest, and does the screen load its group?`,
    );
}

/** Loads a picture. All scripts should use this function, since the picture may already be in a pack. */
export function loadImage(
  address: string,
  loaded: (picture: HTMLImageElement) => void = () => {},
  failed: () => void = () => {},
): HTMLImageElement {
  const picture = new Image();
  const from = (source: string): void => {
    const end = (then: () => void) => () => {
      picture.onload = picture.onerror = null;
      then();
    };
    picture.onload = end(() => loaded(picture));
    picture.onerror = end(() => (source === address ? failed() : from(address)));
    picture.src = source;
  };
  findInPacks(address, from);
  return picture;
}

/** Calls back once all pictures of the page have loaded or failed. Lazy ones are ignored: they may never load. */
export function afterPictures(callback: () => void): void {
  const awaited = [...document.images].find(({ complete, loading }) => !complete && loading !== 'lazy');
  if (!awaited) return callback();
  const ended = new AbortController();
  const next = (): void => {
    ended.abort();
    afterPictures(callback);
  };
  for (const end of ['load', 'error']) awaited.addEventListener(end, next, ended);
}

/** Creates an image element from an address. It is decorative: the text next to it says the same. */
export const imageAt = (address: string, classes = ''): HTMLImageElement =>
  Object.assign(make('img', classes), { src: address, alt: '' });

/** Returns the address of a picture. If a key stands for several pictures, `index` selects one. */
export function addressOf(key: string, index = 0): string | undefined {
  return [resources.images[key]].flat()[index];
}
