import { string, type TextKey } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { isBusy } from '../../../widgets/busy.ts';
import { gc_text } from '../../../widgets/text.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';

export interface MotdOptions extends DialogOptions {
  /** Text keys of the title, the button and the placeholder. */
  title: TextKey;
  accept: TextKey;
  text: TextKey;
  /** Initial text of the field. */
  name: string;
}

/** Asks for one line of text. The caller checks the text and closes the dialog. */
export class fyn_motd<O extends MotdOptions = MotdOptions> extends fyn_dialog<O> {
  static override defaults: MotdOptions = {
    ...fyn_dialog.defaults,
    title: 'buttonGMsg',
    accept: 'buttonAccept',
    text: 'buttonGMsg',
    name: '',
  };
  readonly accepted = new Signal<string>();
  private field: gc_text | undefined;

  protected override create(): void {
    super.create();
    const { title, accept, text, name } = this.options;
    this.element.id = 'newguild';
    this.setTitle(string(title));
    this.addButton({ id: 'buttonAccept', text: string(accept) });
    this.field = gc_text.on(make('div'), {
      defaultText: string(text),
      text: name,
      inline: 0,
      target: () => this.onAction(),
    });
    this.$body.append(this.field.element);
    this.field.keyboard();
  }

  /** The Enter key calls this directly, so it needs its own check for a pending request. */
  protected override onAction(): void {
    if (!isBusy(this)) this.accepted.publish(this.field?.text().trim() ?? '');
  }
}
