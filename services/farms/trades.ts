/*
 * Runs the exchange of plants between the owner of a plot and a friend. The trade lives on the
 * plot itself: the first offer creates it together with a timer, a further offer replaces that
 * player's entry, and acceptance, cancellation or expiry ends it. The trade holds the offered
 * plants until then, so code that ends it must first hand them over or return them.
 */
import type { SystemNotice } from '../../src/vod/records.ts';
import { forceIntoBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemById } from '../items/catalogue.ts';
import { players } from '../people/player.ts';
import { send } from '../people/sessions.ts';
import { bodyFields, found, HttpError } from '../server/router.ts';
import { DAY, newId, seconds } from '../server/values.ts';
import type { World } from '../server/world.ts';
import { choice, unusableItemError } from '../store/choice.ts';
import type { Plot, Trade } from './farm.ts';
import { createPlant } from './growth.ts';
import { type PlotCall, plotCall, plotResponse } from './plotCall.ts';
import { allowed } from './rights.ts';
import { addPlot } from './view.ts';

/**
 * Planting trades: a friend offers a plant for an empty plot, and the owner offers one in return. Once the owner
 * accepts, the friend's plant grows on the plot, and the friend gets the other one in the barn.
 */
game.on('PUT', '/1/user/:owner/plot/:crd/trade', (call) => {
  const at = plotCall(call);
  const { owner, player, plot } = at;
  if (!allowed(owner, plot, player).trade) {
    return plotResponse(at, new Answer().problem(plot.plant ? 'errorPlotTaken' : 'errorDoesNotNeedHelp'));
  }
  const body = bodyFields(call);
  // The source comes after the spread, so it overrides one sent in the body.
  const { item, use } = choice(player, String(body.itemId), { ...body, source: 'inventory' });
  if (!item.landRequiredIds) throw unusableItemError();
  use(1, () => {
    plot.trade ??= begin(at);
    const former = plot.trade.items[player.userId];
    // A repeated offer first gives back the player's former plant, because the entry that holds it
    // is overwritten next.
    if (former) forceIntoBarn(player, former.itemId, 1);
    plot.trade.items[player.userId] = { itemId: item.itemId, accepted: player === owner ? 0 : 1 };
    // The new ID prevents the other player from accepting an outdated offer.
    plot.trade.id = newId();
  });
  if (plot.trade) tellOther(at, plot.trade);
  return plotResponse(at);
});

/**
 * Creates a trade that is called off a day after now. The empty ID is a placeholder that the
 * caller replaces at once. The timer takes milliseconds, while the expiry in the record is in
 * seconds.
 */
function begin({ owner, player, plot, now }: PlotCall): Trade {
  const until = now + DAY;
  const callOff = owner.world.scheduleAt(until, () => returnAll(owner.world, plot));
  const expiry = seconds(until);
  return { id: '', user1: owner.userId, user2: player.userId, items: {}, expiry, cancelExpiry: callOff };
}

game.on('POST', '/1/user/plot/:crd/trade/:trade', (call) => {
  const at = plotCall(call);
  const { plot, player } = at;
  const trade = open(plot, call.params.trade);
  const theirs = trade.items[trade.user2];
  const mine = trade.items[trade.user1];
  // The first user is the owner of the plot, so only the owner can accept, and only once both
  // entries exist.
  if (trade.user1 !== player.userId || !theirs || !mine)
    throw new HttpError(406, 'Both players must offer something.');
  forceIntoBarn(found(players(call.world).get(trade.user2)), mine.itemId, 1);
  end(plot, trade);
  plot.plant = createPlant(found(itemById(theirs.itemId)), trade.user2, at.now);
  // The local reference still works after the plot has dropped the trade. The extra notice is
  // needed because the other player's barn has changed too.
  tellOther(at, trade, { flushInventoryCache: 1 });
  return plotResponse(at);
});

/** Cancels a trade. Both players get their plants back. */
game.on('DELETE', '/1/user/:owner/plot/:crd/trade/:trade', (call) => {
  const at = plotCall(call);
  const trade = open(at.plot, call.params.trade);
  if (![trade.user1, trade.user2].includes(at.player.userId))
    throw new HttpError(403, 'You are not part of this trade.');
  returnAll(call.world, at.plot);
  tellOther(at, trade, { flushInventoryCache: 1 });
  return addPlot(new Answer(), at.owner, at.crd, at.plot, at.player).misc({ inventoryModified: 1 });
});

const open = ({ trade }: Plot, id: string): Trade => found(trade?.id === id ? trade : undefined);

/** Notifies the other player of a change to the trade, and of other changes that affect them. */
function tellOther({ owner, player, crd }: PlotCall, { user1, user2 }: Trade, ...more: SystemNotice[]): void {
  const other = found(players(owner.world).get(player.userId === user1 ? user2 : user1));
  const data = { userId: owner.userId, crd, action: 'trade' };
  for (const system of [{ fynUpdate: 'plot', data }, ...more])
    send(other, { userId: player.userId, targetId: other.userId, system });
}

/**
 * Stops the timer as well as clearing the plot. A timer left running would call returnAll on the
 * same plot and break off whatever newer trade is there by then.
 */
function end(plot: Plot, trade: Trade): void {
  trade.cancelExpiry();
  plot.trade = undefined;
}

/**
 * Gives the offered plants back to those who offered them, whether one or both have done so.
 * Without a trade it does nothing.
 */
function returnAll(world: World, plot: Plot): void {
  const { trade } = plot;
  if (!trade) return;
  for (const [id, { itemId }] of Object.entries(trade.items))
    forceIntoBarn(found(players(world).get(id)), itemId, 1);
  end(plot, trade);
}
