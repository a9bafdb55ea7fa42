import type { FarmerProfile } from '../../src/fyn/api/records.ts';
import { farmOf, farmOwner, plantOn } from '../farms/farm.ts';
import { phaseOf } from '../farms/growth.ts';
import { game } from '../game/service.ts';
import { completed } from '../goals/trophies.ts';
import { itemById, itemNamed } from '../items/catalogue.ts';
import { coinsOrCredits, sellTo } from '../money/purse.ts';
import { askFriend, unfriend } from '../people/friends.ts';
import { writeTo } from '../people/messages.ts';
import { type Player, players } from '../people/player.ts';
import { announce, checkName, onlineNow } from '../people/profiles.ts';
import { bodyFields, currentPlayer, ids, requireOwner, text } from '../server/router.ts';
import { seconds } from '../server/values.ts';
import { stateOf } from '../server/world.ts';

/** Profiles, ratings, favourites and display names of the farmers. */

const socialDataOf = stateOf((_: Player) => ({
  favourites: [] as string[],
  /** How other players have rated this farmer: 1 liked, 0 disliked. */
  ratings: new Map<string, 0 | 1>(),
  formerNames: [] as string[],
}));

game.on('GET', '/1/profiles/:ids', (call) => {
  const viewer = currentPlayer(call);
  const asked = ids(call.params.ids).flatMap((id) => players(call.world).get(id) ?? []);
  const view = call.query.get('flags') === 'farmStatus' ? status : profile;
  return { users: Object.fromEntries(asked.map((player) => [player.userId, view(player, viewer)])) };
});

function profile(player: Player, viewer: Player): FarmerProfile {
  const { note, views, vip } = farmOf(player);
  const trophies = completed(player);
  return {
    createTimeStamp: seconds(player.created),
    farmNote: note,
    farmViewCount: views,
    leaderBoardRank: 0,
    numCompletedTrophies: trophies.length,
    numHBlings: trophies.filter((id) => itemById(id)?.rarity).length,
    isVIP: vip > player.world.now() ? 1 : 0,
    farmerRating: socialDataOf(player).ratings.get(viewer.userId) ?? -1,
  };
}

/** Returns how well a farm is maintained. */
function status(player: Player): object {
  const { world } = player;
  const farm = farmOf(player);
  const open = [...farm.plots.values()].filter(({ lock }) => !lock);
  const waiting = open.filter((plot) => {
    const plant = plantOn(plot, world);
    return plant && !['growing', 'harvest'].includes(phaseOf(plant, world.now()));
  }).length;
  return {
    userId: player.userId,
    createDate: seconds(player.created),
    farmStatus: waiting > 5 ? 'bad' : waiting > 2 ? 'okay' : 'good',
    helpCounts: farm.helpers.length,
    needsAttn: waiting,
    emptyPlots: open.filter(({ plant }) => !plant).length,
  };
}

game.on('POST', '/1/user/:owner/farmerRating/:rating', (call) => {
  const { owner, rating } = call.params;
  socialDataOf(farmOwner(call.world, owner)).ratings.set(currentPlayer(call).userId, rating === '1' ? 1 : 0);
  return {};
});

game.on('GET', '/1/friends/fav', (call) => socialDataOf(currentPlayer(call)).favourites);
game.on('POST', '/1/friends/fav/:id', (call) => {
  const mine = socialDataOf(currentPlayer(call));
  const { userId } = farmOwner(call.world, call.params.id);
  mine.favourites = [...new Set([...mine.favourites, userId])];
  return mine.favourites;
});
game.on('DELETE', '/1/friends/fav/:id', (call) => {
  const mine = socialDataOf(currentPlayer(call));
  mine.favourites = mine.favourites.filter((id) => id !== call.params.id);
  return mine.favourites;
});

game.on('POST', '/1/contact/:id/:type', (call) => {
  askFriend(currentPlayer(call), farmOwner(call.world, call.params.id));
  return {};
});
game.on('DELETE', '/1/contact/:id/:type', (call) => {
  unfriend(currentPlayer(call), farmOwner(call.world, call.params.id));
  return {};
});
game.on('GET', '/1/onlinenow', ({ world }) => onlineNow(world));
game.on('POST', '/1/imsgs/:id', (call) => writeTo(currentPlayer(call), call.params.id, bodyFields(call)));

/**
 * Returns the player's former names, which everyone can see, and the price of the next one, which rises with each
 * change.
 */
function names(player: Player) {
  const history = socialDataOf(player).formerNames;
  const item = itemNamed('NameChange');
  return { history, item: { ...item, vcPrice: (item.vcPrice ?? 0) * (history.length + 1) } };
}
game.on('GET', '/1/user/:owner/display', (call) => names(farmOwner(call.world, call.params.owner)));
game.on('PUT', '/1/user/:owner/display', (call) => {
  const player = requireOwner(call);
  const display = text(bodyFields(call).display).trim();
  checkName(call.world, display);
  const price = names(player).item.vcPrice;
  sellTo(player, coinsOrCredits(player, price), price, () => {
    const { display: former } = player.profile;
    if (former) socialDataOf(player).formerNames.unshift(former);
    player.profile.display = display;
  });
  return announce(player);
});
