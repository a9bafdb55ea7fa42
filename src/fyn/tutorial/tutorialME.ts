import { theUser } from '../../vod/users.ts';
import { hasDialog } from '../../widgets/layerStack.ts';
import { fyn } from '../fyn.ts';
import { buildingId, LANDMARKS } from '../landmarks.ts';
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
import { type Done, type DueStep, type Finder, STEPS_ME, type Step, type Tour } from './steps.ts';

/** The tutorial for players from the games portal: the first sale, a calf, a chick, their feed, and the trophies. */

const BARLEY = 251;
const WHEAT_SEEDS = 255;
const WHEAT = 256;
const CALF = 5670;
const COW = 5671;
const CHICK = 5672;
const CHICKEN = 5673;
const FIELDS_CATEGORY = 640;
const FIRST_TROPHY = 643;
/** Barn bucks. A player with less should not spend them on seeds. */
const SAVINGS = 100;

const crop = () => stackOf('Potato', 'SenorPotato', 'Carrot');
const isRich = (): boolean => (fyn.user.bb ?? 0) > SAVINGS;
const canSow = (): boolean => isRich() && plots().some(({ type }) => type === 'fieldplot');
const grows = (...ids: number[]): boolean => plots().some(({ itemId }) => ids.includes(itemId));
const isGrown = (id: number) => (plot: Plot) =>
  plot.itemId === id && plot.actions.input && plot.occupant.lifetimes;

/**
 * Each of these is also true if the step is impossible because the animal or the money is missing. Otherwise, the later
 * steps would never come.
 */
const hasSold = (done: Done): boolean => done('SellZedo2') || !(crop() || grows(POTATO));
const hasCalf = (done: Done): boolean => done('UseCalf3') || !stackOf(CALF);
const hasFed = (done: Done): boolean => done('FeedCalf3') || !(stackOf(CALF) || grows(CALF, COW));
const knowsFeed = (done: Done): boolean =>
  done('WhatToFeed3') || !(stackOf('BabyBrownChicken') || grows(CHICK, CHICKEN));
const hasBarley = (done: Done): boolean => done('BuyAndUseBarley3') || (knowsFeed(done) && !canSow());
const knowsTrophies = (done: Done): boolean => done('GoToBling');

const large = (step: Step, test: (plot: Plot) => unknown): DueStep | undefined => {
  const offer = onPlot(step, test);
  return offer && { ...offer, grows: true };
};
const wordless = (offer: DueStep | undefined): DueStep | undefined => offer && { ...offer, wordless: true };
const empty = (type: string) => (plot: Plot) => plot.type === type && plot.actions.plant?.store;
const whole = (step: Step, anchor = MAIN): DueStep => ({ step, anchor, calm: true });

const farm: Finder = (done) =>
  firstDue(done, [
    [hasSold(done), { step: 'Welcome', anchor: MAIN }],
    [true, large('Water', ({ actions }) => actions.water)],
    [true, large('Harvest', ({ actions }) => actions.harvest)],
    [true, large('Debug', ({ actions }) => actions.killsBugs)],
    [stackOf(CALF), large('UseCalf1', empty('cattleRanch'))],
    [isRich() && hasCalf(done), large('BuyAndUseWheat1', empty('fieldplot'))],
    [stackOf('Wheat'), large('FeedCalf1', ({ actions, status }) => actions.input && status === 'food')],
    [hasFed(done) && stackOf('BabyBrownChicken'), large('UseChick1', empty('chickenCoop'))],
    [done('UseChick3'), large('WhatToFeed1', ({ type, actions }) => type === 'chickenCoop' && actions.input)],
    [isRich() && knowsFeed(done), wordless(large('BuyAndUseBarley1', empty('fieldplot')))],
    [knowsTrophies(done), large('GoToEmptyPlot', isEmptyField)],
    [
      done('Explore') && !done('AskForHelp') && !plots().some(({ actions }) => actions.water),
      large('FriendPlot', ({ type, itemId }) => type === 'friendBasic' && !itemId),
    ],
    // Players without friends to ask for help meet the neighbour, too: the steps about trophies follow this one.
    [done('Explore') && hasFriends() === false, whole('VorevIntro')],
    [
      done('BuyAndUseWheat3') && stackOf('Fertilizer'),
      // A tap on a dry plot waters it instead.
      large('Fertilize1', ({ type, actions }) => type === 'fieldplot' && actions.fertilize && !actions.water),
    ],
    [done('VorevIntro'), button('GoToBling', buildingId('bling'))],
    [hasBarley(done), { ...whole('Explore'), clickThrough: true }],
  ]);

