import { string } from '../../core/strings.ts';
import { type Content, make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import { setBackground } from '../pictures.ts';
import type { DerbyRecord } from './record.ts';

/** Base class for the content of the derby in one of its states. */
export class Stage<O extends object = object> extends Widget<O> {
  /** Raised when the player leaves the derby. */
  readonly exited = new Signal();

  /** Updates the stage with a newer record. Returns false if the stage has to be drawn anew. */
  acceptRecord(_record: DerbyRecord): boolean {
    return false;
  }

  protected leaveButton(): HTMLButtonElement {
    const button = make('button', 'button leave', string('buttonDerbyLeave'));
    onClick(button, () => this.exited.publish());
    return button;
  }
}

/** Creates a wooden panel. */
export const timber = (classes: string, ...content: Content[]): HTMLElement =>
  setBackground(make('section', `timber ${classes}`.trim(), ...content), 'derby_wood_bg');
