import { date } from '../../../core/dates.ts';
import { serverText, string } from '../../../core/strings.ts';
import { safeUrl } from '../../../platform/address.ts';
import { raise } from '../../../platform/events.ts';
import { theIMsgs } from '../../../vod/caches/messages.ts';
import type { MessageContent, TubeMessage } from '../../../vod/records.ts';
import { id, number, text } from '../../../vod/shapes.ts';
import { theUser } from '../../../vod/users.ts';
import { followListing, takePage } from '../../doors.ts';
import { readOwnFarm } from '../../models/account.ts';
import { theGuilds } from '../../models/guilds.ts';
import { theInventory } from '../../models/inventory.ts';
import { LETTER } from '../../models/letterTypes.ts';
import { deliver, tellPaid } from '../../models/news.ts';
import { refreshWallet } from '../../models/resync.ts';
import { clearTrophyCache } from '../../models/trophies.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { payElsewhere } from '../../ui/money/payElsewhere.ts';
import { markMenu } from '../navigation/marks.ts';

/** What players, teams and the game write to the player. */

/** The game's own letters, by their type. The services send what happened, and the client says it. */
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
  [LETTER.byKey]: ({ key, text: said = '' }) => (text(key) ? serverText(`title${key}`) : said),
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

/** A player has another photo, or somebody has approved it. The caches know that it has to be read anew. */
export function tellLooks({ system, userId = '', targetId = userId }: TubeMessage): void {
  if (system?.pid) raise(window, 'fyn.player', targetId);
  else if (system?.profile && userId !== theUser.userId) raise(window, 'fyn.player', userId);
}

/** Shows a letter where the player is reading, else says that one has come. */
export function receive(message: TubeMessage): boolean {
  const { msg, userId = '', targetId = '' } = message;
  const partner = targetId === theUser.userId ? userId : targetId;
  const shown = Boolean(msg && !msg.feedType) && deliver('chat', message);
  if (shown) theIMsgs.put(partner, Object.assign(message, { _read: 1 }));
  // The player's own letter comes back, too. In a portal, the lower bar has a button for letters.
  else if (msg?.text && userId !== theUser.userId) markMenu('mail');
  const type = msg?.type ?? 0;
  // The winner has kept ready what they would have paid at most, and has the rest back.
  if ([LETTER.outbid, LETTER.sold, LETTER.won, LETTER.reward].includes(type)) refreshWallet();
  if ([LETTER.won, LETTER.ended, LETTER.loot].includes(type)) theInventory.expireAll();
  const listingId = number(msg?.listingId);
  if (listingId) void followListing(listingId);
  return shown;
}

export function receiveTeamMessage(message: TubeMessage): void {
  theGuilds.hear(message);
  if (!deliver('team', message)) markMenu('team');
}

export function receiveTeamInvitation(message: TubeMessage): void {
  if (!deliver('teamInvitation', message)) markMenu('team');
}

export function receiveFriendRequest(message: TubeMessage): void {
  deliver('friend', message);
  markMenu('friends');
}

/** A payment away from the game has ended, or has to go on elsewhere. */
export function receivePayment({ system, created }: TubeMessage): void {
  const { status, url } = system ?? {};
  if (status === 200) {
    tellPaid(date(created).getTime());
    smokeySimple(string('msgBillingSuccess'));
    refreshWallet();
  }
  const page = status === 302 && safeUrl(url);
  if (page) void takePage((opened) => payElsewhere(page, opened));
}
