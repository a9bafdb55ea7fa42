import { date } from '../../../core/dates.ts';
import { serverText, string } from '../../../core/strings.ts';
import { safeUrl } from '../../../platform/address.ts';
import { raise } from '../../../platform/events.ts';
import { theIMsgs } from '../../../vod/caches/messages.ts';
import type { MessageContent, TubeMessage } from '../../../vod/records.ts';
import { id, number, text } from '../../../vod/shapes.ts';
import { theUser } from '../../../vod/users.ts';
import { followListing, openPaymentPage } from '../../doors.ts';
import { readOwnFarm } from '../../models/account.ts';
import { announcePayment, deliver } from '../../models/gameEvents.ts';
import { theGuilds } from '../../models/guilds.ts';
import { theInventory } from '../../models/inventory.ts';
import { LETTER } from '../../models/letterTypes.ts';
import { refreshWallet } from '../../models/resync.ts';
import { clearTrophyCache } from '../../models/trophies.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { payElsewhere } from '../../ui/money/payElsewhere.ts';
import { markMenu } from '../navigation/marks.ts';

/** Messages to the player from other players, from teams and from the game. */

/** Texts of the game's own letters, by type. The server only sends what has happened. */
const TEXTS: Record<number, (content: MessageContent) => string> = {
  [LETTER.outbid]: () => string('titleAuctionOutbid'),
  [LETTER.sold]: () => string('titleAuctionSold'),
  [LETTER.won]: () => string('titleAuctionWon'),
  [LETTER.ended]: () => string('titleAuctionEnded'),
  [LETTER.reward]: () => string('labelReward'),
  [LETTER.charge]: ({ amount, credits, date }) =>
    string('msgPayPalAdaptiveCharge', (number(amount) ?? 0).toFixed(2), id(credits), id(date)),
  [LETTER.loot]: () => string('titleMysteryLootDelivered'),
  [LETTER.planting]: () => string('titlePlantingTrade'),
  [LETTER.subscription]: () => string('titleSubscriptionReward'),
  [LETTER.byKey]: ({ key, text: plainText = '' }) => (text(key) ? serverText(`title${key}`) : plainText),
};

export function addText(message: TubeMessage): TubeMessage {
  const { msg } = message;
  const write = msg?.type && TEXTS[msg.type];
  if (!msg || !write) return message;
  msg.text = write(msg);
  if (msg.type === LETTER.sold) clearTrophyCache();
  if (msg.type === LETTER.subscription) readOwnFarm();
  return message;
}

/** Reports a new photo, or another change of a player's profile, so that the caches fetch the player's data again. */
export function reportProfileChange({ system, userId = '', targetId = userId }: TubeMessage): void {
  if (system?.pid) raise(window, 'fyn.player', targetId);
  else if (system?.profile && userId !== theUser.userId) raise(window, 'fyn.player', userId);
}

/** Shows a letter if the player has the conversation open, or else marks the mail button. */
export function receive(message: TubeMessage): boolean {
  const { msg, userId = '', targetId = '' } = message;
  const partner = targetId === theUser.userId ? userId : targetId;
  const shown = Boolean(msg) && deliver('chat', message);
  if (shown) theIMsgs.put(partner, Object.assign(message, { _read: 1 }));
  // The server also returns the player's own letters, which are not news. The menu has a mail button only in a portal.
  else if (msg?.text && userId !== theUser.userId) markMenu('mail');
  const type = msg?.type ?? 0;
  // Even the winner of an auction gets money back: their maximum bid was reserved, and may be higher than the price.
  if ([LETTER.outbid, LETTER.sold, LETTER.won, LETTER.reward].includes(type)) refreshWallet();
  if ([LETTER.won, LETTER.ended, LETTER.loot].includes(type)) theInventory.expireAll();
  const listingId = number(msg?.listingId);
  if (listingId) void followListing(listingId);
  return shown;
}

export function receiveTeamMessage(message: TubeMessage): void {
  theGuilds.onTeamMessage(message);
  if (!deliver('team', message)) markMenu('team');
}

export function receiveTeamInvitation(message: TubeMessage): void {
  if (!deliver('teamInvitation', message)) markMenu('team');
}

export function receiveFriendRequest(message: TubeMessage): void {
  deliver('friend', message);
  markMenu('friends');
}

/** Handles a message about an external payment: it is complete, or has to continue on another page. */
export function receivePayment({ system, created }: TubeMessage): void {
  const { status, url } = system ?? {};
  if (status === 200) {
    announcePayment(date(created).getTime());
    smokeySimple(string('msgBillingSuccess'));
    refreshWallet();
  }
  const page = status === 302 && safeUrl(url);
  if (page) void openPaymentPage((opened) => payElsewhere(page, opened));
}
