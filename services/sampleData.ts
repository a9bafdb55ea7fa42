/*
 * Fills a world that already has its players and teams with activity around fern, moss and reed.
 * addSampleData looks up these three and the villagers first, then hands them to steps that change
 * the world in place. The tables hold the content, with ages in hours that writeLetters turns into
 * times before the world's present. A missing player, team or barn stack ends the run with the 404
 * of found, and whatever was added before stays.
 */
import type { MessageContent } from '../src/vod/records.ts';
import { forceIntoBarn, stacksWith } from './barn/barn.ts';
import { addSampleThreads } from './forums/sampleThreads.ts';
import { itemNamed } from './items/catalogue.ts';
import { addSampleAuctions } from './market/sampleAuctions.ts';
import { startupOffer } from './payments/promotions.ts';
import { askFriend, befriend } from './people/friends.ts';
import { MASCOT, SEEDED_IDS } from './people/initialPlayers.ts';
import { TYPED } from './people/messages.ts';
import { type Player, players } from './people/player.ts';
import { send } from './people/sessions.ts';
import { EARLY_BIRDS, VILLAGERS } from './people/villagers.ts';
import { found } from './server/router.ts';
import { HOUR, newId } from './server/values.ts';
import type { World } from './server/world.ts';
import { addFeed, type Feed } from './social/feeds.ts';
import { giveTeamBoxes } from './teams/boxes.ts';
import { goFishing } from './teams/fishing.ts';
import { invite, teams } from './teams/teams.ts';

/** Sample data for a new world: friendships, messages, invitations and catches. */

/** The oldest message comes first. */
const TALK: [hoursAgo: number, from: string, to: string, text: string][] = [
  [50, 'moss', 'fern', 'Hi Fern! Your corn looks great.'],
  [49.8, 'fern', 'moss', 'Thanks :) I forgot the carrots again, though.'],
  [49.7, 'moss', 'fern', 'Watered them on my way home.'],
  [30, 'reed', 'moss', 'Are you fishing for the team tonight?'],
  [29, 'moss', 'reed', 'Yes, if somebody lends me some hay.'],
  [20, 'reed', 'fern', 'Would you swap a pumpkin for two melons?'],
  [
    19,
    'fern',
    'reed',
    'Gladly. Come over when yours are ripe, I have kept the plot beside the fence free for you.',
  ],
  [5, 'reed', 'fern', 'They are ripe!'],
  [2, 'moss', 'fern', 'We still have a place in the Early Birds, by the way.'],
];

/** Messages that each player receives from the game itself. */
const NOTICES = (): [hoursAgo: number, content: MessageContent][] => {
  // The highest bid lies 5 above the winning one: Pumpkin with 60 gets 65, and Wool with 0 gets 5.
  const lot = (key: string, listingType: string, winBidAmount: number) => ({
    ...{
      item: { itemId: itemNamed(key).itemId },
      listingId: 900,
      listingType,
      winBidAmount,
      feePercentage: 5,
    },
    maxBidAmount: winBidAmount + 5,
  });
  // The counts follow the position, so SuperFeed comes once, Fertilizer twice and MagicWand three
  // times; types 326 and 330 below both use this list.
  const items = ['SuperFeed', 'Fertilizer', 'MagicWand'].map((key, i) => ({
    ...itemNamed(key),
    count: i + 1,
  }));
  return [
    [44, { type: 324, levels: 1, bbs: 50, vc: 0 }],
    [40, { type: 303, ...lot('Pumpkin', 'standard', 60) }],
    [39, { type: 304, ...lot('Honey', 'standard', 45) }],
    [38, { type: 305, ...lot('GoldenCorn', 'premium', 4) }],
    [37, { type: 306, ...lot('Wool', 'standard', 0) }],
    [26, { type: 326, items: items.map(({ itemId, count }) => ({ item: { itemId }, count })) }],
    [25, { type: 325, amount: 4.99, credits: 50, date: '12/01' }],
    [12, { type: 327, initiator: SEEDED_IDS.get('moss') }],
    [8, { type: 330, rewards: { rewardList: items.map(({ itemId, count }) => ({ itemId, count })) } }],
  ];
};

