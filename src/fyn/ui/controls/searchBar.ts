import { string, type TextKey } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { onClick } from '../../../widgets/taps.ts';
import { gc_text } from '../../../widgets/text.ts';

export interface SearchBarOptions {
  text: string;
  /** Text key of the placeholder. */
  hint: TextKey;
}

/** A field with a button that searches for items or players. */
export class fyn_searchBar<O extends SearchBarOptions = SearchBarOptions> extends Widget<O> {
  static override defaults: SearchBarOptions = { text: '', hint: 'bodySearchItems' };
  readonly searched = new Signal<string>();
  /** Fires while the player types, for results that are available without a request. */
  readonly typed = new Signal<string>();
  private field: gc_text | undefined;

  protected override create(): void {
    super.create();
    this.element.classList.add('searchBar');
    this.element.role = 'search';
    const button = make('button', 'button', string('labelSearch'));
    this.field = gc_text.on(make('div', 'flex1'), {
      text: this.options.text,
      defaultText: string(this.options.hint),
      inline: 0,
      target: () => this.search(),
    });
    this.field.typed.addListener((text) => this.typed.publish(text.trim()));
    this.element.append(this.field.element, button);
    onClick(button, () => this.search());
  }

  /** Changes the text of the field without searching. */
  write(text: string): void {
    this.field?.text(text);
  }

  search(): void {
    this.searched.publish(this.field?.text().trim() ?? '');
  }
}