const plot: Finder = (done) => {
  const open = openPlot();
  if (!open) return firstDue(done, [[true, whole('TreeHouseIntro', '#actionSanctuaryUpgrade')]]);
  const { actions } = open;
  const plants = actions.plant?.store;
  return firstDue(done, [
    [actions.harvest, button('Harvest2', 'actionHarvest')],
    [plants && done('UseCalf1'), button('UseCalf2', 'actionUseZedoItem')],
    [plants && done('BuyAndUseWheat1') && isRich(), button('BuyAndUseWheat2', 'actionBuyAndUseItem')],
    [actions.input && done('FeedCalf1'), wordless(button('FeedCalf2', 'actionInput'))],
    [plants && done('UseChick1'), button('UseChick2', 'actionUseZedoItem')],
    [
      actions.input && open.itemId === CHICK,
      wordless({ step: 'WhatToFeed2', anchor: `.${LANDMARKS.plotContent} .shown` }),
    ],
    [
      plants && done('BuyAndUseBarley1') && isRich(),
      wordless(button('BuyAndUseBarley2', 'actionBuyAndUseItem')),
    ],
    [plants && done('GoToEmptyPlot'), wordless(button('BuyAndUseBasic', 'actionBuyAndUseItem'))],
    [actions.help && hasFriends(), button('AskForHelp', 'actionAskForHelp')],
    [actions.fertilize && stackOf('Fertilizer'), wordless(button('Fertilize2', 'actionFertilize'))],
    [isGrown(COW)(open), button('MoveCowToZedo', 'actionMoveToZedo')],
    [isGrown(CHICKEN)(open), button('MoveChickenToZedo', 'actionMoveToZedo')],
  ]);
};

const picker: Finder = (done) => {
  const actions = openPlot()?.actions;
  if (!actions) return undefined;
  const plants = actions.plant?.store;
  const choice = (step: Step, id: number): DueStep => item(step, id, '.modal-container');
  return firstDue(done, [
    [plants && done('UseCalf2'), choice('UseCalf3', CALF)],
    [plants && done('BuyAndUseWheat2'), choice('BuyAndUseWheat3', WHEAT_SEEDS)],
    [actions.input && done('FeedCalf2'), wordless(choice('FeedCalf3', WHEAT))],
    [plants && done('UseChick2'), choice('UseChick3', CHICK)],
    [plants && done('BuyAndUseBarley2'), wordless(choice('BuyAndUseBarley3', BARLEY))],
    // The hint is about all items, so its "OK" button chooses none of them.
    [plants && done('GoToEmptyPlot'), whole('PressAndHold', '#plantItem')],
    [
      actions.fertilize && stackOf('Fertilizer'),
      { step: 'Fertilize3', anchor: '.modal-container .storeButton' },
    ],
  ]);
};

const barn: Finder = (done) =>
  firstDue(done, [
    [crop(), item('SellZedo', crop()?.itemId)],
    [done('SellZedo2'), inMenu('BackToFarm', 'myfarm')],
    [stackOf('WhiteCow'), wordless(item('SellCow2', stackOf('WhiteCow')?.itemId))],
  ]);

const menu: Finder = (done) =>
  firstDue(done, [
    [crop(), inMenu('GoToZedo', 'zedo')],
    [done('Welcome'), inMenu('VisitVorev', 'friends')],
    [stackOf('WhiteCow'), inMenu('SellCow1', 'zedo')],
    [stackOf('Milk'), inMenu('SellMilk', 'zedo')],
  ]);

const friends: Finder = (done) =>
  firstDue(done, [
    [!done('FindNewFriends'), { step: 'VisitFriend', anchor: '.playerRow', clickThrough: true }],
    [true, { step: 'FindNewFriends', anchor: '[data-id="labelFindNewFrd"]' }],
  ]);

const trophies: Finder = (done) =>
  firstDue(done, [
    [true, whole('BlingsView')],
    [done('BlingsView'), wordless(item('GoToBlingCategory', FIELDS_CATEGORY, '#blingView'))],
    [done('GoToBlingCategory'), wordless(item('GoToTrophy', FIRST_TROPHY, '#blingViewCategory'))],
    [done('GoToTrophy'), whole('ExplainTrophy', '#viewTrophy')],
  ]);

const LAYERS = ['landDialog', 'playerCard'] as const;

function atHome(done: Done): DueStep | undefined {
  if (onPage('#itemInfo')) {
    const tab = { step: 'WhatToFeed3', anchor: '#itemInfo [data-id="Maintenance"]' } as const;
    return firstDue(done, [[done('WhatToFeed2'), wordless(tab)]]);
  }
  if (onPage('#levelUp')) {
    return firstDue(done, [[true, { ...whole('LevelUpME', '#levelUp'), clickThrough: true }]]);
  }
  if (LAYERS.some((name) => onPage(`#${LANDMARKS[name]}`)) || onPage('#onlineFarmers, #menu'))
    return undefined;
  if (onPage(`.${LANDMARKS.plotContent}`)) {
    return isChoosing() ? picker(done) : plot(done);
  }
  if (hasDialog()) return undefined;
  return firstDue(done, [[hasAddressBook(), INVITE]]) ?? farm(done) ?? menu(done);
}

function find(done: Done): DueStep | undefined {
  const { hash } = location;
  if (isHome()) return atHome(done);
  if (hash === '#/workshop') return firstDue(done, [[true, whole('WorkshopIntro')]]);
  if (hash === '#/blings' || hash === `#/blings/${theUser.userId}`) return trophies(done);
  if (hash === '#/zedo') {
    return hasDialog() ? firstDue(done, [[true, button('SellZedo2', 'sellItem')]]) : barn(done);
  }
  return hash === '#/friends' && !hasDialog() ? friends(done) : undefined;
}

export const tutorialME: Tour = {
  steps: STEPS_ME,
  points: true,
  next: { AskForHelp: whole('VorevIntro'), WhatToFeed3: whole('WhatToFeed4', '#itemInfo') },
  find,
  askEmailAfter: 'FindNewFriends',
  /** Until the player has a name, only the part of the farm that they need is visible. */
  isSmall: (done) => !done('Welcome'),
};
