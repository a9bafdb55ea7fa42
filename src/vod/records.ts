/** What the social-network service sends and takes, as far as the game needs it. */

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
  /** The player's account on the maker's portal. */
  zelvId?: string;
  /** Set on an account that was made from a device alone. */
  deviceId?: string;
  /** The account has a password. */
  pass?: 1;
  display?: string;
  /** Bits: 1 for a phone number, 2 for an e-mail address. */
  verified?: number;
  created?: string;
  vc?: number;
  promo?: string;
  /** Set when the account was made by this very sign-in. */
  isNew?: 1;
}

export interface MeReply extends UserRecord {
  user?: UserRecord | null;
  device?: { apiKey?: string; app?: string; token?: string } | null;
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
  /** Purchases on the phone bill are asked about first. */
  confirmPurchase?: 0 | 1;
  options?: Record<string, string>;
  resources?: Record<string, Record<string, string | string[]>>;
}

export interface Profile {
  _id?: string;
  display?: string;
  /** Whether the service has chosen the name: the player may still change it. */
  auto?: 0 | 1;
  /** 1: an uploaded photo is in use; 2: the picture of a linked account. */
  pic?: 0 | 1 | 2;
  photoId?: string;
  avatarId?: string;
  languageId?: string;
  sex?: 0 | 1;
  /** A date as in "1990-04-12". */
  birthday?: string;
  countryId?: string;
  guildId?: string | null;
  /** The service gave no name. */
  _empty?: 1;
  /** It could not be asked: there may be a name. */
  _untold?: 1;
  _expire?: number;
}

/** 1: online; negative: minus the milliseconds since the player was last seen. */
export interface PresenceRecord {
  online: number;
  _expire?: number;
}

export interface Photo {
  pid: string;
  /** 1: somebody has yet to approve it. */
  pending?: 0 | 1;
}

/** What a stock avatar can be made of: the names are the faces and the colours. */
export interface AvatarParts {
  faces_r?: Record<string, unknown>;
  colors_r?: Record<string, unknown>;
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
  guild?: { text?: string; join?: 1; leave?: string; promote?: string; disband?: 1; motd?: string };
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
  /** 1: strangers may join. */
  queue?: 0 | 1;
  /** When it was last used, as the service writes times. */
  lastAccess?: string;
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
  name: string;
  description?: string;
}

export interface Topic {
  _id: string;
  cId: string;
  /** For a topic of polls, the JSON text of {isVote, tName}. */
  name: string;
  /** Heavier topics come first. */
  weight?: number;
  /** Who may write there: "vip" for members only, "fyn" from the level `creq` on. */
  mreq?: string;
  creq?: number;
  _expire?: number;
}

/** A thread of a topic. */
export interface Subject {
  _id: string;
  tId: string;
  subject: string;
  userId: string;
  /** Its posts, the first one included. */
  count: number;
  views: number;
  created: string;
  lastAccess?: string;
  sticky?: 0 | 1;
  lock?: 0 | 1;
  /** 1: written by the staff. */
  blue?: 0 | 1;
  _expire?: number;
}

export interface Post {
  id: string;
  userId: string;
  created: string;
  msg: { text: string };
  blue?: 0 | 1;
}

/** A team of players. Times are in milliseconds. */
export interface TeamRecord {
  _id: string;
  name: string;
  /** By player; the lead is marked. */
  members: Record<string, { created: number; admin?: 1 }>;
  /** Since when each invited player may join. */
  invites: Record<string, number>;
  /** How many members the service counts. */
  c: number;
  points?: number;
  motd?: string;
  /** 1: everybody of the level may join. */
  pub?: 0 | 1;
  minLevel?: number;
  /** 2: the team competes. */
  casual?: 1 | 2;
  /** 1: everything, 2: fishing, 3: farming. */
  focus?: 1 | 2 | 3;
  created: number;
  _expire?: number;
}
