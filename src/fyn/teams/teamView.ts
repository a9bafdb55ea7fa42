import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { path } from '../../core/path.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { names } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { theGuilds } from '../models/guilds.ts';
import { fyn_countdown } from '../ui/controls/countdown.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { TeamChat } from './chat.ts';
import { GiftBubble } from './giftBubble.ts';
import { inviteToTeam, tellTeamError } from './manager.ts';
import { memberTab } from './memberTab.ts';
import { showTeamSettings } from './settings.ts';
import './texts.ts';

const AGAIN = 2000;

/** What a tab shows below the tabs. It is drawn anew whenever the team has changed. */
export type TeamTab = (head: HTMLElement, place: HTMLElement) => void;

interface TabEntry {
  tabId: string;
  label: TextKey;
  draw: TeamTab;
}

/** The player's team: its chat, its members, and what they win together. */
class TeamView extends Screen {
  private readonly strip = make('div');
  private readonly head = make('div', 'teamHead');
  private readonly place = make('div', 'teamPlace');
  private index = 0;

  protected override create(): void {
    super.create();
    this.say(string('btnTeam'));
    this.withPictures('team', () => this.open());
  }

  private open(): void {
    const all = tabs();
    this.element.classList.add('teamView');
    this.draw(this.strip, this.head, this.place);
    const strip = fyn_tabs.on(this.strip, {
      tabs: all.map(({ tabId, label }) => ({ tabId, tabName: string(label) })),
    });
    strip.open.hear(({ index }) => {
      // Without a team, there is only the chat, where one is found.
      if (index && !theGuilds.guildId) return void this.later(() => strip.select(0), 1);
      this.index = index;
      setStaticVar('guildtabId', index);
      this.show();
    });
    this.listen(
      'fyn.team',
      () => (theGuilds.guildId || !this.index ? this.refresh() : strip.select(0)),
      window,
    );
    this.read(() =>
      getStaticVars(({ guildtabId = 0 }) => strip.select(guildtabId < all.length ? guildtabId : 0)),
    );
  }

  /** Finds the player's team, and tries again as long as the service cannot tell. */
  private read(done: () => void): void {
    const found = this.whileHere(done);
    theGuilds.mine(found, (status) => {
      if (status === 404) found();
      else this.later(() => this.read(done), AGAIN);
    });
  }

  private show(): void {
    setContent(this.head);
    setContent(this.place);
    tabs()[this.index]?.draw(this.head, this.place);
  }

  /** The chat follows the news itself. */
  private refresh(): void {
    if (this.index)
      theCrons.once(
        'teamTab',
        this.whileHere(() => this.show()),
        1,
      );
    else drawChatHead(this.head);
  }
}

const tabs = (): TabEntry[] => [
  { tabId: 'chat', label: 'tabChat', draw: chatTab },
  {
    tabId: 'member',
    label: 'tabMembers',
    draw: (head, place) => {
      drawContestHead(head);
      memberTab(head, place);
    },
  },
];

function chatTab(head: HTMLElement, place: HTMLElement): void {
  drawChatHead(head);
  place.append(GiftBubble.on(make('div')).element, TeamChat.on(make('div')).element);
}

function drawChatHead(head: HTMLElement): void {
  const { guild } = theGuilds;
  const said = guild?.motd ? string('msgMotd', guild.motd) : guild && string('msgGuild', guild.name);
  setContent(
    head,
    html`<p class="motto">${said}</p>${
      theGuilds.admin() &&
      html`<button class="button quiet teamSettings" aria-label="${string('labelTeamSettings')}">
        ${string(guild?.pub ? 'bodyTeamIsPublic' : 'bodyTeamIsPrivate')} ✎</button>`
    }`,
  );
  const settings = head.querySelector('.teamSettings');
  if (settings) onClick(settings, showTeamSettings);
  showPastWinners(head);
}

/** The last contest that is over has a board of its own. */
function showPastWinners(head: HTMLElement): void {
  const link = (ids: unknown): void => {
    const past = Array.isArray(ids) ? ids.find((id) => /^22_\d{8}$/.test(String(id))) : undefined;
    const [, year = '', month = '', day = ''] = /^22_(\d{4})(\d\d)(\d\d)$/.exec(String(past)) ?? [];
    if (!year || !head.isConnected || head.querySelector('.pastWinner')) return;
    const button = make('button', 'link pastWinner', string('msgPastWinner', year, month, day));
    onClick(button, () => {
      location.hash = `#/leaderboard/${past}`;
    });
    head.append(button);
  };
  User.instance.get<{ ids?: unknown }>(
    path`/gc/kp/1/configs/boards`,
    ({ ids }) => link(ids),
    () => {},
  );
}

/** The contest of the teams ends with the month, unless the service says otherwise. */
export function contestEnd(): number {
  const today = new Date(now());
  return CONFIG.farmEnd?.getTime() ?? Date.UTC(today.getUTCFullYear(), today.getUTCMonth() + 1);
}

function drawContestHead(head: HTMLElement): void {
  setContent(
    head,
    html`<div class="timer"></div><button class="button invite">${string('buttonGInvite')}</button>`,
  );
  const { timer, invite } = partsOf(head, 'timer', 'invite');
  fyn_countdown.on(timer, { title: string('titleFarmEnd'), endsIn: contestEnd() });
  onClick(invite, inviteByName);
}

function inviteByName(): void {
  const dialog = fyn_motd.on(make('div'), {
    title: 'buttonGInvite',
    accept: 'buttonGInvite',
    text: 'labelUsername',
  });
  const unknown = (): void => tellTeamError('Profile')(404, {});
  dialog.accepted.hear((name) => {
    if (!name) return unknown();
    names(User.instance, name, (userId) => inviteToTeam(userId, () => dialog.close()), unknown);
  });
}

export const showTeam = (): void => void TeamView.on(mainArea());
