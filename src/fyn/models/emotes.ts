import { HOUR } from '../../core/dates.ts';
import { listOf, mark, number, or, record, text } from '../../vod/shapes.ts';
import { social } from '../api/endpoints/social.ts';
import type { EmoteRecord, GameError } from '../api/records.ts';
import { Answers } from './answers.ts';

/** An emote by the text that stands for it. */
export interface Emote extends EmoteRecord {
  alias: string;
  premium: boolean;
}

/** Emotes that are strips of pictures, whether the service says so or not. */
export const premiumSpriteEmoteList =
  `TardisEmote RoseDogEmote RoseDogWinkEmote WonderHorseEmote PinkMonkeyEmote CustomStargateEmote
  CustomCowgirlHorseEmote AncientHuntersWolfEmote AncientHuntersGiftEmote OktoberfestCatEmote
  OktoberfestGiftEmote WitchesandWizardsGoatEmote WitchesandWizardsLionEmote WitchesandWizardsOwlEmote
  WitchesandWizardsPigEmote Windmill9Emote ModernHorrorMandrillEmote ModernHorrorGiftEmote
  CustomBabyBuckleBunnyEmote CustomBuckleBunnyEmote ChristmasAngelsUnicornEmote ChristmasAngelsWolfEmote
  SantaCatEmote LoveChineseDragonEmote BabyCustomPussEmote CustomPussEmote BabyCustomFireJazzEmote
  BabyCustomHeartJazzEmote BabyCustomWitchJazzEmote CustomFireJazzEmote CustomHeartJazzEmote
  CustomWitchJazzEmote Windmill10Emote`.split(/\s+/);
const STRIP = { frames: 80, duration: 3000 };

/** They wait on the device, so that the first texts of the next visit have them. */
export const theEmotes = new Answers('emotes', 12 * HOUR, social.getEmoteData, 'device').init();

const records = listOf(
  record<EmoteRecord>(
    { id: number, key: text, icon: or(text, '') },
    { imageKey: text, alias: text, frames: number, duration: number, animated: mark },
  ),
);

/** The emotes as far as they are known: those that everybody has, those that players win, and what finds them. */
export const emotes = {
  basic: [] as Emote[],
  premium: [] as Emote[],
  /** By their aliases in lower case. */
  all: new Map<string, Emote>(),
  pattern: undefined as RegExp | undefined,
};

/** Any number, and any name or number with a level. */
const CODES = String.raw`\([\w\d]*:\d+\)|\(\d+\)`;

/** Reads the emotes. Until they are here, texts show them as they are typed. */
export function generateEmoteHash(done: () => void, fail: (error: GameError) => void): void {
  theEmotes.get(({ default: basic, premium }) => {
    const named =
      (isPremium: boolean) =>
      (record: EmoteRecord): Emote => ({
        ...(premiumSpriteEmoteList.includes(record.key) && STRIP),
        ...record,
        alias: record.alias || `(${record.id})`,
        premium: isPremium,
      });
    emotes.basic = (records(basic) ?? []).map(named(false));
    emotes.premium = (records(premium) ?? []).map(named(true));
    emotes.all = new Map(
      [...emotes.basic, ...emotes.premium].map((emote) => [emote.alias.toLowerCase(), emote]),
    );
    // The longest first: ":)" begins ":))".
    const signs = emotes.basic
      .map(({ alias }) => alias)
      .toSorted((a, b) => b.length - a.length)
      .map((alias) => alias.replace(/[-/\\^$*+:?.()|[\]{}]/g, String.raw`\$&`));
    emotes.pattern = new RegExp(`(${[CODES, ...signs].join('|')})`, 'gi');
    done();
  }, fail);
}

/** A player can own an emote that is newer than the list. */
export function refreshEmotes(): void {
  theEmotes.expireAll();
  const nothing = (): void => {};
  generateEmoteHash(nothing, nothing);
}

/** The emote that a code stands for, and its level: "(1234:4)" is 1234, four steps larger. Basic ones do not grow. */
export function emoteOf(code: string): { emote: Emote; level: number } | undefined {
  const [, name, level = 0] = /^\((\w*):(\d+)\)$/.exec(code) ?? [];
  const emote = emotes.all.get(name === undefined ? code.toLowerCase() : `(${name.toLowerCase()})`);
  return emote && { emote, level: emote.premium ? Math.min(Number(level), 11) : 0 };
}
