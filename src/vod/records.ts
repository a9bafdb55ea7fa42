/** What the social-network service sends and takes. Fields that no code reads are left out. */

/** The signed-in player, as the service keeps them. Signed out, only the last e-mail address stays. */
export interface UserRecord {
  userId?: string;
  /** Proves who is asking, with every request. */
  apiKey?: string | null;
  /** The player's message channel. */
  tubeId?: string;
  /** The app and the push token that this device is known by. */
  app?: string | null;
  token?: string | null;
  email?: string;
  phonenumber?: string;
  facebookId?: string;
  twitterId?: string;
  zelvId?: string;
  verified?: number;
  created?: string;
  vc?: number;
  promo?: string;
  /** Set when the account was made by this very sign-in. */
  isNew?: 1;
}

export interface MeReply extends UserRecord {
  user?: UserRecord;
  device?: { apiKey?: string; app?: string; token?: string };
}

/** How the service wants this client to be. Any field of the user object may come. */
export interface ProfileConfig {
  facebookId?: string;
  photoUrl?: string;
  avatarUrl?: string;
  rootUrl?: string;
  mode?: string;
  custom?: {
    /** Addresses that take the place of the game's own: by game, then by key. */
    resources?: Record<string, string | string[]>;
    /** The name of one more dictionary, by game and language. */
    strings?: Record<string, Record<string, string>>;
    forum?: Record<string, string>;
    nozelv?: 1;
    phonenumber?: 1;
    toc?: Record<string, string>;
    privacy?: Record<string, string>;
  };
}

export interface CarrierConfig {
  languageId?: string;
  options?: Record<string, string>;
  resources?: Record<string, Record<string, string | string[]>>;
}

export interface Profile {
  display?: string;
  /** 1: an uploaded photo is in use. */
  pic?: 0 | 1;
  photoId?: string;
  avatarId?: string;
  languageId?: string;
  sex?: 0 | 1;
  birthday?: string;
  countryId?: string;
  guildId?: string;
  /** The service gave no name. */
  _empty?: 1;
  _expire?: number;
}

/** 1: online; negative: minus the milliseconds since the player was last seen. */
export interface PresenceRecord {
  online: number;
  _expire?: number;
}

export interface Photo {
  pid: string;
}

/** Somebody with whom the player has played. */
export interface Partner {
  userId: string;
  game: string;
}

export interface GameStatsRecord {
  win: number;
  loss: number;
  tie: number;
  played: number;
  _expire?: number;
}

/** A record of the message channel. One of `game`, `guild`, `system` and `msg` says what it is. */
export interface TubeMessage {
  msgId: string;
  /** The service's text; a date once it is received. */
  created: string | number | Date;
  /** Who wrote it, or whom a notice is about. */
  userId?: string;
  targetId?: string;
  gameId?: string;
  chatId?: string;
  game?: GameRecord;
  guild?: { text?: string; join?: string; leave?: string; promote?: string; disband?: 1; motd?: string };
  system?: SystemNotice;
  msg?: MessageContent;
  /** Set by the client: the game that a notice leads to, and whether the player has seen it. */
  _url?: string;
  _game?: string;
  _read?: 1;
}

export interface MessageContent {
  text?: string;
  stringId?: string;
  /** 101: typed by a player. */
  type?: number;
  url?: string;
  action?: string;
  [field: string]: unknown;
}

export interface SystemNotice {
  inviteUrl?: string;
  title?: string;
  data?: { game?: string; pin?: string; gameId?: string; [field: string]: unknown };
  profile?: 1;
  app?: string;
  pid?: string;
  pending?: number;
  friend?: 1;
  sync?: 1;
  buds?: Partner[];
  frequest?: 1;
  /** The id of a friend request. */
  rid?: string;
  wallet?: 1;
  status?: number;
  url?: string;
  guildId?: string;
  [field: string]: unknown;
}

export interface GameRecord {
  gameId: string;
  game: string;
  users?: string[];
  queue?: 0 | 1;
  _expire?: number;
}

/** A game's address, title and switches. */
export interface GameConfig {
  url?: string;
  title?: string;
  _expire?: number;
  [option: string]: unknown;
}

export interface Country {
  countryAbbr: string;
  countryName: string;
  countryCode: string;
  hide?: 1;
}

export interface Language {
  symbol: string;
  name: string;
  hide?: 1;
}

export interface ForumSummaryRecord {
  [categoryId: string]: { threads: number; topics: Record<string, { threads: number }> };
}

export interface Category {
  _id: string;
  name?: string;
}

export interface Topic {
  _id: string;
  name?: string;
  _expire?: number;
}

/** A thread of a topic. */
export interface Subject {
  _id: string;
  tId: string;
  subject?: string;
  userId?: string;
  posts?: number;
  sticky?: boolean;
  lock?: boolean;
  _expire?: number;
}

export interface Post {
  _id: string;
  sId: string;
  userId: string;
  text: string;
  created: string;
}
