import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { drawEach } from '../../platform/errors.ts';
import { html } from '../../platform/markup.ts';
import { saveOnce } from '../../vod/cache.ts';
import { theIMsgs } from '../../vod/caches/messages.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { theUser } from '../../vod/users.ts';
import { busyInAnyCase, isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GameError } from '../api/records.ts';
import { showItemInfo, showUserCustomsStore } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import type { Letter } from '../models/news.ts';
import { fyn_chatfooter } from '../ui/controls/chatFooter.ts';
import { fyn_messages } from '../ui/controls/messageList.ts';
import { clickableDisplay } from '../ui/players/tags.ts';
import { isDoubtful } from '../ui/screen/act.ts';
import { onError } from '../ui/screen/failures.ts';
import { Screen } from '../ui/screen/screen.ts';
import { since } from '../ui/words/durations.ts';
import { drawLetter, isSystem } from './letters.ts';
import './texts.ts';

interface ChatOptions {
  /** The player with whom one writes. */
  targetId: string;
}

/** The letters between the player and somebody else, with a line to answer. Nobody answers the game's own account. */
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
    getFriendlyDisplay(
      targetId,
      this.whileHere(({ display }) => {
        this.say(string('titleChatWith', display), { shrink: true });
        this.withPictures('chat', () => this.fill(display));
      }),
    );
  }

  private fill(partner: string): void {
    const { targetId } = this.options;
    saveOnce(() => theIMsgs.read(targetId));
    theIMsgs.get(targetId, (letters) => {
      this.show(letters);
      if (!this.messages.rows.length && !isSystem(targetId))
        this.messages.add({ id: HINT, text: html`${string('bodyFirstLetter', partner)}` });
    });
  }

  private addFooter(): void {
    const { targetId } = this.options;
    const footer = fyn_chatfooter.on(make('div'), { defaultText: string('labelSaySomething') });
    footer.posted.hear((post) => {
      post.clear = false;
      const text = post.text.trim();
      if (!text || isBusy(this)) return;
      const answered = busyInAnyCase(this);
      const sent = this.whileHere((letter: TubeMessage) => {
        this.forget(text);
        this.show([letter]);
      });
      // Also who has gone on hears that it was not sent.
      const failed = (error: GameError): void =>
        onError('iMsgs')(isDoubtful(error) ? { ...error, stringKey: 'bodyMayHaveWorked' } : error);
      fyn.api.postChatMsg(targetId, text, answered(sent), answered(failed));
    });
    this.footer = footer;
    this.element.append(footer.element);
  }

  /** Empties the field of what has been sent. What has been typed since stays. */
  private forget(sent: string): void {
    if (this.footer?.text().trim() === sent) this.footer.text('');
  }

  /** A letter comes back to who has written it: it is shown once. */
  private show(letters: TubeMessage[]): void {
    const known = new Set(this.messages.rows.map(({ id }) => id));
    const fresh = letters.filter(({ msg, msgId }) => msg && !known.has(idOf(msgId)));
    const drawn = drawEach(fresh, ({ msgId, msg = {}, userId, created }) => ({
      id: idOf(msgId),
      userId,
      mine: userId === theUser.userId,
      when: since(created),
      text: drawLetter(msg, () => document.getElementById(idOf(msgId)) ?? undefined),
    }));
    if (drawn.length) this.messages.clear(this.messages.rows.filter(({ id }) => id === HINT));
    this.messages.add(...drawn);
  }

  private onLetter(letter: Letter): void {
    const { userId, targetId } = letter.message;
    if (letter.about !== 'chat' || ![userId, targetId].includes(this.options.targetId)) return;
    letter.shown = true;
    // Where the answer was lost, it says that it has arrived.
    if (userId === theUser.userId) this.forget(letter.message.msg?.text ?? '');
    this.show([letter.message]);
  }

  private onTap(target: Element): void {
    if (clickableDisplay(target)) return;
    const { listing } = target.closest<HTMLElement>('.viewAuction')?.dataset ?? {};
    if (listing) location.hash = `#/auctions/list/${encodeURIComponent(listing)}`;
    const itemId = Number(target.closest<HTMLElement>('.item')?.dataset.id);
    if (itemId) showItemInfo(itemId);
    if (target.closest<HTMLElement>('.menuItem')?.dataset.id === 'custom') showUserCustomsStore();
  }
}

const HINT = 'firstLetter';

const idOf = (msgId: string): string => `letter_${msgId}`;
