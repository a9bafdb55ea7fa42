/** Records of the social network's API, as far as the game needs them. */

/** The signed-in player. After a sign-out, only the email address is kept. */
export interface UserRecord {
  userId?: string;
  /** Authenticates every request. */
  apiKey?: string | null;
  /** Id of the player's message channel. */
  tubeId?: string;
  /** The app and the push token under which this device is registered. */
  app?: string | null;
  token?: string | null;
  email?: string;
  phonenumber?: string;
  facebookId?: string;
  twitterId?: string;
  /** The player's account on the publisher's portal. */
  zelvId?: string;
  /** Set if the account was created with a device id only. */
  deviceId?: string;
  /** Set if the account has a password. */
  pass?: 1;
  display?: string;
  /** Confirmed contacts, as bits: 1 for the phone number, 2 for the email address. */
  verified?: number;
  created?: string;
  vc?: number;
  promo?: string;
  /** Set if this sign-in has created the account. */
  isNew?: 1;
}

export interface MeReply extends UserRecord {
  user?: UserRecord | null;
  device?: { apiKey?: string; app?: string; token?: string } | null;
}

/** The server's settings for this client. They can contain any field of `User`. */
export interface ProfileConfig {
  facebookId?: string;
  photoUrl?: string;
  avatarUrl?: string;
  rootUrl?: string;
  mode?: string;
  custom?: {
    /** Addresses that replace the game's own: by game, then by key. */
    resources?: Record<string, string | string[]>;
    /** Name of an additional dictionary, by game and language. */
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
  /** Purchases on the phone bill need a confirmation. */
  confirmPurchase?: 0 | 1;
  options?: Record<string, string>;
  resources?: Record<string, Record<string, string | string[]>>;
}

export interface Profile {
  _id?: string;
  display?: string;
  /** 1 if the server has generated the name. The player may still change it. */
  auto?: 0 | 1;
  /** 1: an uploaded photo. 2: the picture of a linked account. */
  pic?: 0 | 1 | 2;
  photoId?: string;
  avatarId?: string;
  languageId?: string;
  sex?: 0 | 1;
  /** A date as in "1990-04-12". */
  birthday?: string;
  countryId?: string;
  guildId?: string | null;
  /** The server has sent no name. */
  _empty?: 1;
  /** The request has failed, so there may be a name. */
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
  /** 1: the photo awaits approval. */
  pending?: 0 | 1;
}

/** Parts of the stock avatars. The keys are the names of the faces and colours. */
export interface AvatarParts {
  faces_r?: Record<string, unknown>;
  colors_r?: Record<string, unknown>;
}

/** Another player with whom the player has played. */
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

/** A message of the channel. Its kind depends on which of `game`, `guild`, `system` and `msg` is set. */
export interface TubeMessage {
  msgId: string;
  /** Text from the server, converted to a date when it is received. */
  created: string | number | Date;
  /** The sender, or the player whom a notice is about. */
  userId?: string;
  targetId?: string;
  gameId?: string;
  chatId?: string;
  game?: GameRecord;
  guild?: { text?: string; join?: 1; leave?: string; promote?: string; disband?: 1; motd?: string };
  system?: SystemNotice;
  msg?: MessageContent;
  /** Set by the client: link and game of a notice, and whether the player has read the message. */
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
  /** Time of the last use, in the server's format. */
  lastAccess?: string;
  _expire?: number;
}

/** A game's address, title and options. */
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
  /** Topics with a higher weight come first. */
  weight?: number;
  /** Who may write there. "vip": members only. "fyn": players from level `creq` on. */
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
  /** Number of posts, including the first one. */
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
  /** Times of joining, by player id. `admin` marks the team's leader. */
  members: Record<string, { created: number; admin?: 1 }>;
  /** Times of the invitations, by player id. */
  invites: Record<string, number>;
  /** Number of members. */
  c: number;
  points?: number;
  motd?: string;
  /** 1: every player with the minimum level may join. */
  pub?: 0 | 1;
  minLevel?: number;
  /** 2: the team competes. */
  casual?: 1 | 2;
  /** 1: everything, 2: fishing, 3: farming. */
  focus?: 1 | 2 | 3;
  created: number;
  _expire?: number;
}
