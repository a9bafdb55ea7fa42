import { serverText, string } from '../../../../core/strings.ts';
import type { FarmAccount } from '../../../api/records.ts';
import type { Plot } from '../../../models/plots.ts';
import { type ActionRow, type ButtonId, HARVESTING, OTHERS, TENDING, type Viewed } from './actionTable.ts';

/** A button of a plot. `btnId` decides what it does, for buttons that use an item together with `action`. */
export interface ActionButton {
  btnId: ButtonId;
  /** Key of the picture. */
  image?: string;
  label: string;
  action?: string;
  itemTypeName?: string;
  /** Value that the server sends with an allowed action, such as the id of a leaderboard. */
  actionParam?: unknown;
}

export interface PlotActions {
  actions: ActionButton[];
  primaryAction?: ActionButton;
  secondaryAction?: ActionButton;
}

/**
 * Actions for a tap and for a long press. If a plot has several, a tap performs the last one, and a long press the
 * first.
 */
const TAPPED = ['actionBuild', 'actionInput', 'actionKillBugs', 'actionTrickOrTreat'];
const HELD = ['actionHarvest', 'actionInput', 'actionKillBugs'];

/** If the first button of a plot is one of these, it is drawn large. */
const MAIN_ACTIONS = [
  ...TAPPED,
  ...HELD,
  'actionHarvestMystery',
  'actionUseZedoItem',
  'actionBuyAndUseItem',
  'actionShowGifts',
  'actionGift',
];
export const isMainAction = ({ btnId }: ActionButton): boolean => MAIN_ACTIONS.includes(btnId);

/** Returns the buttons of a plot, and the actions of a tap and a long press. */
export function getActions(plot: Plot, relationship: FarmAccount['relationship']): PlotActions {
  const viewed = { plot, own: relationship === 'self' };
  const ripe = viewed.own && plot.actions.harvest;
  const actions = [...(ripe ? HARVESTING : TENDING), ...OTHERS].filter((row) => applies(row, viewed));
  const buttons = actions.map((row) => createButton(row, viewed));
  return {
    actions: isPet(plot) ? inPetOrder([...buttons, ...petButtons(plot)]) : buttons,
    primaryAction: buttons.findLast(({ btnId }) => TAPPED.includes(btnId)),
    secondaryAction: buttons.find(({ btnId }) => HELD.includes(btnId)),
  };
}

const applies = ({ when }: ActionRow, viewed: Viewed): boolean =>
  Boolean(typeof when === 'string' ? viewed.plot.actions[when] : when(viewed));

function createButton(
  { btnId, image, label, when, itemTypeName, ...rest }: ActionRow,
  viewed: Viewed,
): ActionButton {
  const read = <T>(value: T | ((viewed: Viewed) => T)): T =>
    value instanceof Function ? value(viewed) : value;
  return {
    ...rest,
    btnId,
    image: read(image),
    label: string(read(label)),
    itemTypeName: read(itemTypeName),
  };
}

/**
 * Returns the button that matches the action of a helper. The names can differ by an "s": `wands` is allowed, "wand" is
 * reported.
 */
export function buttonForAction(plot: Plot, action: string): ActionButton | undefined {
  const row = [...TENDING, ...OTHERS].find(({ when }) => when === action || when === `${action}s`);
  return row && createButton(row, { plot, own: false });
}

/** The first button on an empty plot if the barn has something to plant there. */
export const plantFromBarnButton = (): ActionButton => ({
  btnId: 'actionUseZedoItem',
  image: 'action_zedo',
  label: string('labelUseZedoItem'),
});

const isPet = ({ type, occupant }: Plot): boolean =>
  type === 'freeholdPlot' && occupant.itemType === 'Pandemic';

const PET_IMAGES: Record<string, string> = { pet: 'action_rub', leaders: 'leaders_50' };
const PET_ORDER = ['donate', 'harvest', 'protect', 'test', 'vanity', 'stats', 'leaders', 'loots'];

/** Returns one button for each action that the server allows for a pet. */
function petButtons({ actions }: Plot): ActionButton[] {
  const names = Object.keys(actions).filter((name) => name !== 'harvest' && name !== 'loots');
  return names.map((name) => ({
    btnId: `action_${name}`,
    action: name,
    image: PET_IMAGES[name] ?? `action_${name}`,
    label: serverText(name === 'leaders' ? 'labelLeaderBoard' : `labelAction_${name}`),
    actionParam: actions[name] === 1 ? undefined : actions[name],
  }));
}

const inPetOrder = (buttons: ActionButton[]): ActionButton[] => {
  const place = ({ action }: ActionButton): number => PET_ORDER.indexOf(action ?? '');
  return buttons.toSorted((a, b) => place(a) - place(b));
};
