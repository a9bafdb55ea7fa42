import type { ApiError } from '../../core/http.ts';

/** What the game service sends and takes. A field whose owner has nothing to say there is left out. */

export type Seconds = number;
export type Milliseconds = number;
export type ItemId = number;
/** A player in the game, as everywhere else on this network. */
export type GamesId = string;
/** The same player's account on the maker's portal. Trophies are kept under it. */
export type ZelvId = string & { readonly zelv: true };
/** The row and column of a plot, as in "3_2". Freeholds have coordinates of their own, from "0_0" to "0_4". */
export type PlotCrd = string;
export type PlotType = 'sector' | 'freehold';
/** 1 where it holds. */
export type Flag = 0 | 1;

/**
 * Barn bucks ("bbs" in older records), crop coins, credits, and dollars. Mind the names: an account's `credits` are
 * barn bucks, while credits are the wallet's `points`.
 */
export type PayType = 'bb' | 'bbs' | 'fc' | 'vc' | 'pp' | 'free';
export type Prices = Partial<Record<Exclude<PayType, 'bbs'>, number>>;

/** One farm. The first full reply names every field: later ones only change what is there. */
export interface FarmAccount {
  /** The owner's portal account. */
  userId: ZelvId;
  _id: ZelvId;
  userName: string;
  relationship: 'self' | 'friend' | 'stranger';
  /** The plots, under "sector_" and the coordinate, without gaps. */
  sectors: Record<string, PlotRecord>;
  /** The fixed buildings, from "freehold_0_0": farm hand, barn, sanctuary, main trophy, pet. */
  freeholds: Record<string, PlotRecord>;
  /** Barn bucks. */
  credits: number;
  /** Crop coins. */
  fc: number;
  createTimeStamp: Seconds;
  note: string;
  /** What a friend shows of the barn; null on one's own farm. */
  inventory: { zedo: PublicBarn } | null;
  userQuestsData: QuestsRecord | null;
  /** How often the player may still plant on friends' farms. */
  plantingsRemaining: number;
  /** The level of each emote that the player owns, by its string key. */
  emoticons: Record<string, number>;
  /** The player's level. */
  numCompletedTrophies: number;
  admin: Flag;
  /** Until when the player sees no ads. */
  FYN_NO_AD: Seconds;
  isVIP: Flag;
  vipExpireTime: Seconds;
  isFWB: Flag;
  fwbExpireTime: Seconds;
  vipPerks: Record<string, number>;
  vipTheme: string;
  plotRentals: { rent1: Seconds };
  yieldModifierItemId: ItemId;
  yieldModifierExpireTime: Seconds;
  /** How many plots were unlocked with barn bucks: the place in the list of their prices. */
  landUnlockWithBBsCount: number;
  orca: Flag;
  contestSpecialLimitCount: number;
}

/** What the viewer may do with a plot: 1, a count, or for planting whether the store has something for it. */
export interface AllowedActions {
  plant?: { store: boolean };
  [action: string]: number | { store: boolean } | undefined;
}

/** One plot of the grid, or one of the fixed buildings. */
export interface PlotRecord {
  /** Such as "dirtPlot", "stockingPlot", "contestPlot" or "freeholdPlot". */
  type: string;
  land: { id: ItemId; icon: string };
  occupant: Occupant;
  /** How far the occupant is: "build", "input" or "harvest" have a progress of their own. */
  state: string;
  actions: AllowedActions;
  details: PlotDetails;
  timeRemainTillAction?: { timeLeft: Seconds; endsAt?: Milliseconds };
  /** Absent on an open plot. */
  plotLocked?: PlotLock;
  premium?: 'fwb' | 'rent1';
  /** What the player's barn has for it. */
  inputItems?: { inventory: { itemId: ItemId; count: number }[] };
  tradeId?: string;
  /** A friend has placed the occupant. */
  isFriend?: Flag;
  itemType?: string;
  /** The pet's place. */
  pandemic?: Flag;
}

export interface PlotLock {
  level?: number;
  fwb?: Flag;
  rent1?: Flag;
  bbs?: Flag;
}

