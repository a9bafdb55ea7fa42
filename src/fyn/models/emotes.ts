import { HOUR } from '../../core/dates.ts';
import { listOf, mark, number, or, record, text } from '../../vod/shapes.ts';
import { social } from '../api/endpoints/social.ts';
import type { EmoteRecord, GameError } from '../api/records.ts';
import { ResponseCache } from './responseCache.ts';

/** An emote, with the code that represents it in texts. */
export interface Emote extends EmoteRecord {
  alias: string;
  premium: boolean;
}

/** Emotes that are sprite strips, even if the service does not say so. */
const premiumSpriteEmoteList =
  `TardisEmote RoseDogEmote RoseDogWinkEmote WonderHorseEmote PinkMonkeyEmote CustomStargateEmote
  CustomCowgirlHorseEmote AncientHuntersWolfEmote AncientHuntersGiftEmote OktoberfestCatEmote
  OktoberfestGiftEmote WitchesandWizardsGoatEmote WitchesandWizardsLionEmote WitchesandWizardsOwlEmote
  WitchesandWizardsPigEmote Windmill9Emote ModernHorrorMandrillEmote ModernHorrorGiftEmote
  CustomBabyBuckleBunnyEmote CustomBuckleBunnyEmote ChristmasAngelsUnicornEmote ChristmasAngelsWolfEmote
  SantaCatEmote LoveChineseDragonEmote BabyCustomPussEmote CustomPussEmote BabyCustomFireJazzEmote
  BabyCustomHeartJazzEmote BabyCustomWitchJazzEmote CustomFireJazzEmote CustomHeartJazzEmote
  CustomWitchJazzEmote Windmill10Emote`.split(/\s+/);
const STRIP = { frames: 80, duration: 3000 };

/** Stored on the device, so that the first texts of the next visit can show them. */
export const theEmotes = new ResponseCache('emotes', 12 * HOUR, social.getEmoteData, 'device').init();

const records = listOf(
  record<EmoteRecord>(
    { id: number, key: text, icon: or(text, '') },
    { imageKey: text, alias: text, frames: number, duration: number, animated: mark },
  ),
);

/**
 * All emotes loaded so far: `basic` for everybody, `premium` for those who win them. `pattern` finds their codes in
 * texts.
 */
export const emotes = {
  basic: [] as Emote[],
  premium: [] as Emote[],
  /** By alias in lower case. */
  all: new Map<string, Emote>(),
  pattern: undefined as RegExp | undefined,
};

/** Matches any number, and any name or number with a level. */
const CODES = String.raw`\([\w\d]*:\d+\)|\(\d+\)`;

/** Loads the emotes. Until then, texts show their codes as typed. */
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
    // Longest first, because ":))" begins with ":)".
    const signs = emotes.basic
      .map(({ alias }) => alias)
      .toSorted((a, b) => b.length - a.length)
      .map((alias) => alias.replace(/[-/\\^$*+:?.()|[\]{}]/g, String.raw`\$&`));
    emotes.pattern = new RegExp(`(${[CODES, ...signs].join('|')})`, 'gi');
    done();
  }, fail);
}

/** Loads the emotes again, because the player may own one that is newer than the list. */
export function refreshEmotes(): void {
  theEmotes.expireAll();
  const nothing = (): void => {};
  generateEmoteHash(nothing, nothing);
}

/**
 * Returns the emote for a code, and its level: "(1234:4)" is emote 1234, four steps larger. Basic emotes have no
 * levels.
 */
export function emoteOf(code: string): { emote: Emote; level: number } | undefined {
  const [, name, level = 0] = /^\((\w*):(\d+)\)$/.exec(code) ?? [];
  const emote = emotes.all.get(name === undefined ? code.toLowerCase() : `(${name.toLowerCase()})`);
  return emote && { emote, level: emote.premium ? Math.min(Number(level), 11) : 0 };
}
