/*
 * Chooses the tutorial step to show by looking at the page, the player's belongings and the steps
 * already done. `find` selects one finder, first by open panels and dialogs and then by the
 * address of the page. That finder lists pairs of a condition and a step, in order of priority,
 * for `firstDue`. No progress is stored here: it comes in through `done`, so the result can change
 * whenever the screen does.
 */
import { string } from '../../core/strings.ts';
import { theUser } from '../../vod/users.ts';
import { hasDialog } from '../../widgets/layerStack.ts';
import { CONFIG } from '../config.ts';
import { LANDMARKS } from '../landmarks.ts';
import type { Plot } from '../models/plots.ts';
import {
  button,
  firstDue,
  hasAddressBook,
  hasFriends,
  INVITE,
  inMenu,
  isChoosing,
  isEmptyField,
  isHome,
  item,
  MAIN,
  onPage,
  onPlot,
  openPlot,
  POTATO,
  plots,
  stackOf,
} from './conditions.ts';
import { type Done, type DueStep, type Finder, STEPS, type Step, type Tour } from './steps.ts';

/** Finds the next step of the tutorial from what is on the screen. Each finder returns the first step that is due. */

const crop = () => stackOf('Potato', 'SenorPotato');

/** True after the first sale, or if the player has no crop that could be sold. */
const hasSold = (done: Done): boolean =>
  done('SellZedo2') || !(crop() || plots().some(({ itemId }) => itemId === POTATO));

/**
 * The plot must take input, be waiting for food, and the player must own something to feed it.
 * Missing `inputItems` count as nothing to feed.
 */
const isHungry = ({ actions, status, inputItems }: Plot): boolean =>
  Boolean(actions.input && status === 'food' && inputItems?.inventory.length);

/**
 * The order is the priority. A player who still has potatoes to grow or sell is not welcomed until
 * the first sale; one without any gets `Welcome` at once, since `hasSold` is then true.
 */
const farm: Finder = (done) =>
  firstDue(done, [
    [hasSold(done), { step: 'Welcome', anchor: MAIN }],
    [true, onPlot('Water', ({ actions }) => actions.water)],
    [true, onPlot('Harvest', ({ actions }) => actions.harvest)],
    [true, onPlot('Debug', ({ actions }) => actions.killsBugs)],
    [true, onPlot('FeedZedo', isHungry)],
    [hasSold(done), onPlot('GoToEmptyPlot', isEmptyField)],
    [done('Welcome'), onPlot('FriendPlot', ({ type, itemId }) => type === 'friendBasic' && !itemId)],
  ]);

/**
 * The steps follow the actions that the open plot offers, so a plot that can be harvested comes
 * before one that needs input.
 */
const plot: Finder = (done) => {
  const actions = openPlot()?.actions;
  if (!actions) return undefined;
  return firstDue(done, [
    [actions.harvest, button('Harvest2', 'actionHarvest')],
    [actions.input, button('FeedZedo2', 'actionInput')],
    [actions.plant?.store, button('BuyAndUseBasic', 'actionBuyAndUseItem')],
    [actions.help && hasFriends(), button('AskForHelp', 'actionAskForHelp')],
    [actions.fertilize && stackOf('Fertilizer'), button('Fertilize', 'actionFertilize')],
  ]);
};

const picker: Finder = (done) => {
  // The plot stays open below the chooser, and its actions tell what the player is choosing for.
  const actions = openPlot()?.actions;
  if (!actions) return undefined;
  const any = '.modal-container .storeButton';
  return firstDue(done, [
    [actions.input, { step: 'FeedZedo3', anchor: any, clickThrough: true }],
    [actions.plant?.store, { ...item('BuyAndUseBasic2', POTATO, '.modal-container'), clickThrough: true }],
    [actions.fertilize && stackOf('Fertilizer'), { step: 'Fertilize2', anchor: any, clickThrough: true }],
  ]);
};

const barn: Finder = (done) => {
  // Stricter than `hasSold`: a player who has sold nothing and has no crop gets no step here.
  const sold = done('SellZedo2');
  return firstDue(done, [
    [sold, inMenu('BackToFarm', 'myfarm')],
    [!sold && crop(), item('SellZedo', crop()?.itemId)],
  ]);
};

const stack: Finder = (done) => firstDue(done, [[true, button('SellZedo2', 'sellItem')]]);

const menu: Finder = (done) =>
  firstDue(done, [
    [done('BuyAndUseBasic2'), { step: 'ShowOnlineUsers', anchor: '#menuBar .more' }],
    [crop(), inMenu('GoToZedo', 'zedo')],
  ]);

