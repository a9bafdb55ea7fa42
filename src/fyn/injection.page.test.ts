/*
 * Runs a series of awkward texts through the templates of the game and checks that a text stays
 * text. For each text, a template is drawn twice: first with a harmless text of the same length,
 * then with the text itself. The first drawing supplies the expected elements, attributes, style
 * names and text length; the second must match them, and must also be free of script addresses,
 * reversed neighbours and layout overflow. The templates get their data from small builders that
 * put the text into many fields at once, and from caches whose answers are replaced by spies that
 * call back immediately. Spies and the user are reset before each test, because some templates
 * install spies of their own.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { dict, string } from '../core/strings.ts';
import { make, remove } from '../platform/dom.ts';
import { type Html, html } from '../platform/markup.ts';
import { theFriends } from '../vod/caches/people.ts';
import { theDisplays, thePresence } from '../vod/caches/profiles.ts';
import { User } from '../vod/user/user.ts';
import { theUser } from '../vod/users.ts';
import { stage } from '../widgets/testing.ts';
import type { DerbyRound } from './api/derbyRecords.ts';
import type { PricePoint, SubscriptionRecord } from './api/endpoints/store.ts';
import type { FarmerProfile } from './api/records.ts';
import { teamRow } from './boards/rows.ts';
import { share } from './boards/share.ts';
import { vipPanel } from './club/vip.html.ts';
import { describeAction, logRow } from './derby/logs.ts';
import { RoundSummary } from './derby/roundSummary.ts';
import { Sea } from './derby/sea.ts';
import { Standings } from './derby/standings.ts';
import { plotFacts } from './farm/plots/dialog/facts.ts';
import './derby/texts.ts';
import { farmViewPlot } from './farm/plots/dialog/plotDialog.html.ts';
import { tile } from './farm/tile.html.ts';
import { kp_fyn_forumConfirm } from './forum/confirmDelete.ts';
import { postMarkup } from './forum/posts.ts';
import { threadRow } from './forum/shared.ts';
import { fyn } from './fyn.ts';
import { itemInfo } from './items/itemInfo.ts';
import { winnings } from './luck/reveal.ts';
import { chatRow } from './mail/chatRow.ts';
import { drawLetter } from './mail/letters.ts';
import { fact, goods, playerFact } from './market/auctionDialog.ts';
import { auctionRow } from './market/auctionList.ts';
import type { Trade } from './market/trades.ts';
import { tradeConfirm, tradeRow } from './market/tradeView.ts';
import { wishMarkup } from './market/wishList.ts';
import { theAccount } from './models/account.ts';
import type { Listing } from './models/auctions.ts';
import { theBlocks } from './models/blocks.ts';
import { theFarmerProfile } from './models/farmers.ts';
import { type Team, theGuilds } from './models/guilds.ts';
import type { Stack } from './models/inventory.ts';
import type { Item } from './models/items.ts';
import { type Plot, preparePlot } from './models/plots.ts';
import { theFavoriteFarmers } from './models/social.ts';
import { leaderRow } from './news/newsletter.ts';
import { PlayerCard } from './profile/card.ts';
import { showPastNames } from './profile/pastNames.ts';
import { drawChatHead } from './teams/chatTab.ts';
import { showTeamProfile } from './teams/teamProfile.ts';
import { fyn_btnGroup } from './ui/controls/buttonGroup.ts';
import { fyn_countdown } from './ui/controls/countdown.ts';
import { goalRow } from './ui/controls/goals.ts';
import { itemImage } from './ui/controls/itemImage.ts';
import { fyn_messages } from './ui/controls/messageList.ts';
import { fyn_tabs } from './ui/controls/tabs.ts';
import { processUserInput } from './ui/controls/userInput.ts';
import { ask } from './ui/dialogs/ask.ts';
import { chooseItem } from './ui/dialogs/chooseItem.ts';
import { confirm } from './ui/dialogs/confirm.ts';
import { fyn_dialog } from './ui/dialogs/dialog.ts';
import { Info } from './ui/dialogs/info.ts';
import { showNotification } from './ui/dialogs/notification.ts';
import { fyn_qtySelector } from './ui/dialogs/qtySelector.ts';
import { rise } from './ui/dialogs/receivedItem.ts';
import { fyn_report } from './ui/dialogs/report.ts';
import { fyn_userInput } from './ui/dialogs/textDialog.ts';
import { smokeySimple } from './ui/dialogs/toast.ts';
import { moneyMarkup } from './ui/money/price.ts';
import { getDisplay } from './ui/players/names.ts';
import { playerRow } from './ui/players/playerRow.ts';
import { pageHead } from './ui/screen/pageHead.ts';
import { getTemplate } from './ui/screen/templates.ts';
import { chatItem, getStringFill, processString } from './ui/words/processString.ts';
import { listingMarkup } from './wallet/listing.html.ts';
import { stackDetail } from './zedo/zedo.html.ts';

/**
 * The right-to-left override character. Text after it is shown in reverse, so the corpus entry
 * "gnp.", this character and "cod.exe" looks like "gnp.exe.doc" on the screen. Without a box of
 * its own, such a text would also turn the words that follow it.
 */