/** What stands on a plot. */
export interface Occupant {
  /** 0 on an empty plot. */
  itemId: ItemId;
  /** The kind, such as "farmHand" or "Pandemic". */
  type?: string;
  itemType?: string;
  icon?: string;
  /** Completes the picture's key: "Corn_water" is thirsty corn. */
  state?: string;
  /** What it needs or has, as in "needs_water", "has_bugs" and "has_harvest"; of a farm hand, what it does. */
  status?: string;
  isAnimated?: 0 | 1 | 2;
  hasOnLandImage?: Flag;
  /** Who has planted it. */
  owner?: GamesId;
  /** Who has looked after it, and what they did. */
  handled?: Record<GamesId, { actions: string[] }>;
  wandItemId?: ItemId;
  waterAmount?: number;
  foodAmount?: number;
  buildAmount?: number;
  inputAmount?: number;
  inputItemId?: ItemId;
  noOneClickInput?: Flag;
  /** The time between two meals by now: munchies shorten it. */
  foodFrequency?: Seconds;
  /** Who has brought which animal to breed. */
  firstBreedUser?: GamesId;
  firstBreedItemId?: ItemId;
  secondBreedUser?: GamesId;
  secondBreedItemId?: ItemId;
  /** What a time machine has made of it. */
  shrinkageItemId?: ItemId;
  heirloom?: { result: Flag };
  rarity?: string;
  loots?: { nvip: ItemId[]; vip: ItemId[] };
  /** How many helpers a sanctuary has. */
  elves?: number;
  superGiftCycle?: number;
  superGiftProg?: number;
  /** How many harvests are left. */
  lifetimes?: number;
  /** Of the farm hand: since when it works, and what it has done. */
  lastActiveTime?: Seconds;
  numBuilt?: number;
  numDebug?: number;
  numHarvest?: number;
  numFertilize?: number;
  numPlant?: number;
  /** Of contest plants. */
  weight?: number;
  toxicity?: number;
  lastHormoneTime?: Seconds;
  burstReason?: string;
  mhId?: string;
  /** Of the pet: its illness and how far that has come, its last test, and what it wears until when. */
  dId?: number;
  phase?: number;
  testTime?: Seconds;
  pt?: { id: ItemId; ex: Seconds };
  vn?: { id: ItemId; ex: Seconds };
}

/** Two players exchange plants: each offers one, and both have to agree before the time is up. */
export interface PlantingTrade {
  user1: GamesId;
  user2: GamesId;
  items: Record<GamesId, { itemId: ItemId; accepted?: Flag }>;
  expiry: Seconds;
}

export interface PlotDetails {
  trade?: PlantingTrade;
  contest?: { start: Seconds; end: Seconds; type: string };
  inputItems?: { required: { itemId: ItemId; count: number }[] };
  /** Of the pet: what donations are counted in, and how much has come together. */
  phase?: { context: string; list?: Record<string, { value: number; goal: number }> };
  /** Guests who have knocked, and how many there can be. */
  treaters?: { current: number; max: number };
  /** What friends have received from a gift basket. */
  numGiftsGiven?: number;
  toxicityThreshold?: number;
  burstProb?: number;
  halfLife?: Seconds;
  rubReduction?: number;
  numSpiesRemaining?: number;
  /** Of the workshop. */
  openingIn?: Seconds;
  closingIn?: Seconds;
  cupidDelay?: Seconds;
}

/** What a card of the fishing derby does. */
export interface CardAction {
  name: string;
  count?: number;
  numCatches?: number;
  size?: 'small' | 'medium' | 'big';
  target?: { type: 'choose' | 'random' | 'everyone' | 'offender' | 'top' };
}

/** A rare thing that a harvest may hold, and how likely: a chance of its own, or else the usual one of its kind. */
export interface Heirloom {
  spawn: ItemId;
  percentage?: number;
  vipPercentage?: number;
  std?: number;
  vip?: number;
}

