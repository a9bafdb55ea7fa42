import { escapeUrl } from '../../../platform/address.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { CONFIG } from '../../config.ts';
import { type Emote, emoteOf, emotes } from '../../models/emotes.ts';
import { dress, getAssetImage } from '../../pictures.ts';
import { basicEmoteSpriteData } from './basicEmotes.ts';

/** What players write: emotes are drawn, names and items in it can be tapped. */

const SIDE = 25;
const PER_LEVEL = 5;
const { frames, meta } = basicEmoteSpriteData;

/** A text with its emotes and tags. Without words, its emotes are larger. */
export const processUserInput = (text: string, factor = 2): Html => write(text, factor, processAt);

/** The same for the inside of a button: the tags in it are only words. */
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

/** An emote in a square. */
export function drawEmote(emote: Emote, side: number): Html {
  const { key, frames: count, duration = 1000 } = emote;
  const basic = frames[`${key}.png`]?.frame;
  if (basic) {
    const scale = side / basic.h;
    const px = (...lengths: number[]): string => lengths.map((length) => `${length * scale}px`).join(' ');
    const look = `width: ${px(basic.w)}; height: ${px(basic.h)};
      background-position: ${px(-basic.x, -basic.y)}; background-size: ${px(meta.size.w, meta.size.h)}`;
    hangBasicEmotes();
    return html`<span class="emote basic" role="img" aria-label="${key}" style="${look}"></span>`;
  }
  const address = urlOf(emote, side);
  if (!count) return html`<img class="emote" src="${address}" alt="${key}" width="${side}" height="${side}">`;
  const strip = `width: ${side}px; height: ${side}px; --frames: ${count}; --duration: ${duration}ms;
    background-image: url("${address}")`;
  return html`<span class="emote strip" role="img" aria-label="${key}" style="${strip}"></span>`;
}

let hung: string | undefined;

/**
 * Hands the picture of all basic emotes to the style sheet. Its address may hold the picture itself, and be far too long
 * for every single emote of a text.
 */
function hangBasicEmotes(): void {
  const address = getAssetImage('emotesBasic2');
  if (address === hung) return;
  hung = address;
  dress(document.documentElement, 'emotesBasic2');
}

/** One of our own pictures, else the picture server's in the size that is needed. */
function urlOf({ imageKey, icon, frames: count, animated }: Emote, side: number): string {
  const own = imageKey && getAssetImage(`emo_${imageKey}`);
  if (own) return own;
  const size = Math.max(Math.ceil(side), 80);
  const moves = Boolean(animated) && !count;
  const kind = count ? '?original=1&animated=0' : moves ? '?animated=1' : '';
  const name = escapeUrl(icon);
  return `${CONFIG.imgServer ?? ''}/emotes/${name}/${size}/${size}/${moves ? 'gif' : 'png'}${kind}`;
}

/** "@Fern" is a player; "#Corn_Sweet_Corn" is an item, with its name. */
function processAt(text: string): Html[] {
  return text.split(/(\s+)/).map((word) => {
    if (/^@./.test(word)) return html`<button class="atTag">${word}</button>`;
    const [, key, name] = /^#([^_]*[^_\d][^_]*)_(.+)$/.exec(word) ?? [];
    if (!key || !name) return html`${word}`;
    const shown = name.replaceAll('_', ' ').replaceAll('{', '(').replaceAll('}', ')');
    return html`<button class="hashTag" data-itemkey="${key}">${shown}</button>`;
  });
}