const TURN = '\u202E';

/** Names, notes and messages that players may enter and servers may return. */
const CORPUS = [
  '<img src=x onerror=alert(1)>',
  '</div></button><script>alert(1)</script>',
  '" onfocus="alert(1)" autofocus x="',
  "' style='position:fixed;inset:0' x='",
  'x"); position: fixed; background: url("y',
  '&lt;b&gt; &amp; &#60;i&#62;',
  'javascript:alert(1)',
  '@<b>Fern</b> #Corn_<i>Corn</i>',
  `$& $1 $\` $' {0} {name}`,
  `gnp.${TURN}cod.exe`,
  'مزرعة 5 <b>',
  '🥕'.repeat(60),
  'Half a carrot: \ud83e',
  'W'.repeat(10_000),
  'A farm '.repeat(1500),
];

/** Replaces all dangerous characters, and keeps the length of the text. */
const tame = (text: string): string => text.replaceAll(TURN, '').replace(/[^\s\w@#]/g, 'x');

/**
 * What a template may hand to the test. Elements are used as they are and Html gets wrapped in a
 * dialog container. Null or undefined, which lookups by id can give, leads to an empty box.
 */
type Drawn = Html | Element | null | undefined;

/**
 * Builds an item whose string fields all hold the text, so that one drawing tries the name, the
 * text key, the rarity and the image address together. The address is cut to 99 UTF-16 units. For
 * the 60 carrots, which take two units each, that leaves 49 whole carrots and half of another, so
 * broken pairs reach the address as well.
 */
const thing = (text: string) => ({
  itemId: 1,
  itemDisplayName: text,
  itemImgUrl: `data:${text.slice(0, 99)}`,
  itemStringKey: text,
  rarity: text,
  isFriend: 1 as const,
});
/**
 * Sends a raw record through preparePlot, so that the templates receive a plot in the form that
 * the models produce rather than a handmade one.
 */
const plot = (text: string): Plot => {
  // The owner stays a plain id instead of the text, because 'details of a plot' looks up the
  // display name under the key "moss".
  const occupant = { ...thing(text), icon: text, state: text, status: text, owner: 'moss' };
  const land = { id: 1, icon: text };
  const record = {
    type: 'dirtPlot',
    state: text,
    land,
    occupant,
    actions: {},
    details: {},
    isFriend: 1 as const,
  };
  return preparePlot({}, 'fern', record, { s_crd: '1_1', plotType: 'sector' });
};
const point = (text: string) =>
  ({ purchaseKey: text, points: 100, finalPrice: text, currency: text }) as PricePoint;
/**
 * Holds numbers and ids only. In the auction templates, the text comes in through the item that is
 * passed beside the listing.
 */
const listing = { id: 1, itemId: 1, quantity: 2, numBids: 3, bidAmount: 4, bidderId: 'moss' } as Listing;
/**
 * Builds a trade with the text in the item of both sides. Both sides share one array, so a
 * template that changed one side would change the other too. The count of 9e8 against a single
 * held item makes the amounts long, which puts the layout under pressure.
 */
const trade = (text: string): Trade => {
  const side = [{ itemId: 1, count: 9e8, held: 1, item: thing(text) as Item }];
  return { id: 1, wanted: side, offer: side, userNumTrades: 0, cannotTrade: true };
};
/**
 * Fetches what a call has just appended to the body. It has to run directly after that call,
 * before anything else is added to the page.
 */
const top = (): Element | null => document.body.lastElementChild;
/**
 * Turns a function that answers through a callback into a value that can be drawn. The callback
 * has to run before draw returns: with a later answer, the result would still be the empty string
 * and the paragraph would have no content.
 */
const now = (draw: (callback: (drawn: Html | string | number) => void) => void): Html => {
  let result: Html | string | number = '';
  draw((drawn) => {
    result = drawn;
  });
  return html`<p>${result}</p>`;
};

/** Draws the profile of a player who has entered the text everywhere. */
function cardOf(text: string): Element {
  // The display and the team share the id "odd", and the spies below answer any id with the same
  // farmer and team. All three carry the text, so it reaches the card as name, note and team name.
  theDisplays.set('odd', { display: text, guildId: 'odd', pic: 1, photoId: text.slice(0, 99) });
  const farmer = { farmNote: text, numCompletedTrophies: 1, createTimeStamp: 1 } as FarmerProfile;
  vi.spyOn(theFarmerProfile, 'get').mockImplementation((_, found) => found(farmer));
  vi.spyOn(theGuilds, 'get').mockImplementation((_, found) => found({ _id: 'odd', name: text } as Team));
  const layer = { modal: make('div'), close: () => {} } as never;
  return PlayerCard.on(make('div', 'modalContainer playerCard'), { userId: 'odd', layer }).element;
}

/** Draws a part of a derby with an opponent of this name. */
function derbyOf(text: string, draw: (place: HTMLElement, data: DerbyRound) => void): Element {
  // The opponent's name comes from this cache, while the derby data below refers to the player by
  // the id "odd" alone. The name therefore has to be set before draw runs.
  theDisplays.set('odd', { display: text });
  vi.spyOn(theFarmerProfile, 'all').mockImplementation((_, found) => found({}));
  const part = make('div', 'stage');
  const derby = make('div', '', part);
  // The ids "derby" and "main" are set before draw is called, so that the derby views find this
  // structure in place. The inner area is what goes back to the test.
  derby.id = 'derby';
  const area = make('div', '', derby);
  area.id = 'main';
  const lb = [{ userId: 'odd', score: 5, status: 'ACTIVE' as const }];
  draw(part, { id: '1', status: 'ACTIVE', lb, stats: { odd: { stats: [], medals: [] } } });
  return area;
}

/**
 * Maps the name of a test to a function that draws one template with the given text. A new
 * template needs just one more entry here. The functions have to finish drawing before they
 * return, because the test measures the result at once. Where a call does not return its element,
 * the entry looks it up in the document afterwards.
 */
const TEMPLATES: Record<string, (text: string) => Drawn> = {
  'player in a picker': (text) =>
    make('ul', 'playerList', playerRow({ userId: 'moss', name: getDisplay({}, text), chosen: () => {} })),
  'player card': cardOf,
  'previous names of a player': (text) => {
    // Lists the same name twice, so that the dialog has more than one entry to draw. The spy
    // answers at once, which lets the lookup by id below find the finished dialog.
    vi.spyOn(fyn.api, 'getDisplayNameHistory').mockImplementation((_, found) =>
      found({ history: [text, text], item: {} as never }),
    );
    showPastNames('moss');
    return document.getElementById('pastNames');
  },
  conversation: (text) =>
    chatRow(
      { targetId: text.slice(0, 99), new: 12, last: { msgId: '1', created: 0, msg: { text } } },
      getDisplay({}, text),
    ),
  letter: (text) => {
    const list = fyn_messages.on(make('div'));
    const letter = drawLetter({ text, url: `/x${text}` }, () => undefined);
    list.add({ id: text.slice(0, 99), userId: 'moss', name: getDisplay({}, text), text: letter, when: text });
    return list.element;
  },
  'letter about an auction': (text) =>
    html`<p>${drawLetter({ type: 304, text, listingId: text, listingType: text }, () => undefined)}</p>`,
  string: (text) => html`<p>${string('labelItemCount', text, text)}</p>`,
  // Passes the text once as a plain string and once inside Html. The tags around the second one
  // are meant to remain markup, while the text is not, in both places.
  dict: (text) => html`<p>${dict('labelItemCount', text, html`<b>${text}</b>`)}</p>`,
  processString: (text) => now((done) => processString({ key: 'labelItemCount', fills: [text, text] }, done)),
  'unknown text key': (text) => now((done) => processString({ key: `no.${text}` }, done)),
  link: (text) =>
    now((done) => getStringFill({ type: 'link', value: text, href: `x${text}`, label: text }, done)),
  processUserInput: (text) => html`<p>${processUserInput(text)}</p>`,
  getDisplay: (text) => html`<p>${getDisplay({ isVIP: 1 }, text)}</p>`,
  moneyMarkup: (text) => html`<p>${moneyMarkup('vc', text)}</p>`,
  itemImage: (text) => itemImage(thing(text)),
  chatItem: (text) => html`<p>${chatItem({ item: thing(text) as Item, text })}</p>`,
  'shout-out': getTemplate('chatShoutout'),
  'purchase confirmation': (text) => getTemplate('farmBuyItemPrompt')({ btnLabel: text }),
  // The callback and the VIP prompt are passed so that optional parts of the dialog take part in
  // the test too.
  confirm: (text) =>
    confirm({ title: text, body: text, image: text, dontShowAgainCB: () => {}, showVipPrompt: true }).element,
  ask: (text) => ask({ title: text, text }, () => {}).parentElement,
  information: (text) => Info.start(text, text)?.parentElement,
  notice: (text) => showNotification({ title: html`${text}`, msg: html`${text}` }).element,
  toast: (text) => {
    smokeySimple(text);
    return document.getElementById('smokey');
  },
  'rising message': (text) => {
    rise(text, document.body);
    return top();
  },
  dialog: (text) =>
    fyn_dialog.on(make('div'), { title: text, content: text, buttons: [{ id: 'ok', text }] }).element,
  'dialog with options': (text) =>
    fyn_report.on(make('div'), {
      title: text,
      image: text,
      description: text,
      message: text,
      options: [{ id: text, label: text }],
    }).element,
  'text input dialog': (text) =>
    fyn_userInput.on(make('div'), { title: text, message: text, defaultText: text }).element,
  'quantity dialog': (text) =>
    fyn_qtySelector.on(make('div'), { title: text, count: 3, sellPrice: 1, action: 'buttonUse' }).element,
  'item picker': (text) => {
    // Fills the mark, the note and the reason for being unavailable as well. The next entry passes
    // no choices, so that the text for an empty list gets its turn.
    const choices = [{ ...thing(text), mark: text, note: text, unavailable: text }];
    return chooseItem({ id: 'choice', title: text, hint: text, choices, empty: text }, () => {}).element;
  },
  'empty item picker': (text) =>
    chooseItem({ id: 'choice', title: text, choices: [], empty: text }, () => {}).element,
  tabs: (text) => fyn_tabs.on(make('div'), { tabs: [{ tabId: text, tabName: text }] }).element,
  buttons: (text) => fyn_btnGroup.on(make('div'), { btnList: [{ label: text, btnData: 1 }] }).element,
  goal: (text) =>
    html`<ul>${goalRow({ text, more: text, reward: html`${text}`, done: false, percent: 50, progress: text })}</ul>`,
  countdown: (text) => fyn_countdown.on(make('div'), { title: text, endsIn: 0 }).element,
  'plot on the farm': (text) => tile(plot(text)),
  'plot dialog': (text) =>
    farmViewPlot({
      plot: plot(text),
      item: thing(text) as Item,
      name: text,
      actions: [{ btnId: 'x', type: 'action', label: text } as never],
      facts: html`${text}`,
      paged: true,
    }),
  'details of a plot': (text) =>
    plotFacts(plot(text), { itemOf: () => thing(text) as Item, names: { moss: getDisplay({}, text) } }),
  'credits for sale': (text) =>
    listingMarkup({ packs: [point(text)], refills: [], items: [thing(text) as Item] }, [
      {
        name: 'PP',
        rows: [
          {
            point: point(text),
            kind: 'default',
            refill: false,
            offer: { bonusCredits: 0, gifts: [{ itemId: 1, count: 2 }] } as never,
          },
        ],
      },
    ]),
  'stack in the barn': (text) =>
    stackDetail({
      stack: { ...thing(text), count: 2 } as Stack,
      isFirst: false,
      canTogglePublic: true,
      canAuction: true,
    }),
  'player in a list': (text) =>
    make(
      'ul',
      'playerList',
      playerRow({ userId: 'moss', name: getDisplay({}, text), below: text, end: '5' }),
    ),
  'message in a chat': (text) => {
    const chat = fyn_messages.on(make('div'));
    chat.add({ userId: 'moss', name: text, text: processUserInput(text) }, { text: html`${text}` });
    return chat.element;
  },
  'header of a screen': (text) => pageHead('#/', make('h2', 'name', text)),
  'header of a team': (text) => {
    const head = make('div', 'teamHead');
    // The team has to be in place before the header is drawn, because drawChatHead receives the
    // element but no team.
    lead(text);
    drawChatHead(head);
    return head;
  },
  'profile of a team': (text) => {
    showTeamProfile({ guildId: lead(text)._id, showJoinBtn: true });
    return document.getElementById('guildProfile');
  },
  'team on a leaderboard': (text) =>
    make('ol', 'playerList', teamRow(22, { guildId: '', name: text, before: html`1`, end: html`5` })),
  'boats in a derby': (text) =>
    derbyOf(text, (place) => Sea.on(place, { fishers: ['odd'], me: undefined, profiles: false })),
  'standings after a round': (text) =>
    derbyOf(text, (place, data) => RoundSummary.on(place, { data, me: 'fern' })),
  'standings of a derby': (text) => derbyOf(text, (place, data) => Standings.on(place, { data, me: 'fern' })),
  'log of a derby': (text) =>
    html`<ul><li>${logRow({ ts: 0, type: text, userIds: [], details: { gamesId: 'odd' } }, {})}${describeAction('Steal', getDisplay({}, text), getDisplay({}, text))}</li></ul>`,
  'thread in a list': (text) =>
    html`<ul class="rows">${threadRow({ _id: '1', tId: '1', userId: 'moss', count: 1, views: 1, created: '', subject: text }, text)}</ul>`,
  post: (text) =>
    html`<div class="post card">${postMarkup({ id: '1', userId: 'moss', created: '', msg: { text } }, getDisplay({}, text))}</div>`,
  'deletion of a post': (text) =>
    kp_fyn_forumConfirm.on(make('div'), { userId: 'moss', quote: text, msg: text }).element,
  'shared thread': (text) => {
    share({ type: 'forum', topicId: '1', subjectId: '1', subject: text });
    return top();
  },
  'auction in a list': (text) => html`<div class="auction">${auctionRow(listing, thing(text) as Item)}</div>`,
  'details of an auction': (text) => {
    const facts = [playerFact(text, 'moss', getDisplay({}, text)), fact(text, text)];
    return html`${goods(listing, thing(text) as Item)}<dl class="auctionFacts">${facts}</dl>`;
  },
  'trade in a list': (text) => html`<button class="card trade">${tradeRow(trade(text))}</button>`,
  'confirmation of a trade': (text) => tradeConfirm(trade(text)),
  wish: (text) => wishMarkup({ ...(thing(text) as Item), slotId: 1, gifter: 'moss' }, true, text),
  'winnings of a spin': (text) =>
    fyn_dialog.on(make('div'), {
      content: winnings([{ type: text, name: text, url: text, count: 2, win: 1 }]),
    }).element,
  'information about an item': (text) => itemInfo(thing(text) as Item),
  'row in the newsletter': (text) => {
    const row = leaderRow(1, html``, text, html`<b>4</b>`, () => {});
    // Otherwise, the browser lays out the row only when it becomes visible.
    row.style.contentVisibility = 'visible';
    return row;
  },
  'VIP offers': (text) =>
    vipPanel(
      {
        prices: [{ id: text, price: text, billPeriod: text } as never],
        months: [{ item: thing(text) as Item, length: text, price: text }],
        perks: [thing(text)].map(({ itemImgUrl }) => ({ itemImgUrl, text })),
        gifts: [{ id: text, userId: 'moss', price: text } as unknown as SubscriptionRecord],
        names: { moss: { display: text } as never },
      },
      true,
    ),
};

/** Makes the player the leader of a team. */
function lead(text: string): Team {
  // Gives the current user the admin mark, so that the templates draw the team as its leader sees
  // it.
  const members = { [theUser.userId]: { created: 1, admin: 1 as const } };
  const team = { _id: 'team', name: text, motd: text, members, invites: {}, c: 1, points: 0, created: 1 };
  // Stores the team under its id first, so that showTeamProfile can find it by that id, and then
  // makes it the player's own team.
  theGuilds.set('team', team).setGuild(team);
  return team;
}

/**
 * Adds the root itself, which querySelectorAll leaves out. Without it, an extra attribute on the
 * outermost element would go unnoticed.
 */
const elements = (root: Element): Element[] => [root, ...root.querySelectorAll('*')];

/** Returns the tag name of each element, with the names of its attributes and styles. */
const structure = (root: Element): string[] =>
  elements(root).map((element) => {
    // Collects the names of inline styles without their values, because values such as image
    // addresses contain the text and differ between the two drawings. If the corpus entry with
    // "position: fixed" broke out of a url(), the name "position" would appear here in one drawing
    // and not in the other. Elements outside HTML, such as SVG, contribute their attributes alone.
    const styles = element instanceof HTMLElement ? [...element.style] : [];
    return `${element.localName} ${element.getAttributeNames().join()} ${styles.join()}`;
  });

/**
 * Lists link and form addresses that start with javascript: or data:. The pattern ignores case and
 * skips leading characters that are not part of a word, so " JavaScript:x" is found as well. A
 * missing attribute counts as an empty address and drops out.
 */
const commands = (root: Element): string[] =>
  elements(root)
    .flatMap((element) => [element.getAttribute('href'), element.getAttribute('formaction')])
    .filter((address): address is string => /^\W*(javascript|data):/i.test(address ?? ''));

/** Finds elements whose text direction would also affect the text beside them. */
const turned = (root: Element): string[] =>
  elements(root)
    .filter((element) =>
      [...element.childNodes].some((node) => node instanceof Text && node.data.includes(TURN)),
    )
    .filter((element) => getComputedStyle(element).display === 'inline')
    .map(({ localName, className }) => `${localName}.${className}`);

/**
 * Counts UTF-16 units without the override character, because tame() removes that character while
 * it replaces the others one for one. For the file name in the corpus, both drawings therefore
 * contribute 4 + 7 = 11 units. A smaller number means that text was lost, a larger one that
 * something was added or escaped twice.
 */
const lengthOf = (root: Element): number => root.textContent?.replaceAll(TURN, '').length ?? 0;

/** Finds elements outside the window that no parent clips or scrolls. */
function outside(root: Element): string[] {
  // Climbs from the element to the body and tells whether any box on the way has an overflowX
  // other than visible. The body itself does not count, so content that merely makes the page
  // scroll sideways is still reported.
  const cuts = (element: Element | null): boolean =>
    element !== null &&
    element !== document.body &&
    (getComputedStyle(element).overflowX !== 'visible' || cuts(element.parentElement));
  return elements(root)
    .filter((element) => {
      const { left, right, top: above, width } = element.getBoundingClientRect();
      // Allows one pixel for rounding: with a window 360 wide, a right edge at 361 passes and one
      // at 361.5 is reported. Boxes without width are skipped. There is no limit at the bottom,
      // since a page may be longer than the window. The search for clipping starts at the parent,
      // because an element's own overflow setting does not keep the element itself inside.
      return width > 0 && (left < -1 || right > innerWidth + 1 || above < -1) && !cuts(element.parentElement);
    })
    .map(({ localName, className }) => `${localName}.${className}`);
}

/** Finds boxes with horizontal scrolling. */
const wide = (root: Element): string[] =>
  elements(root)
    .filter((element) => element.scrollWidth > element.clientWidth + 1)
    .filter((element) => /auto|scroll/.test(getComputedStyle(element).overflowX))
    .map(({ localName, className }) => `${localName}.${className}`);

beforeEach(() => {
  // Has to come before the new spies. It also removes those that templates installed, such as the
  // one on theGuilds.get in cardOf, which would otherwise answer in the tests that follow.
  vi.restoreAllMocks();
  new User();
  vi.spyOn(console, 'debug').mockImplementation(() => {});
  vi.spyOn(theBlocks, 'get').mockImplementation((found) => found({}));
  vi.spyOn(theFriends, 'isFriend').mockImplementation((_me, _friend, found) => found(true));
  // These caches accept the question and do not call back, so no late answer can change a drawing
  // between the two measurements.
  for (const cache of [theAccount, thePresence, theFavoriteFarmers])
    vi.spyOn(cache, 'get').mockImplementation(() => {});
});
afterEach(() => void stage());

// Makes one test per template, named after its key. All texts of the corpus run within that test,
// so the first text that fails ends it.
test.each(Object.entries(TEMPLATES))(
  '%s: no text becomes markup, gets lost or breaks the layout',
  (_, draw) => {
    const drawn = (text: string): Element => {
      // The stage has to exist before the template runs, because some templates attach themselves
      // to the document and are looked up there.
      const place = stage(360, 600);
      const result = draw(text);
      const root =
        result instanceof Element
          ? result
          : make('div', 'revealed', ...(result ? [make('div', 'modalContainer', result)] : []));
      // Leaves elements alone that the template has already put on the page, such as notices
      // appended to the body. Moving them would change the layout that is about to be measured.
      if (!root.isConnected) place.append(root);
      // Otherwise, the browser lays out the rows only when they become visible.
      for (const row of root.querySelectorAll<HTMLElement>('.listRow, .playerRow')) {
        row.style.contentVisibility = 'visible';
      }
      return root;
    };
    for (const text of CORPUS) {
      const expected = drawn(tame(text));
      // Reduces the harmless drawing to plain strings and a number right away, before the next
      // call sets up a new stage and draws the same template again.
      const [kinds, length] = [structure(expected), lengthOf(expected)];
      const root = drawn(text);
      // The name is part of both sides of the comparisons, so that a failure shows which text
      // caused it. It is shortened because the corpus has texts of 10,000 characters and more.
      const name = text.slice(0, 40);
      expect([name, ...structure(root)]).toEqual([name, ...kinds]);
      expect([name, lengthOf(root)]).toEqual([name, length]);
      // These checks look at the real text alone and expect four empty lists. Unlike the
      // structure, they are not compared with the harmless drawing, so a template that overflows
      // with any long text fails here too.
      expect([name, commands(root), turned(root), outside(root), wide(root)]).toEqual([name, [], [], [], []]);
      // Takes the drawing off the page, so that a template that finds its result by id or as the
      // last element does not pick up this one for the next text.
      remove(root);
    }
  },
);
