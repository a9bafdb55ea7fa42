import { string, type TextKey } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { Widget } from '../../platform/widget.ts';
import { same } from '../../vod/merge.ts';
import { theUser } from '../../vod/users.ts';
import { Drag } from '../../widgets/drag.ts';
import { gc_pulldown } from '../../widgets/pulldown.ts';
import { shieldBelow } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { dropTeamFish, theFish } from '../models/fishing.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { theScores } from '../models/scores.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { drawChat, drawChatHead } from './chatTab.ts';
import { fishTab } from './fishTab.ts';
import { memberTab } from './memberTab.ts';
import { perkTab } from './perkTab.ts';
import { teamAside } from './teamActions.ts';
import './texts.ts';

/** Milliseconds until the bubble about an invitation disappears. */
const ALERT = 5000;

interface TabEntry {
  tabId: string;
  label: TextKey;
  /** Draws the tab and the header above it. Called again whenever the team has changed. */
  draw: (head: HTMLElement, place: HTMLElement, team: Team) => void;
  /** Clears the cached data of the tab when the player pulls it down to refresh. */
  forget?: (team: Team) => void;
}

const TABS: TabEntry[] = [
  { tabId: 'member', label: 'tabMembers', draw: memberTab, forget: () => theScores.expireAll() },
  {
    tabId: 'fish',
    label: 'tabFish',
    draw: fishTab,
    forget: ({ _id }) => {
      dropTeamFish(_id);
      theFish.invalidate(theUser.userId);
    },
  },
  { tabId: 'perk', label: 'tabPerks', draw: perkTab },
];

/** Returns the team data that a tab, or the header of the chat, depends on. */
function displayedData(tab: TabEntry | undefined): unknown {
  const { _id, name, motd, pub, members, invites, points } = theGuilds.guild ?? {};
  return tab
    ? { _id, members, invites, points }
    : { _id, name, motd, pub, leads: theGuilds.admin(), known: theGuilds.isKnown };
}

/** The player's team: chat, members and contests. Without a team, only the chat is available. */
class TeamView extends Screen {
  private readonly strip = make('div');
  private readonly head = make('div', 'teamHead');
  /** The chat keeps running behind the other tabs, or beside them on wide screens. */
  private readonly chat = make('div', 'teamPlace talk scrollBox');
  private readonly place = make('div', 'teamPlace scrollBox');
  private readonly tabs = TABS.filter(({ tabId }) => tabId !== 'perk' || CONFIG.perk);
  /** The open tab. Undefined for the chat. */
  private tab: TabEntry | undefined;
  private shown: unknown;
  private alerted = false;

  protected override create(): void {
    super.create();
    this.setTitle(string('btnTeam'));
    this.open();
  }

  private open(): void {
    this.element.classList.add('teamView', 'screenColumn');
    this.draw(this.strip, this.head, this.chat, this.place);
    setContent(this.head, string('labelLoading'));
    drawChat(this.chat).invited.addListener(() => this.alert(string('msgGuildAlert')));
    this.addCleanup(teamAside.addListener((aside) => this.element.classList.toggle('aside', aside)));
    this.place.hidden = true;
    const tabs = [
      { tabId: 'chat', tabName: string('tabChat') },
      ...this.tabs.map(({ tabId, label }) => ({ tabId, tabName: string(label) })),
    ];
    const strip = fyn_tabs.on(this.strip, { tabs });
    strip.open.addListener(({ index }) => {
      // Without a team, only the chat can be opened. It helps the player to find one.
      if (index && !theGuilds.guild) return void this.later(() => strip.select(0), 1);
      this.tab = this.tabs[index - 1];
      // Other members may have won points in the meantime.
      if (this.tab?.tabId === 'perk') theGuilds.sync(theGuilds.guildId);
      setStaticVar('guildtabId', index);
      this.show();
    });
    const changed = this.whileAlive(() => {
      if (!this.shown) begin();
      else if (theGuilds.guild || !this.tab) this.refresh();
      else strip.select(0);
    });
    const begin = (): void =>
      getStaticVars(({ guildtabId = 0 }) => {
        // The player may have opened a tab in the meantime.
        if (this.shown) return;
        strip.select(theGuilds.guild && guildtabId < tabs.length ? guildtabId : 0);
      });
    this.listen('fyn.team', () => Drag.afterPress(changed), window);
    // The event `fyn.team` reports the result.
    const nothing = (): void => {};
    theGuilds.mine(nothing, nothing);
  }

  private show(): void {
    const { tab, head, place } = this;
    this.dim();
    setContent(head);
    setContent(place);
    this.element.classList.toggle('atTab', Boolean(tab));
    place.hidden = !tab;
    this.shown = displayedData(tab);
    if (!tab) return drawChatHead(head);
    const { guild } = theGuilds;
    if (!guild) return;
    const list = make('div', 'teamList');
    place.append(list);
    gc_pulldown.on(list).pulled.addListener(() => {
      tab.forget?.(guild);
      theGuilds.sync(guild._id);
      this.show();
    });
    tab.draw(head, list, guild);
  }

  /** Dims the tabs that need a team. */
  private dim(): void {
    this.element.classList.toggle('teamless', !theGuilds.guild);
  }

  /** Shows a bubble that leads back to the team's screen while it is moved aside, at most once. */
  private alert(text: string): void {
    if (this.alerted || !this.element.classList.contains('aside')) return;
    this.alerted = true;
    const bubble = make('button', 'plank teamAlert', text);
    shieldBelow(Widget.on(bubble));
    onClick(bubble, () => {
      remove(bubble);
      teamAside.publish(false);
    });
    this.element.append(bubble);
    this.later(() => remove(bubble), ALERT);
  }

  private refresh(): void {
    if (this.shown && !same(this.shown, displayedData(this.tab))) this.show();
    else this.dim();
  }
}

export const showTeam = (): void => void TeamView.on(mainArea());