/**
 * Continues chains begun elsewhere: the online list after `ShowOnlineUsers`, the spin after a
 * player was chosen from that list, and the calendar after the spin.
 */
const board: Finder = (done) => {
  const entry = (step: Step, id: string): DueStep => ({ step, anchor: `#menu [data-id="${id}"]` });
  return firstDue(done, [
    [done('ShowOnlineUsers'), entry('ShowOnlineUsers2', 'online')],
    [done('ShowOnlineUsers3'), entry('Spin', 'spin')],
    [done('Spin'), entry('Stamp', 'calendar')],
  ]);
};

/** The list also contains the player, who may be the only one online. */
const online: Finder = (done) => {
  const anyone = '#onlineFarmers [data-userid]';
  const other = `${anyone}:not([data-userid="${theUser.userId}"])`;
  // Prefers another player, but falls back to the player's own row so that the step still has
  // something to point at.
  const anchor = document.querySelector(other) ? other : anyone;
  return firstDue(done, [
    [done('ShowOnlineUsers2'), { step: 'ShowOnlineUsers3', anchor, clickThrough: true, calm: true }],
  ]);
};

const card: Finder = (done) =>
  firstDue(done, [
    [
      done('ShowOnlineUsers3'),
      { step: 'ShowOnlineUsers4', anchor: `#${LANDMARKS.playerCard} [data-id="addFriend"]` },
    ],
  ]);

const friends: Finder = (done) =>
  firstDue(done, [[true, { step: 'VisitFriend', anchor: '.playerRow', clickThrough: true }]]);

/** On another player's farm. */
const abroad: Finder = (done) =>
  firstDue(done, [
    [done('ShowOnlineUsers4'), { step: 'Comment', anchor: `#${LANDMARKS.farmSign}` }],
    [done('ShowOnlineUsers4'), INVITE],
  ]);

const levelUp: Finder = (done) =>
  firstDue(done, [[true, { step: 'LevelUp', anchor: '#levelUp', calm: true, clickThrough: true }]]);

/** False while a spin is available, so that the player is not led away from it. */
const hasSpun = (): boolean => {
  const counter = onPage('.counter');
  // Compares with the translated caption, so the counter must be drawn with the same key,
  // `labelNow`. Without a counter on the page the result is false as well.
  return Boolean(counter && counter.textContent !== string('labelNow'));
};

/** Introduces the neighbour, a second guide: on the neighbour's farm, or after the player has asked for help. */
const GUIDE: DueStep = { step: 'VorevIntro', anchor: MAIN, calm: true };

/** Panels and dialogs take precedence over the screen below them. */
function find(done: Done): DueStep | undefined {
  const { hash } = location;
  const home = isHome();
  const layers: [selector: string, finder: Finder][] = [
    [`#${LANDMARKS.landDialog}`, () => undefined],
    // The card opens above the list of online players, so it comes first.
    [`#${LANDMARKS.playerCard}`, card],
    ['#onlineFarmers', online],
    ['#menu', board],
    ['#levelUp', levelUp],
  ];
  const open = layers.find(([selector]) => onPage(selector));
  // The topmost open layer decides alone. If its finder has no step, the page below is not tried.
  if (open) return open[1](done);
  // This check and the one for the barn must come before the general `hasDialog()` below, which
  // would otherwise suppress the steps inside their dialogs.
  if (home && openPlot()) return isChoosing() ? picker(done) : plot(done);
  if (hash === '#/zedo') return hasDialog() ? stack(done) : barn(done);
  if (hasDialog()) return undefined;
  // Each finder is asked only if the one before it has no step, so work on the farm comes before a
  // trip to the menu.
  if (home) return firstDue(done, [[hasAddressBook(), INVITE]]) ?? farm(done) ?? menu(done);
  // Must precede the general test for `#/user/`, which matches this address too and would treat
  // the neighbour like any other player.
  if (hash === `#/user/${CONFIG.catId}`) return firstDue(done, [[true, GUIDE]]);
  if (hash === '#/friends') return friends(done);
  if (hash === '#/spin') return hasSpun() ? menu(done) : undefined;
  return hash.startsWith('#/user/') ? abroad(done) : undefined;
}

/**
 * `AskForHelp` is a step on the player's own farm, where `find` does not choose `GUIDE`; the entry
 * in `next` links the two.
 */
export const classic: Tour = {
  steps: STEPS,
  next: { AskForHelp: GUIDE },
  find,
  askEmailAfter: 'ShowOnlineUsers2',
};
