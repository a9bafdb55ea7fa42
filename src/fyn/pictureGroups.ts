import type { Assets } from '../kp/pictures.ts';

/** Keys, or what they look like. */
type Rule = string | RegExp;

/** Assets that wait until the first screen asks for their group. */
export const GROUPS: Record<string, Rule[]> = {
  spin: [
    `shine pin invEmail invFB tug invSuper puff invite water invDaily dovBG arms dovSilo dovNext dovHay nums meters
    dovSilo2 meterFills loots knobs loots2 reels sscount sspin`,
  ],
  mascot: ['dov1 dov2 newBG cow chicks lamb'],
  workshop: [
    'dovBG workshop_cards_bronze workshop_cards_gold workshop_premium_bg zedoBackground workshop_timer_bg',
  ],
  stamp: ['dovBG stamped'],
  zedo: [
    'zedoBackground zedoBgNoSide zedoLevelSingle styleZedo item_missing settingToggle barn_lamp barn_straw',
  ],
  fish: [
    `header_m fish_none fish_crown fish_splash fish_rod fish_button_m fish_button_m2 fish_bg fish_button_side
    fish_button_side2 fish_float fish_floatFg fish_floatBg fish_go_s fish_go_m fish__go_s fish__go_m
    derby_fish_small derby_fish_medium`,
  ],
  team: [
    `fish_none fish_medal0 fish_medal1 fish_medal2 fish_crown fish_float splash fish_go_s fish_go_m fish__go_s
    fish__go_m lootbox_1`,
  ],
  store: ['store_stripe'],
  wallet: ['credits_handful credits_bag credits_chest'],
  leader: [/^LeaderIcon_/, 'fish_none leaderboardCheck fish_medal0 fish_medal1 fish_medal2 arrowCross grip'],
  auction: ['retina_wood'],
  setting: ['settingToggle retina_wood'],
  online: [],
  news: ['pin_left pin_right'],
  swap: ['swapIcon swapIconSmall'],
  monthlyMystery: ['lootbox_0 lootbox_1 lootbox_2'],
  derby: [/^derby_/, 'fish_bg'],
  chat: ['icon_writemail Outbid50 CashDeposited50 AuctionClosed50'],
  nav: [
    'teamfinder_icon online hof pedia_500 MH_logo MH_promo FYNTailrally settings_50 exit_50 derby_menu_icon',
  ],
  poll: ['VS_stars blueAndRed'],
  toBeRemoved: [
    `globe_icon_brown globe_icon icon_online icon_offline viewHeart x_blue hand merch mewheist_sheetbox
    mewheist_nalasheet mewheist_playButton mewheist_purrfessor mewheist_fynbg mewheist_MewheistLogo mewheist_fynLogo`,
  ],
  plotAction: [/action_/],
  mewheistAd: ['mewheist_bannerEs mewheist_bannerEn'],
  tutorialMe: ['mike_melons'],
  outdoors: ['butterfly countryside', /^(onPond|outdoors)/],
  vipTheme_preview: [/vipThemes.*farmSignSquare/],
};

/** What the sign-in and the farm show, and what may come up on any screen at any moment. */
const FIRST: Rule[] = [
  /^(back|_back|button|_button|grass|_grass)/,
  `greenBg splash splashDov bubble bubbleTail rightArrow rightArrowG leftArrowG iconFB iconZelv iconEmail iconTW
  wave tileModal xclose ajaxLoader transparent white profile close emote info invite`,
  `icon_barnbucks icon_credits icon_crop_coin icon_fwb1 icon_fwbx megaphone email_icon email_icon_new farmSignSquare
  fenceTile tile tile_grass plotRent1 farm_50 zedo_50 friends_50 store_50 team_50 wallet_50`,
  /^status_[a-z]+$/,
];

/** Parts the pictures of the start: those that the first screen waits for, and those that come while it is looked at. */
export function inTurn(manifest: Assets, theme: string | undefined): [first: Assets, later: Assets] {
  const plain = pick(manifest, FIRST);
  const themed = theme ? Object.keys(plain).map((key) => `${key}_${theme}`) : [];
  const first = { ...plain, ...pick(manifest, [themed.join(' ')]) };
  return [first, withoutGroups(manifest, new Map([['first', first]]))];
}

/** The deferred groups of a manifest. Each theme of the farm is a group of its own. */
export function groupsOf(manifest: Assets): Map<string, Assets> {
  const groups = new Map(Object.entries(GROUPS).map(([name, rules]) => [name, pick(manifest, rules)]));
  for (const key of Object.keys(groups.get('vipTheme_preview') ?? {})) {
    const theme = key.split('_')[1] ?? '';
    groups.set(`vipTheme_${theme}`, pick(manifest, [new RegExp(`vipThemes.*${theme}`)]));
  }
  return groups;
}

/** What is left for the start. */
export function withoutGroups(manifest: Assets, groups: Map<string, Assets>): Assets {
  const waiting = new Set([...groups.values()].flatMap(Object.keys));
  return Object.fromEntries(Object.entries(manifest).filter(([key]) => !waiting.has(key)));
}

function pick(manifest: Assets, rules: Rule[]): Assets {
  const keys = rules.flatMap((rule) =>
    typeof rule === 'string' ? rule.split(/\s+/) : Object.keys(manifest).filter((key) => rule.test(key)),
  );
  return Object.fromEntries(
    keys.flatMap((key) => {
      const file = manifest[key];
      return file ? [[key, file]] : [];
    }),
  );
}
