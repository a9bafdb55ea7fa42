import { now } from '../../../core/clock.ts';
import { date, MINUTE } from '../../../core/dates.ts';
import { dict, isText, serverText, string, type TextKey } from '../../../core/strings.ts';
import { safely } from '../../../platform/errors.ts';
import { listen } from '../../../platform/events.ts';
import { html } from '../../../platform/markup.ts';
import { readPrivateRecord, savePrivateRecord } from '../../../vod/deviceOwner.ts';
import type { SystemNotice, TubeMessage } from '../../../vod/records.ts';
import { id, number, record, text } from '../../../vod/shapes.ts';
import { localStorage } from '../../../vod/storage.ts';
import { forThisPlayer, theUser } from '../../../vod/users.ts';
import { Wait } from '../../../widgets/wait.ts';
import type { GamesId, PlotCrd } from '../../api/records.ts';
import { showLevelUp } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { plotOnScreen } from '../../landmarks.ts';
import { refreshPlot, theAccount } from '../../models/account.ts';
import { theFeeds } from '../../models/feeds.ts';
import { announcePayment, deliver, type PlotKey } from '../../models/gameEvents.ts';
import { theInventory } from '../../models/inventory.ts';
import { refreshWallet } from '../../models/resync.ts';
import { clearQuestCache, theCharity } from '../../models/social.ts';
import { clearTrophyCache } from '../../models/trophies.ts';
import { theWallet } from '../../models/wallet.ts';
import { ask } from '../../ui/dialogs/ask.ts';
import { smokeyPlayer } from '../../ui/dialogs/playerToast.ts';
import { rise } from '../../ui/dialogs/receivedItem.ts';
import { smokey, smokeySimple } from '../../ui/dialogs/toast.ts';
import { price } from '../../ui/money/price.ts';
import { markMenu } from '../navigation/marks.ts';
import { newFeeds } from '../navigation/navigation.ts';

/** Notices from the server about changes made elsewhere: by friends, by teams, or on another device. */

const MAX_NOTICE_AGE = 5 * MINUTE;
/** Part of the ids of system accounts. Their work is not announced. */
const SYSTEM = '00000000';

interface Details {
  userId?: GamesId;
  crd?: PlotCrd;
  action?: string;
  commentedOn?: GamesId;
  comment?: string;
  type?: string;
  quantity?: number;
  balance?: number;
  numDays?: number;
  subStringKey?: string;
  id?: string;
  numPlayers?: number;
  playersReqd?: number;
}

const detailsOf = record<Details>(
  {},
  {
    userId: id,
    crd: id,
    action: text,
    commentedOn: id,
    comment: text,
    type: text,
    quantity: number,
    balance: number,
    numDays: number,
    subStringKey: text,
    id,
    numPlayers: number,
    playersReqd: number,
  },
);

type NoticeHandler = (message: TubeMessage, notice: SystemNotice, details: Details) => void;

/** Handlers by the field that identifies a kind of notice. If a notice has several, the first in this list counts. */
const NOTICES: Record<string, NoticeHandler> = {
  flushTrophyCache: (_, notice) => {
    clearTrophyCache();
    if (!notice.newlyCompletedTrophyIds) return;
    showLevelUp(notice);
    theAccount.markOutdated(theUser.userId);
  },
  flushQuestCache: () => clearQuestCache(),
  hasNewFeeds: () => {
    newFeeds();
    theFeeds.read();
  },
  flushInventoryCache: () => {
    theInventory.expireAll();
    if (location.hash === '#/zedo') smokeySimple(string('bodyZedoUpdated'));
  },
  friend: (message) => {
    deliver('friend', message);
    theFeeds.add({ msg: { feedType: 'frindAccepted' }, userId: message.userId });
    newFeeds();
    // A friend may do more on the farm than a stranger, so it is fetched again.
    theAccount.markOutdated(message.userId ?? '');
  },
  promoPrizes: () => {
    theFeeds.add({ msg: { feedType: 'promoReward' }, targetId: theUser.userId });
    newFeeds();
    theInventory.expireAll();
    refreshWallet();
  },
  walletUpdate: (_, { stringKey }) => {
    Wait.stop();
    announcePayment();
    refreshWallet();
    smokeySimple(serverText(text(stringKey) ?? 'bodyPurchaseComplete'));
  },
  fwbEnrolled: (message, _, details) => announceGift(message, details, 'bodyFeedFriendFWBSubscription'),
  plotsRented: (message, _, details) => announceGift(message, details, 'bodyFeedFriendPlotRental'),
  fynUpdate: (message, notice, details) => {
    const kind = text(notice.fynUpdate) ?? '';
    if (Object.hasOwn(UPDATES, kind)) UPDATES[kind]?.(message, notice, details);
  },
  derbyProgress: (message, notice, { numPlayers = 0, playersReqd = 0 }) => {
    savePrivateRecord('derby', notice);
    if (!deliver('derby', message)) {
      smokeySimple(string('msgDerbyProgress', numPlayers, playersReqd));
    }
  },
  derbyStart: (message, notice) => {
    const { host, port, er: energyRate } = notice;
    savePrivateRecord('derby', notice);
    savePrivateRecord('derbyParameters', { host, port, energyRate });
    if (deliver('derby', message)) return;
    ask({ text: string('bodyDerbyAboutToStart'), ok: 'labelTakeMeThere', nocancel: true }, () => {
      location.hash = '#/derby';
    });
  },
  derbyDelete: (message, _, { id }) => {
    const kept = readPrivateRecord('derby');
    if (!kept || detailsOf(kept.data)?.id !== id) return;
    if (!deliver('derby', message)) localStorage.removeItem('derby');
  },
};

