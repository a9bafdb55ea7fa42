import { now } from '../../core/clock.ts';
import type { Milliseconds } from '../api/records.ts';
import { showTutorial } from '../doors.ts';
import { type Farm, refreshPlot } from '../models/account.ts';
import type { PlotKey } from '../models/news.ts';
import { getCurrentToxicity, type Plot } from '../models/plots.ts';
import { readableSeconds } from '../ui/words/durations.ts';
import { shownTime } from './tile.html.ts';

/** After a question, the next one about the same plot waits for so long, and then twice as long each time. */
const PATIENCE = 2000;

interface Shown {
  farm: Farm | undefined;
  isOwn: boolean;
  elementOf(plot: PlotKey): Element | null;
}

/** Counts down on each plot until it needs somebody, and then asks the service how it is now. */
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

  /** Tells whether the time is up. */
  private countDown(plot: Plot): boolean {
    const left = Math.ceil(((plot.timeRemainTillAction?.endsAt ?? 0) - now()) / 1000);
    const timer = this.view.elementOf(plot)?.querySelector('.timer');
    const text = left > 0 ? readableSeconds(left, { trim: true }) : '';
    // The same text again would be drawn again.
    if (timer && timer.textContent !== text) timer.textContent = text;
    return left <= 0;
  }

  private ask(plot: Plot): void {
    const { delay = PATIENCE, next = 0 } = this.asked.get(keyOf(plot)) ?? {};
    if (now() < next) return;
    this.asked.set(keyOf(plot), { delay: delay * 2, next: now() + delay });
    refreshPlot(plot, showTutorial);
  }
}

const keyOf = ({ plotType, s_crd }: Plot): string => `${plotType} ${s_crd}`;

/** The poison in a contestant has become harmless, but the service has not yet said so. */
function isSafeAgain(plot: Plot): boolean {
  const { type, itemId, occupant, actions, details } = plot;
  const { burstProb, toxicityThreshold = 0 } = details;
  const lives = type === 'contestPlot' && itemId && !occupant.burstReason && !actions.harvest;
  const isKnown = !burstProb && occupant.status === 'safe';
  return Boolean(lives) && !isKnown && getCurrentToxicity(plot) < toxicityThreshold;
}
