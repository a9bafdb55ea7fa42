/*
 * Feeds damaged records to the screens of the game and checks that they still open. A local test
 * server is told what to answer: usually all variants of a complete record, followed by an intact
 * one. The test then opens a screen, waits for an element that shows it has been drawn, and
 * expects that no uncaught error was recorded on the way. Before each test, a new world with a
 * player and a team is set up, and the list of errors is emptied. Chat messages take a longer
 * path: they arrive through the message connection, and are looked at once more after being saved
 * and loaded again.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { make } from '../platform/dom.ts';
import { saveNow } from '../vod/cache.ts';
import { theFRequests, theGMsgs, theIMsgs } from '../vod/caches/messages.ts';
import { theGInvites } from '../vod/caches/playerData.ts';
import { isRecord } from '../vod/merge.ts';
import type { TubeMessage } from '../vod/records.ts';
import { ask, newWorld, variants } from '../vod/testing.ts';
import { Tuber } from '../vod/tuber.ts';
import { User } from '../vod/user/user.ts';
import { theUser } from '../vod/users.ts';
import { stage } from '../widgets/testing.ts';
import { createApi } from './api/fynAPI.ts';
import { showLeaderboard } from './boards/boardView.ts';
import { showHallOfFame } from './boards/hallOfFame.ts';
import { CONFIG } from './config.ts';
import { RunningGames } from './derby/runningGames.ts';
import { Comments } from './farm/summary/comments.ts';
import { openForum } from './forum/forumView.ts';
import { Poll } from './forum/poll.ts';
import { renderFriendRequests } from './friends/requests.ts';
import { fyn } from './fyn.ts';
import { showCalendar } from './luck/calendarView.ts';
import { showChats } from './mail/chatsView.ts';
import { openAuctions } from './market/auctionHouse.ts';
import { showTrade } from './market/tradeView.ts';
import { theFeeds } from './models/feeds.ts';
import { theGuilds } from './models/guilds.ts';
import { showFeeds } from './news/feedsPanel.ts';
import { showMarathon } from './news/marathon.ts';
import { showNewsletter } from './news/newsletter.ts';
import { FYNGame } from './shell/game.ts';
import { showTeam } from './teams/teamView.ts';

/**
 * Partial, because the messages below leave out sender and receiver, which the test adds to all of
 * them.
 */
type Content = Partial<TubeMessage>;

/**
 * Wraps the fields as a private message with a default text. The given fields come last, so a text
 * among them would replace "Hello".
 */
const letter = (msg: object): Content => ({ msg: { text: 'Hello', ...msg } });
const notice = (system: object): Content => ({ system: { ...system } });
/**
 * Nests the data one level deeper than notice() does: update('bbs', { balance: 500 }) gives {
 * system: { fynUpdate: 'bbs', data: { balance: 500 } } }.
 */
const update = (fynUpdate: string, data: object): Content => notice({ fynUpdate, data });
const items = [{ itemId: 1, count: 2 }];
const rank = { userId: 'moss', score: 5, status: 'ACTIVE' };

