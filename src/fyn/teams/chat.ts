import { now } from '../../core/clock.ts';
import { date, dateText, type Moment } from '../../core/dates.ts';
import { guid } from '../../core/digest.ts';
import { type ApiError, type Fail, isResponseLost } from '../../core/http.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { isVisible, make, partsOf } from '../../platform/dom.ts';
import { renderEach } from '../../platform/errors.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onTabMessage, sendToTabs } from '../../vod/browserTabs.ts';
import { theGMsgs } from '../../vod/caches/messages.ts';
import { theGInvites } from '../../vod/caches/playerData.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { text } from '../../vod/shapes.ts';
import { theUser } from '../../vod/users.ts';
import { isInProgress } from '../../widgets/busy.ts';
import { hasDialog } from '../../widgets/layerStack.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId, Milliseconds } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import type { Letter } from '../models/gameEvents.ts';
import { theGuilds } from '../models/guilds.ts';
import { fyn_chatfooter, type Post } from '../ui/controls/chatFooter.ts';
import { fyn_messages, type MessageRow } from '../ui/controls/messageList.ts';
import { processUserInput } from '../ui/controls/userInput.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { clickableDisplay } from '../ui/players/tags.ts';
import { timeAgo } from '../ui/words/durations.ts';
import { command } from './commands.ts';
import { showNewTeam } from './newTeam.ts';
import {
  NO_TEAM,
  onceTeamIsKnown,
  sendTeamRequest,
  showTeamNotice,
  showTeamRefusal,
  teamErrorHandler,
  teamNotices,
} from './teamActions.ts';
import './texts.ts';

declare module '../../vod/browserTabs.ts' {
  interface TabNews {
    /** A line that the player has written in another tab. The server sends it to other devices only. */
    teamLine: TubeMessage;
  }
}

const MAX_CHAT_ROWS = 50;
const TEAM_OFFER = 'createguild';
/** Prefix for the row ids of members' lines. These rows disappear when the player changes teams. */
const LINE = 'line_';
/** Status codes that mean: the player has no team, has left it, or it no longer exists. */
const NOT_IN_TEAM = [NO_TEAM, 403, 404];

/** Time of day in the device's time zone. */
const timeOf = (moment: Moment): string => dateText('HH:mm', moment);

/** The team's chat: messages from members, and events. Without a team, it helps the player to find one. */
export class TeamChat extends Widget {
  /** Raised when the player is invited to a team. */
  readonly invited = new Signal();
  private readonly messages = fyn_messages.on(make('div'));
  private readonly times = new WeakMap<HTMLElement, Milliseconds>();
  /** The player's lines that the server has not confirmed yet, in order. */
  private readonly waiting = new Set<TubeMessage>();
  private team = theGuilds.guildId;

  protected override create(): void {
    super.create();
    const footer = fyn_chatfooter.on(make('div'), {
      defaultText: string('labelSaySomething'),
      place: 'team',
    });
    this.element.classList.add('teamChat');
    this.element.append(this.messages.element, footer.element);
    footer.posted.addListener((post) => this.post(post));
    this.addCleanup(
      teamNotices.addListener((news) => {
        this.say(news.text, news.kind);
        news.seen = this.isSeen();
      }),
    );
    this.listen('fyn.letter', (letter) => this.onLetter(letter), window);
    this.listen('fyn.team', () => this.onTeamChange(), window);
    this.listen('gc.drag.click', (_, { target }) => target instanceof Element && clickableDisplay(target));
    onTabMessage(
      'teamLine',
      this.whileAlive((line) => this.show(line)),
    );
    theGMsgs.get(theUser.userId, (letters) => {
      renderEach(letters, (letter) => this.show(letter));
    });
  }

  /**
   * Updates the chat after a change of team. Without a team, it offers to found one or to accept an invitation. Nothing
   * is offered until it is known whether the player has a team.
   */
  private onTeamChange(): void {
    if (this.team && this.team !== theGuilds.guildId)
      this.messages.clear(this.messages.rows.filter(({ id }) => id.startsWith(LINE)));
    this.team = theGuilds.guildId;
    const offers = this.messages.rows.filter(({ id }) => id === TEAM_OFFER || id.startsWith('invite_'));
    if (theGuilds.guildId || !theGuilds.isKnown) this.messages.clear(offers);
    // Delayed, so that the message about the lost team comes first.
    else this.later(() => this.offerTeams(), 1);
  }

