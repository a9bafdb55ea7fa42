import { make, remove } from '../../../platform/dom.ts';
import { type Html, html, type Piece } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import type { GamesId } from '../../api/records.ts';
import { faceOf, portraitOf, showPortraits } from '../players/portrait.ts';

export interface MessageRow {
  id?: string;
  /** Who has written it. A line of the game itself has nobody. */
  userId?: GamesId;
  mine?: boolean;
  /** The game's guide says it, and is nobody to be told about. */
  byGuide?: boolean;
  /** Where several write, the row says who. */
  name?: Piece;
  /** A player's words go through `processUserInput`. */
  text: Html;
  /** As the place says it: how long ago, or at what time. */
  when?: string;
}

/** Further away than this, the player is reading. */
const NEAR = 60;

/**
 * Messages, the latest at the end: letters, the chat of a team. It stays at its end while more come and while a keyboard
 * opens, unless the player reads further up; what is put before keeps what is being read in its place.
 */
export class fyn_messages extends Widget {
  private atEnd = true;
  private top = 0;
  /** A row can grow when what it tells of has come. */
  private readonly sizes = new ResizeObserver(() => this.atEnd && this.toEnd());

  protected override create(): void {
    super.create();
    this.element.classList.add('messages');
    this.element.role = 'log';
    this.listenNative(this.element, 'scroll', () => {
      const { scrollHeight, scrollTop, clientHeight } = this.element;
      const near = scrollHeight - scrollTop - clientHeight < NEAR;
      // A place that has shrunk is no reader who has left the end.
      this.atEnd = near || (this.atEnd && scrollTop >= this.top);
      this.top = scrollTop;
    });
    this.sizes.observe(this.element);
    this.own(() => this.sizes.disconnect());
  }

  get rows(): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>(':scope > .message')];
  }

  /** Adds the latest. The player's own always comes into view. */
  add(...messages: MessageRow[]): HTMLElement[] {
    const rows = drawn(messages);
    this.element.append(...rows);
    for (const row of rows) this.sizes.observe(row);
    if (this.atEnd || messages.at(-1)?.mine) this.toEnd();
    return rows;
  }

  /** Adds what was written earlier. */
  addOlder(...messages: MessageRow[]): HTMLElement[] {
    const { element } = this;
    const fromEnd = element.scrollHeight - element.scrollTop;
    const rows = drawn(messages);
    element.prepend(...rows);
    element.scrollTop = element.scrollHeight - fromEnd;
    return rows;
  }

  /** Takes rows out, or all of them. */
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
