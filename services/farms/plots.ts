/*
 * Handles viewing, helping with and planting on the plots of any farm. A handler resolves the
 * plot, works out which action or need the request means, and usually leaves the permission check,
 * helper record and reward to performIfAllowed. Items are looked up with choice, whose use
 * function receives the effect as a callback, so that checks come before an item is spent.
 * Requests for freeholds and trophies branch off before plotCall, since they do not concern an
 * ordinary plot.
 */
import type { PlotHandler, ZelvId } from '../../src/fyn/api/records.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { countAction } from '../goals/countAction.ts';
import { itemNamed } from '../items/catalogue.ts';
import { fits } from '../items/uses.ts';
import type { Player } from '../people/player.ts';
import { zelvIdOf } from '../people/zelv.ts';
import { bodyFields, currentPlayer } from '../server/router.ts';
import { addFeedForFriends } from '../social/feeds.ts';
import { choice, unusableItemError } from '../store/choice.ts';
import { cultivate, enter, isContest } from './contest.ts';
import { farmOf, farmOwner } from './farm.ts';
import { freeholds } from './freeholds.ts';
import { createPlant, fertilize, type Plant, satisfyNeed, shortenRests } from './growth.ts';
import { notifyOwner } from './help.ts';
import { treat } from './pet.ts';
import { performIfAllowed, plotCall, plotResponse } from './plotCall.ts';
import { allowed } from './rights.ts';
import { showTrophy } from './trophyStand.ts';
import { addPlot } from './view.ts';

/** The endpoints for the plots of a farm, the player's own or a friend's. */

game.on('GET', '/1/user/:owner/plot/:crd', (call) => {
  // The coordinates are not enough to tell the two kinds apart: 0_4 is both an ordinary plot and
  // the pet's place.
  if (call.query.get('plotType') === 'freehold') {
    const owner = farmOwner(call.world, call.params.owner);
    return new Answer().account(owner.userId, { freeholds: freeholds(owner, currentPlayer(call)) });
  }
  const { owner, crd, plot, player } = plotCall(call);
  return addPlot(new Answer(), owner, crd, plot, player);
});

/** Returns the players who have helped with a plot, by the IDs of their portal accounts. */
game.on('GET', '/user/:owner/plot/:crd/handlers', (call): Record<ZelvId, PlotHandler> => {
  const { owner, plot } = plotCall(call);
  // The owner's own work is recorded in the same map, so it is removed here. An empty plot gives
  // an empty result.
  const helpers = [...(plot.plant?.handled ?? [])].filter(([gamesId]) => gamesId !== owner.userId);
  return Object.fromEntries(
    helpers.map(([gamesId, done]) => [zelvIdOf(farmOwner(call.world, gamesId)), { gamesId, ...done }]),
  );
});

/** Asks all friends for help with a plot. */
game.on('GET', '/plot/:crd/help', (call) => {
  const at = plotCall(call);
  const { player, plot, crd, owner } = at;
  // Only the owner gets this right: for a plant with an open need, or for an empty FriendPlot that
  // friends can plant on.
  if (!allowed(owner, plot, player).help)
    return plotResponse(at, new Answer().problem('errorDoesNotNeedHelp'));
  // The request names the animal or plant that needs help. Only for an empty plot does it name the land.
  const { itemId, itemStringKey } = plot.plant?.item ?? itemNamed(plot.land);
  // For an empty plot, itemId is undefined, while plotType and plotTypeItemId describe the land.
  const asked = { plotType: itemStringKey, plotTypeItemId: itemId, itemId: plot.plant?.item.itemId, crd };
  addFeedForFriends(player, { feedType: 'needsHelp', ...asked }, player.userId);
  return addPlot(new Answer(), owner, crd, plot, player);
});

/** Waters a plant, or continues a construction. */
game.on('POST', '/1/user/:owner/plot/:crd/build', (call) => {
  const at = plotCall(call);
  const thirsty = allowed(at.owner, at.plot, at.player).water;
  // Anything not thirsty is treated as a construction. A plant that is just growing allows no
  // build either, so performIfAllowed refuses it with errorDoesNotNeedBuild.
  const need = thirsty ? 'water' : 'build';
  return performIfAllowed(at, need, (plant) => satisfyNeed(plant, need, at.now), 'errorDoesNotNeedBuild');
});

