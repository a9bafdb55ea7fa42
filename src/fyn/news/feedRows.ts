import { both, each_a } from '../../core/flow.ts';
import { dict, isText, serverText, string, type TextKey } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { type Html, html } from '../../platform/markup.ts';
import { isRecord } from '../../vod/merge.ts';
import { id, number } from '../../vod/shapes.ts';
import { theUser } from '../../vod/users.ts';
import type { Feed, GamesId, ItemId } from '../api/records.ts';
import { type Item, theItem } from '../models/items.ts';
import { picture } from '../pictures.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { plainUserInput } from '../ui/controls/userInput.ts';
import { drawNames } from '../ui/players/names.ts';
import { faceOf } from '../ui/players/portrait.ts';
import './texts.ts';

/** Creates the rows of the news from the server's records. */

/** Where a tap on a row leads. */
export type Goal =
  | { kind: 'farm'; userId: GamesId }
  | { kind: 'address'; hash: string }
  | { kind: 'auction'; listingId: string };

export interface FeedRow {
  feed: Feed;
  /** The player whose picture is beside the text. */
  author?: GamesId;
  text: Html;
  /** Picture of the subject. */
  image?: Html;
  /** "me", "broadcast" or "friends". */
  about: string;
  goal?: Goal;
}

const MAX_ROWS = 30;

/** The fields that a message may contain. */
interface Message {
  feedType: string;
  userId: GamesId;
  targetId: GamesId;
  itemId: ItemId;
  targetItemId: ItemId;
  /** The item on the plot, by id or key. */
  plot: ItemId | string;
  /** True if the message is about the player, even if it names others. */
  toMe: boolean;
  label: string;
  text: string;
  number: string;
  record: Record<string, unknown>;
}

const asText = (value: unknown): string => id(value) ?? '';
const count = (value: unknown): number => number(value) ?? 0;
const idOf = (item: unknown): ItemId => (isRecord(item) ? count(item.itemId) : 0);

function read({ msg, userId = '', targetId = '' }: Feed): Message {
  const record: Record<string, unknown> = msg;
  return {
    feedType: asText(record.feedType),
    userId: (record.feedType !== 'shareForum' && asText(record.userId)) || userId,
    targetId: asText(record.farmerId) || asText(record.targetId) || targetId,
    itemId: count(record.itemId) || idOf(record.item),
    targetItemId: idOf(record.targetItem),
    plot: count(record.plotTypeItemId) || asText(record.plotType),
    toMe: (asText(record.targetId) || targetId) === theUser.userId,
    label: asText(record.stringLabel),
    text: asText(record.text),
    number: asText(record.number),
    record,
  };
}

/** Removes repeated messages of the same player, because the server may send them several times. */
export function filterFeeds(feeds: Feed[]): Feed[] {
  const seen = new Set<string>();
  return feeds
    .filter(({ msg, userId }) => {
      const { syncId: _, ...content } = msg ?? {};
      const key = JSON.stringify([userId, content]);
      if (!content.feedType || seen.has(key)) return false;
      seen.add(key);
      return true;
    })
    .slice(0, MAX_ROWS);
}

/** Creates the rows of the news. All names and items are loaded together. */
export function fetchFeeds(feeds: Feed[], callback: (rows: FeedRow[]) => void): void {
  const shown = filterFeeds(feeds);
  const messages = shown.map(read);
  const people = [...new Set(messages.flatMap(({ userId, targetId }) => [userId, targetId]))].filter(Boolean);
  const things = [
    ...new Set(messages.flatMap(({ itemId, targetItemId, plot }) => [itemId, targetItemId, plot])),
  ];
  const keys = things.filter((thing) => Number.isNaN(Number(thing)));
  const ids = things.filter((thing) => thing && !keys.includes(thing));
  both(
    (found) => drawNames(people, found),
    // A request can contain either ids or keys.
    (found) =>
      each_a(
        [ids, keys],
        (some, next) =>
          theItem.all(
            some,
            () => next(),
            () => next(),
          ),
        found,
      ),
    (names: Record<GamesId, Html>) =>
      callback(shown.flatMap((feed, i) => row(feed, messages[i] ?? read(feed), names) ?? [])),
  );
}

