import { each } from '../../core/flow.ts';
import { addressOf, copyOf, resources } from '../../platform/images.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';

/** What tells how a thing looks, in whichever record of the game service it stands. */
export interface Pictured {
  icon?: string;
  itemIcon?: string;
  stringKey?: string;
  hasOnLandImage?: boolean | 0 | 1;
  /** 2: moves only on the farms of members. */
  isAnimated?: 0 | 1 | 2;
  isVIP?: boolean | 0 | 1;
  type?: string;
  itemTypeName?: string;
  /** The land on which a farm hand stands. */
  landIcon?: string;
  status?: string;
}

export interface PictureOptions {
  /** In pixels, both ways. */
  size?: number;
  type?: 'png' | 'gif';
  doNotAnimate?: boolean;
  onLand?: boolean;
  /** Such as "locked" or "working". */
  state?: string;
}

/** The address of an item's picture: one of our own, else the picture server's. */
export function getImageUrl(item: Pictured | undefined, options: PictureOptions = {}): string {
  const { size = 200, doNotAnimate = false, state } = options;
  const animated = !doNotAnimate && isAnimated(item);
  const key = pictureKey(item, options);
  const own = animated ? undefined : addressOf(key);
  if (own) return own;
  const kind = item?.type ?? item?.itemTypeName;
  const layers = state ? layersOn(item, kind, state) : undefined;
  const type = animated ? 'gif' : (options.type ?? 'png');
  const container = kind === 'emotes' && type === 'gif' ? 'emotes' : 'fyn';
  const address = (name: string, format: string): string =>
    `${CONFIG.imgServer ?? ''}/${container}/${encodeURIComponent(name)}/${size}/${size}/${format}`;
  if (layers) return `${address(item?.landIcon ?? 'freeholdplot', 'png')}?overlay=${layers}`;
  if (type === 'gif' && animated) return `${address(key, type)}?animated=1`;
  return address(key, type) + (item?.status === 'safe' ? '?overlay=safe' : '');
}

function pictureKey(item: Pictured | undefined, { onLand, state }: PictureOptions): string {
  const fromStack = item?.itemIcon?.split('_')[0]?.replace(/^Friend/, '');
  const key = item?.icon || fromStack || item?.stringKey;
  if (!key) return 'missing';
  return key + (onLand && item?.hasOnLandImage ? '_onLand' : '') + (state ? `_${state}` : '');
}

function isAnimated(item: Pictured | undefined): boolean {
  if (item?.isAnimated !== 2) return Boolean(item?.isAnimated);
  return Boolean(item.isVIP ?? fyn.currentFarm?.isVIP);
}

/** What the picture server lays over the land, for things that stand on it. */
function layersOn(item: Pictured | undefined, kind: string | undefined, state: string): string | undefined {
  const icon = item?.icon ?? '';
  if (kind === 'Pandemic') return encodeURIComponent(`${icon}_${state}`);
  if (kind !== 'farmHand') return undefined;
  if (state === 'locked') return 'farmHandStatus_locked';
  const idle = item?.stringKey?.includes('SuperFarmHand') && state !== 'working';
  return `${encodeURIComponent(icon + (idle ? '_inactive' : ''))},farmHandStatus_${encodeURIComponent(state)}`;
}

/** One of our own pictures by its key, as the configured theme has it: its address, or a new copy of it. */
export function getAssetImage(key: string): string | undefined;
export function getAssetImage(key: string, asElement: true): HTMLImageElement;
export function getAssetImage(key: string, asElement = false): string | HTMLImageElement | undefined {
  const themed = `${key}_${CONFIG.theme}`;
  const name = CONFIG.theme && themed in resources.images ? themed : key;
  return asElement ? copyOf(name) : addressOf(name);
}

const CREDITS_ONLY = 798;

/** The coin that a price is paid in: crop coins, where the player has enough of them. */
export function coinImg(price = 0, itemId?: number): string | undefined {
  const crops = itemId !== CREDITS_ONLY && (fyn.user.cropCoins ?? 0) >= price;
  return getAssetImage(crops ? 'icon_crop_coin' : 'icon_credits');
}

interface Measured {
  of(element: Element): { resize(): void } | undefined;
}

/** Loads the pictures of a list before its scroller measures it. One that cannot be had is left out. */
export function preload<T>(
  list: readonly T[],
  address: (item: T) => string,
  element: Element,
  scroller: Measured,
  callback: () => void = () => {},
): void {
  each(
    list,
    (item, next) => {
      const picture = new Image();
      picture.onload = () => next();
      picture.onerror = () => next();
      picture.src = address(item);
    },
    () => {
      scroller.of(element)?.resize();
      callback();
    },
  );
}
