/*
 * Handles the requests that change a player's own farm: harvesting, clearing, unlocking, buying
 * land and swapping plots. None of the routes names an owner, so plotCall falls back to the
 * requesting player. Handlers change the plot object in place and build the response afterwards,
 * so the client gets the new state. Paid changes are passed to sellTo as a callback. The farm's
 * unlocked counter and its lands list carry over between requests and determine later prices.
 */
import type { LandOffer, PlotCrd, Prices } from '../../src/fyn/api/records.ts';
import { addToBarn, hasRoom } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { countAction } from '../goals/countAction.ts';
import { itemNamed } from '../items/catalogue.ts';
import { LANDS, type Land } from '../items/lands.ts';
import { nameOf } from '../items/names.ts';
import { addMoney, coinsOrCredits, currencyOf, sellTo } from '../money/purse.ts';
import { type Player, players } from '../people/player.ts';
import { bodyFields, currentPlayer, found, HttpError } from '../server/router.ts';
import { account } from './account.ts';
import { farmOf, isVip, lockOf, plantOn } from './farm.ts';
import { type Plant, startNextHarvest, yieldOf } from './growth.ts';
import { harvestsOf } from './harvestCounts.ts';
import { performIfAllowed, plotCall, plotResponse } from './plotCall.ts';
import { allowed } from './rights.ts';
import { isBoosted } from './sanctuary.ts';
import { countHarvest } from './superGifts.ts';

/** The endpoints for players on their own farm: harvesting, and changing the land. */

game.on('POST', '/1/user/plot/:crd/harvest', (call) => {
  const at = plotCall(call);
  return performIfAllowed(at, 'harvest', (plant, answer) => {
    // The yield is read while the plant is still in its harvest phase, before startNextHarvest
    // changes it.
    const { itemId, count, bonus } = yieldOf(plant, isBoosted(at.player));
    addToBarn(at.player, itemId, count + bonus);
    answer.received('harvestInfo', itemId, count, bonus);
    countAction(answer, at.player, { action: 'harvest', itemId, count: count + bonus });
    // This must come before countHarvest, because findHeirloom looks up the stored harvest count
    // to recognise a first harvest.
    findHeirloom(answer, at.player, plant);
    countHarvest(answer, at.player, plant.item.itemId);
    // A false result means that the plant has no further harvest, so the plot becomes empty.
    // Otherwise the same plant stays and grows again.
    if (!startNextHarvest(plant)) at.plot.plant = undefined;
  });
});

/**
 * Adds an heirloom by chance, but never to the first harvest of a kind, when the player already sees enough that is
 * new.
 */
function findHeirloom(answer: Answer, player: Player, { item }: Plant): void {
  // Without an heirloom, all three values are 0. The chance is then 0, the comparison below always
  // holds, and item 0 is never added.
  const { spawn = 0, percentage = 0, vipPercentage = 0 } = item.heirloom ?? {};
  const chance = isVip(player) ? vipPercentage : percentage;
  // Only items with a superGiftCycle can count as a first harvest. Others can give an heirloom
  // from the start.
  const isFirst = item.superGiftCycle && !harvestsOf(player, item.itemId);
  // With a chance of 5, a roll of 0.049 gives 4.9 and wins, while 0.05 gives 5 and loses. A full
  // barn also ends the attempt, so the harvest itself is unaffected.
  if (isFirst || Math.random() * 100 >= chance || !hasRoom(player, spawn)) return;
  addToBarn(player, spawn, 1);
  answer.misc({ heirloom: spawn });
}

/** Clears a plot. Anything but a crop goes back to the barn of the player who placed it there. */
game.on('POST', '/1/plot/:crd/remove', (call) => {
  const at = plotCall(call);
  const plant = plantOn(at.plot, call.world);
  const { clear, move } = allowed(at.owner, at.plot, at.player);
  // For ordinary plants, crops allow clear and everything else allows move. A gift basket allows
  // move only while it is empty, so gifts cannot be lost here.
  if (!plant || !(clear || move)) return plotResponse(at, new Answer().problem('errorPlotEmpty'));
  const answer = new Answer();
  if (move) {
    const { itemId } = plant.item;
    // The planter can be a friend who used a FriendPlot, so the item may go to a different barn
    // than that of the requesting player.
    addToBarn(found(players(call.world).get(plant.plantedBy)), itemId, 1);
    answer.misc({ moved: plant.plantedBy, item: { itemId } });
  }
  at.plot.plant = undefined;
  return plotResponse(at, answer);
});

