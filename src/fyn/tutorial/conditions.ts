import { MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { isVisible } from '../../platform/dom.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { theUser } from '../../vod/users.ts';
import { topLayer } from '../../widgets/layerStack.ts';
import { LANDMARKS, plotId } from '../landmarks.ts';
import { theAccount } from '../models/account.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import type { Plot } from '../models/plots.ts';
import type { Done, DueStep, Step } from './steps.ts';

/** What the steps of a tutorial check: the page, the player's farm, and the barn. */

export const MAIN = `#${LANDMARKS.main}`;

export const onPage = (selector: string): HTMLElement | undefined => {
  const element = document.querySelector<HTMLElement>(selector);
  return element && isVisible(element) ? element : undefined;
};

export const isHome = (): boolean => /^(#\/)?$/.test(location.hash);

export const plots = (): Plot[] => Object.values(theAccount.mine()?.sectors ?? {});

/** Returns the first of these items that is in the barn. Items are given by key or id. */
export const stackOf = (...kinds: (string | number)[]): Stack | undefined => {
  const stacks = theInventory.mine()?.stacks ?? [];
  const isOf = (kind: string | number) => (stack: Stack) =>
    [stack.itemStringKey, stack.itemId].includes(kind);
  return kinds.flatMap((kind) => stacks.find(isOf(kind)) ?? [])[0];
};

/** Item id of the first crop that new players plant. */
export const POTATO = 47;

const ORDINARY = ['basic', 'dirtPlot'];
export const isEmptyField = ({ type, actions }: Plot): boolean =>
  Boolean(actions.plant?.store) && ORDINARY.includes(type);

/** Returns the plot whose dialog is open. Buildings are ignored, because their coordinates are separate. */
export function openPlot(): Plot | undefined {
  const { crd, kind } = onPage(`.${LANDMARKS.plotContent}`)?.dataset ?? {};
  return kind === 'sector' ? plots().find(({ s_crd }) => s_crd === crd) : undefined;
}

const PAUSE = MINUTE;
let asked = -PAUSE;

/** Undefined until the list of friends has loaded. It is requested at most once a minute. */
export function hasFriends(): boolean | undefined {
  const { userId } = theUser;
  const time = performance.now();
  if (!theFriends.getFromCache(userId)) {
    if (time - asked < PAUSE) return undefined;
    asked = time;
  }
  let has: boolean | undefined;
  theFriends.get(
    userId,
    (friends) => {
      has = friends.length > 0;
    },
    () => {},
  );
  return has;
}

/** True if another dialog covers the plot's dialog: the player is choosing an item for the plot. */
export const isChoosing = (): boolean => !topLayer()?.querySelector(`.${LANDMARKS.plotContent}`);

/** Returns the first step that is not done yet, whose condition is met, and whose target is visible. */
export function firstDue(
  done: Done,
  offers: [when: unknown, offer: DueStep | undefined][],
): DueStep | undefined {
  return offers.find(([when, offer]) => when && offer && !done(offer.step) && onPage(offer.anchor))?.[1];
}

export function onPlot(step: Step, test: (plot: Plot) => unknown): DueStep | undefined {
  const plot = plots().find(test);
  return plot && { step, anchor: `#${CSS.escape(plotId(plot.s_crd))}` };
}

export const button = (step: Step, id: string): DueStep => ({ step, anchor: `#${id}` });
export const inMenu = (step: Step, id: string): DueStep => ({ step, anchor: `#menuBar [data-id="${id}"]` });
/** An item in a grid. */
export const item = (step: Step, itemId: number | undefined, place = ''): DueStep => ({
  step,
  anchor: `${place} .storeButton[data-itemid="${itemId}"]`,
});

/** Only the phone app can read an address book. */
export const hasAddressBook = (): boolean => Boolean(GC.native.ready && GC.native.phone);
export const INVITE: DueStep = { step: 'Invite', anchor: MAIN, calm: true };