/** Feed entries from friends, of nearly every type. */
const NEWS = (): [from: 'moss' | 'reed', msg: Feed['msg']][] => {
  const item = (key: string) => ({ itemId: itemNamed(key).itemId });
  return [
    ['moss', { feedType: 'needsHelp', stringLabel: 'giveGifts', ...item('GiftBasket') }],
    ['reed', { feedType: 'harvestFriend', ...item('Corn'), number: 3 }],
    ['moss', { feedType: 'giftedItem' }],
    ['reed', { feedType: 'fertilized', ...item('Carrot') }],
    ['moss', { feedType: 'rareItemFound', ...item('GoldenCorn') }],
    ['reed', { feedType: 'itemApplied', ...item('Fertilizer'), targetItem: item('Pumpkin') }],
    ['moss', { feedType: 'soldFriendItem', ...item('Honey'), price: 45 }],
    ['reed', { feedType: 'friendLandUnlocked' }],
    ['moss', { feedType: 'recvdHelperReward' }],
    ['reed', { feedType: 'fishingDerbyInvite' }],
    ['reed', { feedType: 'shareAuction', text: 'Cheap ones!', callback: { CGI: { lstngd: 1001 } } }],
    ['moss', { feedType: 'broadcast', text: 'My melons are ripe :) Who wants some?' }],
  ];
};

export function addSampleData(world: World): World {
  const player = (id = ''): Player => found(players(world).get(id));
  const [fern, moss, reed] = ['fern', 'moss', 'reed'].map((name) => player(SEEDED_IDS.get(name)));
  // Never true at run time, as found throws before a player could be missing; it tells the type
  // checker that all three exist.
  if (!fern || !moss || !reed) return world;
  const names = { fern, moss, reed };
  const neighbours = VILLAGERS.map(({ userId }) => player(userId));

  writeLetters(world, names);
  addSampleThreads(world, { moderator: reed, others: [fern, moss, ...neighbours] });
  // Fern befriends the first 24 villagers. Moss gets every third of them, positions 0, 3 and so on
  // to 21, which makes eight friends in common with fern.
  neighbours.slice(0, 24).forEach((other, i) => {
    befriend(fern, other);
    if (i % 3 === 0) befriend(moss, other);
  });
  // These three lie beyond the 24 above, so the requests do not come from villagers whom the loop
  // has already made friends.
  for (const other of neighbours.slice(30, 33)) askFriend(other, fern);
  for (const farmer of [fern, moss, reed, ...neighbours]) showInPublic(farmer, 'FriendStrawberry');
  startupOffer(world).isOpen = true;
  for (const [from, msg] of NEWS()) addFeed(fern, names[from], msg, fern.userId);
  const team = found(teams(world).get(EARLY_BIRDS.id));
  invite(team, moss.userId, fern);
  giveTeamBoxes(moss);
  giveTeamBoxes(reed);
  // The second argument runs 0, 3, 1, 4, 2 and repeats, so members next to each other in the list
  // get different values.
  [moss, reed, ...neighbours].forEach((member, i) => {
    goFishing(member, (i * 3) % 5);
  });
  addSampleAuctions(world, neighbours);
  return world;
}

/** Adds items to the public part of a player's barn, where friends can see and request them. */
function showInPublic(player: Player, key: string): void {
  const { itemId } = itemNamed(key);
  // The items must be in the barn before stacksWith can find a stack to mark; only the first stack
  // becomes public.
  forceIntoBarn(player, itemId, 3);
  found(stacksWith(player, itemId)[0]).isPublic = true;
}

/** Delivers messages between two players to both of them, in chronological order. */
function writeLetters(world: World, names: Record<string, Player>): void {
  // NOTICES runs anew for each player. The filter drops type 327 for moss, whom it names as
  // initiator, so moss gets eight notices and the others nine.
  const notices = Object.values(names).flatMap((player) =>
    NOTICES()
      .filter(([, { initiator }]) => initiator !== player.userId)
      .map(([hoursAgo, msg]) => ({ hoursAgo, msg, from: MASCOT, to: player, readers: [player] })),
  );
  // Both author and reader are readers, so a typed message is sent twice, while a notice goes to
  // its one recipient.
  const talk = TALK.map(([hoursAgo, author, reader, text]) => {
    const [from, to] = [found(names[author]), found(names[reader])];
    return { hoursAgo, msg: { text, type: TYPED }, from: from.userId, to, readers: [from, to] };
  });
  // Notices and talk are merged before sorting, because send runs in this order: 50 hours ago
  // comes first, 2 hours ago last.
  for (const { hoursAgo, msg, from, to, readers } of [...notices, ...talk].toSorted(
    (a, b) => b.hoursAgo - a.hoursAgo,
  )) {
    // Built once per message, so both readers receive the same msgId.
    const letter = { msgId: newId(), userId: from, targetId: to.userId, msg };
    for (const reader of readers) send(reader, letter, world.now() - hoursAgo * HOUR);
  }
}
