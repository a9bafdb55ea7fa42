import { now } from '../../../../core/clock.ts';
import { string, type TextKey } from '../../../../core/strings.ts';
import type { Html } from '../../../../platform/markup.ts';
import { getCurrentToxicity, type Plot } from '../../../models/plots.ts';
import { progressBar } from '../../../ui/controls/progressBar.ts';
import { readableSeconds } from '../../../ui/words/durations.ts';

/** Contests for the heaviest animal. Injections make it grow, but it may burst. */

/** Returns when the contest of a plot starts or ends, as a text. */
export function getContestScheduleString({ details: { contest } }: Plot): string {
  const time = now() / 1000;
  const left = (until: number): string => readableSeconds(until - time, { showMinutes: true, trim: true });
  if (contest && time < contest.start) return string('bodyContestWillStart', left(contest.start));
  if (contest && time < contest.end) return string('bodyContestWillEnd', left(contest.end));
  return string('bodyContestEnded');
}

const LEVELS: [most: number, label: TextKey, look: string][] = [
  [15, 'labelContestSafe', 'safe'],
  [25, 'labelContestLow', 'lowRisk'],
  [50, 'labelContestMed', 'medRisk'],
  [Number.POSITIVE_INFINITY, 'labelContestHigh', 'highRisk'],
];

/** Draws the risk that an animal bursts, as a bar with a label. */
export function riskMeter(plot: Plot): Html {
  const toxicity = getCurrentToxicity(plot);
  const { burstProb = 0 } = plot.details;
  const risk = Math.max(toxicity, burstProb);
  const levelOf = (amount: number): (typeof LEVELS)[number] | undefined =>
    LEVELS.find(([most]) => amount <= most);
  const [, level = 'labelContestSafe'] = levelOf(toxicity) ?? [];
  const [, , look = ''] = levelOf(risk) ?? [];
  const label = string(level === 'labelContestSafe' && burstProb ? 'labelContestUnstable' : level);
  return progressBar(risk, label, look);
}
