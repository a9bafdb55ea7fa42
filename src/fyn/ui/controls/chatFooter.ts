import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text } from '../../../widgets/text.ts';
import { fyn_bluebtn } from './buttons.ts';
import { draftOf, putBack, takeOut } from './drafts.ts';
import { emoteButton } from './emotePicker.ts';

export interface ChatfooterOptions {
  /** What the empty field says. */
  defaultText: string;
  /** Where it is written: what the player has begun there waits for them. */
  place?: string;
  /** So many letters at most. */
  longest?: number;
}

export interface Post {
  text: string;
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
  private draft = { subject: '', text: '' };

  protected override create(): void {
    super.create();
    const { place, longest } = this.options;
    if (place) this.draft = draftOf(place);
    const send = make('button', 'send');
    send.ariaLabel = string('buttonPost');
    this.field = gc_text.on(make('div', 'flex1'), {
      defaultText: this.options.defaultText,
      text: takeOut(this.draft).text,
      inline: 0,
      autoClose: false,
      target: () => this.post(),
    });
    if (longest) this.field.textbox().maxLength = longest;
    this.element.classList.add('writing', 'chatinput');
    this.element.append(emoteButton(this.field.textbox(), true), this.field.element, send);
    fyn_bluebtn.on(send, { html: html`<i class="fi-mail"></i>` });
    onClick(send, () => this.post());
    this.own(() => {
      const typed = this.text();
      this.field = undefined;
      this.add(typed);
    });
  }

  text(text?: string): string {
    return this.field?.text(text) ?? '';
  }

  /** What was given back has arrived all the same. */
  forget(sent: string): void {
    if (this.text().trim() === sent) this.text('');
  }

  /** Puts a text before what has been typed since, or waits with the player's draft where they have left. */
  private add(text: string): void {
    if (this.field) this.text(`${text} ${this.text()}`.trim());
    else putBack(this.draft, { subject: '', text });
  }

  private post(): void {
    const text = this.text();
    this.field?.clear();
    this.posted.tell({ text, unsent: () => this.add(text) });
    this.field?.keyboard();
  }
}