/** Handlers for the work of others on a farm, and for what the player has received. */
const UPDATES: Record<string, NoticeHandler> = {
  plot: (message, _, details) => {
    const { userId = '', crd } = details;
    if (crd && isShown(userId)) {
      handleLatest(`${userId}/${crd}`, () =>
        onceDrawn(() => {
          refreshPlot({ gamesId: userId, plotType: 'sector', s_crd: crd });
          // The same coordinate may also belong to a building.
          const building: PlotKey = { gamesId: userId, plotType: 'freehold', s_crd: crd };
          if (theAccount.plot(building)) refreshPlot(building);
        }),
      );
      cheer(details);
    } else theAccount.expire(userId);
    announceHelp(message, userId);
  },
  farm: (message, _, details) => {
    const { userId = '' } = details;
    theAccount.markOutdated(userId);
    cheer(details);
    announceHelp(message, userId);
  },
  comment: (message, _, { commentedOn, comment = '' }) => {
    if (!commentedOn || deliver('comment', message)) return;
    if (commentedOn !== theUser.userId && !isShown(commentedOn)) return;
    smokeyPlayer(message.userId ?? '', (name) => html`${dict('feedLeftAComment', name)}<br>${comment}`);
  },
  charity: (message, _, { type }) => {
    theCharity.invalidate(type);
    if (!deliver('teamGift', message) && type === 'walletGift') markMenu('team');
    // The player has won this gift themselves, so there is no sender.
    if (message.userId === theUser.userId) return;
    smokeyPlayer(message.userId ?? '', (name) => dict('gotGiftFrom', name));
  },
  cropCoin: (_message, _, { quantity = 0 }) => {
    newCropCoins += quantity;
    handleLatest('cropCoin', () => {
      const coins = price({ payType: 'fc', amount: newCropCoins });
      newCropCoins = 0;
      smokey(html`<span class="msg">${dict('msgCropCoinReward', coins)}</span>`);
      refreshWallet();
    });
  },
  bbs: (_message, _, { balance }) =>
    handleLatest('bbs', () => theAccount.update(theUser.userId, { credits: balance })),
  vc: (_message, _, { balance }) =>
    handleLatest('vc', () => theWallet.update(balance === undefined ? {} : { wallet: { points: balance } })),
};

export function receiveNotice(message: TubeMessage): void {
  const { system, created } = message;
  if (!system || now() - date(created).getTime() > MAX_NOTICE_AGE) return;
  const kind = Object.keys(NOTICES).find((field) => system[field]);
  if (kind) NOTICES[kind]?.(message, system, detailsOf(system.data) ?? {});
}

const isShown = (userId: GamesId): boolean => fyn.currentFarm?.userId === userId;

/** The crop coins that the player has not been told about yet. */
let newCropCoins = 0;

/** What to do about the latest notice on each subject. */
const latestWork = new Map<string, () => void>();

/**
 * Handles only the latest of all notices on a subject, such as a plot, that arrive at once. When a device wakes up, there
 * can be hundreds, and the page would freeze if each of them changed the screen.
 */
function handleLatest(subject: string, work: () => void): void {
  if (!latestWork.size)
    setTimeout(() => {
      const all = [...latestWork.values()];
      latestWork.clear();
      for (const one of all) safely(one);
    });
  latestWork.set(subject, forThisPlayer(work));
}

/**
 * Waits until the farm is drawn. Otherwise every change of a plot would restart the request for the farm, which would
 * never load while friends are working on it.
 */
function onceDrawn(work: () => void): void {
  if (fyn.currentFarm?.farm) return work();
  const stop = listen(window, 'fyn.farmDrawn', () => {
    stop();
    work();
  });
}

/** Announces a friend who works on a farm: to everyone who looks at the farm, and to its owner on every screen. */
function announceHelp({ userId: friend = '' }: TubeMessage, owner: GamesId): void {
  if (!friend || friend.includes(SYSTEM)) return;
  const key = isShown(owner) ? 'feedDidSomeWork' : owner === theUser.userId && 'feedDidSomeWorkFarm';
  if (key) smokeyPlayer(friend, (name) => dict(key, name));
}

const CHEERS: Record<string, TextKey> = { expedites: 'bodyOmNomNom', crowbar: 'bodyWootWoot' };

/**
 * Shows a rising word above the plot on which a friend has done something special, even if further notices about the
 * same plot have arrived.
 */
function cheer({ userId = '', action = '', crd }: Details): void {
  const key = Object.hasOwn(CHEERS, action) && CHEERS[action];
  if (!key || !isShown(userId)) return;
  const show = (): void => {
    const plot = isShown(userId) && plotOnScreen(crd);
    if (plot) rise(string(key), plot);
  };
  handleLatest(`cheer ${userId}/${crd}`, () => onceDrawn(show));
}

/** Announces that a friend has paid for a membership, or for plots, on a farm. */
function announceGift(
  { userId: friend = '' }: TubeMessage,
  { userId = '', numDays = 0, subStringKey = '' }: Details,
  key: 'bodyFeedFriendFWBSubscription' | 'bodyFeedFriendPlotRental',
): void {
  const own = userId === theUser.userId;
  const rented = isText(subStringKey) ? string(subStringKey) : '';
  if (own || isShown(userId)) {
    smokeyPlayer(friend, (name) => (own ? dict(key, name, numDays, rented) : dict('feedDidSomeWork', name)));
  }
  theAccount.markOutdated(userId);
}
