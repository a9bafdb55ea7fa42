import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Signal } from '../../../platform/signal.ts';
import { isBusy } from '../../../widgets/busy.ts';
import { onClick } from '../../../widgets/taps.ts';
import { type DialogOptions, fyn_dialog } from './dialog.ts';

export interface ReportOptions extends DialogOptions {
  /** URL of a picture and name of what is reported. */
  image?: string;
  description: string;
  message: string;
  /** The reasons to choose from. */
  options: readonly { id: string; label: string }[];
}

/** Asks for the reason of a report. The caller sends the report and closes the dialog. */
export class fyn_report<O extends ReportOptions = ReportOptions> extends fyn_dialog<O> {
  static override defaults = { ...fyn_dialog.defaults, description: '', message: '' };
  /** The id of the reason. */
  readonly reported = new Signal<string>();

  protected override create(): void {
    super.create();
    const { image, description, message, options } = this.options;
    this.element.id = 'report';
    const about = html`
      ${image && html`<img class="picture" src="${image}" alt="">`}
      ${description && html`<b>${description}</b>`}
      ${message && html`<p class="msg">${message}</p>`}`;
    this.$body.append(make('div', 'about', about));
    let chosen: HTMLElement | undefined;
    for (const { id, label } of options) {
      const row = make('button', 'row', label);
      onClick(row, () => {
        if (isBusy(this)) return;
        chosen?.classList.remove('active');
        chosen = row;
        row.classList.add('active');
        this.reported.publish(id);
      });
      this.$body.append(row);
    }
  }
}