  private offerTeams(): void {
    if (theGuilds.guildId || !theGuilds.isKnown || this.messages.rows.some(({ id }) => id === TEAM_OFFER))
      return;
    const [row] = this.add({
      id: TEAM_OFFER,
      userId: CONFIG.catId,
      byGuide: true,
      text: html`<p>${errorText('Guild', NO_TEAM)}</p><div class="buttons">
        <button class="button found">${string('buttonGCreate')}</button>
        <button class="button quiet find">${string('labelTeamFinder')}</button></div>`,
    });
    if (row) {
      const { found, find } = partsOf(row, 'found', 'find');
      onClick(found, () => showNewTeam());
      onClick(find, () => {
        location.hash = '#/teamfinder';
      });
    }
    theGInvites.get((invites) => {
      const inOrder = Object.values(invites).toSorted((a, b) => Number(a.created) - Number(b.created));
      for (const invite of inOrder) this.showInvitation(invite);
    });
  }

  /** False while another tab hides the chat or a dialog covers it. */
  private isSeen(): boolean {
    return isVisible(this.element) && !hasDialog();
  }

  /** Shows a message from the game's guide. */
  private say(text: string, kind = 'info'): HTMLElement[] {
    return this.add({
      userId: CONFIG.catId,
      byGuide: true,
      text: html`<span class="${kind}">${text}</span>`,
    });
  }

  private add(row: MessageRow): HTMLElement[] {
    const rows = this.messages.add(row);
    const all = this.messages.rows;
    if (all.length > MAX_CHAT_ROWS) this.messages.clear(all.slice(0, all.length - MAX_CHAT_ROWS));
    return rows;
  }

  private post({ text: typed, sendInOrder, giveBack }: Post): void {
    const text = typed.trim();
    if (!text || command(text)) return;
    const { userId } = theUser;
    const message = { msgId: guid(), userId, targetId: userId, created: new Date(now()), guild: { text } };
    theGMsgs.add(userId, message);
    this.waiting.add(message);
    this.show(message);
    const failed = (status: number, error?: ApiError): void => {
      this.removeUnsentLine(message);
      giveBack();
      if (error && isResponseLost(error)) showTeamNotice(string('bodyLineMayBeRead'), 'error');
      // A player without a team sees the reason in the offer to find one.
      else if (!NOT_IN_TEAM.includes(status)) showTeamRefusal(status, 'Guild', error);
    };
    const send = (): void => {
      if (theGuilds.guildId) return sendInOrder((over) => this.send(message, text, failed, over));
      failed(NO_TEAM);
      this.messages.clear(this.messages.rows.filter(({ id }) => id === TEAM_OFFER));
      this.offerTeams();
      // The offer with the same text may have been visible before, so nothing else would change.
      smokeySimple(errorText('Guild', NO_TEAM));
    };
    onceTeamIsKnown(send, (status, error) => failed(status, { ...error, unsent: true }));
  }

  private send(message: TubeMessage, text: string, failed: Fail, over: () => void): void {
    const refused: Fail = (status, error) => {
      over();
      failed(status, error);
      // Without a response, it is unknown whether the others have received the line. The player decides whether to send
      // it again.
      if (isResponseLost(error)) return;
      theGuilds.expireMembership();
      const stays = (): void => {
        if (NOT_IN_TEAM.includes(status)) showTeamNotice(string('error405'), 'error');
      };
      theGuilds.mine(stays, () => {});
    };
    const asked = now();
    const posted = (): void => {
      over();
      // The other members see the time at which the server received the line. That is estimated as halfway between
      // request and response.
      const created = new Date((asked + now()) / 2);
      // Lines that are still being sent stay below it.
      for (const line of [...this.waiting].reverse()) {
        line.created = created;
        theGMsgs.put(theUser.userId, line);
        this.putInOrder(this.rowsOf(line), created);
      }
      this.waiting.delete(message);
      sendToTabs('teamLine', message);
    };
    theGuilds.post(text, posted, refused);
  }

