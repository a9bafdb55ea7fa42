import { string } from '../../core/strings.ts';
import { countOf } from '../../kp/chats.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { html, type Piece } from '../../platform/markup.ts';
import type { ActiveChat } from '../../vod/caches/messages.ts';
import { plainUserInput } from '../ui/controls/userInput.ts';
import { portraitOf } from '../ui/players/portrait.ts';
import { timeAgo } from '../ui/words/durations.ts';
import { summaryOf } from './letters.ts';
import './texts.ts';

export const rowIdOf = ({ targetId }: ActiveChat): string => `chat_${targetId}`;

/**
 * A conversation in the list. The hide button is beyond the end of the row. A swipe or the keyboard focus scrolls to
 * it.
 */
export function chatRow(chat: ActiveChat, partner: Piece): HTMLElement {
  const row = make(
    'li',
    'chat',
    html`
      <div class="content">
        ${portraitOf(chat.targetId)}
        <button class="open">
          <b class="name">${partner}</b>
          <span class="words"></span>
        </button>
        <span class="about"></span>
      </div>
      <button class="hide">${string('buttonHide')}</button>`,
  );
  row.id = rowIdOf(chat);
  showLastLetter(row, chat);
  return row;
}

/** Shows the last letter in a row, and how many letters are unread. */
export function showLastLetter(row: HTMLElement, { last, new: count }: ActiveChat): void {
  const { words, about } = partsOf(row, 'words', 'about');
  row.classList.toggle('hasNew', count > 0);
  setContent(words, plainUserInput(summaryOf(last.msg ?? {})));
  setContent(
    about,
    html`<small>${timeAgo(last.created)}</small>
      ${count > 0 && html`<b class="count" dir="ltr" aria-label="${string('labelUnread', count)}">${countOf(count)}</b>`}`,
  );
}
