/*
 * Builds the two lists that lead from picture keys to addresses: shellList for the shell, and
 * gameList for the rest of the game. Some tables name the file for each key, while GAME_KEYS holds
 * keys alone, and gamePath derives folder, file name and type from them. Most of those keys are
 * put together from prefixes and word lists when the module loads, so the helpers and constants
 * must stand above the tables that use them.
 */
import { type Assets, baseList, mapAddresses } from '../kp/pictures.ts';

/** All pictures that the game draws by key. A key can stand for several pictures; screens then select one by index. */

const NT = '/gc/kp/static/nt/images/';
/**
 * The slash at the end is required, because gamePath appends the folder or the file name directly.
 */
const GAME = '/fyn5/img/';

/** Sign-in, dialogs and the first screens. */
const SHELL: Record<string, string> = {
  title: 'header-logo.png',
  greenBg: 'tile-green.jpg',
  splash: 'fyn_bg.jpg',
  splashDov: 'ruvarer_melons.png',
  bubble: 'bubbleDialogue.png',
  bubbleTail: 'bubbleTail.png',
  buttonMid: 'mid.png',
  buttonSide: 'side.png',
  _buttonMid: '_mid.png',
  _buttonSide: '_side.png',
  backM: 'backM.png',
  backL: 'backL.png',
  backR: 'backR.png',
  _backM: '_backM.png',
  _backL: '_backL.png',
  _backR: '_backR.png',
  grassSide: 'grass_side.png',
  grassMid: 'grass_mid.png',
  _grassSide: '_grass_side.png',
  _grassMid: '_grass_mid.png',
  rightArrow: 'arrow-right-white.png',
  rightArrowG: 'arrow-right-green.png',
  leftArrowG: 'arrow-left-green.png',
  iconFB: 'icon-signin-fb.png',
  iconZelv: 'icon-signin-zelv.png',
  iconEmail: 'icon-signin-email.png',
  iconTW: 'icon-signin-tw.png',
  iconinvSms: 'icon-invite-sms.png',
  wave: 'tile-wave.png',
  loading: 'loading.gif',
  tileModal: 'tile-modal.png',
  xclose: 'icon-close.png',
};

/**
 * File names relative to NT, with their endings. The order within an array matters, because it
 * decides which picture an index selects: invToggle has the normal and the pressed picture for
 * selecting all, then the same two for selecting none.
 */
const FRAMEWORK: Assets = {
  icon_farm: 'free.png',
  icon_faces: 'icon-faces.png',
  iconSearch: ['icon-mag.png', 'icon-x.png'],
  cross: 'icon-cross.png',
  invFB: 'icon-invite-fb.png',
  invSms: 'icon-invite-sms.png',
  invEmail: 'icon-invite-email.png',
  invToggle: [
    'btn-select-all.png',
    'btn-select-all-pressed.png',
    'btn-select-none.png',
    'btn-select-none-pressed.png',
  ],
  invRadio: ['radiobtn-unselected.png', 'radiobtn-selected.png'],
  invSuper: 'bg-superspin.jpg',
  invDaily: 'bg-dailyreward.jpg',
  pin: 'pin.png',
  bubbleCorner: 'bubbleCorner.png',
  bubbleTop: 'bubbleTop.png',
  bubbleBottom: 'bubbleBottom.png',
  bubbleLeft: 'bubbleLeft.png',
  bubbleRight: 'bubbleRight.png',
  downArrow: 'arrow-down-tan.png',
  settingToggle: 'setting_toggle.png',
};

/**
 * Names without folder and ending. gameList adds both, so water becomes
 * /gc/kp/static/nt/images/dov/water.png, and a picture of another type can't be listed here. The
 * digits in nums are in ascending order, so that the index equals the digit.
 */
const SPIN: Assets = {
  nums: ['0', '1', '2', '3', '4', '5', '6', '7', '8', '9'],
  dovBG: 'background',
  dovHay: 'bg_hay',
  dovSilo: 'silo_background',
  dovSilo2: 'silo_super',
  meters: ['meter_1', 'meter_2', 'meter_3'],
  bracket: 'meter_bracket',
  arms: ['arm_normal', 'arm_superspin'],
  knobs: ['knob_normal', 'knob_superspin'],
  meterFills: ['meter_fill', 'meter_fill_water'],
  dovNext: 'nextspin_frame',
  reels: ['reel_normal', 'reel_disable', 'reel_superspin', 'reel_superdisable'],
  loots: ['icon_animal', 'icon_misc', 'icon_seeds', 'icon_bbs'],
  loots2: ['icon_animal2', 'icon_misc2', 'icon_seeds2', 'icon_bbs2'],
  invite: ['invite_active', 'invite_pressed'],
  sscount: ['sscounter_active', 'sscounter_inactive'],
  sspin: ['superspin_active', 'superspin_pressed'],
  paybutton: ['paytable_active', 'paytable_pressed'],
  tug: 'tug',
  day: 'day',
  puff: ['puff_1', 'puff_2', 'puff_3'],
  shine: ['shine_1', 'shine_2'],
  water: 'water',
  sparkle: 'sparkle',
};

