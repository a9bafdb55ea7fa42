import type { ApiError } from '../../core/http.ts';

/** Records of the game's service. Fields without a value are omitted. */

export type Seconds = number;
export type Milliseconds = number;
export type ItemId = number;
/** Id of a player in the game, and everywhere else on this network. */
export type GamesId = string;
/** Id of the same player's portal account. Trophies are stored under this id. */
export type ZelvId = string & { readonly zelv: true };
/** The row and column of a plot, as in "3_2". Freeholds have coordinates of their own, from "0_0" to "0_4". */
export type PlotCrd = string;
export type PlotType = 'sector' | 'freehold';
/** 1 means yes. */
export type Flag = 0 | 1;

/**
 * Currencies: barn bucks ("bb", in older records "bbs"), crop coins ("fc"), credits ("vc") and dollars ("pp"). The
 * names are misleading: the `credits` of an account are barn bucks, while credits are the `points` of the wallet.
 */
export type PayType = 'bb' | 'bbs' | 'fc' | 'vc' | 'pp' | 'free';
export type Prices = Partial<Record<Exclude<PayType, 'bbs'>, number>>;

/** A farm. The first complete response contains all fields, later ones only those that have changed. */
export interface FarmAccount {
  /** The owner's portal account. */
  userId: ZelvId;
  _id: ZelvId;
  userName: string;
  relationship: 'self' | 'friend' | 'stranger';
  /** The plots, without gaps. The keys are "sector_" and the coordinate. */
  sectors: Record<string, PlotRecord>;
  /** The fixed buildings, from "freehold_0_0": farm hand, barn, sanctuary, main trophy, pet. */
  freeholds: Record<string, PlotRecord>;
  /** Barn bucks. */
  credits: number;
  /** Crop coins. */
  fc: number;
  createTimeStamp: Seconds;
  note: string;
  /** The part of the barn that a friend shows; null on the player's own farm. */
  inventory: { zedo: PublicBarn } | null;
  userQuestsData: QuestsRecord | null;
  /** How many times the player can still plant on friends' farms. */
  plantingsRemaining: number;
  /** The level of each emote that the player owns, by its string key. */
  emoticons: Record<string, number>;
  /** The player's level. */
  numCompletedTrophies: number;
  admin: Flag;
  /** The player sees no ads until then. */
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
  /** Number of plots unlocked with barn bucks. It is also the index of the next price. */
  landUnlockWithBBsCount: number;
  orca: Flag;
  contestSpecialLimitCount: number;
}

/**
 * Actions that the player can perform on a plot: 1, a count or, for planting, whether the store has something suitable.
 */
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
  /** Stage of the occupant. "build", "input" and "harvest" each have a progress of their own. */
  state: string;
  actions: AllowedActions;
  details: PlotDetails;
  timeRemainTillAction?: { timeLeft: Seconds; endsAt?: Milliseconds };
  /** Absent on an open plot. */
  plotLocked?: PlotLock;
  premium?: 'fwb' | 'rent1';
  /** Suitable items in the player's barn. */
  inputItems?: { inventory: { itemId: ItemId; count: number }[] };
  tradeId?: string;
  /** A friend has placed the occupant. */
  isFriend?: Flag;
  itemType?: string;
  /** Set on the plot of the pet. */
  pandemic?: Flag;
}

export interface PlotLock {
  level?: number;
  fwb?: Flag;
  rent1?: Flag;
  bbs?: Flag;
}

