import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import {
  type Fisher,
  type FishQuest,
  fishingEnds,
  getBestCatches,
  getFishers,
  getFishQuests,
  theFish,
  theFishingRules,
} from '../models/fishing.ts';
import type { Team } from '../models/guilds.ts';
import { fyn_greenbtn } from '../ui/controls/buttons.ts';
import { fyn_countdown } from '../ui/controls/countdown.ts';
import { goalRow, teamReward } from '../ui/controls/goals.ts';
import { progressBar } from '../ui/controls/progressBar.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { myCatches, questImage } from '../ui/players/catches.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { opening } from '../ui/screen/opening.ts';
import { addIdleMembers, fyn_teamcatches } from './catches.ts';
import { panel } from './panel.ts';
import { teamAside } from './teamActions.ts';
import './texts.ts';

/** Shows what the player and the team have caught this week. */
export function fishTab(head: HTMLElement, place: HTMLElement, { _id: teamId, members }: Team): void {
  drawHead(head);
  const mine = panel((show, fail) =>
    theFish.get(
      theUser.userId,
      (record) =>
        getBestCatches(record, (best) => show(() => html`<div class="panel2">${myCatches(best)}</div>`)),
      fail,
    ),
  );
  const team = panel((show, fail) =>
    getFishers(
      teamId,
      (some) => {
        const fishers = addIdleMembers(some, Object.keys(members));
        show(() => fyn_teamcatches.on(make('div'), { fishers, isOwn: true }).element);
      },
      fail,
    ),
  );
  const quests = panel((show, fail) =>
    getFishQuests(
      teamId,
      (all) => getFishers(teamId, (fishers) => show(() => questList(all, fishers)), fail),
      fail,
    ),
  );
  place.append(mine, team, quests);
}

function drawHead(head: HTMLElement): void {
  const timer = panel((show) => {
    const draw = (endsIn: number): void =>
      show(() => fyn_countdown.on(make('div'), { title: string('titleFishEnd'), endsIn }).element);
    theFishingRules.get(
      (rules) => draw(fishingEnds(rules)),
      () => draw(fishingEnds()),
    );
  });
  const fish = make('button', 'fish');
  setContent(head, timer, fish);
  fyn_greenbtn.on(fish, { text: string('buttonFish'), inline: 0 });
  onClick(fish, goFishing);
}

/** Opens the fishing screen. It has a minimum level, except for staff. */
function goFishing(): void {
  const { fishingLevel = 0, ZELV_REPRESENTATIVE: staff = [] } = CONFIG;
  const go = opening();
  theFarmerProfile.get(
    theUser.userId,
    go(({ numCompletedTrophies: level, createTimeStamp: isKnown }) => {
      // If the level could not be loaded, the player is let through.
      if (isKnown && level < fishingLevel && !staff.includes(theUser.userId)) {
        smokeySimple(string('bodyFishingLocked', fishingLevel));
      } else if (location.hash === '#/fish') teamAside.publish(true);
      else location.hash = '#/fish';
    }),
  );
}

/** Unfinished quests come first, then those with a small reward, then those closest to completion. */
const inQuestOrder = (quests: readonly FishQuest[]): FishQuest[] =>
  quests.toSorted((a, b) => (a.c ?? 0) - (b.c ?? 0) || (a.vc ?? 0) - (b.vc ?? 0) || b.percent - a.percent);

function questList(quests: readonly FishQuest[], fishers: readonly Fisher[]): HTMLElement {
  const done = quests.filter(({ c }) => c).length;
  const percent = quests.length && Math.floor((100 * done) / quests.length);
  const list = make(
    'div',
    'panel2',
    html`<h2 class="title"><span>${string('titleMyAchievo')}</span>${progressBar(percent, string('bodyFraction', done, quests.length))}</h2>
      <ul class="rows">${inQuestOrder(quests).map((quest) => questRow(quest, fishers))}</ul>`,
  );
  showPortraits(list);
  return list;
}

const questRow = (quest: FishQuest, fishers: readonly Fisher[]): Html => {
  const helpers = fishers.flatMap(({ userId, trophies }) => {
    const count = trophies?.[quest.name]?.p;
    return count ? portraitOf(userId, html`<small>${count}</small>`) : [];
  });
  return goalRow({
    icon: questImage(quest),
    text: quest.description,
    more: html`<div class="questHelpers">${helpers}</div>`,
    reward: teamReward(quest.vc ?? 0, quest.points ?? 0),
    done: quest.p >= quest.target,
    percent: quest.percent,
    progress: quest.progress,
  });
};