/** A complete message of each kind. */
const MESSAGES: Record<string, Content> = {
  'a letter': letter({ type: 101, url: '/fyn5/' }),
  'a sale': letter({
    type: 304,
    item: { itemId: 1 },
    winBidAmount: 5,
    feePercentage: 5,
    listingType: 'standard',
    listingId: 7,
  }),
  'a purchase': letter({ type: 305, item: { itemId: 1 }, winBidAmount: 5, maxBidAmount: 9 }),
  'a reward': letter({ type: 324, levels: 1, bbs: 5, vc: 5, totalCredits: 3 }),
  'a payment': letter({ type: 325, amount: 4.5, credits: 10, date: '2020-01-01' }),
  'a letter with a box': letter({ type: 326, items }),
  'a trade': letter({ type: 327, initiator: 'moss' }),
  'a membership': letter({ type: 330, rewards: { rewardList: items } }),
  'a letter with a text key': letter({
    type: 103,
    key: 'Error',
    fills: [
      { type: 'userName', value: 'moss' },
      { type: 'stringKey', key: 'labelTimeS', fills: 7 },
      { type: 'item', value: 1, count: 3, showName: true },
      { type: 'items', value: items },
      { type: 'commify', value: 1000 },
      { type: 'timestamp', value: 5 },
      { type: 'link', value: 'custom', label: 'labelStore', href: '/', image: 'store_50' },
    ],
  }),
  'a message in the team chat': { guild: { text: 'Hello' } },
  'a new member': { guild: { join: 1 } },
  'a member leaving the team': { guild: { leave: 'moss' } },
  'a new team leader': { guild: { promote: 'moss' } },
  'a new team motto': { guild: { motd: 'Grow!' } },
  'an invitation to a team': notice({ guildId: 'team', guildName: 'Growers' }),
  'a friend request': notice({ frequest: 1, rid: 'r' }),
  'a new friend': notice({ friend: 1 }),
  'a new photo': notice({ pid: 'p', pending: 0 }),
  'a changed profile': notice({ profile: 1, app: 'default' }),
  'a list of recent players': notice({ buds: [{ userId: 'moss', game: 'fyn' }] }),
  'an invitation to a game': notice({ inviteUrl: '/', title: 'Come', data: { game: 'fyn', pin: 'p' } }),
  'a payment page': notice({ wallet: 1, status: 200, url: '/' }),
  'a new level': notice({
    flushTrophyCache: 1,
    newlyCompletedTrophyIds: [1],
    numTrophiesCompleted: 3,
    newCreditLevelRewards: { bbs: 5 },
  }),
  'a completed purchase': notice({ walletUpdate: 1, stringKey: 'bodyPurchaseComplete' }),
  'a gift of rented plots': notice({
    plotsRented: 1,
    data: { userId: 'moss', numDays: 5, subStringKey: 'x' },
  }),
  'a change on a plot': update('plot', { userId: 'moss', crd: '1_1', action: 'crowbar' }),
  'a new comment': update('comment', { commentedOn: 'moss', comment: 'Nice' }),
  'a gift for the team': update('charity', { type: 'walletGift' }),
  'new crop coins': update('cropCoin', { quantity: 5 }),
  'new barn bucks': update('bbs', { balance: 500 }),
  'new credits': update('vc', { balance: 500 }),
  'a derby waiting for players': notice({
    derbyProgress: 1,
    data: { id: 'd', numPlayers: 1, playersReqd: 4 },
  }),
  'a derby about to start': notice({
    derbyStart: 1,
    host: 'x',
    port: 1,
    er: 5,
    data: { id: 'd', start: 9e9, lb: [rank] },
  }),
  'a cancelled derby': notice({ derbyDelete: 1, data: { id: 'd' } }),
  'a game': { game: { gameId: 'g', game: 'fyn', users: ['moss'] } },
};

/**
 * Errors that nothing has caught, gathered by the listener below. The tests compare it with an
 * empty list after their screens have opened, because an error in an event handler or timer would
 * not make the test fail by itself.
 */
const faults: unknown[] = [];
const recordError = (event: ErrorEvent): void => {
  // Stops the default handling of the error, so that it is judged by the checks on the list
  // instead of being reported separately.
  event.preventDefault();
  faults.push(event.error);
};

/** Number of messages that are kept for each conversation. */
const KEPT = 20;

beforeAll(() => {
  // Hides dialogs: dozens of them open at once, and drawing them takes longer than everything else.
  document.head.append(make('style', '', '.gc_fullscreen { display: none }'));
});

beforeEach(async () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  // Turns off animations, because dozens of new levels at once would celebrate for a long time.
  vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: true } as MediaQueryList);
  // Empties the shared array in place, since the listener and the tests all refer to this one
  // object. The listener is added before the set-up, so errors during the set-up count as well.
  faults.length = 0;
  window.addEventListener('error', recordError);
  await newWorld('odd');
  // The stage takes the id "main" before the game is created with that same id.
  stage().id = 'main';
  fyn.api = createApi();
  Tuber.register(new FYNGame('main'));
  // The order matters: the player and the team are created on the server first, and the player's
  // record is read after that, so it can already reflect both.
  await ask('POST', '/local/player', { to: 'fern', points: 100 });
  await ask('POST', '/1/guilds', { name: 'Growers' }, 'fern');
  User.instance.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  // The team of the previous test does not exist any more.
  theGuilds.setGuild();
  // Waits until the team has been loaded. Without this, a test could open the team screen while
  // the player still has no team.
  await new Promise<void>((done, fail) => theGuilds.mine(() => done(), fail));
});

