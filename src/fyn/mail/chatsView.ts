import { string } from '../../core/strings.ts';
import { activeChats, hideChat } from '../../kp/chats.ts';
import { escapeUrl } from '../../platform/address.ts';
import { make, partsOf, remove, setContent } from '../../platform/dom.ts';
import { renderEach } from '../../platform/errors.ts';
import { latest } from '../../platform/latest.ts';
import { html, type Piece } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import type { ActiveChat } from '../../vod/caches/messages.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { localStorage } from '../../vod/storage.ts';
import { Tuber } from '../../vod/tuber.ts';
import { theUser } from '../../vod/users.ts';
import { shieldBelow, shieldPlace } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import { gc_text } from '../../widgets/text.ts';
import { pickFriend } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { cachedDisplayName, getFriendlyDisplays } from '../models/blocks.ts';
import { picture } from '../pictures.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { drawNames } from '../ui/players/names.ts';
import { showPortraits } from '../ui/players/portrait.ts';
import { shoutOut } from '../ui/players/shoutOut.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { besideList, openEntryOnTap } from '../ui/screen/besideList.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { chatRow, rowIdOf, showLastLetter } from './chatRow.ts';
import { ChatView } from './chatView.ts';
import { summaryOf } from './letters.ts';
import './texts.ts';

const PAGE = 20;
const TIP = 'shownMailTip';

/** The player's conversations, latest first. */
class ChatsView extends Screen {
  private readonly list = make('ul', 'chats playerList scrollBox');
  private readonly pages = fyn_pages.on(this.list, { size: PAGE, load: (...page) => this.load(...page) });
  private readonly field = gc_text.on(make('div', 'flex1'), {
    defaultText: string('labelSearchMail'),
    inline: 0,
  });
  private found: ActiveChat[] = [];
  private readonly searches = latest();
  /** Partners with new letters that the list does not show yet. */
  private readonly partners = new Set<string>();
  /** The row that was swiped aside. */
  private pushed: Element | undefined;

  protected override create(): void {
    super.create();
    this.setTitle(string('labelMail'));
    this.element.classList.add('chatsView', 'screenColumn', 'paired');
    const head = make(
      'div',
      'chatsHead',
      html`<button class="compose plate" aria-label="${string('labelWriteMail')}">${picture('icon_writemail')}</button>
        <button class="shout plate" aria-label="${string('labelShoutOut')}">${picture('megaphoneBrown')}</button>`,
    );
    const { compose, shout } = partsOf(head, 'compose', 'shout');
    onClick(compose, () =>
      pickFriend({}, ({ id }) => {
        if (id) location.hash = addressOf(id);
      }),
    );
    onClick(shout, () => shoutOut(() => smokeySimple(string('bodyShoutOutFailed'))));
    head.append(this.field.element);
    this.found = activeChats();
    this.draw(head, this.list);
    this.field.typed.addListener(() => this.search());
    this.listen('vod.letters', () => this.showRead(), window);
    this.listen('vod.caughtUp', () => this.found.length || this.search(), window);
    this.listen('fyn.letter', ({ about, message }) => about === 'chat' && this.onLetter(message), window);
    this.followSwipes();
    if (this.found.length && !Number(localStorage.getItem(TIP))) {
      localStorage.setItem(TIP, 1);
      smokeySimple(string('bodyMailTip'));
    }
  }

  /** Only one row at a time shows its hide button. */
  private followSwipes(): void {
    this.listenNative(
      this.list,
      'scroll',
      ({ target }) => {
        if (target instanceof Element && target.matches('.chat') && target.scrollLeft) this.pushed = target;
      },
      { capture: true },
    );
    this.listenNative(this.list, 'pointerdown', ({ target }) => {
      if (target instanceof Node && !this.pushed?.contains(target))
        this.pushed?.scrollTo({ left: 0, behavior: 'smooth' });
    });
  }

  /** Several letters at once cause a single update. */
  private onLetter({ userId = '', targetId = '' }: TubeMessage): void {
    if (!this.partners.size) queueMicrotask(this.whileAlive(() => this.moveToTop()));
    this.partners.add(userId === theUser.userId ? targetId : userId);
  }

