/*
 * Turns the server's response to an action into updated caches and messages for the player. A
 * response takes a fixed path: farms and money first, then the barn, quest and gift caches, then
 * the notices, and last the signal to other tabs. Each notice is handled by its type, and a
 * refusal looks for its key in a table of special reactions before it falls back to a general
 * error notice. Prizes that come on top wait until the player pauses.
 */
import { dict, serverText, string } from '../../../core/strings.ts';
import { html } from '../../../platform/markup.ts';
import { theUser } from '../../../vod/users.ts';
import type { ActionReply, ItemId, NotificationDetail, PlotCrd } from '../../api/records.ts';
import { buyFromStore } from '../../doors.ts';
import { plotOnScreen } from '../../landmarks.ts';
import { theAccount } from '../../models/account.ts';
import { theInventory } from '../../models/inventory.ts';
import { type Item, theItem } from '../../models/items.ts';
import { notifyOtherTabs } from '../../models/otherTabs.ts';
import { refreshWallet } from '../../models/resync.ts';
import { clearQuestCache } from '../../models/social.ts';
import { theSuperGift } from '../../models/superGifts.ts';
import { theWallet } from '../../models/wallet.ts';
import { picture } from '../../pictures.ts';
import { showNotification } from '../dialogs/notification.ts';
import { showItemWon, showReceivedItem } from '../dialogs/receivedItem.ts';
import { smokeySimple } from '../dialogs/toast.ts';
import { offerCredits, offerMembership } from '../money/offers.ts';
import { withFlightOrigin } from './flights.ts';
import { whenPlayerPauses } from './opening.ts';

/**
 * Applies the whole response to an action, not only its notifications: updates the farms, the money and the barn, and
 * shows the server's notices. Returns whether the server has refused something. The player has already seen the reason.
 */
export function processNotification(reply: ActionReply, crd?: PlotCrd): boolean {
  // The list may be absent or contain empty entries. Both are dropped here, because the code below
  // reads `type` from each notice without a check.
  const notices = (reply.Notification ?? []).filter(Boolean);
  withFlightOrigin(crd ? plotOnScreen(crd) : null, () => {
    theAccount.applyReply(reply);
    theWallet.update({ wallet: reply.Wallet });
  });
  if (isBalanceMissing(reply)) refreshWallet();
  takeResults(reply);
  for (const notice of notices) showNotice(notice, crd);
  notifyOtherTabs();
  return notices.some(({ type }) => type === 'error');
}

/** Whether the response reports a change of money without the new balance. */
function isBalanceMissing({ Accounts: accounts, Wallet: wallet, Misc }: ActionReply): boolean {
  const { bbs, fc, vc } = Misc?.monetaryChange ?? {};
  const own = accounts?.[theUser.userId];
  // `vc` needs a `Wallet` in the response, while `fc` and `bbs` need the player's own entry in
  // `Accounts`. With `fc: 5` and no such entry, the result is true; with an own `fc` of 0 it is
  // false, as only undefined counts as missing.
  return Boolean((vc && !wallet) || (fc && own?.fc === undefined) || (bbs && own?.credits === undefined));
}

function takeResults({ Misc: results = {} }: ActionReply): void {
  // An inventory in the response takes precedence over the flag, which says only that something
  // has changed and so can do no more than expire the cache.
  if (results.inventory) theInventory.update(results.inventory);
  else if (results.inventoryModified) theInventory.expireAll();
  if (results.userQuestsDataUpdated) clearQuestCache();
  if (results.superGiftProgress || results.superGiftItems) theSuperGift.expireAll();
  if (results.heirloom) {
    announce(results.heirloom, ({ itemDisplayName }) => ({
      title: 'titleHeirloomItem',
      msg: html`<b>${itemDisplayName}</b>`,
      class: 'rare',
    }));
  }
}