afterEach(() => {
  // Fields that are written to the prototype appear in all objects.
  expect(Object.keys(Object.prototype)).toEqual([]);
  Tuber.stop();
  window.removeEventListener('error', recordError);
});

/** Opens a screen, and waits until it contains the expected elements. */
async function see(show: () => void, rows: string): Promise<void> {
  // Sets up a stage of its own for the screen, under the id "main", before show() runs.
  stage(390, 600).id = 'main';
  show();
  // Throws until the selector matches, which makes waitFor try again every 5 milliseconds for up
  // to 25 seconds. The selector stands on both sides, so that a failure tells which element did
  // not appear.
  const seen = (): void => expect([rows, document.querySelector(rows)]).toEqual([rows, expect.any(Element)]);
  await vi.waitFor(seen, { interval: 5, timeout: 25_000 });
}

/**
 * Makes a place for parts that need an element to draw in. The tests call it inside the function
 * given to see(), so the place is added after the new stage.
 */
function onPage(): HTMLElement {
  const place = make('div');
  document.body.append(place);
  return place;
}

/**
 * Opens the screens on which messages can show up: the list of chats, the conversations one by
 * one, the team chat and the friend requests. It runs twice per test, with fresh data and with
 * data restored from storage.
 */
async function lookAround(): Promise<void> {
  await see(showChats, '.chats > .chat');
  for (const { targetId } of theIMsgs.actives()) {
    await see(() => showChats({ userId: targetId }), '.chatView .message.other');
  }
  await see(showTeam, '.teamChat .message.other');
  // The selector "body" matches at once, so this step merely draws the requests and does not
  // demand that there are any.
  await see(() => renderFriendRequests(() => {}), 'body');
  expect(faults).toEqual([]);
}

test.each(Object.entries(MESSAGES))('%s with any invalid part does not break a screen', async (_, whole) => {
  const targetId = theUser.userId;
  // Spreads the variants over several senders, because a conversation keeps just 20 messages and
  // later ones would push out the earlier ones. The variants 0 to 19 come from friend0, and number
  // 45 comes from friend2. Variants that are not records, or whose sender was itself altered, stay
  // as they are.
  const odd = variants({ userId: 'moss', targetId, ...whole }).map((one, i) =>
    isRecord(one) && one.userId === 'moss' ? { ...one, userId: `friend${Math.floor(i / KEPT)}` } : one,
  );
  const line = { targetId, userId: 'moss', guild: { text: 'Hello' } };
  // An intact message from a sender of its own at the very end of the response. Once it has been
  // counted, the odd messages before it have been dealt with, so the test needs no fixed delay.
  const last = { targetId, userId: 'last', msg: { text: 'Hello' } };
  // The response has to be set before the connection starts, because Tuber.start() leads to the
  // request that fetches it.
  await ask('POST', '/local/fail', { path: '/1/tubes/', status: 200, body: [...odd, line, last] });
  Tuber.start();
  await vi.waitFor(() => expect(theIMsgs.count('last')).toBe(1));
  await lookAround();
  saveNow();
  // Drops the messages from memory and loads them again, so the second look shows what was written
  // by saveNow(). Saving has to come first, or there would be nothing new to load.
  for (const cache of [theIMsgs, theGMsgs, theFRequests, theGInvites]) cache.forget().init();
  await lookAround();
});

/** Sets the response to all further requests for a path. */
const answer = (path: string, body: unknown, times = 100): Promise<unknown> =>
  ask('POST', '/local/fail', { path, status: 200, body, times });

