import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import { CONFIG } from '../config.ts';
import { BUILDINGS, LANDMARKS, plotId } from '../landmarks.ts';
import { theAccount } from '../models/account.ts';
import { theInventory } from '../models/inventory.ts';
import type { Plot } from '../models/plots.ts';
import type { Offer, Step } from './steps.ts';

/** Which step is due, by what the player sees. Each finder names the first whose time has come. */

export type Done = (step: Step) => boolean;
type Finder = (done: Done) => Offer | undefined;

/** The potato is what newcomers plant first. */
const POTATO = 47;
const CROPS = ['Potato', 'SenorPotato'];

const onPage = (selector: string): HTMLElement | undefined => {
  const element = document.querySelector<HTMLElement>(selector);
  return element?.checkVisibility() ? element : undefined;
};

const plots = (): Plot[] => Object.values(theAccount.mine()?.sectors ?? {});
const stackOf = (key: string) =>
  theInventory.mine()?.stacks.find(({ itemStringKey }) => itemStringKey === key);
const crop = () => CROPS.map(stackOf).find(Boolean);

/** The first that is not done, whose condition holds, and whose place is on the page. */
function first(done: Done, offers: [when: unknown, offer: Offer | undefined][]): Offer | undefined {
  return offers.find(([when, offer]) => when && offer && !done(offer.step) && onPage(offer.anchor))?.[1];
}

function onPlot(step: Step, test: (plot: Plot) => unknown): Offer | undefined {
  const plot = plots().find(test);
  return plot && { step, anchor: `#${CSS.escape(plotId(plot.s_crd))}` };
}

const farm: Finder = (done) =>
  first(done, [
    [done('SellZedo2'), { step: 'Welcome', anchor: `#${LANDMARKS.main}` }],
    [true, onPlot('Water', ({ actions }) => actions.water)],
    [true, onPlot('Harvest', ({ actions }) => actions.harvest)],
    [true, onPlot('Debug', ({ actions }) => actions.killsBugs)],
    [true, onPlot('FeedZedo', ({ actions, occupant }) => actions.input && occupant.status === 'needs_food')],
    [done('SellZedo2'), onPlot('GoToEmptyPlot', ({ actions }) => actions.plant?.store)],
    [done('Welcome'), onPlot('FriendPlot', ({ type, itemId }) => type === 'friendBasic' && !itemId)],
  ]);

function openPlot(): Plot | undefined {
  const crd = onPage(`.${LANDMARKS.plotContent}`)?.dataset.crd;
  const isBuilding =
    BUILDINGS.some((_, i) => crd === `0_${i}`) && !onPage(`#${CSS.escape(plotId(crd ?? ''))}`);
  return isBuilding ? undefined : plots().find(({ s_crd }) => s_crd === crd);
}

const plot: Finder = (done) => {
  const actions = openPlot()?.actions;
  if (!actions) return undefined;
  const button = (step: Step, id: string): Offer => ({ step, anchor: `#${id}` });
  return first(done, [
    [actions.harvest, button('Harvest2', 'actionHarvest')],
    [actions.input, button('FeedZedo2', 'actionInput')],
    [actions.plant?.store, button('BuyAndUseBasic', 'actionBuyAndUseItem')],
    [actions.help, button('AskForHelp', 'actionAskForHelp')],
    [actions.fertilize && stackOf('Fertilizer'), button('Fertilize', 'actionFertilize')],
  ]);
};

const picker: Finder = (done) => {
  const actions = openPlot()?.actions;
  if (!actions) return undefined;
  const item = (step: Step, which: string): Offer => ({
    step,
    anchor: `.modal-container .storeButton${which}`,
    clickThrough: true,
  });
  return first(done, [
    [actions.input, item('FeedZedo3', '')],
    [actions.plant?.store, item('BuyAndUseBasic2', `[data-itemid="${POTATO}"]`)],
    [actions.fertilize && stackOf('Fertilizer'), item('Fertilize2', '')],
  ]);
};

