import { date } from '../core/dates.ts';
import type { Query } from '../core/url.ts';
import { settings } from '../platform/settings.ts';
import type { GameConfig } from '../vod/records.ts';
import { text } from '../vod/shapes.ts';

type Flag = 0 | 1;
type Entries = Record<string, unknown>;

/** Settings of the game. Those that the service does not send are missing. */
export interface Config {
  wallet: Flag;
  /** The farms are covered with snow. */
  winter: Flag;
  debug?: Flag;
  /** The game runs inside a messenger, without a wallet and without sign-in through other networks. */
  kik?: boolean;
  iab?: Flag;
  paypal?: Flag;
  /** Number of rows and columns of plots on a farm. */
  rows?: number;
  cols?: number;
  /** Id of the player who owns the mascot's farm. */
  catId?: string;
  /** The team leaderboards are open to all players, not only to moderators. */
  tlb?: Flag;
  googleAds?: unknown;
  /** Languages with a false value are missing in the language picker. */
  langOnOff?: Entries;
  /** 0 closes the auction house. */
  ah?: 0;
  /** 0 hides other payment methods. */
  bill?: 0;
  theme?: string;
  carrierSubscription?: string;
  /** Hides the promotion codes in the settings on Apple devices. */
  rios?: 1;
  fishingLevel?: number;
  /**
   * Number of trophies that players need to enter the auction house. It depends on when they have joined the game: each
   * key is a time in seconds, from which its value applies.
   */
  ahl?: Entries;
  beta?: Flag;
  carrier?: Flag;
  /** The game runs inside a portal, with other menus and another tutorial. */
  me?: Flag;
  guild?: Flag;
  farmEnd?: Date;
  /** Pairs of a goal for the team and its reward in crop coins. */
  teamq?: number[];
  teamf?: number[];
  xp?: Entries;
  quests?: Flag;
  fish?: Flag;
  perk?: Flag;
  /** The player is a moderator of the forums. */
  mod?: Flag;
  imgServer?: string;
  mhUrl?: string;
  mhPromoUrl?: string;
  mhLoginUrl?: string;
  newsletterUrl?: string;
  ZELV_REPRESENTATIVE?: string[];
  /** The phone app is the edition of a phone company, which has no Facebook and no app store. */
  mobi?: 1;
  /** Features of the installed version of the phone app. */
  video?: 1;
  ads?: 1;
  wall?: 1;
}

/** The current settings. These defaults apply until the service sends others. */
export const CONFIG: Config = { wallet: 0, winter: 0, imgServer: settings.imageServer };

/** Reads the settings from the service. Some of them can be overridden in the page's URL. */
export function readConfig(
  game: GameConfig,
  query: Query,
  kik = false,
  carrierSubscription?: string,
): Partial<Config> {
  const theme = text(game.theme) || (game.winter ? 'winter' : undefined);
  const read: Partial<Config> = {
    kik,
    wallet: kik ? 0 : flag(game.wallet),
    winter: flag(theme === 'winter'),
    iab: flag(game.disableIab === 0),
    paypal: flag(game.disablePaypal === 0),
    rows: number(game.rows) || 5,
    cols: number(game.cols) || 4,
    catId: text(game.candyId),
    tlb: flag(game.tlb),
    googleAds: game.googleAds,
    langOnOff: entries(game.lang),
    ah: game.disableAH ? 0 : undefined,
    bill: game.disableBilling ? 0 : undefined,
    theme,
    carrierSubscription,
    rios: game.rios ? 1 : undefined,
    fishingLevel: number(game.fishingLevel) || 10,
    ahl: entries(game.auctionLevel),
    beta: switched(query.beta, game.beta),
    carrier: switched(query.carrier, game.carrierBilling),
    me: flag(query.me === '1' || game.me),
    guild: flag(game.guild),
    farmEnd: game.farmEnd ? date(text(game.farmEnd) ?? number(game.farmEnd)) : undefined,
    teamq: list(game.teamq, Number),
    teamf: list(game.teamf, Number),
    xp: entries(game.xp),
    quests: game.quests === 0 ? 0 : 1,
    fish: flag(game.fish === 1),
    perk: flag(game.perk === 1),
    imgServer: text(game.imgServer) || settings.imageServer,
    mhUrl: text(game.mhUrl),
    mhPromoUrl: text(game.mhPromo),
    mhLoginUrl: text(game.mhLoginUrl),
    newsletterUrl: text(game.nlUrl),
    ZELV_REPRESENTATIVE: list(game.ZELV_REPRESENTATIVE, String),
  };
  return Object.fromEntries(Object.entries(read).filter(([, value]) => value !== undefined));
}

/** The original values of all settings that `grant` has changed. */
let originals: Partial<Config> = {};

/** Gives the current player additional rights. */
export function grant(rights: Partial<Config>): void {
  const before = Object.keys(rights).map((key) => [key, Reflect.get(CONFIG, key)]);
  originals = { ...Object.fromEntries(before), ...originals };
  Object.assign(CONFIG, rights);
}

/** Takes these rights away, because the next player may not have them. */
export function endRights(): void {
  Object.assign(CONFIG, originals);
  originals = {};
}

export type Platform = 'android' | 'ios' | 'other';

/** The first version of the phone app that has each feature. */
const ABILITIES: Record<'video' | 'ads' | 'wall', Partial<Record<Platform, number>>> = {
  video: { android: 1_002_047, ios: 1_001_064 },
  ads: { android: 1_002_045, ios: 1_001_064 },
  wall: { android: 1_002_056, ios: 1_001_070 },
};

/**
 * Converts a version such as "1.2.47" to a number, for comparisons. Returns undefined if it has fewer than three parts.
 */
export function versionNumber(version: string): number | undefined {
  const parts = version.split('.').map((part) => Number.parseInt(part, 10));
  const [major, minor, patch] = parts;
  const all = (major ?? Number.NaN) * 1_000_000 + (minor ?? Number.NaN) * 1000 + (patch ?? Number.NaN);
  return Number.isNaN(all) ? undefined : all;
}

export function readAbilities(version: string, platform: Platform): Partial<Config> {
  const number = versionNumber(version) ?? 0;
  const since = Object.entries(ABILITIES).filter(
    ([, first]) => number >= (first[platform] ?? Number.POSITIVE_INFINITY),
  );
  const abilities: Partial<Config> = Object.fromEntries(since.map(([ability]) => [ability, 1]));
  return version.indexOf('mobi') > 0 ? { ...abilities, mobi: 1 } : abilities;
}

const flag = (value: unknown): Flag => (value ? 1 : 0);
const number = (value: unknown): number | undefined => Number(value) || undefined;
const list = <T>(value: unknown, read: (item: unknown) => T): T[] =>
  Array.isArray(value) ? value.map(read) : [];
const entries = (value: unknown): Entries => (value && typeof value === 'object' ? { ...value } : {});
const switched = (asked: Query[string] | undefined, set: unknown): Flag =>
  asked === '0' ? 0 : flag(asked === '1' || set);