const thread = {
  _id: 's',
  tId: 't',
  subject: 'Rain',
  userId: 'moss',
  count: 1,
  views: 1,
  created: '2020-01-01',
};
/**
 * The ids link the records of the forum: the topic belongs to category "c", and the thread above
 * names "t" as its topic. The intact records would not lead to each other if one of these ids
 * changed.
 */
const topic = { _id: 't', cId: 'c', name: 'Tips', mreq: 'fyn', creq: 5, weight: 1 };
const post = { id: 'p', userId: 'moss', created: '2020-01-01', msg: { text: 'Hello' } };

test('invalid data in the forums does not break them', async () => {
  const summary = { threads: 1, topics: { t: { threads: 1 } } };
  // Spreading the array into an object gives the variants the keys 0, 1, 2 and so on. The intact
  // summary gets the key "c", which is the id of the intact category.
  await answer('/forums/summaries', { ...variants(summary), c: summary });
  await answer('/forums/categories', [
    ...variants({ _id: 'c', name: 'Furrowfen (EN)' }),
    { _id: 'c', name: 'Furrowfen (EN)' },
  ]);
  await answer('/forums/topics/auto/t', topic);
  await answer('/forums/topics/', [...variants(topic), topic]);
  await answer('/forums/subjects/auto/', thread);
  await answer('/forums/subjects/', [...variants(thread), thread]);
  await answer('/forums/posts/', [...variants(post), post]);
  // Goes down through the forum in three steps: the topics, the threads of topic "t" and the posts
  // of thread "s".
  await see(() => openForum(), '.topic .subject');
  await see(() => openForum({ tid: 't' }), '.thread .subject');
  await see(() => openForum({ sid: 's' }), '.post .text');
  expect(faults).toEqual([]);
});

test('invalid data in a poll does not break its thread', async () => {
  const option = { item: 'Yes', count: 1 };
  // The options are keyed in the same way as the summaries above: variants under numbers, and an
  // intact one under "good".
  await answer('/forum/subject/', { endDate: 9e9, poll: { ...variants(option), good: option } });
  // The gate returns the action unchanged, so nothing stands between the poll and its buttons.
  await see(() => Poll.on(onPage(), { thread, post, gate: (act) => act }), '.pollOption');
  expect(faults).toEqual([]);
});

/** Number of tests that share the invalid teams, because each team opens a screen of its own. */
const SHARES = 4;

// The numbers have to cover 0 to SHARES - 1. With SHARES at 5 and this list unchanged, the
// variants with remainder 4 would not be tested.
test.each([0, 1, 2, 3])('invalid data in a team does not break its screen, share %i', async (share) => {
  const team = {
    _id: 't',
    name: 'Growers',
    motd: 'Grow!',
    members: { [theUser.userId]: { created: 1 } },
    c: 1,
    created: 1,
  };
  // Picks every fourth variant: share 1 takes the numbers 1, 5, 9 and so on.
  for (const odd of variants(team).filter((_, i) => i % SHARES === share)) {
    // Sets the response for a single request, so that the next variant does not compete with this
    // one. The cache is then cleared, because a remembered team would be returned without asking
    // the server.
    await answer('/1/guilds/t', odd, 1);
    theGuilds.forget();
    // Both callbacks end the wait, since a damaged team may be refused as well as accepted. In
    // either case, the screen has to open and show a motto.
    await new Promise<void>((done) =>
      theGuilds.get(
        't',
        (found) => done(theGuilds.setGuild(found)),
        () => done(),
      ),
    );
    await see(showTeam, '.teamHead > .motto');
  }
  expect(faults).toEqual([]);
});

test('invalid data in the news or on a farm does not break them', async () => {
  const comment = { _id: 'c', userId: 'moss', msg: 'Nice', timestamp: 5 };
  await answer('/comments', { comments: [...variants(comment), comment], count: 1 });
  await see(() => void Comments.on(onPage(), { userId: theUser.userId }), '.commentBox');
  const news = {
    created: Date.now(),
    userId: 'moss',
    msg: { feedType: 'shareFarmer', farmerId: 'moss', text: 'Hi', itemId: 1, item: { itemId: 1 } },
  };
  await answer('/feeds/', [...variants(news), news]);
  // Waits for the feeds to be read before the panel is opened, so that the panel meets the damaged
  // entries.
  await new Promise<void>((done) => theFeeds.read(done));
  await see(() => showFeeds(onPage()), '.feedsBlock');
  expect(faults).toEqual([]);
});

