import type { Assets } from '../kp/pictures.ts';

/** Keys separated by spaces, or a pattern for keys. */
type Rule = string | RegExp;

/** Pictures that are loaded when a screen first needs their group. */
export const GROUPS: Record<string, Rule[]> = {
  // The pictures that are visible first. The other parts of the spin machine load as they are drawn.
  spin: ['dovBG dovSilo dovHay invDaily'],
  spinParts: [
    `shine pin invEmail invFB tug invSuper puff invite water dovNext nums meters dovSilo2 meterFills loots loots2
    sscount sspin reels arms knobs`,
  ],
  mascot: ['dov1 dov2 newBG cow chicks lamb'],
  // No screen waits for these four groups: they load in parallel with its first requests.
  fish: ['fish_bg'],
  leader: [/^LeaderIcon_/, 'grip'],
  auction: ['retina_wood auctioneer'],
  signIn: ['splash'],
  wallet: ['credits_handful credits_bag credits_chest'],
  monthlyMystery: ['lootbox_0 lootbox_1 lootbox_2'],
  // Cards and medals also load as they are drawn.
  derby: ['derby_Background4 derby_wood_bg derby_tier1Icon derby_tier2Icon derby_tier3Icon'],
  derbyParts: [/^derby_/],
  chat: ['icon_writemail Outbid50 CashDeposited50 AuctionClosed50'],
  nav: [
    'teamfinder_icon online hof pedia_500 MH_logo MH_promo FYNTailrally settings_50 exit_50 derby_menu_icon',
  ],
  plotAction: [/action_/],
  tutorialMe: ['mike_melons'],
  outdoors: ['butterfly countryside', /^(onPond|outdoors)/],
  vipTheme_preview: [/vipThemes.*farmSignSquare/],
};

/**
 * Pictures that no screen uses any more. They are in no other group, and stay because the server can name any picture
 * by its key. It then loads when it is displayed.
 */
export const UNDRAWN: Rule[] = [
  /^dialog_(?!badge)/,
  /^(arrowLeft|arrowRight|zedoBackground|zedoBgNoSide|zedoLevels_2|zedoLevelSingle)(_|$)/,
  /^(wooden_sign_tall|woodBtnBg|tile_wave|tile_wave_trim)(_|$)/,
  /^(fish_button|swapIcon|breederheart3?$|wandLevel[23]|dot[13GP]|selection_glow|post_|icon_covid)/,
  /^derby_(Background3|bg|cardback|wormbar|finalStanding_(goldenplaque|medals|\w+_button))/,
  `globe_icon_brown globe_icon icon_online icon_offline viewHeart x_blue hand merch mewheist_sheetbox
    mewheist_nalasheet mewheist_playButton mewheist_purrfessor mewheist_bg mewheist_fynbg mewheist_MewheistLogo
    mewheist_fynLogo mewheist_bannerEs mewheist_bannerEn email_icon_new icon_faces iconSearch invToggle invRadio
    bubbleCorner bubbleTop bubbleBottom bubbleLeft bubbleRight downArrow leftArrowG hammer_auctionable_50
    AuctionEndingSoon50 BidIncreased50 InsufficientFunds50 TimeAdded50 TopBidder50 sparkles_300 icon_creditPromos
    icon_giftingFeeDiscount icon_mysteryGiftHarvest icon_requestItems icon_requiredItems icon_silver
    icon_vipHeirloomHarvest iconfwb FWB_BabyMechPig bubbleDialogue bubbleTail2 chat_icon cowExclamation crayonLine
    emotesBasic englishPaper expandZedo farmFriends frenzy friends_icon goToFarm green_checkmark grumpyCow header_m
    header_s item_missing leaderboardCheck leaderIcon linedpaper dovSpinNow no_avatar oak arrowCross pin_left
    pin_right plantedBy postwithStand talkingbubble_tail timeMachineBg treehouseResting triangle_down_16_brown
    workshop_premium_bg VS_stars blueAndRed`,
];

/** Pictures of the sign-in and the farm, and those that any screen may need at any time. */
const FIRST: Rule[] = [
  /^(back|_back|button|_button|grass|_grass)/,
  `greenBg splash splashDov bubble bubbleTail rightArrow rightArrowG iconFB iconZelv iconEmail iconTW
  wave tileModal xclose ajaxLoader transparent white profile close emote info invite`,
  `icon_barnbucks icon_credits icon_crop_coin icon_fwb1 icon_fwbx megaphone email_icon farmSignSquare
  fenceTile tile tile_grass plotRent1 farm_50 zedo_50 friends_50 store_50 team_50 wallet_50`,
  /^status_[a-z]+$/,
];

/** Splits the pictures for the startup: those that the first screen waits for, and those that load afterwards. */
export function splitStartupPictures(
  manifest: Assets,
  theme: string | undefined,
): [first: Assets, later: Assets] {
  const plain = pick(manifest, FIRST);
  const themed = theme ? Object.keys(plain).map((key) => `${key}_${theme}`) : [];
  const first = { ...plain, ...pick(manifest, [themed.join(' ')]) };
  return [first, withoutGroups(manifest, new Map([['first', first]]))];
}

/** Returns the deferred groups of a manifest. Each theme of the farm is a separate group. */
export function groupsOf(manifest: Assets): Map<string, Assets> {
  const undrawn = new Map([['toBeRemoved', pick(manifest, UNDRAWN)]]);
  const drawn = withoutGroups(manifest, undrawn);
  const groups = new Map(Object.entries(GROUPS).map(([name, rules]) => [name, pick(drawn, rules)]));
  for (const key of Object.keys(groups.get('vipTheme_preview') ?? {})) {
    const theme = key.split('_')[1] ?? '';
    groups.set(`vipTheme_${theme}`, pick(manifest, [new RegExp(`vipThemes.*${theme}`)]));
  }
  return new Map([...groups, ...undrawn]);
}

/** Returns the pictures that are in none of the groups. */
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