/** The object on a plot. */
export interface Occupant {
  /** 0 if the plot is empty. */
  itemId: ItemId;
  /** The kind, such as "farmHand" or "Pandemic". */
  type?: string;
  itemType?: string;
  icon?: string;
  /** Suffix for the key of the picture: "Corn_water" is thirsty corn. */
  state?: string;
  /**
   * What the occupant needs or has, such as "needs_water", "has_bugs" or "has_harvest". For a farm hand, its current
   * activity.
   */
  status?: string;
  isAnimated?: 0 | 1 | 2;
  hasOnLandImage?: Flag;
  /** The player who has planted it. */
  owner?: GamesId;
  /** Players who have taken care of it, with their actions. */
  handled?: Record<GamesId, { actions: string[] }>;
  wandItemId?: ItemId;
  waterAmount?: number;
  foodAmount?: number;
  buildAmount?: number;
  inputAmount?: number;
  inputItemId?: ItemId;
  noOneClickInput?: Flag;
  /** Current time between two meals. Munchies shorten it. */
  foodFrequency?: Seconds;
  /** The two players who breed animals, and the animal of each. */
  firstBreedUser?: GamesId;
  firstBreedItemId?: ItemId;
  secondBreedUser?: GamesId;
  secondBreedItemId?: ItemId;
  /** The item into which a time machine has turned it. */
  shrinkageItemId?: ItemId;
  heirloom?: { result: Flag };
  rarity?: string;
  loots?: { nvip: ItemId[]; vip: ItemId[] };
  /** Number of helpers in a sanctuary. */
  elves?: number;
  superGiftCycle?: number;
  superGiftProg?: number;
  /** Number of harvests left. */
  lifetimes?: number;
  /** For a farm hand: when it started to work, and what it has done since. */
  lastActiveTime?: Seconds;
  numBuilt?: number;
  numDebug?: number;
  numHarvest?: number;
  numFertilize?: number;
  numPlant?: number;
  /** For contest plants. */
  weight?: number;
  toxicity?: number;
  lastHormoneTime?: Seconds;
  burstReason?: string;
  mhId?: string;
  /** For the pet: its illness and the phase of it, the last test, and the items it wears, with their expiry times. */
  dId?: number;
  phase?: number;
  testTime?: Seconds;
  pt?: { id: ItemId; ex: Seconds };
  vn?: { id: ItemId; ex: Seconds };
}

/** An exchange of plants between two players. Each offers one, and both must accept in time. */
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
  /** For the pet: the unit of the donations, and their total so far. */
  phase?: { context: string; list?: Record<string, { value: number; goal: number }> };
  /** Number of visitors so far, and the maximum. */
  treaters?: { current: number; max: number };
  /** Number of gifts that friends have received from a gift basket. */
  numGiftsGiven?: number;
  toxicityThreshold?: number;
  burstProb?: number;
  halfLife?: Seconds;
  rubReduction?: number;
  numSpiesRemaining?: number;
  /** For the workshop. */
  openingIn?: Seconds;
  closingIn?: Seconds;
  cupidDelay?: Seconds;
}

/** Effect of a card in the fishing derby. */
export interface CardAction {
  name: string;
  count?: number;
  numCatches?: number;
  size?: 'small' | 'medium' | 'big';
  target?: { type: 'choose' | 'random' | 'everyone' | 'offender' | 'top' };
}

/** A rare item that a harvest can contain, with its own probability or the standard one of its kind. */
export interface Heirloom {
  spawn: ItemId;
  percentage?: number;
  vipPercentage?: number;
  std?: number;
  vip?: number;
}

/** An item of the catalogue. Numbers that do not apply are omitted. */
export interface ItemRecord {
  itemId: ItemId;
  itemName: string;
  /** In the player's language. May contain markup. */
  itemDisplayName: string;
  itemStringKey: string;
  /** Key of the picture. */
  icon: string;
  /** The key of the picture, the id and a timestamp, joined by "_". */
  itemIcon?: string;
  /** Such as "crop", "tree", "livestock", "babyLivestock", "fertilizer", "trophy" or "land". */
  itemTypeName: string;
  /** Each "%" followed by an index is a placeholder for the filler with that index. */
  itemDescription?: string;
  itemDescriptionFiller?: Record<string, { value: string; isProperty?: Flag; stringKey?: Flag } | null>;
  /** 2: animated only on the farm of a VIP player. */
  isAnimated?: 0 | 1 | 2;
  hasOnLandImage?: Flag;
  imageNotRequired?: Flag;
  rarity?: 'Common' | 'Rare' | 'Epic' | 'Legendary' | 'Uber' | 'Unavailable';
  level?: number;
  displayUnits?: string;
  /** Set if this variety is for friends' farms. */
  isFriend: Flag;

