/*
 * Shows a searchable list of conversations and friends. Loading the friends fills `partners` and
 * creates the scrolling list; until then a refresh does nothing. A refresh reads the active chats,
 * adds their players to `partners` and requests the profiles. When these arrive, `show` filters
 * and sorts the ids and has the list drawn again. The list and its rows read `filteredIds`,
 * `chats` and `people` from the widget, so these must be set before the list is cleared.
 */
import { ago } from '../../../core/ago.ts';
import { theCrons } from '../../../core/cron.ts';
import { string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { latest } from '../../../platform/latest.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { type ActiveChat, theIMsgs } from '../../../vod/caches/messages.ts';
import { theHiddenChats } from '../../../vod/caches/playerData.ts';
import type { Profile, TubeMessage } from '../../../vod/records.ts';
import { friends } from '../../../vod/user/contacts.ts';
import { profiles } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { busy } from '../../../widgets/busy.ts';
import { gc_scrollex } from '../../../widgets/scrollex.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text } from '../../../widgets/text.ts';
import { activeChats, countOf, hideChat } from '../../chats.ts';
import { kp_portrait } from '../../portrait.ts';
import { retryButton } from '../screen.ts';
import { kp_text } from '../words/text.ts';
import { hideButton } from './hideButton.ts';
import './texts.ts';

export interface ChatsOptions {
  /** Heading above the list. */
  title: string;
  /** A swipe uncovers a button that hides the conversation. */
  enableHide: boolean | 0 | 1;
  /** Leaves out friends without messages. */
  hideEmpty: boolean | 0 | 1;
}

/**
 * Fixes the type arguments once, so that the type of the `list` field and the call of `List.on`
 * agree on string ids.
 */
const List = gc_scrollex<string, undefined>;

/** Milliseconds. */
const REFRESH_DELAY = 100;

/** List of conversations, the latest first, followed by the other friends. */
export class kp_chats<O extends ChatsOptions = ChatsOptions> extends Widget<O> {
  static override defaults: ChatsOptions = { title: '', enableHide: 0, hideEmpty: 0 };
  /** The player wants to open the conversation with this player. */
  readonly chat = new Signal<string>();
  /** The unread messages of a row have been read. */
  readonly badge = new Signal();
  /** The list is up to date. */
  readonly complete = new Signal();
  private readonly search = gc_text.on(make('div'), { inline: 0, defaultText: string('textSearch') });
  private readonly $list = make('div', 'list flex1');
  /** Undefined until the friends are loaded. */
  private list: InstanceType<typeof List> | undefined;
  /** The friends, and all other players with messages. */
  private readonly partners = new Set<string>();
  /**
   * Profiles from the latest answer, by player id. A player can be missing, so rows need a
   * fallback.
   */
  private people: Record<string, Profile> = {};
  /**
   * Replaced at the start of a refresh, before the profiles arrive. A row drawn in between
   * combines new chats with older profiles.
   */
  private chats = new Map<string, ActiveChat>();
  /**
   * Ids in display order, after the search. Replaced as a whole, never changed in place.
   */
  private filteredIds: string[] = [];
  private readonly latestRefresh = latest();
  /**
   * True while a timer of `queue` is pending.
   */
  private queued = false;

  protected override create(): void {
    super.create();
    const { element, search, $list, options } = this;
    element.classList.add('actives', 'flexBox');
    if (options.title) element.append(make('h2', 'title', options.title));
    element.append(search.element, $list);
    search.typed.addListener(() => {
      this.list?.scrollTop();
      this.refresh();
    });
    this.readFriends();
  }

  private readFriends(): void {
    const answered = busy(this, string('waitFetchMsgs'));
    const begin = (userIds: string[]): void => {
      for (const userId of userIds) this.partners.add(userId);
      // After a failed attempt the element still contains the retry button, which has to go before
      // the list moves in.
      setContent(this.$list);
      this.list = List.on(this.$list, {
        scrollbar: 1,
        // Reads the field at each call, so a new array takes effect without a new list. Offset 20
        // and size 10 give the entries 20 to 29, and fewer or none at the end.
        getter: (offset, size, deliver) => deliver(this.filteredIds.slice(offset, offset + size)),
        render: (row, userId) => this.render(row, userId),
      });
      this.refresh();
    };
    // `list` stays undefined after a failure, so searching has no effect until a retry succeeds.
    const offerRetry = (): void =>
      setContent(
        this.$list,
        retryButton(() => this.readFriends()),
      );
    friends(User.instance, answered(begin), answered(offerRetry));
  }

  /** Updates the list soon. Several calls in a short time cause one update. */
  queue(): void {
    if (this.queued) return;
    this.queued = true;
    const refresh = this.whileAlive(() => {
      // Reset before the refresh, so that a call from then on can start a new timer.
      this.queued = false;
      this.refresh();
    });
    theCrons.once(refresh, REFRESH_DELAY);
  }

  refresh(): void {
    // Nothing is lost by returning here, because `begin` refreshes as soon as the list exists.
    if (!this.list) return;
    this.chats = new Map(activeChats().map((chat) => [chat.targetId, chat]));
    // Adds players who have messages but are not friends. Ids are never taken out again; `show`
    // decides which of them are listed.
    for (const userId of this.chats.keys()) this.partners.add(userId);
    profiles([...this.partners], this.whileAlive(this.latestRefresh()((people) => this.show(people))));
  }

  private show(people: Record<string, Profile>): void {
    const { chats, partners, options, list } = this;
    const query = this.search.text().trim().toLowerCase();
    // A missing name becomes an empty string. An empty query is contained in every string, so it
    // keeps all listed players.
    const name = (userId: string): string => people[userId]?.display?.toLowerCase() ?? '';
    const last = (userId: string): string => chats.get(userId)?.last.msg?.text?.toLowerCase() ?? '';
    const time = (userId: string): number => Number(chats.get(userId)?.last.created ?? 0);
    // A player with an active chat is listed in any case. `hideEmpty` and the hidden state only
    // matter for players without one.
    const listed = (userId: string): boolean =>
      chats.has(userId) || !(options.hideEmpty || theHiddenChats.hidden(userId));
    this.people = people;
    // Chats created at 2000 and 1000 compare as 1000 - 2000, which is negative, so the newer one
    // comes first. Friends without messages count as 0 and follow; their difference is 0, so their
    // names decide.
    this.filteredIds = [...partners]
      .filter((userId) => listed(userId) && (name(userId).includes(query) || last(userId).includes(query)))
      .sort((a, b) => time(b) - time(a) || name(a).localeCompare(name(b)));
    list?.clear().next(() => {
      if (!this.filteredIds.length) list.element.firstElementChild?.append(nobody());
      this.complete.publish();
    });
  }

  protected render(row: HTMLElement, userId: string): void {
    const chat = this.chats.get(userId);
    // The placeholder replaces a missing profile or name, but not an empty name.
    const { display = string('unknown') } = this.people[userId] ?? {};
    const face = make('canvas');
    const words = make('bdi', 'msg dotdotdot');
    const texts = make('span', 'flex1', make('bdi', 'name dotdotdot', display), words);
    const content = make('button', 'person', face, texts);
    row.classList.add('active', 'flexBoxH');
    row.setAttribute('uid', userId);
    row.append(content);
    kp_portrait.on(face, { userId, photo: this.people[userId] });
    if (chat) {
      this.renderPost(chat.last, words);
      row.classList.toggle('hasNew', chat.new > 0);
      const badge = chat.new > 0 && html`<b class="badge" dir="ltr">${countOf(chat.new)}</b>`;
      content.append(
        make('span', 'about', html`<small class="date">${ago(chat.last.created)}</small>${badge}`),
      );
    } else {
      words.textContent = string('labelStartChat');
      this.renderEmpty(row, userId, words);
    }
    // The listener is on the content instead of the row, because the hide button is also in the
    // row and its taps must not open the conversation.
    onClick(content, () => this.onChat(userId, row));
    if (!this.options.enableHide) return;
    // The callback runs at each step of a swipe. It looks up `this.list` only then.
    const hide = hideButton(row, content, () => this.list?.cancel());
    onClick(hide, () => this.onHide(userId));
    row.append(hide);
  }

  /** Shows the latest message in its row. */
  protected renderPost({ msg = {} }: TubeMessage, words: HTMLElement): void {
    // The text must be in place before `toText` formats the element. A post without a message
    // leaves it empty.
    words.textContent = msg.text ?? '';
    this.toText(words);
  }

  /** A game can override this to show more about a friend without messages. */
  protected renderEmpty(_row: HTMLElement, _userId: string, _words: HTMLElement): void {}

  /** Formats the text of a message. */
  protected toText(words: HTMLElement): HTMLElement {
    kp_text.on(words);
    return words;
  }

  private onHide(userId: string): void {
    hideChat(userId);
    this.refresh();
  }

  private onChat(userId: string, row: HTMLElement): void {
    this.search.textbox().blur();
    theIMsgs.read(userId);
    // Changes the existing row directly, so that opening a conversation needs no refresh of the
    // whole list.
    row.classList.remove('hasNew');
    row.querySelector('.badge')?.remove();
    this.badge.publish();
    this.chat.publish(userId);
  }
}

const nobody = (): HTMLElement => make('p', 'nobody emptylist', string('labelEmptyList'));