/** The mascot's speeches. All pictures except the background are sprite strips. */
const MASCOT: Record<string, string> = {
  dov1: 'ruvarer_welcome',
  dov2: 'ruvarer_speech',
  newBG: 'meadow',
  cow: 'cow',
  chicks: 'chicks',
  lamb: 'lamb',
};

/**
 * Without trim, a space or line break at either end of the text would produce an empty word, and
 * thus a useless key. An empty text still gives one empty word.
 */
const words = (text: string): string[] => text.trim().split(/\s+/);
/**
 * Nothing is put between prefix and word, so an underscore must be part of one of them. With the
 * prefix icon, the word _bb gives icon_bb, and fwb gives iconfwb.
 */
const each = (prefix: string, text: string): string[] => words(text).map((word) => prefix + word);

/**
 * A theme name must not contain an underscore. gamePath turns just the first underscore after the
 * prefix into a slash, and groupsOf takes the text between the first two underscores of a key as
 * the theme.
 */
const VIP_THEMES =
  words(`antiValentines autumn beach castle cherry chocolate christmas1 christmas2 clover easter
  halloween1 halloween2 icecream mardiGras peach peony rainbow rose spring`);
/**
 * Themes that get no key for a snowy fence. The spelling must match VIP_THEMES, otherwise vipTheme
 * adds the key after all.
 */
const WITHOUT_SNOW = words('autumn beach cherry icecream peach');

/**
 * Returns four keys for a theme, or three if it has no snowy fence: christmas1 includes
 * vipThemes_christmas1_fenceTileSnow, but peach ends with vipThemes_peach_farmSignSquare. TYPES
 * also uses this function, to mark all pictures of christmas1 as GIF.
 */
const vipTheme = (theme: string): string[] => [
  ...each(`vipThemes_${theme}_`, 'fenceTile farmSignRectangle farmSignSquare'),
  ...(WITHOUT_SNOW.includes(theme) ? [] : [`vipThemes_${theme}_fenceTileSnow`]),
];

/** Keys, and the suffixes of their seasonal variants. */
const SEASONAL: [keys: string, endings: string][] = [
  [
    `arrowLeft arrowRight auction_50 zedoBackground zedoBgNoSide cycle cycle_brown delete_icon tile_wave tile_wave_trim
    tradingPost_80 woodBtnBg workshop_50`,
    'winter',
  ],
  [
    'zedo_50 zedoLevels_2 zedoLevelSingle farm_50 store_50 wooden_sign wooden_sign_tall',
    'fall spring summer winter',
  ],
  ['farmSignSquare', 'spring summer winter'],
  ['outdoorsBelow outdoorsEnd outdoorsLane outdoorsStart', 'fall winter'],
  ['onPond', 'winter'],
  ['friends_50 team_50', 'fall summer'],
  ['tile', 'fall snow winter'],
  ['wave', 'snow winter'],
];

/**
 * Keeps each plain key and adds one key per ending: friends_50 gives friends_50, friends_50_fall
 * and friends_50_summer. splitStartupPictures forms its themed keys in the same way, so the ending
 * must come last, after an underscore. The SVG entry in TYPES filters this list too, and thereby
 * covers the variants of the outdoors pictures.
 */
const seasonal = SEASONAL.flatMap(([keys, endings]) =>
  words(keys).flatMap((key) => [key, ...each(`${key}_`, endings)]),
);

