/*
 * Decides which buttons a plot offers, and with which picture and label, as data rather than as
 * branching code. `getActions` in `actions.ts` takes `HARVESTING` for the viewer's own ripe plot
 * and `TENDING` otherwise, appends `OTHERS`, and keeps the rows whose `when` is truthy. Each kept
 * row then becomes a button, with its function fields called on the same `Viewed`. Row order
 * matters beyond display, because the actions for a tap and a long press are picked by position
 * among the buttons that remain. The small predicates such as `allows`, `kind` and `contestHere`
 * are shared by rows that have to agree with or exclude one another.
 */
import { now } from '../../../../core/clock.ts';
import type { TextKey } from '../../../../core/strings.ts';
import { buildingOn } from '../../../landmarks.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';

/** Buttons of a plot and their conditions, in display order. */

export interface Viewed {
  plot: Plot;
  /** True on the viewer's own farm. */
  own: boolean;
}

/** Identifies what a button does. Pets have more buttons, named after the actions that the server allows. */
export type ButtonId =
  | `action_${string}`
  | 'actionActivateFarmHand'
  | 'actionApplyItem'
  | 'actionAskForHelp'
  | 'actionBuild'
  | 'actionBuyAndUseItem'
  | 'actionChangeFarmHand'
  | 'actionChangeType'
  | 'actionClear'
  | 'actionContestPrizes'
  | 'actionCrowbar'
  | 'actionDetox'
  | 'actionExpedites'
  | 'actionExtendFWB'
  | 'actionExtendRent1'
  | 'actionFertilize'
  | 'actionGift'
  | 'actionGiftFWB'
  | 'actionHarvest'
  | 'actionHarvestMystery'
  | 'actionInject'
  | 'actionInput'
  | 'actionKillBugs'
  | 'actionMoveToZedo'
  | 'actionOpenWorkshop'
  | 'actionQuitContest'
  | 'actionRub'
  | 'actionSanctuaryDeploy'
  | 'actionSanctuaryUpgrade'
  | 'actionSetBling'
  | 'actionSetProfilePic'
  | 'actionShowGifts'
  | 'actionSpy'
  | 'actionSwap'
  | 'actionTrade'
  | 'actionTrickOrTreat'
  | 'actionUnlockBB'
  | 'actionUnlockPremium'
  | 'actionUseZedoItem'
  | 'actionViewLoot'
  | 'actionWand';

/**
 * A string in `when` also makes the row reachable from `buttonForAction`, which compares that
 * string with a helper's action. A row whose `when` is a function is never found there, so turning
 * a string into a function changes more than the condition.
 */
export interface ActionRow {
  /** Name of an action that the server must allow, or another condition. */
  when: string | ((viewed: Viewed) => unknown);
  /**
   * Need not be unique: watering, building, unwrapping and melting share `actionBuild`. The tap
   * and long press lists in `actions.ts` match on this id, so a new id takes part in neither until
   * it is added there.
   */
  btnId: ButtonId;
  image?: string | ((viewed: Viewed) => string);
  label: TextKey | ((viewed: Viewed) => TextKey);
  /** The server's name for the use of an item, sent with the item. */
  action?: string;
  /** Type of the items to choose from, if the occupant does not specify any. */
  itemTypeName?: string | ((viewed: Viewed) => string | undefined);
}

/**
 * Turns the server's values into a strict boolean, so a missing action and a 0 both count as not
 * allowed. With several names, each of them must be allowed.
 */
const allows =
  (...names: string[]) =>
  ({ plot }: Viewed): boolean =>
    names.every((name) => Boolean(plot.actions[name]));
/**
 * An `itemId` of 0 means that nothing stands on the plot.
 */
const occupied = ({ plot }: Viewed): boolean => plot.itemId !== 0;
/**
 * Compares the type of the plot itself, not that of the item on it, which rows read from
 * `occupant.itemType` or `plot.itemType`.
 */
const kind =
  (type: string) =>
  ({ plot }: Viewed): boolean =>
    plot.type === type;
/** For some plots, only the item record tells that the occupant is an animal. */
const animal = ({ plot: { itemId, occupant } }: Viewed): boolean =>
  [occupant.itemType, theItem.known(itemId)?.itemTypeName].some(
    (type) => type === 'livestock' || type === 'babyLivestock',
  );

/** Replaces `TENDING` on the player's own ripe plots. */
export const HARVESTING: ActionRow[] = [
  {
    // The exact opposite of the next row's condition, so a ripe plot gets one harvest button, not
    // two. The ids differ because a long press performs `actionHarvest` but not
    // `actionHarvestMystery`.
    when: ({ plot }) => !plot.actions.mystery,
    btnId: 'actionHarvest',
    image: 'action_harvest',
    label: 'labelHarvest',
    action: 'harvest',
  },
  {
    when: 'mystery',
    btnId: 'actionHarvestMystery',
    image: 'action_harvest',
    label: 'labelHarvest',
    action: 'harvest',
  },
];