/** An item of the catalogue. Numbers that do not apply are left out. */
export interface ItemRecord {
  itemId: ItemId;
  itemName: string;
  /** In the player's language; may hold markup. */
  itemDisplayName: string;
  itemStringKey: string;
  /** The key of its picture. */
  icon: string;
  /** The picture's key, the id and a time, joined by "_". */
  itemIcon?: string;
  /** Such as "crop", "tree", "livestock", "babyLivestock", "fertilizer", "trophy" or "land". */
  itemTypeName: string;
  /** Each "%" with an index stands for the filler of that index. */
  itemDescription?: string;
  itemDescriptionFiller?: Record<string, { value: string; isProperty?: Flag; stringKey?: Flag } | null>;
  /** 2: animated only on the farm of a VIP player. */
  isAnimated?: 0 | 1 | 2;
  hasOnLandImage?: Flag;
  imageNotRequired?: Flag;
  rarity?: 'Common' | 'Rare' | 'Epic' | 'Legendary' | 'Uber' | 'Unavailable';
  level?: number;
  displayUnits?: string;
  /** The variety for friends' farms. */
  isFriend: Flag;

  /** In barn bucks, like the price that it sells for. */
  buyPrice?: number;
  sellPrice?: number;
  /** In credits. */
  vcPrice?: number;
  /** A price that rises with every purchase. */
  priceArray?: number[];
  /** How many share a place in the barn; without it, any number. */
  canStackInventory?: number;
  canNotSell?: Flag;
  doNotListInAuctionHouse?: 0 | 1 | 2;
  inventorySize?: number;
  subscriptionDuration?: Seconds;
  /** 1 Overall, 2 Veggie, 3 Tree, 4 Animals. */
  leaderboards?: number[];
  availability?: Record<string, Record<string, unknown> | Flag>;
  reGift?: { friend: ItemId[]; personal: ItemId[] };

  waterRequired?: number;
  waterFrequency?: Seconds;
  foodRequired?: number;
  foodFrequency?: Seconds;
  inputRequired?: number;
  inputFrequency?: Seconds;
  buildRequired?: number;
  buildFrequency?: Seconds;
  /** In percent: 80 shortens the time until the next meal by a fifth. */
  feedIntervalMultiplier?: number;
  foodAmount?: number;
  fedByItemIds?: Record<string, 1>;
  feedsItemIds?: Record<string, 1>;
  /** The land types on which it can stand. */
  landRequiredIds?: ItemId[];
  growthStates?: number;
  progressStates?: number;
  initialState?: string;
  readyState?: string;
  maturesInto?: ItemId;
  maturesFrom?: ItemId;
  minLifespan?: number;
  maxLifespan?: number;
  minProduced?: number;
  maxProduced?: number;
  produces?: ItemId;
  produceMulti?: ItemId[];
  rareItemId?: ItemId;
  rarePercentage?: number;
  /** The names of loot tables, by what they are for. */
  lootTables?: Record<string, string>;
  heirloom?: Heirloom;
  superGiftCycle?: number;
  /** A card of the fishing derby: what it costs to play, and what it does. */
  energyRequired?: number;
  actionCategory?: 'Fish' | 'Offense' | 'NaturalDisasters';
  actionDetails?: CardAction;
  toxicity?: number;
  reduceTimeInSec?: Seconds;
  conditions?: { open?: Seconds };

  /** A farm hand's jobs, by name. */
  jobs?: Record<string, { delay: Seconds }>;
  workDuration?: Seconds;
  restDuration?: Seconds;
  isSuper?: Flag;

  trophyId?: ItemId;
  /** "limited": there are only so many. */
  customType?: string;
  limitedQty?: number;
  trophyQuests?: ItemId[];
  numQuests?: number;
  isHiddenTrophy?: Flag;
  trophyQuestRequirementItemIds?: ItemId[];
  trophyQuestRequirementCount?: number;
  trophyQuestStringTemplateId?: number;
  trophyActionToQuestMap?: Record<string, ItemId[]>;
}

/** A stack in the barn: the item, and what belongs to this stack alone. */
export interface BarnStack extends ItemRecord {
  /** Its slot. */
  id: string;
  count: number;
  isPublic?: Flag;
  /** Never to be listed at the auction house. */
  noAH?: Flag;
  /** 2: only VIP players may list it; 1: nobody. */
  isPromo?: 0 | 1 | 2;
  type?: string;
  allowUse?: Flag;
  /** The most that can be given away of it. */
  donationMax?: number;
  superGiftProg?: number;
  /** On a stack shown to friends: who has asked for it, and for which of their quests. */
  requests?: { userId: GamesId; rbq?: unknown[] }[];
  /** The viewer has asked for it. */
  ur?: Flag;
}