  /** Barn bucks, also for `sellPrice`. */
  buyPrice?: number;
  sellPrice?: number;
  /** Credits. */
  vcPrice?: number;
  /** Prices that rise with each purchase. */
  priceArray?: number[];
  /** Maximum number in one stack; unlimited if missing. */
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
  /** Percent: with 80, the next meal is due a fifth earlier. */
  feedIntervalMultiplier?: number;
  foodAmount?: number;
  fedByItemIds?: Record<string, 1>;
  feedsItemIds?: Record<string, 1>;
  /** Land types on which the item can be placed. */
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
  /** Names of loot tables, by purpose. */
  lootTables?: Record<string, string>;
  heirloom?: Heirloom;
  superGiftCycle?: number;
  /** For a card of the fishing derby: the energy it costs, and its effect. */
  energyRequired?: number;
  actionCategory?: 'Fish' | 'Offense' | 'NaturalDisasters';
  actionDetails?: CardAction;
  toxicity?: number;
  reduceTimeInSec?: Seconds;
  conditions?: { open?: Seconds };

  /** Jobs of a farm hand, by name. */
  jobs?: Record<string, { delay: Seconds }>;
  workDuration?: Seconds;
  restDuration?: Seconds;
  isSuper?: Flag;

  trophyId?: ItemId;
  /** "limited" means that there is a limited number of them. */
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

/** A stack in the barn: the item, and the properties of this stack. */
export interface BarnStack extends ItemRecord {
  /** The slot. */
  id: string;
  count: number;
  isPublic?: Flag;
  /** The stack can never be listed at the auction house. */
  noAH?: Flag;
  /** 2 means that only VIP players can list it, 1 that no player can. */
  isPromo?: 0 | 1 | 2;
  type?: string;
  allowUse?: Flag;
  /** Maximum number that the player can donate. */
  donationMax?: number;
  superGiftProg?: number;
  /** On a stack that is shown to friends: players who have asked for it, and their quests that require it. */
  requests?: { userId: GamesId; rbq?: unknown[] }[];
  /** Set if the current player has asked for it. */
  ur?: Flag;
}

export interface PublicBarn {
  itemHash: Record<string, BarnStack>;
  /** The slots, in the order of the shelves. */
  idList: string[];
}

export interface InventoryReply {
  zedo: PublicBarn & { maxSize: number };
}

/** Ids of the store's categories. Offers in category 8 appear only in searches. */
export type StoreCategory = 1 | 2 | 3 | 4 | 5 | 8 | 13;

/** An offer of the store. One item can have several offers, with different prices or stock. */
export interface StoreOffer {
  itemId: ItemId;
  /** Id of the offer, if it differs from that of the item. */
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
  /** The kind of contest in which it can take part. */
  contestType?: string;
  sellPrice?: number;
  subscriptionDuration?: Seconds;
  inventorySize?: number;
  /** Newer offers have a price in each currency, and discounts in percent by quantity. */
  prices?: Prices;
  bundles?: Partial<Record<'vip' | 'reg', Record<string, { discount: number }>>>;
  /** Older offers have a single price. */
  payType?: PayType;
  /** Price in barn bucks, under either name. */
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

/** A land type to which a plot can change. */
export interface LandOffer {
  /** Id of the offer, if it differs from that of the item. */
  id: ItemId | string;
  itemId: ItemId;
  icon: string;
  pool: string;
  categoryDisplay: string;
  prices: Prices;
  /** The current land type of the plot. */
  isBeingViewed?: Flag;
  maxReached?: Flag;
  priorityPlacement?: Flag;
  isSeasonal?: Flag;
}

/** Response to all actions of the player. */
export interface ActionReply {
  /** Changes to the farms involved: complete plots, and single other fields. */
  Accounts?: Record<GamesId, Partial<FarmAccount>>;
  Wallet?: { points: number };
  Notification?: NotificationDetail[];
  Misc?: ActionResults;
}

export interface ActionResults {
  /** The complete barn after the action, or a flag that it has changed and must be read again. */
  inventory?: InventoryReply;
  inventoryModified?: Flag;
  userQuestsDataUpdated?: Flag;
  userQuestsData?: QuestsRecord;
  /** Amounts earned or paid. */
  monetaryChange?: { bbs?: number; fc?: number; vc?: number };
  heirloom?: ItemId;
  itemUsed?: { stringKey: string };
  superGiftItems?: ItemId[];
  superGiftProgress?: number;
  /** The player whose barn the occupant went to, and its item. */
  moved?: GamesId;
  item?: { itemId: ItemId };
  giftItem?: { _id: string; itemId: ItemId; count: number; canMove?: Flag };
  /** Contents of a gift from the makers of the game. */
  giftsFromZelv?: { _id: string; itemId: ItemId; count: number }[];
  appliedItem?: { itemTypeName: string; reduceTimeInSec?: Seconds };
  position?: number;
  testResult?: string;
  deltaWeight?: number;
  itemGrowth?: 'low' | 'medium' | 'high';
  personalizedStoreItems?: { items: Record<string, StoreOffer>; refreshPrice: { vcPrice: number } };
  workshopPrize?: { itemId: ItemId; quantity: number; isRare: boolean; numGremlins: number };
  /** State of an auction after a bid. */
  listing?: ListingRecord;
  /** Set if another player has a higher maximum bid. */
  outbid?: Flag;
}

/** "harvestInfo" and "rewardInfo" contain items, the other types a text. */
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

/**
 * An error from the game's service. After an action on a plot, it can contain the current state of the plot: in its
 * farm, under either name, or alone.
 */
export interface GameError extends ApiError {
  Accounts?: ActionReply['Accounts'];
  accounts?: ActionReply['Accounts'];
  sector?: PlotRecord;
  Notification?: NotificationDetail[];
  /** Error code of the payment service. */
  details?: { L_ERRORCODE0?: string };
  data?: RefusalData;
  /** Current state of the auction whose bid was refused. */
  listing?: ListingRecord;
}

/** Details of some errors. */
interface RefusalData {
  /** Only friends of this player can do it. */
  userId?: GamesId;
  /** When the subscription can be cancelled. */
  canCancel?: Milliseconds;
  maxLvl?: number;
  /** Rewards from which the player can still choose one. */
  superGiftItems?: ItemId[];
  timeUntilSkip?: Seconds;
  /** Highest possible starting price of an auction. */
  cap?: number;
}

/** An auction. Players are identified by their portal accounts. */
export interface ListingRecord {
  id: number;
  itemId: ItemId;
  quantity?: number;
  sellerId?: ZelvId;
  /** 0 if there are no bids. */
  bidderId?: ZelvId | 0;
  /** The highest bid or, before the first one, the starting price. */
  bidAmount: number;
  /** The highest bidder's maximum, if the player is allowed to see it. */
  maxBidAmount?: number;
  numBids: number;
  endingAt: Milliseconds | string;
  /** 1 means barn bucks, all other values credits. */
  typeId: number;
  /** 2 means that only VIP players can sell it again. */
  isPromo?: number;
  /** Set if a quest of the player requires the item. */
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
  /** Difficulty. */
  class: 'easy' | 'medium' | 'hard';
  action: string;
  count: number;
  itemId?: ItemId[];
  itemPool?: string;
  itemType?: string;
  reward: { itemId: ItemId; count: number; progress: number };
}

/** Public information about a farmer. */
export interface FarmerProfile {
  createTimeStamp: Seconds;
  farmNote: string;
  farmViewCount: number;
  leaderBoardRank: number;
  numCompletedTrophies: number;
  numHBlings: number;
  isVIP: Flag;
  /** The current player's rating of this farmer: 1 liked, 0 disliked, -1 neither. */
  farmerRating: 1 | 0 | -1;
}

/** How well a farm is looked after. */
export interface FarmStatus {
  farmStatus: 'good' | 'okay' | 'bad';
  /** Number of times that other players have helped there. */
  helpCounts: number;
  /** A higher number means more to do. */
  needsAttn?: number;
  /** Number of empty plots. Some responses only contain the flag. */
  emptyPlots?: number;
  emptyPlot?: Flag;
  createDate?: Seconds;
}

/** A news entry about the player's friends. */
export interface Feed {
  created: Milliseconds;
  /** Who did it, and to whom. */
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

/** A player who has helped, and their actions. */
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
  /** The text that players type for this emote. */
  alias?: string;
  frames?: number;
  duration?: Milliseconds;
  animated?: Flag;
}