/**
 * A tap takes the last suitable button and a long press the first. With `water`, `input` and
 * `killsBugs` allowed, the buttons are Build, Input, KillBugs: a tap kills bugs, and a long press
 * gives input, as `actionBuild` is not a long press action.
 */
export const TENDING: ActionRow[] = [
  { when: 'water', btnId: 'actionBuild', image: 'action_water', label: 'labelWaterCrop' },
  {
    when: 'input',
    btnId: 'actionInput',
    // Depends on what is known of the item at this moment. If neither the occupant nor the item
    // record names an animal type, the general picture and label are used.
    image: (viewed) => (animal(viewed) ? 'action_feed' : 'action_input'),
    label: (viewed) => (animal(viewed) ? 'labelFeed' : 'labelInput'),
    itemTypeName: ({ plot }) => (plot.occupant.itemType === 'TimeMachine' ? 'livestock' : undefined),
  },
  { when: 'build', btnId: 'actionBuild', image: 'status_build', label: 'labelBuildIt' },
  {
    // This row and the next give way to the earlier building steps, so `build`, `unwrap` and
    // `melt` together yield one button. With `build: 1, melt: 1` only the `build` row applies.
    when: ({ plot: { actions } }) => actions.unwrap && !actions.build,
    btnId: 'actionBuild',
    image: 'action_unwrap',
    label: 'labelUnwrap',
  },
  {
    when: ({ plot: { actions } }) => actions.melt && !actions.build && !actions.unwrap,
    btnId: 'actionBuild',
    image: 'action_melt',
    label: 'labelMeltIt',
  },
  {
    when: 'killsBugs',
    btnId: 'actionKillBugs',
    image: 'action_killbug',
    label: 'labelKillBugs',
    action: 'killsBugs',
  },
  {
    when: 'fertilize',
    btnId: 'actionFertilize',
    image: 'action_fertilize',
    label: 'labelFertilize',
    itemTypeName: 'fertilizer',
    action: 'fertilize',
  },
  {
    when: 'expedites',
    btnId: 'actionExpedites',
    image: 'action_usemunchies',
    label: 'labelUseMunchies',
    action: 'expedites',
  },
  {
    when: 'crowbar',
    btnId: 'actionCrowbar',
    image: 'action_crowbar',
    label: 'labelCrowbar',
    action: 'crowbar',
  },
];

/** True for the player's own contest plots. They cannot be planted or show a trophy. */
const contestHere = ({ plot, own }: Viewed): boolean => own && Boolean(plot.details.contest);
/**
 * Returns the raw `store` value, which is enough for a truth test. The bling row negates this same
 * condition, so a plot that can be planted from the store does not offer blings as well.
 */
const planting = (viewed: Viewed): unknown => !contestHere(viewed) && viewed.plot.actions.plant?.store;

/**
 * Without a contest both bounds become 0, and no current time is below 0, so the result is false.
 */
function contestRuns({ plot }: Viewed): boolean {
  const { start = 0, end = 0 } = plot.details.contest ?? {};
  // The bounds are in seconds and the clock in milliseconds. The start is included and the end is
  // not: with start 100 and end 200, 100000 passes and 200000 fails.
  return start * 1000 <= now() && now() < end * 1000;
}

/**
 * These rows follow the harvesting or tending rows, so `actionTrickOrTreat` wins a tap over an
 * earlier `actionInput` or `actionKillBugs`.
 */
