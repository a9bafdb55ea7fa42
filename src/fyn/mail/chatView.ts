import { now } from '../../core/clock.ts';
import { isResponseLost } from '../../core/http.ts';
import { string } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { make } from '../../platform/dom.ts';
import { renderEach } from '../../platform/errors.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { batchSaves } from '../../vod/cache.ts';
import { theIMsgs } from '../../vod/caches/messages.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { Tuber } from '../../vod/tuber.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GameError } from '../api/records.ts';
import { showItemInfo, showUserCustomsStore } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { cachedDisplayName, getFriendlyDisplay } from '../models/blocks.ts';
import type { Letter } from '../models/gameEvents.ts';
import { fyn_chatfooter, type Post } from '../ui/controls/chatFooter.ts';
import { fyn_messages, type MessageRow } from '../ui/controls/messageList.ts';
import { clickableDisplay } from '../ui/players/tags.ts';
import { onError } from '../ui/screen/failures.ts';
import { Screen } from '../ui/screen/screen.ts';
import { timeAgo } from '../ui/words/durations.ts';
import { drawLetter, isSystem } from './letters.ts';
import './texts.ts';

type SentLetter = TubeMessage & { msg: { text: string } };

interface ChatOptions {
  /** The player's chat partner. */
  targetId: string;
}

/**
 * Letters that the server has not confirmed yet, with the sessions that have sent them. They stay visible if the player
 * reopens the conversation, so that nobody writes them again. Responses for an earlier session never arrive.
 */
const pendingLetters = new Map<SentLetter, object>();
/** Raised when the server has accepted or refused a letter. */
const letterResults = new Signal<{ letter: SentLetter; accepted?: TubeMessage }>();

/** The letters between two players, with an input line. The game's own account cannot receive answers. */
export class ChatView extends Screen<ChatOptions> {
  private readonly messages = fyn_messages.on(make('div'));
  private footer: fyn_chatfooter | undefined;

  protected override create(): void {
    super.create();
    const { targetId } = this.options;
    this.element.classList.add('chatView', 'screenColumn');
    this.draw(this.messages.element);
    if (!isSystem(targetId)) this.addFooter();
    this.listen('fyn.letter', (letter) => this.onLetter(letter), window);
    onClick(this.element, (target) => this.onTap(target));
    this.fill();
    const name = (display: string): void => this.setTitle(string('titleChatWith', display), { shrink: true });
    name(cachedDisplayName(targetId));
    getFriendlyDisplay(
      targetId,
      this.whileAlive(({ display }) => {
        name(display);
        this.showHint(display);
        this.listen('vod.caughtUp', () => this.showHint(display), window);
      }),
    );
  }

  private fill(): void {
    const { targetId } = this.options;
    this.markRead();
    this.listenNative(document, 'visibilitychange', () => document.hidden || this.markRead());
    theIMsgs.get(targetId, (letters) => {
      this.show(letters);
      this.discardUnsent(letters.at(-1));
    });
    this.put(...sentTo(targetId).map(sentRow));
    this.addCleanup(
      letterResults.addListener(
        ({ letter, accepted }) => letter.targetId === targetId && this.finishSending(letter, accepted),
      ),
    );
  }

  /** Shows a hint if there are no letters yet. After the start of the game, some may still be loading. */
  private showHint(partner: string): void {
    if (this.messages.rows.some(({ id }) => id !== HINT) || isSystem(this.options.targetId)) return;
    this.messages.clear();
    const hint = Tuber.isDue ? string('labelLoading') : string('bodyFirstLetter', partner);
    this.messages.add({ id: HINT, text: html`${hint}` });
  }

  private markRead(): void {
    batchSaves(() => theIMsgs.read(this.options.targetId));
  }

  private addFooter(): void {
    const { targetId } = this.options;
    const footer = fyn_chatfooter.on(make('div'), {
      defaultText: string('labelSaySomething'),
      place: `mail/${targetId}`,
    });
    footer.posted.addListener((post) => this.post(post));
    this.footer = footer;
    this.element.append(footer.element);
  }

  /** Shows a new letter immediately. It becomes a regular letter when the server has accepted it. */
  private post({ text: typed, sendInOrder, giveBack }: Post): void {
    const { targetId } = this.options;
    const text = typed.trim();
    if (!text) return;
    const { userId } = theUser;
    const letter = { msgId: '', userId, targetId, created: new Date(now()), msg: { text } };
    pendingLetters.set(letter, fyn.api);
    this.put(sentRow(letter));
    sendInOrder((settled) => {
      const before = lettersWith(targetId, text);
      const finish = (accepted?: TubeMessage): void => {
        settled();
        pendingLetters.delete(letter);
        letterResults.publish({ letter, accepted });
      };
      // The player sees the error even if they have left the conversation.
      const failed = (error: GameError): void => {
        finish();
        // The letter itself may have arrived before the response.
        if (isResponseLost(error) && lettersWith(targetId, text) > before) return;
        giveBack();
        onError('iMsgs')({ ...error, ...explainError(error) });
      };
      fyn.api.postChatMsg(targetId, text, finish, failed);
    });
  }

