import type { Fail } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { make, remove } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import { Alert } from '../../../widgets/alert.ts';
import { gc_button } from '../../../widgets/button.ts';
import type { PaintButton } from '../../../widgets/popup.ts';
import { onClick } from '../../../widgets/taps.ts';
import { failureText, showBan } from '../../errors.ts';
import { isRude } from '../../forum/forums.ts';
import './texts.ts';

export interface GroupOptions {
  /** Copied into the close button. Without it, there is no such button. */
  $buttonX?: Element;
  /** Styles the buttons. */
  onPaintButton?: PaintButton;
}

/** A box with a title, a list and buttons. */
export class kp_group<O extends GroupOptions = GroupOptions> extends Widget<O> {
  static override defaults: GroupOptions = {};
  /** The player wants to go back. */
  readonly closed = new Signal();
  protected readonly $name = make('h2', 'name flex1');
  protected readonly $title = make('header', 'title flexBoxH', this.$name);
  protected readonly $list = make('div', 'list');
  protected readonly $footer = make('footer', 'footer flexBoxH');

  protected override create(): void {
    super.create();
    const { element, options } = this;
    element.classList.add('group');
    if (options.$buttonX) {
      const button = make('button', 'close', options.$buttonX.cloneNode(true));
      button.ariaLabel = string('buttonCancel');
      onClick(button, () => this.close());
      this.$title.append(button);
    }
    element.append(this.$title, this.$list, this.$footer);
  }

  close(): void {
    this.closed.publish();
    remove(this.element);
  }

  /** Returns an error handler that shows a message, then closes the group. A banned player can stay. */
  onError(after = (): void => this.close()): Fail {
    return (status, error) => {
      if (status === 403 && error.reason) showBan(error);
      else Alert.start(string('titleError'), failureText('Forum', status, error), undefined, after);
    };
  }

  /** Shows why a post was rejected. */
  protected refuse(status: number, error: Parameters<Fail>[1]): void {
    if (isRude({ ...error, status })) Alert.start('', string('errorProfanity'));
    else this.onError(() => {})(status, error);
  }

  protected addButton(text: string, action: () => void): void {
    const button = make('button');
    this.$footer.prepend(button);
    const { onPaintButton } = this.options;
    if (onPaintButton) onPaintButton(button, undefined, text, 0, 1);
    else gc_button.on(button, { text });
    onClick(button, action);
  }
}
