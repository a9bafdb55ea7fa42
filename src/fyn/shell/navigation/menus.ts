/*
 * Decides which entries the menu bar and the menu offer, as plain data that the templates draw and
 * the navigation opens. Both lists are built anew at each call from CONFIG and GC, so they follow
 * settings that change after loading. A portal, recognised by CONFIG.me, gets a different
 * selection from the game on its own.
 */
import { GC } from '../../../core/gc.ts';
import type { TextKey } from '../../../core/strings.ts';
import { CONFIG } from '../../config.ts';

export interface MenuEntry {
  /**
   * Identifies the entry within its list: it becomes the button's data-id, through which the tap
   * handler finds the entry again, so it must be unique there. Some ids also select a handler in
   * the navigation.
   */
  id: string;
  label: TextKey;
  /** The key of its picture. */
  image: string;
  /** A part of the game's address, or the URL of an outside entry. Entries without one are identified by their id. */
  href?: string;
  /**
   * Set for links to other sites. They open outside the game, and the iPhone app leaves them out.
   */
  outside?: boolean;
}

/** The buttons of the menu bar. The template adds one more, which opens the menu. */
export function mainMenuOptions(): MenuEntry[] {
  // In a portal, mail takes the place of the team button, because the upper bar has no mail button
  // there.
  const inPortal = Boolean(CONFIG.me);
  return [
    { id: 'myfarm', label: 'labelMyFarm', image: 'farm_50', href: '#/' },
    { id: 'zedo', label: 'labelMyZedo', image: 'zedo_50', href: '#/zedo' },
    { id: 'friends', label: 'labelFriends', image: 'friends_50', href: '#/friends' },
    { id: 'store', label: 'labelStore', image: 'store_50', href: '#/store' },
    inPortal
      ? { id: 'mail', label: 'labelMail', image: 'email_icon', href: '#/mail' }
      : { id: 'team', label: 'labelTeam', image: 'team_50', href: '#/team' },
    ...(GC.disableBilling ? [] : [{ id: 'wallet', label: 'labelWallet', image: 'wallet_50' } as const]),
  ];
}

/** The entries of the menu. */
export function configMenuOptions(): MenuEntry[] {
  // A missing address simply drops its entry, as outside() then returns an empty list to spread.
  // The auction works the other way round: only the number 0 hides it, and an undefined CONFIG.ah
  // keeps it.
  const { carrierSubscription, mhUrl, mhPromoUrl } = CONFIG;
  const everywhere: MenuEntry[] = [
    { id: 'custom', label: 'labelCustomCloner', image: 'monthlyMystery_200' },
    { id: 'teamfinder', label: 'labelTeamFinder', image: 'teamfinder_icon', href: '#/teamfinder' },
    { id: 'online', label: 'labelOnlineNow', image: 'online' },
    { id: 'forum', label: 'labelForum', image: 'forums_50', href: '#/forum' },
    { id: 'leaderBoard', label: 'labelLeaderBoard', image: 'leaders_50', href: '#/leaderboard' },
    { id: 'halloffame', label: 'labelHallOfFame', image: 'hof', href: '#/halloffame' },
    ...(CONFIG.ah === 0 ? [] : [AUCTION]),
    { id: 'spin', label: 'labelSpin', image: 'dovSpin', href: '#/spin' },
  ];
  const inPortal: MenuEntry[] = [
    { id: 'bling', label: 'labelMyBlings', image: 'blingBox', href: '#/blings' },
    ...outside('carrierSubscription', 'labelManageSubscription', 'icon_credits', carrierSubscription),
  ];
  const onItsOwn: MenuEntry[] = [
    { id: 'derby', label: 'titleDerby', image: 'derby_menu_icon', href: '#/derby' },
    { id: 'workshop', label: 'labelWorkshop', image: 'workshop_50', href: '#/workshop' },
    { id: 'calendar', label: 'labelCalendar', image: 'calendar_200', href: '#/calendar' },
    { id: 'pedia', label: 'labelPedia', image: 'pedia_500' },
    ...outside('mh', 'labelMewheist', 'MH_logo', mhUrl),
    ...outside('mh_promo', 'labelMewheistPromo', 'MH_promo', mhPromoUrl),
    { id: 'mhmarathon', label: 'labelMewheistMarathon', image: 'FYNTailrally', href: '#/mhmarathon' },
    { id: 'tradingPost', label: 'titleTradingPost', image: 'tradingPost_80', href: '#/trade' },
    { id: 'newsletter', label: 'titleNewsLetter', image: 'newsletter_200', href: '#/newsletter' },
    { id: 'profiles', label: 'labelSettings', image: 'settings_50', href: '#/profiles' },
    { id: 'logout', label: 'labelLogout', image: 'exit_50', href: '#/logout' },
  ];
  const all = [...everywhere, ...(CONFIG.me ? inPortal : onItsOwn)];
  const inAppleApp = GC.apple && GC.native.ready;
  // The marathon is named by its id because its address lies within the game, so the outside flag
  // does not catch it. With mhUrl set, for example, 'mh' is removed by the flag and 'mhmarathon'
  // by its id, while 'auction' stays.
  return inAppleApp ? all.filter(({ id, outside }) => !outside && id !== 'mhmarathon') : all;
}

const AUCTION: MenuEntry = {
  id: 'auction',
  label: 'labelAuctionHouse',
  image: 'auction_50',
  href: '#/auctions',
};

/** Returns an entry that links to another site, if the operator has configured one. */
const outside = (id: string, label: TextKey, image: string, href?: string): MenuEntry[] =>
  href ? [{ id, label, image, href, outside: true }] : [];
