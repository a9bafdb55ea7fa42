import { escapeUrl } from '../platform/address.ts';
import { addressOf, createImage, logMissingPicture, resources } from '../platform/images.ts';
import { type Html, html } from '../platform/markup.ts';
import { id } from '../vod/shapes.ts';
import { CONFIG } from './config.ts';
import { fyn } from './fyn.ts';

/** The fields that determine the picture of an item, in any record of the game's service. */
export interface Pictured {
  icon?: string;
  itemIcon?: string;
  stringKey?: string;
  hasOnLandImage?: boolean | 0 | 1;
  /** 2: animated only on the farms of VIP players. */
  isAnimated?: 0 | 1 | 2;
  isVIP?: boolean | 0 | 1;
  type?: string;
  itemTypeName?: string;
  /** The land on which a farm hand stands. */
  landIcon?: string;
  status?: string;
}

export interface PictureOptions {
  /** Pixels, for both width and height. */
  size?: number;
  type?: 'png' | 'gif';
  doNotAnimate?: boolean;
  onLand?: boolean;
  /** Such as "locked" or "working". */
  state?: string;
}

/** Returns the URL of an item's picture: one of the game's own, or else from the picture server. */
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
  // `id` skips invalid values, such as an object instead of a string.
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

/** Returns what the picture server draws on top of the land, for items that stand on it. */
function overlayOf(item: Pictured, state: string): string | undefined {
  const { icon = '', stringKey } = item;
  const kind = kindOf(item);
  if (kind === 'Pandemic') return escapeUrl(`${icon}_${state}`);
  if (kind !== 'farmHand') return undefined;
  if (state === 'locked') return 'farmHandStatus_locked';
  const idle = id(stringKey)?.includes('SuperFarmHand') && state !== 'working';
  return `${escapeUrl(icon + (idle ? '_inactive' : ''))},farmHandStatus_${escapeUrl(state)}`;
}

/** Returns the key of the variant for the current theme, if there is one. */
export function inTheme(key: string): string {
  const themed = `${key}_${CONFIG.theme}`;
  return CONFIG.theme && themed in resources.images ? themed : key;
}

/**
 * Returns one of the game's own pictures, in the current theme: its URL, or a new image element. If a key stands for
 * several pictures, `index` selects one.
 */
export function getAssetImage(key: string, asElement?: false, index?: number): string | undefined;
export function getAssetImage(key: string, asElement: true, index?: number): HTMLImageElement;
export function getAssetImage(
  key: string,
  asElement = false,
  index = 0,
): string | HTMLImageElement | undefined {
  const name = inTheme(key);
  if (asElement) return createImage(name, '', index);
  const address = addressOf(name, index);
  if (!address) logMissingPicture(name);
  return address;
}

/** Returns markup for one of the game's own pictures. Without a name, it is decorative. */
export const picture = (key: string, classes = '', name = ''): Html =>
  html`<img class="${classes}" src="${getAssetImage(key) ?? ''}" alt="${name}">`;

/** Loads a group of pictures that was not loaded at startup. */
export function withPictures(group: string, callback: () => void): void {
  if (fyn.theGame) fyn.theGame.loadDefer(group, callback);
  else callback();
}

/** Sets one of the game's own pictures as the background of an element. */
export function setBackground(element: HTMLElement, key: string, index = 0): HTMLElement {
  const address = getAssetImage(key, false, index);
  if (address) element.style.backgroundImage = `url("${address}")`;
  return element;
}

/**
 * Makes pictures available to the style sheet by their keys: as `--dovHay`, or as `--reels-2` if a key stands for
 * several.
 */
export function setPictureVariables(element: HTMLElement, ...keys: string[]): void {
  for (const key of keys) {
    const name = inTheme(key);
    const several = Array.isArray(resources.images[name]);
    const count = [resources.images[name]].flat().length;
    for (let i = 0; i < count; i++)
      element.style.setProperty(several ? `--${key}-${i}` : `--${key}`, `url("${addressOf(name, i)}")`);
  }
}

/** Item id of the fee for auctions in credits, which cannot be paid in crop coins. */
export const CREDITS_ONLY = 798;

/** Returns the icon for the currency of a price: crop coins if the player has enough of them, otherwise credits. */
export const coinFor = (price = 0, itemId?: number): 'icon_crop_coin' | 'icon_credits' =>
  itemId !== CREDITS_ONLY && (fyn.user.cropCoins ?? 0) >= price ? 'icon_crop_coin' : 'icon_credits';

export const coinImg = (price?: number, itemId?: number): string | undefined =>
  getAssetImage(coinFor(price, itemId));