/** Shows an item that the player has won in addition, as soon as they pause. */
function announce(itemId: ItemId, describe: (item: Item) => Parameters<typeof showItemWon>[1]): void {
  // Remembers who got the response. Loading the item and waiting for a pause both take time, and
  // another player may have signed in before the dialog is due.
  const { userId } = theUser;
  const show = (item: Item): void => {
    if (theUser.userId === userId) showItemWon(item, describe(item));
  };
  theItem.one(itemId, (item) => whenPlayerPauses(() => show(item)));
}

function showNotice(notice: NotificationDetail, crd?: PlotCrd): void {
  const { type, stringKey } = notice;
  if (type === 'harvestInfo' || type === 'rewardInfo') showReceivedItem(notice, crd);
  else if (type === 'info' && stringKey?.value === 'newlyCompletedUserQuest')
    showQuestReward(stringKey.input);
  else if (type === 'error' && typeof stringKey?.value === 'string')
    showRefusal(stringKey.value, stringKey.input);
}

const needsNothing = (): void => smokeySimple(string('bodyDoesNotNeedHelp'));

/** The item that lets the player plant more often on friends' farms. */
export const MORE_PLANTINGS = 'ExtraPlantingLimit';
/**
 * Milliseconds between the change of address and the hint, so that the hint comes after the barn
 * has had time to open.
 */
const SCREEN_CHANGE = 1000;

/** Sells the item, then opens the barn, where the player uses it. */
export const buyPlantings = (): void =>
  void buyFromStore(MORE_PLANTINGS, () => {
    theAccount.expire(theUser.userId);
    location.hash = '#/zedo';
    const showHint = ({ itemDisplayName }: Item): void =>
      smokeySimple(string('msgUseFriendPlantings', itemDisplayName));
    setTimeout(() => theItem.one(MORE_PLANTINGS, showHint), SCREEN_CHANGE);
  });

/**
 * Reactions to particular refusals, by the key that the server sends. Keys that are not listed get
 * the general error notice.
 */
const REFUSALS: Record<string, () => void> = {
  errorDoesNotNeedBuild: needsNothing,
  errorDoesNotNeedInput: needsNothing,
  errorDoesNotNeedHelp: needsNothing,
  // The function delays the lookup of the text until the refusal happens, instead of when this
  // module loads.
  bodyInsufficientVC: () => offerCredits(string('bodyInsufficientVC')),
  errorOutOfPlantings: () => {
    smokeySimple(string('errorFriendPlantings'));
    buyPlantings();
  },
  errorItemIsPremium: offerMembership,
};

function showRefusal(key: string, input: Record<string, unknown> = {}): void {
  // The key comes from the server, so an inherited name such as `toString` must not find a
  // function of the object's prototype.
  const known = Object.hasOwn(REFUSALS, key) ? REFUSALS[key] : undefined;
  if (known) return known();
  // Values that are neither text nor numbers are left out, and the rest keep their order: `{ a: 3,
  // b: null, c: 'x' }` gives 3 and 'x'.
  const fills = Object.values(input).filter((fill) => typeof fill === 'string' || typeof fill === 'number');
  showNotification({
    title: 'errorTitle',
    msg: html`${serverText(key, ...fills)}`,
    images: [picture('cowWarning')],
  });
}

interface Reward {
  count: number;
  item: { itemId: number; itemDisplayName: string };
}

/** Shows the reward of a completed daily quest. It is already in the barn. */
function showQuestReward({ rewardItems = [] }: { rewardItems?: Reward[] } = {}): void {
  // Comes before the check for a reward, as the caches must expire even if the quest lists none.
  theInventory.expireAll();
  clearQuestCache();
  const [first] = rewardItems;
  if (!first) return;
  announce(first.item.itemId, ({ itemDisplayName }) => ({
    title: 'titleCompletedUserQuest',
    msg: dict('bodyCompletedUserQuest', first.count, itemDisplayName),
  }));
}