const barn: Finder = (done) => {
  const sold = done('SellZedo2');
  const stack = crop();
  return first(done, [
    [sold, { step: 'BackToFarm', anchor: '#menuBar [data-id="myfarm"]' }],
    [!sold && stack, { step: 'SellZedo', anchor: `.storeButton[data-itemid="${stack?.itemId}"]` }],
  ]);
};

const stack: Finder = (done) => first(done, [[true, { step: 'SellZedo2', anchor: '#sellItem' }]]);

const menu: Finder = (done) =>
  first(done, [
    [done('BuyAndUseBasic2'), { step: 'ShowOnlineUsers', anchor: '#menuBar .more' }],
    [crop(), { step: 'GoToZedo', anchor: '#menuBar [data-id="zedo"]' }],
  ]);

const board: Finder = (done) => {
  const entry = (step: Step, id: string): Offer => ({ step, anchor: `#menu [data-id="${id}"]` });
  return first(done, [
    [done('ShowOnlineUsers'), entry('ShowOnlineUsers2', 'online')],
    [done('ShowOnlineUsers3'), entry('Spin', 'spin')],
    [done('Spin'), entry('Stamp', 'calendar')],
  ]);
};

const online: Finder = (done) =>
  first(done, [
    [
      done('ShowOnlineUsers2'),
      { step: 'ShowOnlineUsers3', anchor: '#onlineFarmers [data-userid]', clickThrough: true, calm: true },
    ],
  ]);

const card: Finder = (done) =>
  first(done, [
    [
      done('ShowOnlineUsers3'),
      { step: 'ShowOnlineUsers4', anchor: `#${LANDMARKS.playerCard} [data-id="addFriend"]` },
    ],
  ]);

const friends: Finder = (done) =>
  first(done, [[true, { step: 'VisitFriend', anchor: '.playerRow', clickThrough: true }]]);

/** Only the phone app reads an address book. */
const INVITE: Offer = { step: 'Invite', anchor: `#${LANDMARKS.main}`, calm: true };
const invite: Finder = (done) => first(done, [[GC.native.ready && GC.native.phone, INVITE]]);

/** On somebody else's farm. */
const abroad: Finder = (done) => {
  if (!done('ShowOnlineUsers4')) return undefined;
  return first(done, [[true, { step: 'Comment', anchor: `#${LANDMARKS.farmSign}` }]]) ?? invite(done);
};

const levelUp: Finder = (done) =>
  first(done, [[true, { step: 'LevelUp', anchor: '#levelUp', calm: true, clickThrough: true }]]);

/** Nobody is led away from a spin that waits for them. */
const hasSpun = (): boolean => {
  const counter = onPage('.counter');
  return Boolean(counter && counter.textContent !== string('labelNow'));
};

/** Whose farm it is, the guide says herself. */
export const GUIDE: Offer = { step: 'VorevIntro', anchor: `#${LANDMARKS.main}`, calm: true };

const guide: Finder = (done) => first(done, [[true, GUIDE]]);

const LAYER = '.modal-container, .dialogContainer';

/** What is open over a screen goes before the screen. */
export function findStep(done: Done): Offer | undefined {
  const { hash } = location;
  const home = hash === '#/' || hash === '';
  const layers: [selector: string, finder: Finder][] = [
    [`#${LANDMARKS.landDialog}`, () => undefined],
    ['#onlineFarmers', online],
    [`#${LANDMARKS.playerCard}`, card],
    ['#menu', board],
    ['#levelUp', levelUp],
  ];
  const open = layers.find(([selector]) => onPage(selector));
  if (open) return open[1](done);
  // Its fading asks again.
  if (home && onPage('#smokey')) return undefined;
  if (home && openPlot()) {
    const above = document.querySelectorAll(LAYER).length > 1;
    return above ? picker(done) : plot(done);
  }
  if (hash === '#/zedo') return onPage(LAYER) ? stack(done) : barn(done);
  if (onPage(LAYER)) return undefined;
  if (home) return invite(done) ?? farm(done) ?? menu(done);
  if (hash === `#/user/${CONFIG.catId}`) return guide(done);
  if (hash === '#/friends') return friends(done);
  if (hash === '#/spin') return hasSpun() ? menu(done) : undefined;
  return hash.startsWith('#/user/') ? abroad(done) : undefined;
}