  /**
   * Moves conversations with new letters to the top. The others keep their order, and the list keeps its scroll
   * position.
   */
  private moveToTop(): void {
    const partners = new Set(this.partners);
    this.partners.clear();
    if (this.searchText || !this.found.length) return this.search();
    this.found = activeChats();
    const fresh = this.found.filter(({ targetId }) => partners.has(targetId)).toReversed();
    const shown = (chat: ActiveChat): HTMLElement | null => document.getElementById(rowIdOf(chat));
    this.rows(
      fresh.filter((chat) => !shown(chat)),
      (rows) => {
        for (const chat of fresh) {
          const row = shown(chat) ?? rows.find(({ id }) => id === rowIdOf(chat));
          if (!row) continue;
          showLastLetter(row, chat);
          // Another conversation is under the finger now, so taps are blocked for a moment.
          if (row !== this.list.firstElementChild) shieldPlace(this.list);
          this.list.prepend(row);
        }
      },
    );
  }

  /** Letters can be read beside the list or in another tab. */
  private showRead(): void {
    for (const chat of activeChats()) {
      const row = chat.new ? null : document.getElementById(rowIdOf(chat));
      if (row?.matches('.hasNew')) showLastLetter(row, chat);
    }
  }

  private get searchText(): string {
    return this.field.text().trim().toLowerCase();
  }

  /** Searches the names of the partners and the last letters. */
  private search(): void {
    const { searchText } = this;
    const chats = activeChats();
    const show = this.whileAlive(
      this.searches()((found: ActiveChat[]) => {
        this.found = found;
        this.pages.restart();
        // A new letter changes the order of the results, too.
        shieldPlace(this.list);
      }),
    );
    if (!searchText) return show(chats);
    // Some names have not been needed yet.
    getFriendlyDisplays(
      chats.map(({ targetId }) => targetId),
      (people) =>
        show(
          chats.filter(({ targetId, last }) =>
            [people[targetId]?.display, summaryOf(last.msg ?? {})].some((text) =>
              text?.toLowerCase().includes(searchText),
            ),
          ),
        ),
    );
  }

  private load(offset: number, ended: PageEnded): void {
    const chats = this.found.slice(offset, offset + PAGE);
    if (!offset && !chats.length) {
      if (Tuber.isDue) return ended(false, [make('li', 'emptyList', string('labelLoading'))]);
      return ended(false, [emptyList(string(this.searchText ? 'labelNotFound' : 'bodyNoMail'))]);
    }
    this.rows(chats, (rows) => {
      ended(offset + PAGE < this.found.length, rows);
      if (!offset) insertScrollerTag('mail', this.list, 'chat');
    });
  }

  /**
   * Draws the rows immediately, because letters are also readable without a connection. The names follow as plain text,
   * and then with the markings for VIP players.
   */
  private rows(chats: readonly ActiveChat[], place: (rows: HTMLElement[]) => void): void {
    const rows = renderEach(chats, (chat) => this.row(chat));
    const partners = chats.map(({ targetId }) => targetId);
    const name = (nameOf: (userId: string) => Piece): void => {
      for (const chat of chats) {
        const row = rows.find(({ id }) => id === rowIdOf(chat));
        if (row) setContent(partsOf(row, 'name').name, html`${nameOf(chat.targetId)}`);
      }
    };
    getFriendlyDisplays(
      partners,
      this.whileAlive((people) => {
        name((userId) => people[userId]?.display);
        drawNames(
          partners,
          this.whileAlive((names) => name((userId) => names[userId])),
        );
      }),
    );
    showPortraits(...rows);
    place(rows);
  }

  private row(chat: ActiveChat): HTMLElement {
    const { targetId } = chat;
    const row = chatRow(chat, cachedDisplayName(targetId));
    const { content, hide } = partsOf(row, 'content', 'hide');
    openEntryOnTap(addressOf(targetId), row, content);
    // The next conversation moves to this place.
    shieldBelow(Widget.on(hide));
    onClick(hide, () => {
      hideChat(targetId);
      this.found = this.found.filter((one) => one.targetId !== targetId);
      remove(row);
      this.pages.onRowRemoved();
      if (!this.found.length) this.pages.restart();
    });
    return row;
  }
}

const addressOf = (userId: string): string => `#/mail/${escapeUrl(userId)}`;

export function showChats({ userId }: { userId?: string } = {}): void {
  // The start of the game postpones loading the letters.
  if (Tuber.isDue) fyn.theGame?.startTube();
  if (userId) ChatView.on(besideList(ChatsView), { targetId: userId });
  else ChatsView.on(mainArea());
}
