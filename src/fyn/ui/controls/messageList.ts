import { make, remove } from '../../../platform/dom.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import type { GamesId } from '../../api/records.ts';
import { faceOf, portraitOf, showPortraits } from '../players/portrait.ts';

export interface MessageRow {
  id?: string;
  /** The author. Messages from the game itself have none. */
  userId?: GamesId;
  mine?: boolean;
  /** Written by the game's guide, who has no profile. */
  byGuide?: boolean;
  /** Name of the author, if there are several. */
  name?: Piece;
  /** Use `processUserInput` for a text written by a player. */
  text: Html;
  /** The formatted age or time of the message. */
  when?: string;
}

/** Pixels. If the end of the list is further away, the player is reading older messages. */
const NEAR = 60;

/**
 * A list of messages with the latest at the end, such as letters or the chat of a team. It stays scrolled to the end
 * when messages arrive or a keyboard opens, unless the player is reading older messages. Adding older messages does not
 * move the visible ones.
 */
export class fyn_messages extends Widget {
  private atEnd = true;
  private top = 0;
  /** A row can grow when its content has loaded. */
  private readonly sizes = new ResizeObserver(() => this.atEnd && this.toEnd());

  protected override create(): void {
    super.create();
    this.element.classList.add('messages');
    this.element.role = 'log';
    this.listenNative(this.element, 'scroll', () => {
      const { scrollHeight, scrollTop, clientHeight } = this.element;
      const near = scrollHeight - scrollTop - clientHeight < NEAR;
      // If the list has only become smaller, the player has not scrolled away from the end.
      this.atEnd = near || (this.atEnd && scrollTop >= this.top);
      this.top = scrollTop;
    });
    this.sizes.observe(this.element);
    this.addCleanup(() => this.sizes.disconnect());
  }

  get rows(): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>(':scope > .message')];
  }

  /** Adds new messages. Scrolls to the end if the last one is the player's own. */
  add(...messages: MessageRow[]): HTMLElement[] {
    const rows = drawn(messages);
    this.element.append(...rows);
    for (const row of rows) this.sizes.observe(row);
    if (this.atEnd || messages.at(-1)?.mine) this.toEnd();
    return rows;
  }

  /** Removes the given rows; by default, all rows. */
  clear(rows = this.rows): void {
    for (const row of rows) {
      this.sizes.unobserve(row);
      remove(row);
    }
  }

  toEnd(): void {
    this.atEnd = true;
    this.element.scrollTop = this.element.scrollHeight;
  }
}

function drawn(messages: MessageRow[]): HTMLElement[] {
  const rows = messages.map(draw);
  showPortraits(...rows);
  return rows;
}

function draw({ id = '', userId, mine, byGuide, name, text, when }: MessageRow): HTMLElement {
  const side = mine ? 'me' : 'other';
  const row = make(
    'div',
    `message ${userId ? side : 'info'}`,
    html`${userId && (byGuide ? faceOf(userId) : portraitOf(userId))}
      <div class="bubble">
        ${name && html`<div class="name">${name}</div>`}
        <div class="msg">${text}</div>
        ${when && html`<small class="date">${when}</small>`}
      </div>`,
  );
  row.id = id;
  return row;
}