/** The game's own pictures, whose files are named after their keys. */
export const GAME_KEYS: readonly string[] = [
  ...VIP_THEMES.flatMap(vipTheme),
  ...each('derby_action_', 'Block Fish LoseCatch PirateSharkAttack Point Reveal Steal'),
  ...each(
    'derby_card_',
    `Block1 Block2 Block3 Fish1 Fish2 Fish3 Steal1 Steal2 Steal3 Point1 PirateSharkAttack Revealchoose Revealeveryone
    Revealoffender Revealtop`,
  ),
  ...each('derby_cardbg_', 'Fish NaturalDisasters Offense'),
  ...each('derby_fish_', 'big medium random small'),
  ...each(
    'derby_',
    `tier1Icon tier2Icon tier3Icon Background3 Background4 bg cardback crown menu_icon mysterybox_rays powerBar raft
    raft_empty wood_bg woodenBoat wormbar`,
  ),
  ...each(
    'derby_finalStanding_',
    `bronze silver gold goldenplaque goldenplaque2 medals medal_heavycatch medal_heavycatchribbon medal_pirate
    medal_pirateribbon medal_totalweight medal_totalweightribbon title_scroll title_scroll2 next_button close_button`,
  ),
  ...each(
    'dialog_',
    `badge bg_repeat btn_arrow btn_close hl hl_winter hl_winter_2 hm hm_winter hm_winter_2 hr hr_winter hr_winter_2
    st_l st_m st_r sty_l sty_m sty_r tape_l tape_m tape_r`,
  ),
  ...each(
    'fish_',
    `bg button_m button_m2 button_side button_side2 crown float floatBg floatFg go_m go_s _go_m _go_s medal0 medal1
    medal2 none rod splash`,
  ),
  ...each(
    'mewheist_',
    'bannerEn bannerEs bg fynbg fynLogo MewheistLogo nalasheet playButton plot purrfessor sheetbox',
  ),
  ...words('MH_logo MH_promo FYNTailrally'),
  ...each(
    'LeaderIcon_Board',
    `MostHelpful MostHelpful_Bug MostHelpful_Donor MostHelpful_Feed MostHelpful_Water TopAuction TopCatch
    TopContest_Cockerel TopFisher TopGifter TopHarvest_Animals TopHarvest_Overall TopHarvest_Tree TopHarvest_Veggie
    TopHeirloom TopLeech TopLevel TopSecret TopTeam_Farm TopTeam_Fish`,
  ),
  ...each(
    'action_',
    `activatefarmhand zedo build changefarmhand changeplot clearplot crowbar detox donate endcontest facebook feed
    fertilize gift harvest help inject input killbug loot melt protect rub setasprofilepicture speedup spy startcontest
    stats stimulate store swap test trade trickTreat unwrap upgrade usemunchies vanity wand water zedo_fall zedo_spring
    zedo_summer zedo_winter store_fall store_spring store_summer store_winter setasprofilepicture_summer
    setasprofilepicture_winter`,
  ),
  ...each('status_', 'bugs build food ghost harvest input melt off petting trade unwrap water'),
  ...seasonal,
  ...words(
    `crops_40 customs_40 items_40 livestock_40 sales_40 trees_40 exit_50 forums_50 leaders_50 settings_50 stamp_50
    wallet_50 hammer_auctionable_50 hammer_nonauctionable_50 AuctionClosed50 AuctionEndingSoon50 BidIncreased50
    CashDeposited50 InsufficientFunds50 Outbid50 TimeAdded50 TopBidder50 calendar_200 monthlyMystery_200 newsletter_200
    sparkles_300 pedia_500`,
  ),
  ...each(
    'icon',
    `_barnbucks _bb _fynDay _covidBB _covidCC _covidVC _creditPromos _credits _crop_coin _elves _fc _fwb1 _fwbx
    _giftingFeeDiscount _mysteryGiftHarvest _offline _online _requestItems _requiredItems _silver _vc
    _vipHeirloomHarvest _writemail fwb fwbx TP`,
  ),
  ...words(
    `bluebtn_m bluebtn_m2 bluebtn_s bluebtn_s2 breederheart breederheart2 breederheart3 dot1 dot3 dotGrey dotPink
    face_bad face_good face_okay lootbox_0 lootbox_1 lootbox_2 wandLevel1 wandLevel2 wandLevel3 FWB_BabyMechPig
    FWB_extrafriendplanting FWB_group FWB_LandUnlock`,
  ),
  ...words(
    `arrowCross auctioneer badge_fwbx barn_lamp barn_straw bat_sprite blingBox BlockedProfilePic blueAndRed
    bubbleDialogue bubbleTail bubbleTail2 Build burstTrans butterfly chat_icon check cherry close countryside
    cowExclamation cowLove cowWarning crayonLine credits_bag credits_chest credits_handful elves email_icon
    email_icon_new emotesBasic emotesBasic2 englishPaper expandZedo farmFriends fbHelper Feed fenceTile fertilizer
    frenzy friend_plot friends_icon gift_unknown globe_icon globe_icon_brown gotMail goToFarm green_checkmark grip
    grumpyCow hand header_logo header_m header_s hof info info_brown Input item_missing leaderboardCheck leaderIcon
    linedpaper lonelyfarmer mahogany megaphone megaphoneBrown dovSpin dovSpinNow merch mike_melons no_avatar oak
    online oxPlow paypal pin_left pin_right plantedBy plot_rent1 plotRent1 post_board_short post_stand postwithStand
    Rare retina_wood selection_glow selection_glow_gold snow stamped star store_stripe styleZedo swapIcon
    swapIconSmall talkingbubble_tail teamfinder_icon thumbsDown thumbsUp tile_grass tileFenceSnow timeMachineBg
    treehouseResting triangle_down_16_brown turnipLoading tutorial_arrow tutorial_cow tutorial_vorev
    tutorial_ruvarer unknowItem viewHeart VS_stars Water welcome_board_bg witch_sprite workshop_cards_bronze
    workshop_cards_gold workshop_premium_bg workshop_timer_bg write x_blue`,
  ),
];