export interface PublicBarn {
  itemHash: Record<string, BarnStack>;
  /** The slots in the order of the shelves. */
  idList: string[];
}

export interface InventoryReply {
  zedo: PublicBarn & { maxSize: number };
}

/** The ids of the store's categories. 8 is found by searches only. */
export type StoreCategory = 1 | 2 | 3 | 4 | 5 | 8 | 13;

/** One offer of the store, which may stand for a different price or stock of the same item. */
export interface StoreOffer {
  itemId: ItemId;
  /** Names the offer itself, where it differs from the item. */
  specialId?: string;
  itemDisplayName: string;
  itemStringKey: string;
  itemTypeName: string;
  icon: string;
  isFriend: Flag;
  isPremium?: Flag;
  rarity?: string;
  produces?: ItemId;
  landRequiredIds?: ItemId[];
  /** For which kind of contest it can be entered. */
  contestType?: string;
  sellPrice?: number;
  subscriptionDuration?: Seconds;
  inventorySize?: number;
  /** The newer form: a price in each currency, and discounts in percent by quantity. */
  prices?: Prices;
  bundles?: Partial<Record<'vip' | 'reg', Record<string, { discount: number }>>>;
  /** The older form: one price. */
  payType?: PayType;
  /** Barn bucks have two names here. */
  buyPrice?: number;
  bbsPrice?: number;
  vcPrice?: number;
  qtyAvailable?: number;
  unlimitedQty?: Flag;
  activeEnd?: Seconds;
  rateLimit?: { limit: number; window: Seconds };
  isSuperSpecial?: Flag;
  isSuperGift?: Flag;
  isPromo?: 0 | 1 | 2;
  doNotListInAuctionHouse?: 0 | 1 | 2;
  noCropCoin?: Flag;
}

export interface ShopReply {
  shopItems: Partial<Record<StoreCategory, StoreOffer[]>>;
  nextSalesTime: Milliseconds;
}

/** A land type that a plot can change to. */
export interface LandOffer {
  /** Names the offer itself, where it differs from the item. */
  id: ItemId | string;
  itemId: ItemId;
  icon: string;
  pool: string;
  categoryDisplay: string;
  prices: Prices;
  /** The plot has it already. */
  isBeingViewed?: Flag;
  maxReached?: Flag;
  priorityPlacement?: Flag;
  isSeasonal?: Flag;
}

/** The answer to everything that a player does. */
export interface ActionReply {
  /** What has changed of the farms concerned: whole plots, single other fields. */
  Accounts?: Record<GamesId, Partial<FarmAccount>>;
  Wallet?: { points: number };
  Notification?: NotificationDetail[];
  Misc?: ActionResults;
}

export interface ActionResults {
  /** The whole barn after the action, or a sign that it has to be asked for. */
  inventory?: InventoryReply;
  inventoryModified?: Flag;
  userQuestsDataUpdated?: Flag;
  userQuestsData?: QuestsRecord;
  /** What was earned or paid. */
  monetaryChange?: { bbs?: number; fc?: number; vc?: number };
  heirloom?: ItemId;
  itemUsed?: { stringKey: string };
  superGiftItems?: ItemId[];
  superGiftProgress?: number;
  /** Into whose barn an occupant went, and which. */
  moved?: GamesId;
  item?: { itemId: ItemId };
  giftItem?: { _id: string; itemId: ItemId; count: number; canMove?: Flag };
  /** What the game's makers had put into one gift. */
  giftsFromZelv?: { _id: string; itemId: ItemId; count: number }[];
  appliedItem?: { itemTypeName: string; reduceTimeInSec?: Seconds };
  position?: number;
  testResult?: string;
  deltaWeight?: number;
  itemGrowth?: 'low' | 'medium' | 'high';
  personalizedStoreItems?: { items: Record<string, StoreOffer>; refreshPrice: { vcPrice: number } };
  workshopPrize?: { itemId: ItemId; quantity: number; isRare: boolean; numGremlins: number };
  /** An auction after a bid. */
  listing?: ListingRecord;
  /** Somebody else would still pay more. */
  outbid?: Flag;
}