  /** Removes the row of a sent letter if it was refused, or if the letter itself is already visible. */
  private finishSending({ targetId = '', msg: { text } }: SentLetter, accepted?: TubeMessage): void {
    if (accepted) this.showArrived(accepted);
    const left = sentTo(targetId).filter(({ msg }) => msg.text === text);
    this.messages.clear(this.messages.rows.filter(({ id }) => id === SENT + text).slice(left.length));
  }

  private show(letters: TubeMessage[]): void {
    const known = new Set(this.messages.rows.map(({ id }) => id));
    const fresh = letters.filter(({ msg, msgId }) => msg && !known.has(idOf(msgId)));
    this.put(...renderEach(fresh, rowOf));
  }

  private put(...rows: MessageRow[]): HTMLElement[] {
    if (rows.length) this.messages.clear(this.messages.rows.filter(({ id }) => id === HINT));
    return this.messages.add(...rows);
  }

  private onLetter(letter: Letter): void {
    const { userId, targetId, msg } = letter.message;
    // An entry of the news feed appears when the conversation is opened again.
    if (letter.about !== 'chat' || msg?.feedType || ![userId, targetId].includes(this.options.targetId))
      return;
    // While the page is hidden, the player has not read the letter.
    letter.shown = !document.hidden;
    this.showArrived(letter.message);
  }

  /** The player's own letters arrive in the response and also over the push channel. Each is shown once. */
  private showArrived(letter: TubeMessage): void {
    const { userId, msgId, msg } = letter;
    if (document.getElementById(idOf(msgId))) return;
    const isMine = userId === theUser.userId;
    const row = isMine && this.messages.rows.find(({ id }) => id === SENT + msg?.text);
    if (row) row.id = idOf(msgId);
    else {
      this.discardUnsent(letter);
      this.add(letter);
    }
  }

  /**
   * If the response was lost, the letter itself shows that it has arrived. The input field no longer offers its text.
   */
  private discardUnsent({ userId, msg }: Partial<TubeMessage> = {}): void {
    if (userId === theUser.userId) this.footer?.discardUnsentLine(msg?.text ?? '');
  }

  /** A letter that arrives late is inserted at its place. */
  private add(letter: TubeMessage): void {
    theIMsgs.get(this.options.targetId, (letters) => {
      const place = letters.findIndex(({ msgId }) => msgId === letter.msgId);
      const isLate = place >= 0 && place < letters.length - 1;
      if (isLate) this.redraw(letters);
      else this.show([letter]);
    });
  }

  /** Letters that are not confirmed yet stay below all others. */
  private redraw(letters: TubeMessage[]): void {
    const { rows, element } = this.messages;
    const sent = rows.filter(({ id }) => id.startsWith(SENT));
    this.messages.clear(rows.filter((row) => !sent.includes(row)));
    this.show(letters);
    element.append(...sent);
  }

  private onTap(target: Element): void {
    if (clickableDisplay(target)) return;
    const { listing } = target.closest<HTMLElement>('.viewAuction')?.dataset ?? {};
    if (listing) location.hash = `#/auctions/list/${escapeUrl(listing)}`;
    const itemId = Number(target.closest<HTMLElement>('.item')?.dataset.id);
    if (itemId) showItemInfo(itemId);
    if (target.closest<HTMLElement>('.menuItem')?.dataset.id === 'custom') showUserCustomsStore();
  }
}

function explainError(error: GameError): Pick<GameError, 'stringKey'> {
  if (isResponseLost(error)) return { stringKey: 'bodyMayHaveWorked' };
  return error.status === 404 ? { stringKey: 'bodyUserNotFound' } : {};
}

/** Returns how often the player has sent this text, according to the cache. */
function lettersWith(targetId: string, text: string): number {
  const { userId } = theUser;
  const letters = theIMsgs.getFromCache(targetId)?.msgs ?? [];
  return letters.filter((letter) => letter.userId === userId && letter.msg?.text === text).length;
}

const sentTo = (partner: string): SentLetter[] =>
  [...pendingLetters.keys()].filter(
    (letter) => letter.targetId === partner && pendingLetters.get(letter) === fyn.api,
  );

const sentRow = (letter: SentLetter): MessageRow => ({ ...rowOf(letter), id: SENT + letter.msg.text });

function rowOf({ msgId, msg = {}, userId, created }: TubeMessage): MessageRow {
  const id = idOf(msgId);
  return {
    id,
    userId,
    mine: userId === theUser.userId,
    when: timeAgo(created),
    text: drawLetter(msg, () => document.getElementById(id) ?? undefined),
  };
}

const HINT = 'firstLetter';
/** Prefix for the row ids of letters without an id. Their text follows. */
const SENT = 'sent_';

const idOf = (msgId: string): string => `letter_${msgId}`;