/** The carousel for new players. */
export const LANDING = {
  sky: 'bg_sky.jpg',
  hill: 'bg_hills.png',
  cloud: 'bg_cloud.png',
  field: 'bg_field.png',
  frame: 'frame.png',
  sh0: 'sh0.jpg',
  sh1: 'sh1.jpg',
  sh2: 'sh2.jpg',
  ch0: 'char0.png',
  ch1: 'char1.png',
  ch2: 'char2.png',
  ribbon: 'ribbon.png',
};

/** Emotes whose URLs are known from the start, but which load only when they are shown. */
export const EMOTES: readonly string[] = ['emo_RollOverEmote', 'emo_JingleEmote'];

/** Prefixes that stand for folders, longest first. */
const FOLDERS = ['vipThemes_', 'derby_finalStanding_', 'derby_', 'dialog_', 'fish_', 'mewheist_'];
/** File types of the pictures that are not PNG. */
const TYPES: Record<string, readonly string[]> = {
  jpg: ['fish_bg', 'dialog_bg_repeat', 'mahogany', 'englishPaper', 'grip', 'oak'],
  gif: ['sparkles_300', 'turnipLoading', ...vipTheme('christmas1'), ...EMOTES],
  svg: ['countryside', ...seasonal.filter((key) => key.startsWith('outdoors'))],
};

/**
 * Derives the address of a picture from its key alone. For example,
 * derby_finalStanding_medal_pirate has the prefix derby_finalStanding_, which becomes the folder
 * derby/finalStanding/. The rest, medal_pirate, keeps its underscore as part of the file name, and
 * the type falls back to PNG. The function doesn't check whether the key is in a list: an unknown
 * key also gets a path.
 */
export function gamePath(key: string): string {
  // The first match wins. If derby_ stood before derby_finalStanding_, the medal would be looked
  // for in the folder derby, under the name finalStanding_medal_pirate. A key such as online
  // matches no prefix, and its file lies directly in GAME.
  const folder = FOLDERS.find((prefix) => key.startsWith(prefix)) ?? '';
  // Only the prefix is cut off, so fish__go_m leaves _go_m, with the underscore that belongs to
  // the file name.
  const file = key.slice(folder.length);
  // Each theme has its own folder. With a string as its pattern, replace changes the first match
  // only: christmas1_fenceTile becomes christmas1/fenceTile.
  const inFolder = folder === 'vipThemes_' ? file.replace('_', '/') : file;
  // The lookup needs the full key including its prefix, because fish_bg is a JPG but derby_bg is
  // not. If no type lists the key, the array is empty and the default applies. If several did, the
  // first in the order of TYPES would win.
  const [type = 'png'] = Object.keys(TYPES).filter((name) => TYPES[name]?.includes(key));
  // Here every underscore of the prefix becomes a slash, including the last one, which separates
  // the folder from the file.
  return `${GAME}${folder.replaceAll('_', '/')}${inFolder}.${type}`;
}

/** Returns the pictures of the shell, including those of the base. */
export function shellList(): Assets {
  // Takes three keys out of the merged list by destructuring. For invite and arrowRight, gameList
  // has its own pictures, from SPIN and from the seasonal keys. The entries of baseList are spread
  // last, so they replace those of SHELL that have the same key.
  const { invite, Xbutton, arrowRight, ...kept } = {
    ...mapAddresses(SHELL, (file) => NT + file),
    ...baseList(),
  };
  return kept;
}

/** Returns all other pictures. If both lists contain a key, this one takes precedence. */
export const gameList = (): Assets => ({
  ...mapAddresses(FRAMEWORK, (file) => NT + file),
  ...mapAddresses({ ...SPIN, ...MASCOT }, (file) => `${NT}dov/${file}.png`),
  ...Object.fromEntries([...GAME_KEYS, ...EMOTES].map((key) => [key, gamePath(key)])),
});
