/*
 * Builds the farm record that the client displays, adjusted to who is looking. Both routes go
 * through `account`, which gathers the farm, purse, quests, freeholds and sanctuary of the owner
 * and uses the relationship to decide what the viewer gets. Times are kept in milliseconds and
 * leave as seconds, and flags leave as 0 or 1.
 */
import type { FarmAccount, PublicBarn } from '../../src/fyn/api/records.ts';
import { barn, shown } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { questsOf } from '../goals/quests.ts';
import { levelOf } from '../goals/trophies.ts';
import { itemNamed } from '../items/catalogue.ts';
import { addMoney, purse } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { zelvIdOf } from '../people/zelv.ts';
import { currentPlayer } from '../server/router.ts';
import { seconds } from '../server/values.ts';
import { farmOf, farmOwner, relationship } from './farm.ts';
import { freeholds } from './freeholds.ts';
import { boostEnd, isBoosted } from './sanctuary.ts';
import { plotRecord } from './view.ts';

game.on('GET', '/user', (call) => {
  const player = currentPlayer(call);
  return addMoney(new Answer().account(player.userId, account(player, player)), player);
});

game.on('GET', '/user/:owner', (call) => {
  const owner = farmOwner(call.world, call.params.owner);
  const viewer = currentPlayer(call);
  // Only visits by others count as views.
  if (owner !== viewer) farmOf(owner).views++;
  // Two players are involved here: the money added to the answer is the viewer's, while the
  // account describes the owner.
  return addMoney(new Answer(), viewer).account(owner.userId, account(owner, viewer));
});

/** Returns the complete farm. Every field must be present, because the client keeps its old value for a missing one. */
export function account(owner: Player, viewer: Player): FarmAccount {
  const farm = farmOf(owner);
  const { world, profile, created } = owner;
  const who = relationship(owner, viewer);
  // The client expects a prefix on the coordinates, so the plot `0_1` becomes `sector_0_1`.
  const plots = [...farm.plots].map(([crd, plot]) => [`sector_${crd}`, plotRecord(owner, plot, viewer)]);
  const now = world.now();
  // Values that do not apply are null or 0 and not left out: the public barn goes to friends only,
  // and the quests to the owner only. A membership flag drops to 0 at the exact millisecond of
  // expiry, while the expiry time is still reported.
  return {
    userId: zelvIdOf(owner),
    _id: zelvIdOf(owner),
    userName: profile.display ?? '',
    relationship: who,
    sectors: Object.fromEntries(plots),
    freeholds: freeholds(owner, viewer),
    credits: purse(owner).bb,
    fc: purse(owner).fc,
    createTimeStamp: seconds(created),
    note: farm.note,
    inventory: who === 'friend' ? { zedo: publicBarn(owner, viewer) } : null,
    userQuestsData: who === 'self' ? questsOf(owner) : null,
    plantingsRemaining: farm.plantings,
    emoticons: farm.emotes,
    numCompletedTrophies: levelOf(owner),
    admin: 0,
    FYN_NO_AD: 0,
    isVIP: farm.vip > now ? 1 : 0,
    vipExpireTime: seconds(farm.vip),
    isFWB: farm.fwb > now ? 1 : 0,
    fwbExpireTime: seconds(farm.fwb),
    vipPerks: {},
    vipTheme: farm.theme,
    plotRentals: { rent1: seconds(farm.rent1) },
    yieldModifierItemId: isBoosted(owner) ? itemNamed('Sanctuary').itemId : 0,
    yieldModifierExpireTime: seconds(boostEnd(owner)),
    landUnlockWithBBsCount: farm.unlocked,
    orca: 0,
    contestSpecialLimitCount: 0,
  };
}

/**
 * Shows a friend the stacks marked as public. The list of ids and the hash come from the same
 * filtered stacks, so each id has its entry. `ur` is 1 if this viewer is among those who requested
 * the stack.
 */
function publicBarn(owner: Player, viewer: Player): PublicBarn {
  const open = barn(owner).stacks.filter(({ isPublic }) => isPublic);
  return {
    idList: open.map(({ id }) => id),
    itemHash: Object.fromEntries(
      open.map((stack) => [
        stack.id,
        { ...shown(stack), ur: stack.requests.includes(viewer.userId) ? 1 : 0 },
      ]),
    ),
  };
}