export const OTHERS: ActionRow[] = [
  {
    when: 'warpTime',
    btnId: 'actionApplyItem',
    image: 'action_speedup',
    label: 'labelSpeedUp',
    action: 'warpTime',
  },
  {
    when: 'stimulates',
    btnId: 'actionApplyItem',
    image: 'action_stimulate',
    label: 'labelSpeedUp',
    action: 'stimulates',
  },
  { when: 'wands', btnId: 'actionWand', image: 'action_wand', label: 'labelWand', action: 'wands' },
  { when: 'gift', btnId: 'actionGift', image: 'action_gift', label: 'labelGiveGift' },
  {
    when: (viewed) => allows('showGifts')(viewed) && kind('stockingPlot')(viewed),
    btnId: 'actionShowGifts',
    image: 'action_gift',
    label: 'labelShowGift',
  },
  {
    // Shares its button id with the planting row below. They cannot both appear, since `planting`
    // is false wherever `contestHere` is true.
    when: (viewed) => contestHere(viewed) && !occupied(viewed) && contestRuns(viewed),
    btnId: 'actionBuyAndUseItem',
    image: 'action_startcontest',
    label: 'labelStartContest',
  },
  {
    when: planting,
    btnId: 'actionBuyAndUseItem',
    image: 'action_store',
    label: (viewed) => (kind('stockingPlot')(viewed) ? 'labelBuyGiftHolder' : 'labelBuyAndUse'),
  },
  {
    when: (viewed) => allows('blings')(viewed) && !contestHere(viewed) && !planting(viewed),
    btnId: 'actionSetBling',
    image: 'blingBox',
    label: 'labelSetBling',
  },
  { when: 'trade', btnId: 'actionTrade', image: 'action_trade', label: 'labelTrade' },
  {
    when: 'trickOrTreat',
    btnId: 'actionTrickOrTreat',
    image: ({ plot }) => (plot.itemType === 'Christmas' ? 'emo_JingleEmote' : 'action_trickTreat'),
    label: ({ plot }) => (plot.itemType === 'Christmas' ? 'labelCarol' : 'labelTrickOrTreat'),
  },
  {
    when: 'cultivates',
    btnId: 'actionInject',
    image: 'action_inject',
    label: 'labelInject',
    action: 'cultivates',
  },
  {
    when: 'detoxifies',
    btnId: 'actionDetox',
    image: 'action_detox',
    label: 'labelDetoxify',
    action: 'detoxifies',
  },
  { when: 'rub', btnId: 'actionRub', image: 'action_rub', label: 'labelRub' },
  { when: 'spy', btnId: 'actionSpy', image: 'action_spy', label: 'labelSpy' },
  { when: 'quitContest', btnId: 'actionQuitContest', image: 'action_endcontest', label: 'labelQuitContest' },
  {
    when: 'help',
    btnId: 'actionAskForHelp',
    image: 'action_help',
    // Only a missing `treaters` asks for help. A value of 0 or an empty list still invites guests.
    label: ({ plot }) => (plot.details.treaters === undefined ? 'labelAskForHelp' : 'labelInviteGuests'),
  },
  { when: 'move', btnId: 'actionMoveToZedo', image: 'action_zedo', label: 'buttonMoveToZedo' },
  { when: 'loots', btnId: 'actionViewLoot', image: 'action_loot', label: 'labelViewLoot', action: 'loots' },
  { when: 'lands', btnId: 'actionChangeType', image: 'action_changeplot', label: 'labelChangePlotType' },
  { when: 'swap', btnId: 'actionSwap', image: 'action_swap', label: 'labelSwapPlot' },
  { when: 'clear', btnId: 'actionClear', image: 'action_clearplot', label: 'labelClearPlot' },
  { when: 'upgrade', btnId: 'actionSanctuaryUpgrade', image: 'action_upgrade', label: 'labelUpgrade' },
  {
    when: 'cupid',
    btnId: 'actionSanctuaryDeploy',
    image: 'action_input',
    label: 'labelSanctuaryDeploy',
    action: 'cupid',
  },
  { when: 'spin', btnId: 'actionOpenWorkshop', image: 'workshop_50', label: 'labelOpenWorkshop' },
  {
    when: ({ plot, own }) => own && plot.plotLocked?.bbs,
    btnId: 'actionUnlockBB',
    label: 'labelUnlockWithBB',
  },
  {
    // Yields to the row above when a plot has both locks, so `{ bbs: 1, fwb: 1 }` offers only
    // `actionUnlockBB`.
    when: ({ plot, own }) => own && plot.plotLocked?.fwb && !plot.plotLocked.bbs,
    btnId: 'actionUnlockPremium',
    label: 'labelUnlockWithFWB',
  },
  { when: 'rent', btnId: 'actionExtendRent1', image: 'plotRent1', label: 'labelExtendRental' },
  {
    when: (viewed) => isFarmHand(viewed) && viewed.own && allows('activate')(viewed),
    btnId: 'actionActivateFarmHand',
    image: 'action_activatefarmhand',
    label: 'labelActivateFarmhand',
  },
  {
    when: (viewed) => isFarmHand(viewed) && viewed.own && allows('farmhands')(viewed),
    btnId: 'actionChangeFarmHand',
    image: 'action_changefarmhand',
    label: 'labelChangeFarmhand',
  },
  {
    // Needs no permission from the server and does not check for an occupant, so the button is
    // there even when the place is empty.
    when: (viewed) => isFarmHand(viewed) && viewed.own,
    btnId: 'actionExtendFWB',
    image: 'icon_fwbx',
    label: 'buttonExtendFWB',
  },
  {
    when: (viewed) => isFarmHand(viewed) && !viewed.own,
    btnId: 'actionGiftFWB',
    image: 'icon_fwbx',
    label: 'labelGiftFWB',
  },
  {
    when: (viewed) => viewed.own && kind('contestPlot')(viewed) && occupied(viewed),
    btnId: 'actionContestPrizes',
    image: 'action_loot',
    label: 'buttonContestPrizes',
  },
  {
    // Pets stand on a `freeholdPlot`, so this condition leaves them out too.
    when: (viewed) => viewed.own && !kind('freeholdPlot')(viewed) && occupied(viewed),
    btnId: 'actionSetProfilePic',
    image: 'action_setasprofilepicture',
    label: 'labelSetProfilePic',
  },
];

/**
 * Defined after `OTHERS`, which works because the rows call it only when they are evaluated.
 * Passing it directly, as in `when: isFarmHand`, would throw while the module loads.
 */
const isFarmHand = ({ plot }: Viewed): boolean => buildingOn(plot) === 'farmHand';
