/*
 * Turns catalogue items into lists of facts, each a picture with a text and sometimes a target for
 * a tap. The exported functions each cover one aspect of an item. They load related items by id
 * through `itemsOf`, which wraps the callbacks of the item cache in a promise, and shape them with
 * `itemFact`. An aspect that doesn't apply gives an empty list, so callers can join the results
 * freely. Some optional parts, such as loot and promotions, swallow their own loading errors,
 * while other failures reject the whole list.
 */
import { numeral, range } from '../../core/language.ts';
import { isText, serverText, string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import type { TrophyRecord } from '../api/endpoints/goals.ts';
import type { Promotion } from '../api/endpoints/store.ts';
import type { GamesId, Heirloom, ItemId } from '../api/records.ts';
import { type Item, theItem } from '../models/items.ts';
import { theLootTable } from '../models/loot.ts';
import { theNamedPromos } from '../models/prices.ts';
import { theTrophy } from '../models/trophies.ts';
import { getAssetImage, getImageUrl } from '../pictures.ts';
import { actionIcon } from '../ui/controls/actionIcons.ts';
import { price } from '../ui/money/price.ts';
import { readableSeconds } from '../ui/words/durations.ts';
import { numberWithCommas } from '../ui/words/formats.ts';

/** One entry in the details of an item. */
export interface Fact {
  /**
   * May be an empty string, as `asset` returns one for a key without a picture.
   */
  itemImgUrl: string;
  text: string | Html;
  /** The item that a tap opens. */
  itemId?: ItemId;
  /**
   * Taken over from the item by `itemFact`, like `rarity`, so that a fact can be passed to code
   * that draws an item's picture.
   */
  isFriend?: Item['isFriend'];
  rarity?: string;
  /** The player that a tap opens. */
  userId?: GamesId;
  /** The trophy that a tap opens, and the player who works on it. */
  trophy?: { userId: GamesId; trophyId: ItemId };
}

/**
 * The most loot entries that `luck` returns, with the heirloom counted among them.
 */
const PREVIEW = 6;

/**
 * Requests the items in ascending order of id. `toSorted` makes a copy, so the array inside the
 * cached item keeps its order.
 */
const itemsOf = (itemIds: readonly ItemId[]): Promise<Item[]> =>
  new Promise((found, lost) =>
    theItem.all(
      itemIds.toSorted((a, b) => a - b),
      found,
      lost,
    ),
  );

const asset = (key: string): string => getAssetImage(key) ?? '';
const picture = (key: string, text: string | Html): Fact => ({ itemImgUrl: asset(key), text });
/**
 * Builds the fact for an item, with its name as text and the additions behind it. Callers may pass
 * false for an addition that doesn't apply. If nothing remains, the text is the plain name and not
 * markup.
 */
const itemFact = (
  { itemId, itemImgUrl, itemDisplayName, isFriend, rarity }: Item,
  ...more: (Html | false)[]
): Fact => ({
  itemId,
  itemImgUrl,
  isFriend,
  rarity,
  text: more.some(Boolean) ? html`${itemDisplayName}${more}` : itemDisplayName,
});
const line = (text: string | Html): Html => html`<br>${text}`;
const worth = (amount: number): Html => line(price({ payType: 'bbs', amount }));
/**
 * Equal bounds give a single number of harvests, and different ones a range.
 */
const harvests = (least: number, most: number): string =>
  least === most ? numeral(most, 'labelHarvests') : range(least, most, 'labelCycle');
/**
 * Object keys are strings, so they are converted to numeric ids. A missing map gives an empty
 * list.
 */
const ids = (map: Record<string, unknown> = {}): ItemId[] => Object.keys(map).map(Number);

/** Returns what an item needs until its harvest, and the land on which it grows. */
export async function requirements(item: Item): Promise<Fact[]> {
  const lands = await itemsOf(item.landRequiredIds ?? []);
  // Gives a list of one fact or none, so the result can be spread. An item that needs no water,
  // for example, has no count and adds nothing.
  const often = (icon: string, times = 0, every = 0): Fact[] => {
    const interval = readableSeconds(every, { showMinutes: true, trim: true });
    return times ? [picture(icon, interval + numeral(times, 'labelFreq'))] : [];
  };
  const { minLifespan, maxLifespan = 0 } = item;
  return [
    ...lands.map((land) => itemFact(land)),
    ...often('Water', item.waterRequired, item.waterFrequency),
    ...often('Feed', item.foodRequired, item.foodFrequency),
    ...often('Build', item.buildRequired, item.buildFrequency),
    ...(minLifespan ? [picture('cycle', harvests(minLifespan, maxLifespan))] : []),
    ...often('Input', item.inputRequired, item.inputFrequency),
  ];
}

/** Returns the quests of a trophy. */
export async function getItemInfoQuestsRequired({ itemTypeName, trophyQuests = [] }: Item): Promise<Fact[]> {
  if (itemTypeName !== 'trophy') return [];
  const quests = (await itemsOf(trophyQuests)).map(async (quest): Promise<Fact[]> => {
    // The count and the template number belong to the quest, which is itself an item of the
    // catalogue.
    const { trophyQuestRequirementItemIds = [], trophyQuestRequirementCount: times = 0 } = quest;
    // Drops ids of 0 before the lookup.
    const items = await itemsOf(trophyQuestRequirementItemIds.filter(Boolean));
    const [first] = items;
    // A quest that names no items is left out.
    if (!first) return [];
    const names = items.map(({ itemDisplayName }) => itemDisplayName).join(',');
    const text = serverText(`labelTrophyQuestTemplate${quest.trophyQuestStringTemplateId}`, times, names);
    // The entry shows and opens the first item, but its text names all of them. `text` must follow
    // the spread to replace the item's name.
    return [{ ...itemFact(first), text }];
  });
  return (await Promise.all(quests)).flat();
}

/** Returns the items that can be fed to an item. */
export async function maintenance({ foodRequired, inputRequired, fedByItemIds }: Item): Promise<Fact[]> {
  // An item that needs neither food nor input is not fed, so its list of feeders isn't looked up.
  if (!foodRequired && !inputRequired) return [];
  return (await itemsOf(ids(fedByItemIds))).map((food) => itemFact(food));
}

/** Returns what an item produces, and what it grows into. */
export async function produces(item: Item): Promise<Fact[]> {
  const { produceMulti = [], produces: product, rareItemId, rarePercentage, maturesInto } = item;
  // The amounts come from the item that is harvested, the second argument, while name, picture and
  // price belong to the product `of`.
  const harvest = (of: Item, { minProduced = 0, maxProduced = 0 }: Item): Fact =>
    itemFact(
      of,
      line(`${minProduced} - ${maxProduced}`),
      html`${worth(of.sellPrice ?? 0)} ${string('labelEach')}`,
    );
  const facts = (await itemsOf(produceMulti)).map((one) => itemFact(one));
  if (product) facts.push(...(await itemsOf([product])).map((one) => harvest(one, item)));
  // The rare product is listed just when both its id and its chance are set, as the text shows the
  // chance.
  if (rareItemId && rarePercentage) {
    const [rare] = await itemsOf([rareItemId]);
    // The general picture for rare products replaces the item's own, so it must come after the
    // spread. Name and tap target stay those of the item.
    if (rare) facts.push({ ...itemFact(rare, html` (${rarePercentage}%)`), itemImgUrl: asset('Rare') });
  }
  const [grown] = maturesInto ? await itemsOf([maturesInto]) : [];
  if (grown) {
    const { minLifespan, maxLifespan = 0, sellPrice } = grown;
    // False if the grown item produces nothing or has no lifespan, and `itemFact` then leaves the
    // line out.
    const span =
      grown.produces !== undefined && minLifespan !== undefined && line(harvests(minLifespan, maxLifespan));
    facts.push(itemFact(grown, span, Boolean(sellPrice) && worth(sellPrice ?? 0)));
    // The product of the grown item is listed too, with the amounts of the grown item and not
    // those of the young one.
    if (grown.produces) facts.push(...(await itemsOf([grown.produces])).map((one) => harvest(one, grown)));
  }
  // Loot is an extra: if it can't be loaded, the facts gathered so far are still returned. An
  // error while loading the rankings rejects the whole list.
  return [...facts, ...(await rankings(item)), ...(await luck(item).catch(() => []))];
}

/**
 * Maps the leaderboard ids in the catalogue to the part of the text and picture keys that differs.
 * `rankings` skips other ids.
 */
const BOARDS: Record<number, string> = { 1: 'Overall', 2: 'Veggie', 3: 'Tree', 4: 'Animals' };

/**
 * Returns what a harvest counts on the leaderboards: its price. If the item has grown from another one, the cost of a
 * young animal is deducted, and friends' items count half.
 */
export async function getLeaderboardGain(item: Item): Promise<number> {
  const { sellPrice = 0, maturesFrom, leaderboards, itemTypeName, isFriend } = item;
  // An item that hasn't grown from another one, or is on no leaderboard, returns here with its
  // full price, even if it is a friend's.
  if (!maturesFrom || !leaderboards) return sellPrice;
  const [young] = await itemsOf([maturesFrom]);
  // Just livestock has the young one's price deducted, and an unknown price counts as 0. The
  // halving comes afterwards, so a friend's animal with prices 500 and 300 gives (500 - 300) / 2 =
  // 100.
  const gain = itemTypeName === 'livestock' ? sellPrice - (young?.buyPrice ?? 0) : sellPrice;
  return isFriend ? gain / 2 : gain;
}

async function rankings(item: Item): Promise<Fact[]> {
  const gain = item.leaderboards ? await getLeaderboardGain(item) : 0;
  // The gain can be negative, as with a price of 250 and a young animal for 300. Such an item
  // shows no leaderboards.
  if (gain <= 0) return [];
  return (item.leaderboards ?? []).flatMap((id) => {
    const board = BOARDS[id];
    if (!board) return [];
    const text = html`${serverText(`labelLB${board}Short`)}${worth(gain)}`;
    return picture(`LeaderIcon_BoardTopHarvest_${board}`, text);
  });
}

/** Returns the additional items that a harvest may contain. */
async function luck({ lootTables, heirloom }: Item): Promise<Fact[]> {
  // Of the item's loot tables, just the one for the harvest counts here. If it fails to load, this
  // function rejects and `produces` carries on without loot.
  const loots = lootTables?.harvest ? await lootOf(lootTables.harvest) : [];
  if (!heirloom?.spawn) return loots.slice(0, PREVIEW);
  // If the heirloom itself can't be loaded, the ordinary loot is still shown.
  const [rare] = await itemsOf([heirloom.spawn]).catch(() => []);
  // The loot table may contain the heirloom too. Removing it here keeps it from appearing twice.
  const others = loots.filter(({ itemId }) => itemId !== heirloom.spawn);
  return [
    ...others.slice(0, PREVIEW - 1),
    ...(rare ? [itemFact(rare, html` <bdi dir="ltr">(${chance(heirloom)})</bdi>`)] : []),
  ];
}

/**
 * `percentage` takes precedence over `std`, and `vipPercentage` over `vip`; a 0 counts as not set.
 * With `std` 2 and `vip` 4 the result is "2%/4%(VIP)", and without a VIP chance it is just "2%".
 */
function chance({ percentage, std = 0, vipPercentage, vip }: Heirloom): string {
  const better = vipPercentage || vip;
  return `${percentage || std}%${better ? `/${better}%(VIP)` : ''}`;
}

/** Returns the entries of a loot table with their chances. */
export const lootOf = (name: string): Promise<Fact[]> =>
  new Promise((found, lost) =>
    theLootTable.get(
      name,
      (loots) =>
        found(
          loots.map((loot) => {
            const fact = itemFact({ ...loot, itemImgUrl: getImageUrl(loot) });
            // An entry with no chance, or a chance of 0, keeps the name alone.
            return loot.percentage
              ? { ...fact, text: html`${fact.text}${line(`${loot.percentage}%`)}` }
              : fact;
          }),
        ),
      lost,
    ),
  );

type Source = NonNullable<Item['availability']>[string] | undefined;

/** Returns where an item can be found, apart from the store. */
export async function comesFrom({ availability = {} }: Item): Promise<Fact[]> {
  // These three are taken out because they don't lead to item ids: the store is left out, and
  // spins and promotions are handled separately below. What remains maps item ids to values.
  const { store: _, spins, promos, ...sources } = availability;
  // A source that isn't an object holds no ids and is skipped. The same item can occur under
  // several sources, so the set below lists it once.
  const named = Object.values(sources).flatMap((source) => (typeof source === 'object' ? ids(source) : []));
  const facts = (await itemsOf([...new Set(named)])).map((item) => itemFact(item));
  const kinds = typeof spins === 'object' ? Object.keys(spins) : [];
  const spun = kinds.map((kind): Fact => {
    // The kind `daily` gives the key `labelItemListDaily`. A kind without a text is shown as it
    // is.
    const key = `labelItemList${kind.charAt(0).toUpperCase()}${kind.slice(1)}`;
    return { itemImgUrl: getImageUrl({ icon: kind }), text: isText(key) ? string(key) : kind };
  });
  return [...facts, ...spun, ...(await promotions(promos))];
}

async function promotions(promos: Source): Promise<Fact[]> {
  // Nothing is requested for an item without promotions.
  if (typeof promos !== 'object' || !Object.keys(promos).length) return [];
  // This promise never rejects through the failure callback: an error counts as no promotions, so
  // the other sources stay visible.
  const found = await new Promise<Promotion[]>((success) =>
    theNamedPromos.get(Object.keys(promos), success, () => success([])),
  );
  // A promotion without a name has nothing to show and is dropped.
  return found.flatMap(({ name }) =>
    name ? [{ itemImgUrl: getImageUrl({ icon: 'promo' }), text: name }] : [],
  );
}

/** Returns the trophies that an item counts for, with the player's progress. */
export async function trophies({ trophyActionToQuestMap = {} }: Item, userId: GamesId): Promise<Fact[]> {
  // Remembers for each quest the action that advances it, for the icon below. A quest listed under
  // two actions keeps the later one.
  const actions = new Map<ItemId, string>();
  for (const [action, questIds] of Object.entries(trophyActionToQuestMap)) {
    for (const id of questIds) actions.set(id, action);
  }
  const quests = await itemsOf([...actions.keys()]);
  // Several quests can belong to one trophy, so its id is kept once. Quests without a trophy drop
  // out, as `flatMap` flattens the empty array.
  const trophyIds = [...new Set(quests.flatMap(({ trophyId }) => trophyId ?? []))].toSorted((a, b) => a - b);
  const facts = (await itemsOf(trophyIds)).map(async (trophy) => {
    // The player's record is loaded once for each trophy. If one of them fails, the whole list
    // rejects.
    const record = await new Promise<TrophyRecord>((found, lost) =>
      theTrophy.get(userId, trophy.itemId, found, lost),
    );
    // Shows just the quests of this trophy for which the record has an entry. A trophy can
    // therefore give several facts or none.
    return quests
      .filter(({ itemId, trophyId }) => trophyId === trophy.itemId && record.quests?.[itemId])
      .map(({ itemId, trophyQuestRequirementCount = 0 }): Fact => {
        const done = numberWithCommas(record.quests?.[itemId]?.prog);
        const icon = actionIcon(actions.get(itemId) ?? '');
        return {
          itemImgUrl: trophy.itemImgUrl,
          text: html`${icon} ${string('bodyFraction', done, trophyQuestRequirementCount)}`,
          trophy: { userId, trophyId: trophy.itemId },
        };
      });
  });
  return (await Promise.all(facts)).flat();
}