game.on('GET', '/plot/:crd/bbUnlock', (call) => {
  const at = plotCall(call);
  const farm = farmOf(at.player);
  // Only locks with a bbs field are opened here. Locks by level or of another kind are answered
  // with a problem.
  if (!lockOf(at.player, at.plot)?.bbs) return plotResponse(at, new Answer().problem('errorPlotOpen'));
  const prices = itemNamed('LandUnlockWithFYNCurrency').priceArray ?? [];
  // The counter is the index of the next price: 0 picks the first one. Once the list is used up,
  // its last price applies to each further plot.
  sellTo(at.player, 'bb', prices[farm.unlocked] ?? prices.at(-1) ?? 0, () => {
    at.plot.lock = undefined;
    farm.unlocked++;
  });
  return plotResponse(at).account(at.player.userId, { landUnlockWithBBsCount: farm.unlocked });
});

/** The services use different field names for the ID of a land. */
const NAMES = ['itemId', 'id', 'specialId'];

/** Returns the prices of a land. They rise each time the player buys it. */
function pricesOf({ key, prices }: Land, player: Player): Prices {
  // With two lands of this kind in the list, times is 3, so a base price of 100 becomes 300 in
  // every currency.
  const times = 1 + farmOf(player).lands.filter((one) => one === key).length;
  return Object.fromEntries(Object.entries(prices).map(([money, price]) => [money, price * times]));
}

game.on('GET', '/1/plot/:crd/buyList', (call): Omit<LandOffer, 'id' | 'itemId'>[] => {
  const { plot, player } = plotCall(call);
  const language = call.query.get('lang') ?? undefined;
  const offered = LANDS.filter(({ prices }) => Object.keys(prices).length);
  return offered.map((land, i) => {
    const { key, pool, category } = land;
    const { itemId, icon } = itemNamed(key);
    // The field name cycles with the position: the first land uses itemId, the second id, the
    // third specialId, and the fourth itemId again.
    return {
      [NAMES[i % NAMES.length] ?? 'id']: itemId,
      icon,
      pool,
      categoryDisplay: nameOf(category, language),
      prices: pricesOf(land, player),
      isBeingViewed: plot.land === key ? 1 : 0,
      priorityPlacement: pool === 'basic' ? 1 : 0,
    };
  });
});

game.on('POST', '/1/plot/:crd/buyLand/:land', (call) => {
  const at = plotCall(call);
  // The lands right exists only for an unlocked, empty plot without a trade, so no plant ends up
  // on land that does not suit it.
  if (!allowed(at.owner, at.plot, at.player).lands)
    return plotResponse(at, new Answer().problem('errorPlotTaken'));
  const land = found(LANDS.find(({ key }) => String(itemNamed(key).itemId) === call.params.land));
  const currency = currencyOf(bodyFields(call).payType);
  // The price is calculated before the purchase is added to the list, so the first land of a kind
  // costs its base price.
  const price = pricesOf(land, at.player)[currency];
  if (!price)
    throw new HttpError(406, 'This cannot be bought in this currency.', {
      stringKey: 'bodyInvalidSelection',
    });
  sellTo(at.player, currency, price, () => {
    at.plot.land = land.key;
    farmOf(at.player).lands.push(land.key);
  });
  return plotResponse(at);
});

/** Swaps pairs of plots one after another, with everything on them. */
game.on('POST', '/swapPlots', (call) => {
  const player = currentPlayer(call);
  const { plots } = farmOf(player);
  // Pairs with an unknown plot are dropped before the fee is calculated, so they cost nothing.
  const pairs = pairsOf(call.body).filter(([from, to]) => plots.has(from) && plots.has(to));
  const fee = pairs.length * (itemNamed('PlotSwap').vcPrice ?? 0);
  const currency = coinsOrCredits(player, fee);
  sellTo(player, currency, fee, () => {
    for (const [from, to] of pairs) {
      // Both plots are read before either is written. Order matters across pairs: swapping a with
      // b and then b with c leaves a with b's plot, b with c's and c with a's.
      const [one, other] = [found(plots.get(from)), found(plots.get(to))];
      plots.set(from, other).set(to, one);
    }
  });
  const answer = new Answer().misc({ monetaryChange: { [currency]: fee } });
  return addMoney(answer.account(player.userId, account(player, player)), player);
});

function pairsOf(body: unknown): [PlotCrd, PlotCrd][] {
  if (!Array.isArray(body)) throw new HttpError(400, 'The plots must be given in pairs.');
  return body.map((pair: unknown) => {
    // A malformed pair becomes the text "undefined" twice. That matches no plot, so the caller
    // filters it out instead of failing.
    const [from, to] = Array.isArray(pair) ? pair : [];
    return [String(from), String(to)];
  });
}
