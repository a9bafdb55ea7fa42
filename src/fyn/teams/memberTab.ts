import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { showBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import type { Team } from '../models/guilds.ts';
import { fyn_greenbtn } from '../ui/controls/buttons.ts';
import { fyn_countdown } from '../ui/controls/countdown.ts';
import { goalRow, teamReward } from '../ui/controls/goals.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { fyn_userlist } from '../ui/players/userList.ts';
import { kilo } from '../ui/words/formats.ts';
import { byEarned, type Earned, fyn_members, getEarned } from './members.ts';
import { panel } from './panel.ts';
import { findByName, inviteToTeam, showTeamRefusal } from './teamActions.ts';
import './texts.ts';

/** Shows the members, what they have earned together, and pending invitations. */
export function memberTab(head: HTMLElement, place: HTMLElement, team: Team): void {
  drawHead(head);
  const drawn = (earned: Earned) => (): HTMLElement => {
    const people = fyn_members.on(make('div'), { userIds: byEarned(earned), earned, team, isOwn: true });
    return make('div', '', people.element, teamQuests(earned));
  };
  place.append(panel((show) => getEarned(team, (earned) => show(drawn(earned)))));
  const userIds = Object.keys(team.invites ?? {});
  if (!userIds.length) return;
  place.append(fyn_userlist.on(make('div'), { title: string('labelPending'), userIds }).element);
}

const BILLION = 1e9;

/** `CONFIG.teamq` contains pairs of numbers: a goal in billions of barn bucks, and its reward in crop coins. */
function teamQuests(earned: Earned): Html {
  const { teamq = [], xp } = CONFIG;
  const total = Object.values(earned).reduce((sum, score) => sum + score, 0);
  const points: unknown[] = Array.isArray(xp?.teamq) ? xp.teamq : [];
  const targets = teamq.filter((_, i) => i % 2 === 0);
  return html`
    <div class="panel2">
      <h2 class="title">${string('titleMyAchievo')}</h2>
      <ul class="rows">${targets.map((billions, i) => {
        const target = billions * BILLION;
        return goalRow({
          text: string('descTeamQuest', billions),
          reward: teamReward(teamq[2 * i + 1] ?? 0, Number(points[i] ?? 0)),
          done: total >= target,
          percent: Math.trunc((100 * total) / target),
          progress: string('bodyFraction', kilo(total), kilo(target)),
        });
      })}</ul>
    </div>`;
}

/** The team contest ends with the month, unless the server sets another date. */
function contestEnd(): number {
  const today = new Date(now());
  return CONFIG.farmEnd?.getTime() ?? Date.UTC(today.getUTCFullYear(), today.getUTCMonth() + 1);
}

function drawHead(head: HTMLElement): void {
  setContent(head, html`<div class="timer"></div><button class="invite"></button>`);
  const { timer, invite } = partsOf(head, 'timer', 'invite');
  fyn_countdown.on(timer, { title: string('titleFarmEnd'), endsIn: contestEnd() });
  fyn_greenbtn.on(invite, { text: string('buttonGInvite'), inline: 0 });
  onClick(invite, inviteByName);
}

function inviteByName(): void {
  const dialog = fyn_motd.on(make('div'), {
    title: 'buttonGInvite',
    accept: 'buttonGInvite',
    text: 'labelUsername',
  });
  dialog.accepted.addListener((name) => {
    if (!name) return showTeamRefusal(404, 'Profile');
    const settled = showBusy(dialog);
    const invited = (): void => {
      settled();
      dialog.close();
    };
    findByName(name, (userId) => inviteToTeam(userId, invited, settled), settled);
  });
}
