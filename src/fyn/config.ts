import { date } from '../core/dates.ts';
import type { Query } from '../core/url.ts';
import { settings } from '../platform/settings.ts';
import type { GameConfig } from '../vod/records.ts';
import { text } from '../vod/shapes.ts';

type Flag = 0 | 1;
type Entries = Record<string, unknown>;

/** Switches and figures of the game. What the service does not mention stays absent. */
export interface Config {
  wallet: Flag;
  /** Snow lies on the farms. */
  winter: Flag;
  debug?: Flag;
  /** The game runs inside a messenger: no wallet there, and no other network to sign in with. */
  kik?: boolean;
  iab?: Flag;
  paypal?: Flag;
  /** The size of a farm. */
  rows?: number;
  cols?: number;
  /** The player whose farm is the mascot's. */
  catId?: string;
  tlb?: Flag;
  googleAds?: unknown;
  /** Languages that the picker leaves out, each with a false value. */
  langOnOff?: Entries;
  /** 0 closes the auction house. */
  ah?: 0;
  /** 0 hides other ways of payment. */
  bill?: 0;
  theme?: string;
  carrierSubscription?: string;
  rios?: 1;
  fishingLevel?: number;
  /** The levels that the auction house asks for, by date. */
  ahl?: Entries;
  beta?: Flag;
  carrier?: Flag;
  me?: Flag;
  guild?: Flag;
  farmEnd?: Date;
  /** Pairs: what a team has to reach, and the crop coins for it. */
  teamq?: number[];
  teamf?: number[];
  xp?: Entries;
  quests?: Flag;
  fish?: Flag;
  perk?: Flag;
  /** The player keeps order in the forums. */
  mod?: Flag;
  imgServer?: string;
  mhUrl?: string;
  mhPromoUrl?: string;
  mhLoginUrl?: string;
  newsletterUrl?: string;
  ZELV_REPRESENTATIVE?: string[];
  /** What this version of the phone app can do. */
  mobi?: 1;
  video?: 1;
  ads?: 1;
  wall?: 1;
}

/** What holds when the service says nothing. */
export const CONFIG: Config = { wallet: 0, winter: 0, imgServer: settings.imageServer };

/** Reads the service's settings of the game. A few can be changed in the page's address. */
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

/** How the game is for players who have no rights of their own. */
let common: Partial<Config> = {};

/** Gives the present player rights that others don't have. */
export function grant(rights: Partial<Config>): void {
  const before = Object.keys(rights).map((key) => [key, Reflect.get(CONFIG, key)]);
  common = { ...Object.fromEntries(before), ...common };
  Object.assign(CONFIG, rights);
}

/** The next player may have none of them. */
export function endRights(): void {
  Object.assign(CONFIG, common);
  common = {};
}

export type Platform = 'android' | 'ios' | 'other';

/** Since which version of the phone app it can do what. */
const ABILITIES: Record<'video' | 'ads' | 'wall', Partial<Record<Platform, number>>> = {
  video: { android: 1_002_047, ios: 1_001_064 },
  ads: { android: 1_002_045, ios: 1_001_064 },
  wall: { android: 1_002_056, ios: 1_001_070 },
};

/** A version such as "1.2.47" as one number that can be compared; nothing when it has fewer than three parts. */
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
