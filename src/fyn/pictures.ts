import { escapeUrl } from '../platform/address.ts';
import { addressOf, copyOf, resources, tellMissing } from '../platform/images.ts';
import { type Html, html } from '../platform/markup.ts';
import { id } from '../vod/shapes.ts';
import { CONFIG } from './config.ts';
import { fyn } from './fyn.ts';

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
export function getImageUrl(thing?: Pictured | null, options: PictureOptions = {}): string {
  const item = thing ?? {};
  const { size = 200, doNotAnimate = false, state } = options;
  const key = pictureKey(item, options);
  const moves = !doNotAnimate && isAnimated(item);
  const own = moves ? undefined : addressOf(key);
  if (own) return own;
  const still = doNotAnimate ? 'png' : (options.type ?? 'png');
  const type = moves ? 'gif' : still;
  const container = kindOf(item) === 'emotes' && type === 'gif' ? 'emotes' : 'fyn';
  const address = (name: string, form: string): string =>
    `${CONFIG.imgServer ?? ''}/${container}/${escapeUrl(name)}/${size}/${size}/${form}`;
  const overlay = state && overlayOf(item, state);
  if (overlay) return `${address(item.landIcon || 'freeholdplot', 'png')}?overlay=${overlay}`;
  if (moves) return `${address(key, type)}?animated=1`;
  return address(key, type) + (item.status === 'safe' ? '?overlay=safe' : '');
}

export const getImageUrlNoAnimate = (item?: Pictured): string => getImageUrl(item, { doNotAnimate: true });

const kindOf = ({ type, itemTypeName }: Pictured): string | undefined => type ?? itemTypeName;

function pictureKey(
  { icon, itemIcon, stringKey, hasOnLandImage }: Pictured,
  { onLand, state }: PictureOptions,
): string {
  // A record that stands where a text belongs names no picture.
  const key =
    id(icon) ||
    id(itemIcon)
      ?.split('_')[0]
      ?.replace(/^Friend/, '') ||
    id(stringKey);
  if (!key) return 'missing';
  return key + (onLand && hasOnLandImage ? '_onLand' : '') + (state ? `_${state}` : '');
}

function isAnimated({ isAnimated, isVIP }: Pictured): boolean {
  if (isAnimated !== 2) return Boolean(isAnimated);
  return Boolean(isVIP ?? fyn.currentFarm?.farm?.isVIP);
}

/** What the picture server lays over the land, for things that stand on it. */
function overlayOf(item: Pictured, state: string): string | undefined {
  const { icon = '', stringKey } = item;
  const kind = kindOf(item);
  if (kind === 'Pandemic') return escapeUrl(`${icon}_${state}`);
  if (kind !== 'farmHand') return undefined;
  if (state === 'locked') return 'farmHandStatus_locked';
  const idle = id(stringKey)?.includes('SuperFarmHand') && state !== 'working';
  return `${escapeUrl(icon + (idle ? '_inactive' : ''))},farmHandStatus_${escapeUrl(state)}`;
}

/** The key under which the configured theme has a picture. */
export function inTheme(key: string): string {
  const themed = `${key}_${CONFIG.theme}`;
  return CONFIG.theme && themed in resources.images ? themed : key;
}

/**
 * One of our own pictures by its key, as the configured theme has it: its address, or a new copy of it. Where a key
 * stands for several, the index picks one.
 */
export function getAssetImage(key: string, asElement?: false, index?: number): string | undefined;
export function getAssetImage(key: string, asElement: true, index?: number): HTMLImageElement;
export function getAssetImage(
  key: string,
  asElement = false,
  index = 0,
): string | HTMLImageElement | undefined {
  const name = inTheme(key);
  if (asElement) return copyOf(name, '', index);
  const address = addressOf(name, index);
  if (!address) tellMissing(name);
  return address;
}

/** One of our own pictures in markup. Without a name it only decorates. */
export const picture = (key: string, classes = '', name = ''): Html =>
  html`<img class="${classes}" src="${getAssetImage(key) ?? ''}" alt="${name}">`;

/** Loads a group of pictures that the start has left out. */
export function withPictures(group: string, callback: () => void): void {
  if (fyn.theGame) fyn.theGame.loadDefer(group, callback);
  else callback();
}

/** Puts one of our own pictures behind an element. */
export function setBackground(element: HTMLElement, key: string, index = 0): HTMLElement {
  const address = getAssetImage(key, false, index);
  if (address) element.style.backgroundImage = `url("${address}")`;
  return element;
}

/** Hands pictures to the style sheet by their keys: as `--dovHay`, or as `--reels-2` where a key stands for several. */
export function dress(element: HTMLElement, ...keys: string[]): void {
  for (const key of keys) {
    const name = inTheme(key);
    const several = Array.isArray(resources.images[name]);
    const count = [resources.images[name]].flat().length;
    for (let i = 0; i < count; i++)
      element.style.setProperty(several ? `--${key}-${i}` : `--${key}`, `url("${addressOf(name, i)}")`);
  }
}

/** The fee of an auction: crop coins do not pay it. */
export const CREDITS_ONLY = 798;

/** The coin that a price is paid in: crop coins, where the player has enough of them. */
export const coinFor = (price = 0, itemId?: number): 'icon_crop_coin' | 'icon_credits' =>
  itemId !== CREDITS_ONLY && (fyn.user.cropCoins ?? 0) >= price ? 'icon_crop_coin' : 'icon_credits';

export const coinImg = (price?: number, itemId?: number): string | undefined =>
  getAssetImage(coinFor(price, itemId));