type Fill = Html | string | undefined;
interface Fills {
  author: Fill;
  target: Fill;
  item: Fill;
  targetItem: Fill;
  plot: Fill;
}
type TextWithFills = [key: TextKey, ...fills: Fill[]];

const HELP: Record<string, TextKey> = {
  trickOrTreat: 'bodyFeedTrickOrTreat',
  needsCockerelRub: 'bodyFeedCockerelRub',
  needsBreedItem: 'bodyFeedBreederHelp',
  giveGifts: 'bodyFeedNeedsGifts',
};

/** The text of each kind of news. */
const TEXTS: Record<string, (message: Message, fills: Fills) => TextWithFills> = {
  needsHelp: ({ label }, { author, item, plot }) => {
    const key = Object.hasOwn(HELP, label) ? HELP[label] : undefined;
    return key ? [key, author, item] : ['bodyFeedNeedsHelp', author, plot || item];
  },
  plantedInLand: ({ toMe }, { author, item, target }) =>
    toMe ? ['bodyFeedPlantedInLand', author, item] : ['bodyFeedPlantedInLandOf', author, item, target],
  harvestFriend: ({ number }, { author, item }) => ['bodyFeedHarvestFriend', author, item, number],
  movedLiveStockToOwner: (_, { author, item }) => ['bodyFeedMovedLivestockToOwner', author, item],
  friendFwBSubscription: ({ number }, { author }) => ['bodyFeedFriendFWBSubscription', author, number],
  friendPlotRental: ({ number, record }, { author }) => {
    const key = asText(record.subStringKey);
    return ['bodyFeedFriendPlotRental', author, number, isText(key) ? serverText(key) : ''];
  },
  auctionOutbid: (_, { author, item }) => ['bodyFeedAuctionOutbid', author, item],
  clearFriendLand: (_, { author, item }) => ['bodyFeedClearFriendLand', author, item],
  soldFriendItem: ({ record }, { author, item }) => [
    'bodyFeedSoldFriendItem',
    author,
    item,
    asText(record.price),
  ],
  giftedItem: ({ toMe }, { author, target }) =>
    toMe ? ['bodyFeedGiftedItemSelf', author] : ['bodyFeedGiftedItem', author, target],
  friendLandUnlocked: (_, { author }) => ['bodyFeedFriendLandUnlocked', author],
  itemApplied: (_, { author, item, targetItem }) =>
    targetItem
      ? ['bodyFeedItemApplied', author, item, targetItem]
      : ['bodyFeedItemApplied', author, string('labelUnknown'), string('labelUnknown')],
  fertilized: (_, { author, item }) => ['bodyFeedFertilized', author, item],
  addedBreedableItem: ({ toMe }, { author, item, target, targetItem }) =>
    toMe
      ? ['bodyAddedBreedableItem', author, item, targetItem]
      : ['bodyAddedBreedableItemFriend', author, item, target, targetItem],
  rareItemFound: (_, { author, item }) => ['bodyRareItemFound', author, item],
  shareFarmer: ({ text }, { author, target }) =>
    text
      ? ['bodyShareFarmerText', author, target, html`<bdi>${text}</bdi>`]
      : ['bodyShareFarmer', author, target],
  promoReward: () => ['feedPromoMsg'],
  recvdHelperReward: (_, { author }) => ['bodyFeedHelperReward', author],
  frindAccepted: (_, { author }) => ['feedFriendAccepted', author],
  fishingDerbyInvite: () => ['feed_fishingDerbyInvite'],
};

/** Pictures for news without an item. */
const PICTURES: Record<string, string> = {
  friendFwBSubscription: 'iconfwbx',
  friendPlotRental: 'plot_rent1',
  shareForum: 'forums_50',
  promoReward: 'zedo_50',
  broadcast: 'megaphoneBrown',
  fishingDerbyInvite: 'megaphoneBrown',
  recvdHelperReward: 'fbHelper',
  frindAccepted: 'friends_50',
};

