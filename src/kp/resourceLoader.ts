import { Core } from '../core/core.ts';
import { each, each_na, type Next } from '../core/flow.ts';
import { GC } from '../core/gc.ts';
import type { ApiError } from '../core/http.ts';
import { string } from '../core/strings.ts';
import { files } from '../platform/address.ts';
import { loadImage } from '../platform/images.ts';
import { Alert } from '../widgets/alert.ts';
import { addLink } from './alertLink.ts';
import { Audio } from './media/audio.ts';
import type { Assets } from './pictures.ts';

export type Asset = HTMLImageElement | Audio;
type Addresses = Assets[string];
/** `count` is the number of keys that were loaded before this one. */
export type Progress = (
  key: string,
  address: Addresses,
  loaded: Asset | Asset[],
  count: number,
  total: number,
) => void;
type Loaded = (address: string, asset: Asset) => void;
type Failed = (error: ApiError) => void;

const PARALLEL_LOADS = 5;

export const cannotLoad = (file: string): string => string('errorLoadResource', { file });

/** Loads pictures and sounds by key, five keys in parallel. */
export const ResourceLoader = {
  /** Returns an alternative address for a picture that could not be loaded. */
  retry: undefined as ((address: string) => string) | undefined,

  /** Ends at the first missing file. Without a callback for errors, the player sees a message. */
  load(
    list: Assets,
    progress: Progress = () => {},
    complete: () => void = () => {},
    fail: Failed = loadError,
  ): void {
    const keys = Object.keys(list);
    let count = 0;
    const loadKey = (key: string, next: Next): void => {
      const addresses = list[key] ?? [];
      loadInTurn([addresses].flat(), next, (found, assets) => {
        const [address = '', asset] = [found[0], assets[0]];
        if (typeof addresses === 'string' && asset) progress(key, address, asset, count, keys.length);
        else progress(key, found, assets, count, keys.length);
        count++;
        next();
      });
    };
    each_na(keys, PARALLEL_LOADS, loadKey, (error) => (error ? fail(error as ApiError) : complete()));
  },

  loadError,

  /** Loads a picture from the phone app's own files, or from its server if it is missing there. */
  nativeLoad(address: string, success: (image: HTMLImageElement) => void, fail: () => void): void {
    const packed = GC.native.ready && address.startsWith('/');
    const image = new Image();
    image.crossOrigin = 'anonymous';
    image.onload = () => {
      image.onload = image.onerror = null;
      success(image);
    };
    image.onerror = () => {
      if (!packed || !GC.native.ready) return fail();
      ResourceLoader.nativeLoad(`https://${GC.native.host}${address}`, success, fail);
    };
    image.src = packed ? address.slice(1) : address;
  },

  _loadBinary(address: string, success: Loaded, fail: Failed): void {
    if (address.endsWith('.mp3')) ResourceLoader._loadAudio(address, success, fail);
    else ResourceLoader._loadImage(address, success, fail);
  },

  _loadImage(address: string, success: Loaded, fail: Failed): void {
    const missing = (file: string): void => fail({ status: 404, msg: cannotLoad(file) });
    const arrived = (image: HTMLImageElement): void => success(image.src, image);
    loadImage(ResourceLoader._normalize(address), arrived, () => {
      const alternative = ResourceLoader.retry?.(address);
      if (alternative) loadImage(alternative, arrived, () => missing(alternative));
      else missing(address);
    });
  },

  _loadAudio(address: string, success: Loaded, fail: Failed): void {
    const file = ResourceLoader._normalize(address);
    new Audio(
      file,
      (sound) => success(file, sound),
      (error) => fail(error instanceof Error ? { msg: error.message } : {}),
    );
  },

  _normalize(address: string): string {
    if (!Core._prefix) return address;
    return Core._prefix + address.replace(/^https?:\/\/[^/]*([^?#]*).*/, '$1').replace(/^\//, '');
  },
};

function loadInTurn(
  addresses: string[],
  fail: (error: ApiError) => void,
  success: (found: string[], assets: Asset[]) => void,
): void {
  const found: string[] = [];
  const assets: Asset[] = [];
  const loadOne = (address: string, next: Next): void =>
    ResourceLoader._loadBinary(
      GC.native.ready ? address : files.staticUrl(address),
      (from, asset) => {
        found.push(from);
        assets.push(asset);
        next();
      },
      next,
    );
  each(addresses, loadOne, (error) => (error ? fail(error as ApiError) : success(found, assets)));
}

/** Shows which file is missing, and offers to reload the page. */
function loadError(error: ApiError): HTMLElement | undefined {
  // A new tab has no previous page.
  const leave = (): void => (history.length > 1 ? history.back() : location.reload());
  const alert = Alert.start(string('titleError'), error, undefined, leave);
  // An address is one long word, which must be able to wrap.
  if (alert) alert.style.overflowWrap = 'anywhere';
  addLink(alert, string('buttonRefresh'), () => location.reload());
  return alert;
}
