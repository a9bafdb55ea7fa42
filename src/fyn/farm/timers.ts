import { now } from '../../core/clock.ts';
import type { Milliseconds } from '../api/records.ts';
import { showTutorial } from '../doors.ts';
import { type Farm, refreshPlot } from '../models/account.ts';
import type { PlotKey } from '../models/gameEvents.ts';
import { getCurrentToxicity, type Plot } from '../models/plots.ts';
import { readableSeconds } from '../ui/words/durations.ts';
import { shownTime } from './tile.html.ts';

/** Milliseconds between the first two requests for the same plot. The delay doubles with each further request. */
const FIRST_DELAY = 2000;

interface Shown {
  farm: Farm | undefined;
  isOwn: boolean;
  elementOf(plot: PlotKey): Element | null;
}

/** Counts down on each plot until it needs attention, then asks the server for its new state. */
export class Timers {
  private readonly asked = new Map<string, { delay: Milliseconds; next: Milliseconds }>();

  private readonly view: Shown;

  constructor(view: Shown) {
    this.view = view;
  }

  tick(): void {
    const { farm, isOwn } = this.view;
    if (!farm) return;
    for (const plot of [...Object.values(farm.sectors), ...Object.values(farm.freeholds)]) {
      const due = shownTime(plot) ? this.countDown(plot) : isOwn && isSafeAgain(plot);
      if (due) this.ask(plot);
      else this.asked.delete(keyOf(plot));
    }
  }

  /** Updates the timer of a plot. Returns whether its time is up. */
  private countDown(plot: Plot): boolean {
    const left = Math.ceil(((plot.timeRemainTillAction?.endsAt ?? 0) - now()) / 1000);
    const timer = this.view.elementOf(plot)?.querySelector('.timer');
    const text = left > 0 ? readableSeconds(left, { trim: true }) : '';
    // Setting the same text again would cause a repaint.
    if (timer && timer.textContent !== text) timer.textContent = text;
    return left <= 0;
  }

  private ask(plot: Plot): void {
    const { delay = FIRST_DELAY, next = 0 } = this.asked.get(keyOf(plot)) ?? {};
    if (now() < next) return;
    this.asked.set(keyOf(plot), { delay: delay * 2, next: now() + delay });
    refreshPlot(plot, showTutorial);
  }
}

const keyOf = ({ plotType, s_crd }: Plot): string => `${plotType} ${s_crd}`;

/**
 * True if a contestant's toxicity has dropped below the threshold, but the plot still has the old state from the
 * server.
 */
function isSafeAgain(plot: Plot): boolean {
  const { type, itemId, occupant, actions, details } = plot;
  const { burstProb, toxicityThreshold = 0 } = details;
  const lives = type === 'contestPlot' && itemId && !occupant.burstReason && !actions.harvest;
  const isKnown = !burstProb && occupant.status === 'safe';
  return Boolean(lives) && !isKnown && getCurrentToxicity(plot) < toxicityThreshold;
}
