import { string } from '../../core/strings.ts';
import { type Content, make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import { setBackground } from '../pictures.ts';
import type { DerbyRecord } from './record.ts';

/** What the derby shows in one of its states. All that it has begun ends with it. */
export class Stage<O extends object = object> extends Widget<O> {
  /** The player has had enough of this derby. */
  readonly left = new Signal();

  /** Takes up a newer record where it goes on with the same. Without that, the stage is drawn anew. */
  take(_record: DerbyRecord): boolean {
    return false;
  }

  protected leaveButton(): HTMLButtonElement {
    const button = make('button', 'button leave', string('buttonDerbyLeave'));
    onClick(button, () => this.left.tell());
    return button;
  }
}

/** A plank of wood with something on it. */
export const timber = (classes: string, ...content: Content[]): HTMLElement =>
  setBackground(make('section', `timber ${classes}`.trim(), ...content), 'derby_wood_bg');
