import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { forThisPlayer } from '../../../vod/users.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text } from '../../../widgets/text.ts';
import { fyn_bluebtn } from './buttons.ts';
import { linesOf } from './drafts.ts';
import { emoteButton } from './emotePicker.ts';

export interface ChatfooterOptions {
  /** What the empty field says. */
  defaultText: string;
  /** Where it is written: what the player has begun there waits for them. */
  place?: string;
  /** So many letters at most. */
  longest?: number;
}

/** Asks the service, and calls `over` when it has answered. */
type Send = (over: () => void) => void;

export interface Post {
  text: string;
  /** Lets it leave after the lines before it: on a phone's way to the service, a later one may overtake. */
  inTurn: (send: Send) => void;
  /**
   * Gives the text back for another try, also where the player has left meanwhile. Until then it is out of their hands:
   * whoever comes back would send it twice.
   */
  unsent: () => void;
}

/** Where a line is written: emotes, the field, and the button that sends it. */
export class fyn_chatfooter<O extends ChatfooterOptions = ChatfooterOptions> extends Widget<O> {
  static override defaults: ChatfooterOptions = { defaultText: '' };
  /** Also comes for an empty text. */
  readonly posted = new Signal<Post>();
  private field: gc_text | undefined;
  /** What waits here until the field is empty. */
  private lines: string[] = [];
  /** What has come back into the field, and is written over by whoever is typing. */
  private offered = '';
  private turn = Promise.resolve();

  protected override create(): void {
    super.create();
    const { place, longest } = this.options;
    if (place) this.lines = linesOf(place);
    const send = make('button', 'send');
    send.ariaLabel = string('buttonPost');
    this.field = gc_text.on(make('div', 'flex1'), {
      defaultText: this.options.defaultText,
      text: this.lines.shift(),
      inline: 0,
      autoClose: false,
      target: () => this.post(),
    });
    const textbox = this.field.textbox();
    if (longest) textbox.maxLength = longest;
    this.element.classList.add('writing', 'chatinput');
    this.element.append(emoteButton(textbox, true), this.field.element, send);
    fyn_bluebtn.on(send, { html: html`<i class="fi-mail"></i>` });
    onClick(send, () => this.post());
    // A phone's keyboard stays for the next line: neither the press nor the mouse events that follow a touch take the focus.
    textbox.classList.add('noblur');
    this.listenNative(send, 'mousedown', (event) => event.preventDefault());
    this.listenNative(textbox, 'beforeinput', (event) => this.onInput(event, textbox));
    this.listenNative(textbox, 'blur', () => this.keepOffered(textbox));
    this.own(() => {
      const text = this.text();
      this.field = undefined;
      if (text) this.lines.unshift(text);
    });
  }

  text(text?: string): string {
    return this.field?.text(text) ?? '';
  }

  /** What was given back has arrived all the same. */
  forget(sent: string): void {
    const place = this.lines.indexOf(sent);
    if (place >= 0) this.lines.splice(place, 1);
    else if (this.text().trim() === sent) this.text('');
  }

  private post(): void {
    const text = this.text();
    this.field?.clear();
    this.posted.tell({ text, inTurn: this.inTurn, unsent: () => this.giveBack(text) });
    this.field?.keyboard();
    this.offer();
  }

  /** Whoever has signed in meanwhile says nothing of it. Nothing waits once the page is out of sight: it may be going. */
  private readonly inTurn = (send: Send): void => {
    const mine = forThisPlayer(send);
    const begin = (done: () => void): void => {
      const over = (): void => {
        document.removeEventListener('visibilitychange', hurry);
        done();
      };
      const hurry = (): void => {
        if (document.hidden) over();
      };
      document.addEventListener('visibilitychange', hurry);
      mine(over);
      hurry();
    };
    this.turn = this.turn.then(() => new Promise<void>(begin)).catch(reportError);
  };

  private giveBack(text: string): void {
    this.lines.push(text);
    this.offer();
  }

  /** Puts what has come back into the empty field. Two lines never become one: whoever is typing writes over it. */
  private offer(): void {
    const field = this.field?.textbox();
    if (!field || field.value) return;
    field.value = this.lines.shift() ?? '';
    this.offered = field.matches(':focus') ? field.value : '';
    if (this.offered) field.select();
  }

  /** What is written over as a whole waits for the next empty field. */
  private onInput(
    { inputType }: InputEvent,
    { selectionStart, selectionEnd, value }: HTMLInputElement,
  ): void {
    const isWhole = selectionStart === 0 && selectionEnd === value.length;
    if (this.offered && isWhole && inputType.startsWith('insert')) this.lines.unshift(this.offered);
    this.offered = '';
  }

  /** Who looks at something else first, such as the emotes, adds to it. */
  private keepOffered(field: HTMLInputElement): void {
    if (this.offered) field.setSelectionRange(field.value.length, field.value.length);
    this.offered = '';
  }
}
