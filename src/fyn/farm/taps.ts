import { string } from '../../core/strings.ts';
import {
  buyMembership,
  buyPlot,
  pickInput,
  rentPlots,
  showAddFriend,
  showPlot,
  showPublicBarn,
} from '../doors.ts';
import type { Building } from '../landmarks.ts';
import { publicStacks } from '../models/account.ts';
import { isFWB } from '../models/membership.ts';
import type { Plot } from '../models/plots.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { whileThere } from '../ui/screen/opening.ts';
import type { FarmView } from './farmView.ts';
import { type ActionButton, getActions, type PlotActions } from './plots/actions/actions.ts';
import { feedAtOnce, sprayAtOnce } from './plots/actions/oneTapActions.ts';
import { OPERATIONS } from './plots/actions/operations.ts';

/** Handles taps and long presses on the farm. */

const actionsOf = (view: FarmView, plot: Plot): PlotActions =>
  getActions(plot, view.farm?.relationship ?? 'stranger');

/** Performs the most urgent action of the plot, or opens its dialog. */
export function tapPlot(view: FarmView, plot: Plot): void {
  if (plot.plotLocked) return unlock(view, plot);
  const { primaryAction } = actionsOf(view, plot);
  if (!primaryAction || view.farm?.relationship === 'stranger') return void showPlot(plot);
  performButton(plot, primaryAction);
}

/** Harvests, sprays, or lets the player choose the feed. */
export function holdPlot(view: FarmView, plot: Plot): void {
  const { secondaryAction } = actionsOf(view, plot);
  if (plot.plotLocked || !secondaryAction) return tapPlot(view, plot);
  if (view.farm?.relationship === 'stranger') return void showAddFriend(view.userId);
  const pick = (): void => void pickInput(plot, secondaryAction);
  if (secondaryAction.btnId === 'actionInput') pick();
  else performButton(plot, secondaryAction, pick);
}

/** Returns the element that shows the progress of a long press; undefined if the plot has no action for it. */
export function heldPart(view: FarmView, plot: Plot): Element | null | undefined {
  if (plot.plotLocked || !actionsOf(view, plot).secondaryAction) return undefined;
  const element = view.elementOf(plot);
  return element?.querySelector('.status') ?? element;
}

export function tapBuilding(view: FarmView, kind: Building): void {
  const plot = view.building(kind);
  if (kind === 'bling') location.hash = view.isOwn ? '#/blings' : `#/blings/${view.userId}`;
  else if (kind === 'zedo') {
    if (view.isOwn) location.hash = '#/zedo';
    else if (view.farm && publicStacks(view.farm).length) {
      showPublicBarn(view.farm, view.profile?.display ?? '');
    }
  } else if (kind === 'farmHand' && !isFWB(view.farm)) buyMembership(view.userId);
  else if (plot) showPlot(plot);
}

function performButton(plot: Plot, button: ActionButton, choose = (): void => void showPlot(plot)): void {
  if (button.btnId === 'actionInput') feedAtOnce(plot, whileThere(choose));
  else if (button.btnId === 'actionKillBugs') sprayAtOnce(plot, whileThere(choose));
  else OPERATIONS[button.btnId]?.(plot);
}

function unlock(view: FarmView, plot: Plot): void {
  const { level, fwb, rent1, bbs } = plot.plotLocked ?? {};
  if (level && view.isOwn) smokeySimple(string('bodyLevelUnlockPlot', level));
  else if (fwb) buyMembership(view.userId);
  else if (rent1) rentPlots(view.userId);
  else if (bbs && view.isOwn) buyPlot(plot);
}
