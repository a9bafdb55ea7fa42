import { escapeUrl } from '../../../platform/address.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { CONFIG } from '../../config.ts';
import { type Emote, emoteOf, emotes } from '../../models/emotes.ts';
import { getAssetImage, setPictureVariables } from '../../pictures.ts';
import { basicEmoteSpriteData } from './basicEmotes.ts';

/** Formats texts written by players. Emotes become pictures, and the names of players and items can be tapped. */

const SIDE = 25;
const PER_LEVEL = 5;
const { frames, meta } = basicEmoteSpriteData;

/** Formats a text with its emotes and tags. Without words, the emotes are larger. */
export const processUserInput = (text: string, factor = 2): Html => write(text, factor, processAt);

/** Formats a text for the inside of a button. Its tags are plain text. */
export const plainUserInput = (text: string): Html => write(text, 1, (words) => [html`${words}`]);

function write(text: string, factor: number, drawWords: (words: string) => Html[]): Html {
  const pieces = (emotes.pattern ? text.split(emotes.pattern) : [text]).filter(Boolean);
  const wordless = pieces.every((piece) => !piece.trim() || emoteOf(piece));
  return html`<span class="userInput" dir="auto">${pieces.map((piece) => {
    const found = emoteOf(piece);
    if (!found) return drawWords(piece);
    return drawEmote(found.emote, wordless ? SIDE * factor + PER_LEVEL * found.level : SIDE);
  })}</span>`;
}

/** Returns an emote as a square picture. */
export function drawEmote(emote: Emote, side: number): Html {
  const { key, frames: count, duration = 1000 } = emote;
  const basic = frames[`${key}.png`]?.frame;
  if (basic) {
    const scale = side / basic.h;
    const px = (...lengths: number[]): string => lengths.map((length) => `${length * scale}px`).join(' ');
    const look = `width: ${px(basic.w)}; height: ${px(basic.h)};
      background-position: ${px(-basic.x, -basic.y)}; background-size: ${px(meta.size.w, meta.size.h)}`;
    setBasicEmotesPicture();
    return html`<span class="emote basic" role="img" aria-label="${key}" style="${look}"></span>`;
  }
  const address = urlOf(emote, side);
  if (!count) return html`<img class="emote" src="${address}" alt="${key}" width="${side}" height="${side}">`;
  const strip = `width: ${side}px; height: ${side}px; --frames: ${count}; --duration: ${duration}ms;
    background-image: url("${address}")`;
  return html`<span class="emote strip" role="img" aria-label="${key}" style="${strip}"></span>`;
}

let shownPicture: string | undefined;

/**
 * Sets the picture of all basic emotes in the CSS. Its address may contain the picture itself, which would be far too
 * long to repeat for every emote in a text.
 */
function setBasicEmotesPicture(): void {
  const address = getAssetImage('emotesBasic2');
  if (address === shownPicture) return;
  shownPicture = address;
  setPictureVariables(document.documentElement, 'emotesBasic2');
}

/** Returns the address of one of the game's own pictures, or else of the picture server's, in the required size. */
function urlOf({ imageKey, icon, frames: count, animated }: Emote, side: number): string {
  const own = imageKey && getAssetImage(`emo_${imageKey}`);
  if (own) return own;
  const size = Math.max(Math.ceil(side), 80);
  const moves = Boolean(animated) && !count;
  const kind = count ? '?original=1&animated=0' : moves ? '?animated=1' : '';
  const name = escapeUrl(icon);
  return `${CONFIG.imgServer ?? ''}/emotes/${name}/${size}/${size}/${moves ? 'gif' : 'png'}${kind}`;
}

/** Turns tags into buttons: "@Fern" is a player; "#Corn_Sweet_Corn" is an item, with its name. */
function processAt(text: string): Html[] {
  return text.split(/(\s+)/).map((word) => {
    if (/^@./.test(word)) return html`<button class="atTag">${word}</button>`;
    const [, key, name] = /^#([^_]*[^_\d][^_]*)_(.+)$/.exec(word) ?? [];
    if (!key || !name) return html`${word}`;
    const shown = name.replaceAll('_', ' ').replaceAll('{', '(').replaceAll('}', ')');
    return html`<button class="hashTag" data-itemkey="${key}">${shown}</button>`;
  });
}
