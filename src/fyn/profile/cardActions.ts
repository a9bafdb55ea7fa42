import type { TextKey } from '../../core/strings.ts';
import type { FarmerProfile, GamesId } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import type { TrophyLevel } from '../ui/players/names.ts';

/** The data on a player's card. Until they have loaded, fields are undefined, and the name is empty. */
export interface Player {
  userId: GamesId;
  isSelf: boolean;
  name: string;
  /** Only set if there are photos to look at. */
  photoId?: string;
  team?: Team;
  online?: boolean;
  farmer?: FarmerProfile;
  /** The viewer's new rating, which may not have been saved yet. */
  rating?: 0 | 1;
  level?: TrophyLevel;
  isFriend?: boolean;
  /** False if the player is already blocked. */
  canBlock?: boolean;
  isFavorite?: boolean;
}

type ActionId =
  | 'visitFarm'
  | 'wishList'
  | 'edit'
  | 'addFriend'
  | 'chat'
  | 'giftVip'
  | 'goToAuctions'
  | 'shareFarmer'
  | 'like'
  | 'dislike';
type OptionId =
  | 'gleave'
  | 'gdisband'
  | 'ginvite'
  | 'guninvite'
  | 'gkick'
  | 'gpromote'
  | 'unFriend'
  | 'fav'
  | 'unFav'
  | 'block'
  | 'unblock'
  | 'report';
export type CardActionId = ActionId | OptionId;

export interface Action {
  id: ActionId;
  label: TextKey;
  icon: string;
  /** For actions that are alternatives: whether this one is chosen. */
  isChosen?: boolean;
}

export interface Option {
  id: OptionId;
  label: TextKey;
}

export interface Menu {
  label: 'btnTeam' | 'btnMore';
  options: Option[];
}

const includeIf = <T>(condition: unknown, ...items: T[]): T[] => (condition ? items : []);

const VISIT: Action = { id: 'visitFarm', label: 'labelVisit', icon: 'home' };
const WISHES: Action = { id: 'wishList', label: 'labelWishList', icon: 'heart' };

/** True until the relationship between the two players has loaded. Until then, buttons may still be inserted. */
export const isRelationUnknown = ({ userId, isSelf, isFriend, canBlock }: Player): boolean =>
  !isSelf && userId !== CONFIG.catId && (isFriend === undefined || canBlock === undefined);

/** Returns the actions that have a button of their own. */
export function actionsOf(player: Player): Action[] {
  const { userId, isSelf, isFriend, canBlock, farmer, rating = farmer?.farmerRating } = player;
  if (userId === CONFIG.catId) return [VISIT];
  if (isSelf) return [VISIT, WISHES, { id: 'edit', label: 'labelEdit', icon: 'pencil' }];
  return [
    VISIT,
    WISHES,
    ...includeIf<Action>(isFriend === false && canBlock, {
      id: 'addFriend',
      label: 'labelAddFriend',
      icon: 'plus',
    }),
    { id: 'chat', label: 'labelChat', icon: 'comment' },
    ...includeIf<Action>(isFriend, { id: 'giftVip', label: 'labelGiftVip', icon: 'paypal' }),
    ...includeIf<Action>(CONFIG.ah !== 0, { id: 'goToAuctions', label: 'labelAuction', icon: 'price-tag' }),
    { id: 'shareFarmer', label: 'labelShare', icon: 'share' },
    // Only friends can rate each other, and they can change their rating.
    ...includeIf<Action>(
      isFriend,
      { id: 'like', label: 'labelLike', icon: 'like', isChosen: rating === 1 },
      { id: 'dislike', label: 'labelDislike', icon: 'dislike', isChosen: rating === 0 },
    ),
  ];
}

/** Returns the actions that are hidden in menus to avoid accidental taps. */
export function menusOf(player: Player): Menu[] {
  if (player.userId === CONFIG.catId) return [];
  const team = teamOptions(player);
  return [
    ...includeIf<Menu>(team.length, { label: 'btnTeam', options: team }),
    ...includeIf<Menu>(!player.isSelf, { label: 'btnMore', options: otherOptions(player) }),
  ];
}

function teamOptions({ userId, isSelf }: Player): Option[] {
  const leads = theGuilds.admin();
  if (isSelf && leads) return [{ id: 'gdisband', label: 'buttonGDisband' }];
  if (isSelf) return includeIf<Option>(theGuilds.member(), { id: 'gleave', label: 'buttonGLeave' });
  if (!leads) return [];
  if (theGuilds.member(userId)) {
    return [
      { id: 'gkick', label: 'buttonGKick' },
      { id: 'gpromote', label: 'buttonGPromote' },
    ];
  }
  if (!theGuilds.invited(userId)) return [{ id: 'ginvite', label: 'buttonGInvite' }];
  return [
    { id: 'ginvite', label: 'buttonGReinvite' },
    { id: 'guninvite', label: 'buttonGUninvite' },
  ];
}

const otherOptions = ({ isFriend, isFavorite, canBlock }: Player): Option[] => [
  ...includeIf<Option>(
    isFriend,
    { id: 'unFriend', label: 'labelUnfriend' },
    isFavorite ? { id: 'unFav', label: 'labelUnFav' } : { id: 'fav', label: 'labelAddFavorite' },
  ),
  ...includeIf<Option>(canBlock === true, {
    id: 'block',
    label: isFriend ? 'labelBlockUnfriend' : 'labelBlock',
  }),
  ...includeIf<Option>(canBlock === false, { id: 'unblock', label: 'labelUnblock' }),
  { id: 'report', label: 'labelReport' },
];
