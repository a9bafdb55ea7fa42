import { theCrons } from '../../core/cron.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { make, partsOf } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { type ActiveChat, theIMsgs } from '../../vod/caches/messages.ts';
import { theHiddenChats } from '../../vod/caches/own.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { localStorage } from '../../vod/storage.ts';
import { onClick } from '../../widgets/taps.ts';
import { gc_text } from '../../widgets/text.ts';
import { pickFriend } from '../doors.ts';
import { picture } from '../pictures.ts';
import { plainUserInput } from '../ui/controls/userInput.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { drawNames } from '../ui/players/names.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { shoutOut } from '../ui/players/shoutOut.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { since } from '../ui/words/durations.ts';
import { ChatView } from './chatView.ts';
import { summaryOf } from './letters.ts';
import './texts.ts';

const PAGE = 20;
const MANY = 9;
const QUEUE = 100;
const TIP = 'shownMailTip';

/** The conversations of the player, the latest first. */
class ChatsView extends Screen {
  private readonly list = make('ul', 'chats playerList');
  private readonly pages = fyn_pages.on(this.list, { size: PAGE, load: (...page) => this.load(...page) });
  private readonly field = gc_text.on(make('div', 'flex1'), {
    defaultText: string('labelSearchMail'),
    inline: 0,
  });
  private found: ActiveChat[] = [];

  protected override create(): void {
    super.create();
    this.say(string('labelMail'));
    this.withPictures('chat', () => this.open());
  }

  private open(): void {
    this.element.classList.add('chatsView');
    const head = make(
      'div',
      'chatsHead',
      html`<button class="compose" aria-label="${string('labelWriteMail')}">${picture('icon_writemail')}</button>
        <button class="shout" aria-label="${string('labelShoutOut')}">${picture('megaphoneBrown')}</button>`,
    );
    const { compose, shout } = partsOf(head, 'compose', 'shout');
    onClick(compose, () => pickFriend({}, ({ id }) => id && openChat(id)));
    onClick(shout, shoutOut);
    head.append(this.field.element);
    this.found = activeChats();
    this.draw(head, this.list);
    this.field.typed.hear(() => this.search());
    this.listen('fyn.letter', ({ about }) => about === 'chat' && this.queue(), window);
    this.own(() => theCrons.stop('chats'));
    if (this.found.length && !Number(localStorage.getItem(TIP))) {
      localStorage.setItem(TIP, 1);
      smokeySimple(string('bodyMailTip'));
    }
  }

  /** Several letters at once are one change of the list. */
  private queue(): void {
    theCrons.stop('chats');
    theCrons.once('chats', () => this.search(), QUEUE);
  }

  /** Finds conversations by the partner's name, and by the last words. */
  private search(): void {
    const word = this.field.text().trim().toLowerCase();
    this.found = activeChats().filter(
      ({ targetId, last }) =>
        theDisplays.getFromCache(targetId, true)?.display?.toLowerCase().includes(word) ||
        summaryOf(last.msg ?? {})
          .toLowerCase()
          .includes(word),
    );
    this.pages.restart();
  }

  private load(offset: number, ended: PageEnded): void {
    const chats = this.found.slice(offset, offset + PAGE);
    if (!offset && !chats.length)
      return ended(false, [nothing(this.field.text().trim() ? 'labelNotFound' : 'bodyNoMail')]);
    drawNames(
      chats.map(({ targetId }) => targetId),
      this.whileHere((names) => {
        const rows = chats.map((chat) => this.row(chat, names[chat.targetId]));
        const holder = make('ul');
        holder.append(...rows);
        showPortraits(holder);
        ended(offset + PAGE < this.found.length, rows);
        if (!offset) insertScrollerTag('mail', this.list, 'chat');
      }),
    );
  }

  private row(chat: ActiveChat, name: Html | undefined): HTMLElement {
    const { targetId } = chat;
    const row = make('li', `chat${chat.new ? ' hasNew' : ''}`, chatRow(chat, name));
    row.id = `chat_${targetId}`;
    const { open, hide } = partsOf(row, 'open', 'hide');
    onClick(open, () => openChat(targetId));
    onClick(hide, () => {
      theIMsgs.pull(targetId, () => true);
      theHiddenChats.add(targetId);
      this.found = this.found.filter((one) => one !== chat);
      this.pages.forget(row);
      if (!this.found.length) this.pages.restart();
    });
    return row;
  }
}

/** The hide button lies beyond the row's end: a swipe, or the keyboard's focus, brings it into view. */
const chatRow = ({ targetId, last, new: count }: ActiveChat, name: Html | undefined): Html => html`
  <div class="content">
    ${portraitOf(targetId)}
    <button class="open">
      <b class="name">${name}</b>
      <span class="words">${plainUserInput(summaryOf(last.msg ?? {}))}</span>
    </button>
    <span class="about">
      <small>${since(last.created)}</small>
      ${count > 0 && html`<b class="count" aria-label="${string('labelUnread', count)}">${count > MANY ? `${MANY}+` : count}</b>`}
    </span>
  </div>
  <button class="hide">${string('buttonHide')}</button>`;

const activeChats = (): ActiveChat[] =>
  theIMsgs
    .actives()
    .filter(({ last }) => last.msg)
    .toSorted((a, b) => Number(b.last.created) - Number(a.last.created));

const nothing = (reason: TextKey): HTMLElement =>
  make('li', 'emptyList', html`${picture('lonelyfarmer')}<p>${string(reason)}</p>`);

const openChat = (userId: string): void => {
  location.hash = `#/mail/${encodeURIComponent(userId)}`;
};

export function showChats({ userId }: { userId?: string } = {}): void {
  if (userId) ChatView.on(mainArea(), { targetId: userId });
  else ChatsView.on(mainArea());
}
