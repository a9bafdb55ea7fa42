import { beforeEach, expect, test, vi } from 'vitest';
import { theUser } from '../../vod/users.ts';
import { CONFIG } from '../config.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { actionsOf, menusOf, type Player } from './cardActions.ts';

const FRIEND = { isFriend: true, canBlock: true, isFavorite: false } as const;
const STRANGER = { isFriend: false, canBlock: true } as const;

const player = (known: Partial<Player>): Player => ({
  userId: 'moss',
  isSelf: false,
  name: 'Moss',
  ...known,
});
const rated = (farmerRating: -1 | 0 | 1): Partial<Player> => ({
  ...FRIEND,
  farmer: { farmerRating } as Player['farmer'],
});
const menu = (label: string, known: Partial<Player>): string =>
  menusOf(player(known))
    .filter((one) => one.label === label)
    .flatMap(({ options }) => options.map(({ id }) => id))
    .join(' ');

beforeEach(() => {
  vi.spyOn(theUser, 'userId', 'get').mockReturnValue('fern');
  Object.assign(CONFIG, { catId: 'cat', ah: undefined });
  Object.assign(theGuilds, { guild: null, guildId: null });
});

test.each<[string, Partial<Player>, string]>([
  ['the player’s own card', { userId: 'fern', isSelf: true }, 'visitFarm wishList edit'],
  ['the game’s guide', { userId: 'cat', ...rated(-1) }, 'visitFarm'],
  ['a player whose relationship is still loading', {}, 'visitFarm wishList chat goToAuctions shareFarmer'],
  ['a stranger', STRANGER, 'visitFarm wishList addFriend chat goToAuctions shareFarmer'],
  [
    'a blocked player',
    { isFriend: false, canBlock: false },
    'visitFarm wishList chat goToAuctions shareFarmer',
  ],
  ['a friend', rated(-1), 'visitFarm wishList chat giftVip goToAuctions shareFarmer like dislike'],
  ['a liked friend', rated(1), 'visitFarm wishList chat giftVip goToAuctions shareFarmer like! dislike'],
  ['a disliked friend', rated(0), 'visitFarm wishList chat giftVip goToAuctions shareFarmer like dislike!'],
  [
    'a rated stranger',
    { ...rated(0), ...STRANGER },
    'visitFarm wishList addFriend chat goToAuctions shareFarmer',
  ],
])('the actions for %s', (_, known, ids) => {
  expect(actionsOf(player(known)).map(({ id, isChosen }) => (isChosen ? `${id}!` : id))).toEqual(
    ids.split(' '),
  );
});

test('without auctions in the game, no action leads to them', () => {
  CONFIG.ah = 0;
  expect(actionsOf(player(STRANGER)).map(({ id }) => id)).not.toContain('goToAuctions');
});

test.each<[Partial<Player>, string]>([
  [FRIEND, 'unFriend fav block report'],
  [{ ...FRIEND, isFavorite: true }, 'unFriend unFav block report'],
  [STRANGER, 'block report'],
  [{ isFriend: false, canBlock: false }, 'unblock report'],
  [{}, 'report'],
  [{ userId: 'fern', isSelf: true }, ''],
])('the menu "More" for %o contains: %s', (known, ids) => {
  expect(menu('btnMore', known)).toBe(ids);
});

test.each<[boolean, string, string]>([
  [true, 'reed', 'gkick gpromote'],
  [true, 'guest', 'ginvite guninvite'],
  [true, 'moss', 'ginvite'],
  [true, 'fern', 'gdisband'],
  [false, 'reed', ''],
  [false, 'moss', ''],
  [false, 'fern', 'gleave'],
])('if the viewer leads the team (%s), the team menu for %s contains: %s', (leads, userId, ids) => {
  const members = { fern: { created: 1, ...(leads && { admin: 1 }) }, reed: { created: 1 } };
  theGuilds.guild = { _id: 'team', members, invites: { guest: 1 } } as unknown as Team;
  expect(menu('btnTeam', { userId, isSelf: userId === 'fern' })).toBe(ids);
});