test('invalid data at the auction house does not break it', async () => {
  const listing = {
    id: 1,
    itemId: 1,
    sellerId: 'z1',
    bidderId: 'z2',
    bidAmount: 5,
    numBids: 1,
    endingAt: 9e14,
    typeId: 1,
  };
  // The intact listing gets an id of its own, because variants in which another field is damaged
  // still have the id 1.
  const listings = [...variants(listing), { ...listing, id: 99 }];
  await answer('/auction/listings', { listings, numListings: listings.length });
  // Uses an attribute selector, because an id that starts with a digit cannot be written as #99 in
  // CSS.
  await see(openAuctions, '[id="99"]');
  expect(faults).toEqual([]);
});

test('invalid data about champions, the newsletter or marathons does not break their screens', async () => {
  const champion = {
    id: 'moss',
    score: 5,
    numWeeks: 1,
    display: [{ itemId: 1, weight: 2 }],
    popupDetails: [{ id: 'moss', score: 5, catches: [{ itemId: 1 }] }],
  };
  const champions = [...variants(champion), champion];
  // Besides damaged entries, whole lists are replaced here: by an empty object for the earlier
  // team champions, and by a number for the top catch.
  await answer('/fynapi/1/hof', {
    teamFishing: { cur: champions, prev: {} },
    topFisher: { cur: champions, prev: champions },
    topCatch: 7,
  });
  await see(showHallOfFame, '[data-id="25"] .champion');
  await see(showHallOfFame, '[data-id="24"] .champion');
  const leader = { gamesId: 'moss', score: 5 };
  // The address has to be set before the newsletter is opened. The list of issues then names one
  // file, and the response for that file mixes a number in place of a list with damaged leaders.
  CONFIG.newsletterUrl = '/sa/FYN/news/';
  await answer('/news/master', ['20200106.json']);
  await answer('/news/20200106', { top3Cocks: 7, top3Levels: [...variants(leader), leader] });
  await see(showNewsletter, '.week .playerRow');
  localStorage.setItem('mhuser', '{"userId":"cat"}');
  await answer('/user/mhmarathon', { curEventEndTime: 0, prevEvents: {} });
  await see(showMarathon, '.prevMarathons');
  expect(faults).toEqual([]);
});

test('invalid data in the calendar or at the trading post does not break them, such as an object instead of an empty list', async () => {
  await answer('/2/calendar', { calendar: [{ day: 1, items: { vip: {}, nonVip: items } }] });
  await see(showCalendar, '.day');
  const limits = {
    numTradesLeft: 5,
    limit: { count: 1, days: 1 },
    userNumTrades: 1,
    limitTTL: 9,
    lvlReqd: 2,
  };
  const trade = { id: 1, wanted: items, offer: items, ...limits };
  // The last trade has an object where a list is expected and lacks the limits altogether, yet its
  // row has to appear.
  await answer('/tradingpost', [...variants(trade), { id: 'last', wanted: {}, offer: items }]);
  await see(showTrade, '.trade[data-id=last]');
  expect(faults).toEqual([]);
});

test('invalid data on a leaderboard or in the list of derbies does not break them', async () => {
  const row = { u: 'moss', s: 5, r: 1 };
  await answer('/gleaders/1', [...variants(row), row]);
  await see(() => showLeaderboard('1'), '#leader_moss');
  const game = { id: 'last', level: 1, host: 'x', port: 1, views: 1, users: ['moss'] };
  // The intact game comes last, after all its damaged variants, so the list has to get past them
  // to draw it.
  await answer('/derby/ACTIVE', [...variants(game), game]);
  await see(() => void RunningGames.on(onPage(), { own: undefined }), '#derby_last');
  expect(faults).toEqual([]);
});