  /** Removes a line that was not sent. Otherwise, it would appear in the chat of the player's next team. */
  private removeUnsentLine(message: TubeMessage): void {
    this.waiting.delete(message);
    theGMsgs.pull(theUser.userId, message);
    this.messages.clear(this.rowsOf(message));
  }

  private rowsOf({ msgId }: TubeMessage): HTMLElement[] {
    return this.messages.rows.filter(({ id }) => id === LINE + msgId);
  }

  private show({ msgId, userId, guild = {}, created }: TubeMessage): void {
    const { text, join, leave, promote, disband, motd } = guild;
    if (text) {
      const mine = userId === theUser.userId;
      const line = { id: LINE + msgId, userId, mine, when: timeOf(created), text: processUserInput(text) };
      this.putInOrder(this.add(line), created);
    } else if (join) this.welcomeMember(userId, created);
    else if (leave) this.announceMember(leave === userId ? 'msgGLeave' : 'msgGKick', leave, created);
    else if (promote) this.announceMember('msgUserPromoted', promote, created);
    else if (disband) this.say(string('msgGDisband'));
    else if (motd !== undefined) this.say(string('msgMotd', motd));
  }

  /**
   * Moves a row to its position by time: lines can arrive out of order, and an event appears only when the name of its
   * player has loaded.
   */
  private putInOrder([row]: HTMLElement[], created: Moment): void {
    if (!row) return;
    const time = date(created).getTime();
    this.times.set(row, time);
    // Rows without a time, such as the guide's messages, keep their position.
    const writtenAt = (other: HTMLElement): Milliseconds => this.times.get(other) ?? time;
    const { rows } = this.messages;
    const place = rows.indexOf(row);
    const later = rows.find((other, i) => i < place && writtenAt(other) > time);
    const earlier = rows.findLast((other, i) => i > place && writtenAt(other) < time);
    later?.before(row);
    earlier?.after(row);
  }

  private announceMember(
    key: 'msgGLeave' | 'msgGKick' | 'msgUserPromoted',
    userId: GamesId,
    created: Moment,
  ): void {
    getFriendlyDisplay(
      userId,
      this.whileAlive(({ display }) => this.putInOrder(this.say(string(key, display)), created)),
    );
  }

  private welcomeMember(userId = theUser.userId, created: Moment = now()): void {
    getFriendlyDisplay(
      userId,
      this.whileAlive(({ display }) =>
        this.putInOrder(this.add({ userId, text: html`${string('msgGJoin', display)}` }), created),
      ),
    );
  }

  private onLetter(letter: Letter): void {
    const { about, message } = letter;
    if (about !== 'team' && about !== 'teamInvitation') return;
    letter.shown = !this.element.closest('.aside');
    if (about === 'team') this.show(message);
    else this.showInvitation(message);
  }

  private showInvitation(invitation: TubeMessage): void {
    const { userId = '', system = {}, created } = invitation;
    // A friend may have changed teams since their last invitation.
    const id = `invite_${userId}_${system.guildId}`;
    const isThere = this.messages.rows.some((row) => row.id === id);
    if (!system.guildId || isThere || isInProgress(id) || theGuilds.member()) return;
    const [row] = this.add({
      id,
      userId,
      when: timeAgo(created),
      text: html`<p>${string('msgGuildInvite', text(system.guildName))}</p>
        <div class="buttons"><button class="button accept">${string('buttonAccept')}</button><button class="button quiet ignore">${string('buttonIgnore')}</button></div>`,
    });
    if (!row) return;
    // The row goes above the offer to found a team, whose buttons the player may be about to tap.
    this.messages.rows.find((one) => one.id === TEAM_OFFER)?.before(row);
    this.invited.publish();
    const { accept, ignore } = partsOf(row, 'accept', 'ignore');
    const nothing = (): void => {};
    onClick(accept, () => {
      this.messages.clear([row]);
      sendTeamRequest(
        (...callbacks) => theGuilds.accept(invitation, ...callbacks),
        () => this.welcomeMember(),
        (status, error) => {
          teamErrorHandler('GJoin')(status, error);
          const mayTryAgain = isResponseLost(error) || status >= 500;
          if (mayTryAgain && this.element.isConnected) this.showInvitation(invitation);
        },
        id,
      );
    });
    onClick(ignore, () => {
      this.messages.clear([row]);
      theGInvites.ignore(invitation, nothing, nothing);
    });
  }
}
