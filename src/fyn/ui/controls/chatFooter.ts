import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { forThisPlayer } from '../../../vod/users.ts';
import { onEnter } from '../../../widgets/enterKey.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text } from '../../../widgets/text.ts';
import { fyn_bluebtn } from './buttons.ts';
import { unsentLines } from './drafts.ts';
import { emoteButton } from './emotePicker.ts';

export interface ChatfooterOptions {
  /** Placeholder of the empty field. */
  defaultText: string;
  /** Identifies the chat. Lines that the player has not sent are kept under this name. */
  place?: string;
  /** Maximum number of characters. */
  longest?: number;
}

/** Sends a request, and calls `over` after the response. */
type Send = (over: () => void) => void;

export interface Post {
  text: string;
  /** Sends the line after the responses to the previous ones. Otherwise, a later line could reach the server first. */
  sendInOrder: (send: Send) => void;
  /**
   * Gives the text back for another try, even if the player has left the screen. Until then it is not kept, as a player
   * who comes back would send it twice.
   */
  giveBack: () => void;
}

/** The bottom row of a chat: an emote button, a text field and a send button. */
export class fyn_chatfooter<O extends ChatfooterOptions = ChatfooterOptions> extends Widget<O> {
  static override defaults: ChatfooterOptions = { defaultText: '' };
  /** Also fires for an empty text. */
  readonly posted = new Signal<Post>();
  private field: gc_text | undefined;
  /** Unsent lines that wait for the field to be empty. */
  private lines: string[] = [];
  /** An unsent line that is back in the field and selected, so that typing replaces it. */
  private offered = '';
  private queue = Promise.resolve();

  protected override create(): void {
    super.create();
    const { place, longest } = this.options;
    if (place) this.lines = unsentLines(place);
    const send = make('button', 'send');
    send.ariaLabel = string('buttonPost');
    this.field = gc_text.on(make('div', 'flex1'), {
      defaultText: this.options.defaultText,
      text: this.lines.shift(),
      inline: 0,
      autoClose: false,
    });
    const textbox = this.field.textbox();
    if (longest) textbox.maxLength = longest;
    textbox.enterKeyHint = 'send';
    this.element.classList.add('writing', 'chatinput');
    this.element.append(emoteButton(textbox, true), this.field.element, send);
    fyn_bluebtn.on(send, { html: html`<i class="fi-mail"></i>` });
    onClick(send, () => this.post());
    // Keeps a phone's keyboard open: neither a press on the buttons nor the mouse events after a touch take the focus.
    textbox.classList.add('noblur');
    this.listenNative(
      this.element,
      'mousedown',
      (event) => event.target !== textbox && event.preventDefault(),
    );
    // The field has no `target`, because that would take the focus away for a moment, and on iPhones the keyboard would
    // then stay closed.
    this.listenNative(
      textbox,
      'keydown',
      onEnter(() => this.post()),
    );
    this.listenNative(textbox, 'beforeinput', (event) => this.onInput(event, textbox));
    this.listenNative(textbox, 'blur', () => this.keepOffered(textbox));
    this.addCleanup(() => {
      const text = this.text();
      this.field = undefined;
      if (text) this.lines.unshift(text);
    });
  }

  text(text?: string): string {
    return this.field?.text(text) ?? '';
  }

  /** Removes a line that was given back as unsent, but has reached the server after all. */
  discardUnsentLine(sent: string): void {
    const place = this.lines.indexOf(sent);
    if (place >= 0) this.lines.splice(place, 1);
    else if (this.text().trim() === sent) this.text('');
  }

  private post(): void {
    const text = this.text();
    this.field?.clear();
    this.posted.publish({ text, sendInOrder: this.sendInOrder, giveBack: () => this.giveBack(text) });
    this.field?.keyboard();
    this.offer();
  }

  /**
   * Sends nothing after another player has signed in. Once the page is hidden, lines no longer wait for each other, as
   * the page may be about to close.
   */
  private readonly sendInOrder = (send: Send): void => {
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
    this.queue = this.queue.then(() => new Promise<void>(begin)).catch(reportError);
  };

  private giveBack(text: string): void {
    this.lines.push(text);
    this.offer();
  }

  /**
   * Puts an unsent line into the field if it is empty. If the field has the focus, the line is selected: typing
   * replaces it, so that two lines never become one.
   */
  private offer(): void {
    const field = this.field?.textbox();
    if (!field || field.value) return;
    field.value = this.lines.shift() ?? '';
    this.offered = field.matches(':focus') ? field.value : '';
    if (this.offered) field.select();
  }

  /** If typing replaces the whole line, the line waits for the next empty field. */
  private onInput(
    { inputType }: InputEvent,
    { selectionStart, selectionEnd, value }: HTMLInputElement,
  ): void {
    const isWhole = selectionStart === 0 && selectionEnd === value.length;
    if (this.offered && isWhole && inputType.startsWith('insert')) this.lines.unshift(this.offered);
    this.offered = '';
  }

  /** If the player leaves the field first, for example to choose an emote, new text is added to the line. */
  private keepOffered(field: HTMLInputElement): void {
    if (this.offered) field.setSelectionRange(field.value.length, field.value.length);
    this.offered = '';
  }
}