game.on('POST', '/1/user/:owner/plot/:crd/input/:id', (call) => {
  const at = plotCall(call);
  const { item, use } = choice(at.player, call.params.id, bodyFields(call));
  const feed = (plant: Plant): void => {
    // This check runs before use, so food that the animal or plant does not accept is not spent.
    if (!plant.item.fedByItemIds?.[item.itemId]) throw unusableItemError();
    // The plant distinguishes two needs, but both appear to the client as the single action input,
    // which is what performIfAllowed checks.
    const need = plant.item.foodRequired ? 'food' : 'input';
    use(1, () => satisfyNeed(plant, need, at.now, item.foodAmount));
  };
  return performIfAllowed(at, 'input', feed, 'errorDoesNotNeedInput');
});

/** Uses a spray, fertilizer or similar item on a plant. The item determines the effect. */
game.on('POST', '/2/user/:owner/plot/:crd/applyItem/:id', (call) => {
  const body = bodyFields(call);
  if (call.query.get('plotType') === 'freehold') {
    // The pet has its own item effects and skips the plot's rights, helper record and reward.
    return treat(currentPlayer(call), farmOwner(call.world, call.params.owner), call.params.id, body);
  }
  const at = plotCall(call);
  const { item, use } = choice(at.player, call.params.id, body);
  const action = fits(item);
  if (!action) throw unusableItemError();
  // For fertilize, the right holds the number of steps left rather than just 1. A missing right
  // gives NaN, but then performIfAllowed refuses before the count is used.
  const open = Number(allowed(at.owner, at.plot, at.player)[action]);
  // With three steps left, doComplete uses three items at once. Every other action uses one item.
  const count = action === 'fertilize' && body.doComplete ? open : 1;
  const apply = (plant: Plant, answer: Answer): void => {
    // The action has a single value, so at most one of the first five effects applies. The contest
    // step can come on top of it.
    use(count, () => {
      if (action === 'killsBugs') plant.bugs = false;
      if (action === 'fertilize') fertilize(plant, count, at.now);
      if (action === 'wands') plant.wanded = true;
      // The item gives seconds and restsUntil is in milliseconds: 1800 seconds move the end
      // 1,800,000 milliseconds forward in time.
      if (action === 'warpTime') plant.restsUntil -= (item.reduceTimeInSec ?? 0) * 1000;
      // The multiplier is a percentage: 50 is passed as 0.5, and a missing value as 1.
      if (action === 'expedites') shortenRests(plant, (item.feedIntervalMultiplier ?? 100) / 100, at.now);
      if (isContest(plant)) cultivate(answer, at.owner, at.plot, item.itemStringKey);
    });
    const { itemTypeName, reduceTimeInSec } = item;
    answer.misc({ appliedItem: { itemTypeName, reduceTimeInSec } });
  };
  return performIfAllowed(at, action, apply);
});

function placeTrophy(player: Player, id: string, mhId: unknown): Answer {
  showTrophy(player, id, mhId);
  return new Answer().account(player.userId, { freeholds: freeholds(player) });
}

/** Places an item from the barn or directly from the store on a plot. */
game.on('POST', '/1/user/:owner/plot/:crd/place/:id', (call) => {
  const body = bodyFields(call);
  // A trophy goes to a stand and not onto a plot, so this must return before plotCall looks up the
  // coordinates.
  if (body.source === 'blings') return placeTrophy(currentPlayer(call), call.params.id, body.mhId);
  const at = plotCall(call);
  const { player, owner, plot, now, crd } = at;
  const farm = farmOf(player);
  // Owners can plant on their own empty land except a FriendPlot, where only friends can.
  if (!allowed(owner, plot, player).plant) return plotResponse(at, new Answer().problem('errorPlotTaken'));
  // The limit is that of the visiting player, not the owner. Planting on one's own farm neither
  // needs nor uses it.
  if (owner !== player && !farm.plantings)
    return plotResponse(at, new Answer().problem('errorOutOfPlantings'));
  const { item, use } = choice(player, call.params.id, body);
  // The item must list the plot's current land. This comes before use, so an unsuitable item is
  // neither spent nor placed.
  if (!item.landRequiredIds?.includes(itemNamed(plot.land).itemId)) throw unusableItemError();
  use(1, () => {
    // The plant stores who placed it, which may be a friend. Removing it later returns the item to
    // that player.
    plot.plant = createPlant(item, player.userId, now);
    if (isContest(plot.plant)) enter(owner, plot);
  });
  const answer = new Answer();
  countAction(answer, player, { action: 'plant', itemId: item.itemId, count: 1 });
  if (owner === player) return plotResponse(at, answer);
  // The count drops only after the item has been placed, so a refused attempt costs no planting.
  // The remaining number is sent with the response below.
  farm.plantings--;
  notifyOwner(owner, player, crd, 'plant');
  return plotResponse(at, answer).account(player.userId, { plantingsRemaining: farm.plantings });
});
