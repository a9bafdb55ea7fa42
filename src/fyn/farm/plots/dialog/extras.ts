import { now } from '../../../../core/clock.ts';
import { isText, serverText, string, type TextKey } from '../../../../core/strings.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import type { Seconds } from '../../../api/records.ts';
import { buildingOn, LANDMARKS } from '../../../landmarks.ts';
import type { Farm } from '../../../models/account.ts';
import type { Item } from '../../../models/items.ts';
import type { Plot, PlotOccupant } from '../../../models/plots.ts';
import { sGiftProgress } from '../../../models/superGifts.ts';
import { getAssetImage } from '../../../pictures.ts';
import { progressBar } from '../../../ui/controls/progressBar.ts';
import { readableSeconds, timeAgo } from '../../../ui/words/durations.ts';
import { kilograms } from '../../../ui/words/formats.ts';
import { getContestScheduleString, riskMeter } from '../contest/contest.ts';
import type { PlotReferences } from './facts.ts';

/** Details of special plots: farm hand, pet, contest, sanctuary and workshop. */

interface Seen {
  plot: Plot;
  known: PlotReferences;
  farm: Farm;
  own: boolean;
}

const until = (end: Seconds): Seconds => end - Math.trunc(now() / 1000);
const readable = (time: Seconds): string => readableSeconds(time, { showMinutes: true, trim: true });
const line = (text: string | Html): Html => html`<p>${text}</p>`;

export function extraPlotDetails(seen: Seen): Html {
  const { plot, own } = seen;
  const building = buildingOn(plot);
  const parts = [
    own && building === 'farmHand' && farmHand(seen),
    own && plot.occupant.type === 'Pandemic' && pet(seen),
    own && superGift(seen),
    building === 'sanctuary' && line(string('bodySanctuary')),
    plot.type === 'contestPlot' && contest(seen),
    'spin' in plot.actions && workshop(plot),
  ].filter(Boolean);
  return html`${parts}`;
}

const JOBS: Record<string, [count: keyof PlotOccupant, ...labels: TextKey[]]> = {
  maintain: ['numBuilt', 'labelWater', 'labelBuild'],
  bugs: ['numDebug', 'labelKillBugs'],
  harvest: ['numHarvest', 'labelHarvest'],
  fertilize: ['numFertilize', 'labelFertilize'],
  plant: ['numPlant', 'labelPlantCrops'],
};

function farmHand({ plot: { occupant }, known: { item }, farm }: Seen): Html {
  const jobs = Object.entries(item?.jobs ?? {}).flatMap(([name, { delay }]) => {
    const [count, ...labels] = JOBS[name] ?? [];
    if (!count) return [];
    const label = labels.map((key) => string(key)).join(' / ');
    const after = item?.isSuper
      ? ''
      : string('labelFarmHandDelay', delay ? readable(delay) : string('labelTimeM', 0));
    return html`<li><span>${label}</span><b>${Number(occupant[count] ?? 0)}</b><small>${after}</small></li>`;
  });
  return html`
    ${line(shift(occupant, item))}
    <ul class="jobs">${jobs}</ul>
    ${line(string('labelFWBRemaining', readableSeconds(until(farm.fwbExpireTime ?? 0))))}`;
}

function shift({ status, lastActiveTime = 0 }: PlotOccupant, item?: Item): string {
  const { workDuration = 0, restDuration = 0 } = item ?? {};
  const rest = lastActiveTime + workDuration;
  if (status === 'working') return string('labelFarmHandWorking', readable(until(rest)));
  if (status === 'resting') return string('labelFarmHandResting', readable(until(rest + restDuration)));
  return string('labelFarmHandIdle');
}

function pet({ plot: { occupant, details }, known }: Seen): Html {
  const { testTime, phase = 1, protectionItem, immunityExpire } = occupant;
  const phaseKey = `labelPandemicPhase_${phase}`;
  const lasting = (key: 'labelProtectionEndsIn' | 'labelImmunityEndsIn', end = 0): Html | false =>
    until(end) > 0 && line(string(key, readable(until(end))));
  const goals = Object.entries(details.phase?.list ?? {}).map(([what, { value, goal }]) => {
    const image = what === 'all' ? getAssetImage('icon_barnbucks') : known.itemOf(what)?.itemImgUrl;
    return bar(string('labelFundRaised', string('bodyFraction', value, goal)), value, goal, image);
  });
  return html`
    ${phase > 1 && isText(phaseKey) && line(serverText(phaseKey))}
    ${Boolean(testTime) && line(string('labelLastTested', timeAgo((testTime ?? 0) * 1000)))}
    ${lasting('labelProtectionEndsIn', protectionItem?.ex)}
    ${lasting('labelImmunityEndsIn', immunityExpire)}
    ${goals}
    ${Boolean(occupant.dId) && html`<button class="button quiet petNews">${string('titlePetNews')}</button>`}`;
}

const bar = (label: string, done: number, all: number, image?: string): Html =>
  progressBar((100 * done) / (all || 1), html`${image && html`<img src="${image}" alt="">`} ${label}`);

function superGift({ plot: { occupant }, known: { item } }: Seen): Html | false {
  if (!occupant.superGiftCycle) return false;
  const { count, cycle } = sGiftProgress(occupant.superGiftProg ?? 0, item?.superGiftCycle);
  return bar(string('labelSuperGift', count, cycle), count, cycle);
}

function contest({ plot, own }: Seen): Html | false {
  const { occupant, actions, details } = plot;
  const { weight } = occupant;
  const scales = weight !== undefined && line(html`<b class="${LANDMARKS.weight}">${kilograms(weight)}</b>`);
  if (!own) {
    // On a friend's farm, the weight is known only after spying.
    const spies = Boolean(occupant.itemId && actions.spy);
    const left = spies && line(string('bodySpiesRemain', details.numSpiesRemaining ?? 0));
    return (scales || left) && html`${scales}${left}`;
  }
  const running = details.contest && until(details.contest.start) <= 0 && until(details.contest.end) > 0;
  return html`
    ${scales}
    ${line(html`<i class="fi-clock"></i> ${getContestScheduleString(plot)}`)}
    ${Boolean(occupant.itemId && running && !occupant.burstReason) && riskMeter(plot)}`;
}

function workshop({ actions, turnsAt }: Plot): Html {
  const time = readable(Math.max(until(Math.ceil(turnsAt / 1000)), 0));
  return line(html`${string(actions.spin ? 'labelClosingIn' : 'labelOpeningIn')} <b>${time}</b>`);
}