/** "harvestInfo" and "rewardInfo" tell of items, the others of a text. */
export interface NotificationDetail {
  type: 'info' | 'error' | 'harvestInfo' | 'rewardInfo';
  stringKey?: { value: string; input?: Record<string, unknown> };
  itemId?: ItemId;
  count?: number;
  bonus?: number;
  result?: 'Rare';
  titleKey?: string;
  msgKey?: string;
}

/** How the game service refuses. On a plot, it shows that as it is now: on its farm, under either name, or alone. */
export interface GameError extends ApiError {
  Accounts?: ActionReply['Accounts'];
  accounts?: ActionReply['Accounts'];
  sector?: PlotRecord;
  Notification?: NotificationDetail[];
  /** Why the payment service has refused. */
  details?: { L_ERRORCODE0?: string };
  data?: RefusalData;
  /** The auction for which a bid was refused, as it stands. */
  listing?: ListingRecord;
}

/** What the game service adds to some of its refusals. */
interface RefusalData {
  /** Only a friend of this player may do it. */
  userId?: GamesId;
  /** When a subscription can be cancelled. */
  canCancel?: Milliseconds;
  maxLvl?: number;
  /** The rewards among which the player may choose all the same. */
  superGiftItems?: ItemId[];
  timeUntilSkip?: Seconds;
  /** The most with which an auction may begin. */
  cap?: number;
}

/** Goods at the auction house. Its players are known there by their portal accounts. */
export interface ListingRecord {
  id: number;
  itemId: ItemId;
  quantity?: number;
  sellerId?: ZelvId;
  /** 0 while nobody has bid. */
  bidderId?: ZelvId | 0;
  /** Before the first bid, where it begins. */
  bidAmount: number;
  /** What the highest bidder would pay, where the player may know. */
  maxBidAmount?: number;
  numBids: number;
  endingAt: Milliseconds | string;
  /** 1 for barn bucks; all others are credits. */
  typeId: number;
  /** 2 for what only VIPs can auction again. */
  isPromo?: number;
  /** A quest of the player asks for the item. */
  rbq?: unknown;
}

/** A player's daily quests. */
export interface QuestsRecord {
  userQuests: Record<string, QuestRecord>;
  dailyLimitReached: Flag;
  numCompletedToday: number;
  timeRemaining: Seconds;
  timeUntilSkip: Seconds;
  skipFee: { vcPrice: number };
}

export interface QuestRecord {
  /** How hard it is. */
  class: 'easy' | 'medium' | 'hard';
  action: string;
  count: number;
  itemId?: ItemId[];
  itemPool?: string;
  itemType?: string;
  reward: { itemId: ItemId; count: number; progress: number };
}

/** What others may know of a farmer. */
export interface FarmerProfile {
  createTimeStamp: Seconds;
  farmNote: string;
  farmViewCount: number;
  leaderBoardRank: number;
  numCompletedTrophies: number;
  numHBlings: number;
  isVIP: Flag;
  /** What the viewer thinks of this farmer: 1 liked, 0 disliked, -1 neither. */
  farmerRating: 1 | 0 | -1;
}

/** How a farm is looked after. */
export interface FarmStatus {
  farmStatus: 'good' | 'okay' | 'bad';
  /** How often others have helped there. */
  helpCounts: number;
  /** The higher, the more there is to do. */
  needsAttn?: number;
  /** How many there are; some answers only say that there are any. */
  emptyPlots?: number;
  emptyPlot?: Flag;
  createDate?: Seconds;
}

/** Something that has happened among the player's friends. */
export interface Feed {
  created: Milliseconds;
  /** Who has done it, and to whom. */
  userId?: GamesId;
  targetId?: GamesId;
  msg: { feedType: string; [detail: string]: unknown };
}

export interface FarmComment {
  _id: string;
  userId: GamesId;
  msg: string;
  timestamp: Seconds;
}

/** Somebody who has helped, and how. */
export interface PlotHandler {
  gamesId: GamesId;
  actions: string[];
  time: Seconds;
}

export interface EmoteRecord {
  id: number;
  key: string;
  icon: string;
  imageKey?: string;
  /** What a player types for it. */
  alias?: string;
  frames?: number;
  duration?: Milliseconds;
  animated?: Flag;
}
