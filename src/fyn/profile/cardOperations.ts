import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { partsOf } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { theUser } from '../../vod/users.ts';
import { closeLayers } from '../../widgets/layerStack.ts';
import type { GamesId } from '../api/records.ts';
import {
  addFriend,
  block,
  disbandTeam,
  drawVip,
  inviteToTeam,
  kickFromTeam,
  leaveTeam,
  promoteInTeam,
  share,
  showAddFriend,
  showRemoveFriend,
  showWishList,
  unblock,
  uninviteFromTeam,
} from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import { showModal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { addFavorite, removeFavorite } from '../ui/players/favorites.ts';
import { getDisplay } from '../ui/players/names.ts';
import { responseCallbacks } from '../ui/screen/sendChange.ts';
import type { PlayerCard } from './card.ts';
import type { CardActionId } from './cardActions.ts';
import { reportUser } from './playerReport.ts';

type Operation = (card: PlayerCard) => void;

/** Weekday (UTC) on which members cannot be removed from a team. */
const MONDAY = 1;

/** What the actions and menu options of a card do. */
export const OPERATIONS: Record<CardActionId, Operation> = {
  visitFarm: goTo('#/user/'),
  wishList: ({ player }) => void showWishList(player.userId),
  edit: (card) => leaveFor(card, '#/profiles'),
  addFriend: closing(addFriend),
  chat: (card) => {
    const { userId } = card.player;
    theFriends.isFriend(
      theUser.userId,
      userId,
      card.whileAlive((isFriend) => (isFriend ? goTo('#/mail/')(card) : void showAddFriend(userId))),
    );
  },
  giftVip,
  goToAuctions: goTo('#/auctions/user/'),
  shareFarmer: ({ player }) => void share({ type: 'farmer', farmerId: player.userId }),
  like: rate(1),
  dislike: rate(0),

  unFriend: closing(showRemoveFriend),
  fav: closing(addFavorite),
  unFav: closing(removeFavorite),
  block: closing(block),
  unblock: closing(unblock),
  report: closing(reportUser),

  ginvite: closing(inviteToTeam),
  guninvite: closing(uninviteFromTeam),
  gkick: (card) => {
    if (new Date(now()).getUTCDay() !== MONDAY) return closing(kickFromTeam)(card);
    card.close();
    smokeySimple(string('bodyTemporarilyUnavailable'));
  },
  gpromote: closing(promoteInTeam),
  gleave: closing(leaveTeam),
  gdisband: closing(disbandTeam),
};

function leaveFor(card: PlayerCard, address: string): void {
  card.close();
  if (location.hash !== address) location.hash = address;
  // The player is already on this screen, below the open layers.
  else closeLayers();
}

function goTo(address: '#/user/' | '#/mail/' | '#/auctions/user/'): Operation {
  return (card) => leaveFor(card, address + escapeUrl(card.player.userId));
}

function closing(perform: (userId: GamesId) => unknown): Operation {
  return (card) => {
    card.close();
    perform(card.player.userId);
  };
}

/** Shows the rating immediately, and takes it back if saving it fails. */
function rate(chosen: 0 | 1): Operation {
  return (card) => {
    const { farmer, rating = farmer?.farmerRating } = card.player;
    if (rating === chosen) return;
    card.updatePlayer({ rating: chosen });
    // Two requests at the same time could arrive in the wrong order.
    if (!card.isRating) sendRating(card, chosen);
  };
}

function sendRating(card: PlayerCard, chosen: 0 | 1): void {
  const { userId } = card.player;
  const settled = (isSure: boolean) => (): void => {
    card.isRating = false;
    const { rating } = card.player;
    // The player has changed the rating in the meantime.
    if (rating !== undefined && rating !== chosen) return sendRating(card, rating);
    if (!isSure) card.updatePlayer({ rating: undefined });
    theFarmerProfile.expire(userId);
    card.readFarmer();
  };
  const [done, unsure] = [settled(true), settled(false)];
  card.isRating = true;
  const verb = chosen ? 'likeFriend' : 'dislikeFriend';
  fyn.api[verb](userId, ...responseCallbacks({ onSuccess: done, onRefused: unsure, onLostResponse: unsure }));
}

/** Shows offers of VIP time as a gift. */
function giftVip(card: PlayerCard): void {
  const { userId, name, farmer = {} } = card.player;
  const content = html`
    <div class="modalContainer">
      <h2 class="title">${string('labelGiftVip')}</h2>
      <p>${getDisplay(farmer, name)}</p>
      <div class="vipOffers"></div>
      <p class="terms">${string('msgWalletTerms')}</p>
    </div>`;
  showModal(content, { id: 'vipGift' }, (layer) => {
    const redirected = (): void => {
      layer.close();
      card.close();
    };
    void drawVip(partsOf(layer.element, 'vipOffers').vipOffers, redirected, userId);
  });
}
