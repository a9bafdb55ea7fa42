import { farmOf, requireVip } from '../farms/farm.ts';
import { game } from '../game/service.ts';
import { setContact } from '../people/account.ts';
import type { Player } from '../people/player.ts';
import { note } from '../server/notes.ts';
import { bodyFields, currentPlayer, HttpError, text } from '../server/router.ts';
import { stateOf } from '../server/world.ts';

/** The player's settings, and data that one device stores for the next. */

/** The types of push notifications. A player turns one off with the value 1. */
const NOTICES = [
  ...['Mail', 'NeedsHarvest', 'ZedoFull', 'Sale'],
  ...['AuctionOutbid', 'AuctionEnding', 'AuctionWon', 'AuctionSold'],
  ...['FriendUnlocked', 'FriendLeftComment', 'FriendFertilized', 'FriendOfferedFwb'],
];

const DEFAULTS: Record<string, unknown> = {
  ...Object.fromEntries(NOTICES.map((name) => [`PushNotify${name}`, name === 'ZedoFull' ? 1 : 0])),
  disableSellTrophyItemConfirm: 0,
  enableOldZedoView: 0,
};

const settings = stateOf((_: Player) => ({ options: DEFAULTS, client: {} as object }));

game.on('GET', '/1/configs', (call) => settings(currentPlayer(call)).options);
game.on('PUT', '/1/configs', (call) => {
  const { key, value } = bodyFields(call);
  const mine = settings(currentPlayer(call));
  mine.options = { ...mine.options, [text(key)]: value };
  return {};
});

game.on('GET', '/1/session/client', (call) => ({ client: settings(currentPlayer(call)).client }));
game.on('PUT', '/1/session/client', (call) => {
  settings(currentPlayer(call)).client = bodyFields(call);
  return {};
});
/** The other accounts on the same device. The local services do not need them. */
game.on('PUT', '/1/aliases', () => ({}));
game.on('POST', '/1/amazon/push/regId', () => ({}));

/** Diagnostic data from clients, for the developers. */
game.on('POST', '/1/dump', ({ world, body }) => {
  note(world, 'bugs', body);
  return {};
});
/** There are no beta features for selected players. */
game.on('GET', '/1/beta', () => ({}));

game.on('POST', '/1/account', (call) => {
  const player = currentPlayer(call);
  const { field, value } = bodyFields(call);
  if (field !== 'vipTheme') throw new HttpError(400, 'Unknown setting.');
  requireVip(player);
  farmOf(player).theme = text(value);
  return {};
});

game.on('PUT', '/1/profile/email', (call) => {
  setContact(call.world, currentPlayer(call), 'email', text(call.body));
  return {};
});