const ALWAYS_MINE = ['friendFwBSubscription', 'friendPlotRental', 'frindAccepted'];

/** Messages about an unknown item are omitted. */
function row(feed: Feed, message: Message, names: Record<GamesId, Html>): FeedRow | undefined {
  const { feedType, userId, targetId, itemId, targetItemId, plot, toMe } = message;
  const item = theItem.known(itemId);
  const ground = theItem.known(plot);
  if (itemId && !item) return undefined;
  const nobody = string('unknown');
  const fills: Fills = {
    author: names[userId] ?? nobody,
    target: names[targetId] ?? nobody,
    item: item?.itemDisplayName,
    targetItem: theItem.known(targetItemId)?.itemDisplayName,
    plot: ground?.itemDisplayName ?? asText(message.record.plotType),
  };
  const mine = toMe || ALWAYS_MINE.includes(feedType);
  return {
    feed,
    author: feedType === 'promoReward' ? undefined : userId,
    text: textOf(message, fills),
    image: imageOf(message, item ?? ground),
    about: mine ? 'me' : feedType === 'broadcast' ? 'broadcast' : 'friends',
    goal: goalOf(feed, message),
  };
}

/** Returns the picture of the farmer, of this kind of news, or of the item. */
function imageOf(message: Message, item: Item | undefined): Html | undefined {
  const { feedType, targetId } = message;
  if (isOfTarget(message) && targetId) return faceOf(targetId);
  const key = Object.hasOwn(PICTURES, feedType) ? PICTURES[feedType] : undefined;
  if (key) return picture(key);
  if (item) return itemImage(item);
  return feedType === 'needsHelp' ? picture('unknowItem') : undefined;
}

/** Whether the message is about the farmer it names, and not about its author. */
const isOfTarget = ({ feedType, toMe }: Message): boolean =>
  feedType === 'shareFarmer' || (feedType === 'giftedItem' && !toMe);

const quoted = (text: string): Html => html`<bdi>“${plainUserInput(text)}”</bdi>`;

function textOf(message: Message, fills: Fills): Html {
  const { feedType, text, record } = message;
  if (feedType === 'broadcast') return html`<b>${fills.author}</b> ${quoted(text)}`;
  if (feedType === 'shareForum') {
    return html`${quoted(text || string('bodyShareForum'))}<small class="details"><i class="fi-comments"></i> <bdi>${asText(record.subject)}</bdi></small>`;
  }
  // The state of the auction replaces this line when it has loaded.
  if (feedType === 'shareAuction') {
    return html`${quoted(text || string('bodyShareAuction'))}<span class="sharedAuction">${string('bodyFeedAuction')}</span>`;
  }
  const texts = Object.hasOwn(TEXTS, feedType) ? TEXTS[feedType] : undefined;
  if (!texts) return html`${feedType}`;
  const [key, ...given] = texts(message, fills);
  return dict(key, ...given.map((fill) => fill ?? ''));
}

function goalOf({ userId = '' }: Feed, message: Message): Goal | undefined {
  const { feedType, targetId, record } = message;
  const { callback } = record;
  const cgi = isRecord(callback) && isRecord(callback.CGI) ? callback.CGI : {};
  const to = (hash: string): Goal => ({ kind: 'address', hash });
  if (feedType === 'shareForum') return to(`#/forum/sid/${escapeUrl(asText(cgi.sbjctd))}`);
  if (feedType === 'shareAuction') return { kind: 'auction', listingId: asText(cgi.lstngd) };
  if (feedType === 'auctionOutbid') return { kind: 'auction', listingId: asText(record.listingId) };
  if (feedType === 'fishingDerbyInvite') return to('#/derby');
  if (feedType === 'promoReward') return to('#/zedo');
  const farmer = isOfTarget(message) ? targetId : userId || message.userId;
  return farmer ? { kind: 'farm', userId: farmer } : undefined;
}
