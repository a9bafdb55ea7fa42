import { make } from './dom.ts';
import { locate } from './pack.ts';

export type LoadedImage = HTMLImageElement | HTMLImageElement[];

/** Files that the start, or a screen, has loaded, by their key in the manifest: addresses, and what came from them. */
export const resources = {
  images: table<string | string[]>(),
  $images: table<LoadedImage>(),
  sounds: table<string | string[]>(),
  $sounds: table<unknown>(),
  templates: table<string>(),
};

/** The services name pictures as they like: "constructor" is one that is not there, as any other. */
function table<T>(): Record<string, T> {
  return Object.create(null);
}

/** A loaded image. Where a key stands for several, the index picks one. */
export function image(key: string, index = 0): HTMLImageElement | undefined {
  return [resources.$images[key]].flat()[index];
}

/** A new image, to be put into the page. One that is still on its way comes from its own address. */
export function copyOf(key: string, classes = '', index = 0): HTMLImageElement {
  const source = image(key, index)?.src ?? addressOf(key, index);
  if (source) return imageAt(source, classes);
  tellMissing(key);
  return Object.assign(make('img', classes), { alt: '' });
}

/** Tells developers; players' hosts keep quiet. Before the start has loaded any picture, none is missed. */
export function tellMissing(key: string): void {
  if (Object.keys(resources.images).length)
    console.debug(
      `No picture "${key}" is loaded: is it in the manifest, and did the screen ask for its group?`,
    );
}

/** Loads a picture, the one way to do it by hand: the start's pack may have it already. */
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
  locate(address, from);
  return picture;
}

/** Calls back once no picture of the page is on its way. Those that load when they are seen may never be. */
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

/** A picture from its address. It only decorates: what it means is said beside it. */
export const imageAt = (address: string, classes = ''): HTMLImageElement =>
  Object.assign(make('img', classes), { src: address, alt: '' });

/** The address of a picture. Where a key stands for several, the index picks one. */
export function addressOf(key: string, index = 0): string | undefined {
  return [resources.images[key]].flat()[index];
}
