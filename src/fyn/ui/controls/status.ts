import { setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { picture } from '../../pictures.ts';

export interface FarmStatus {
  /** The mood of the farmer: "good", "okay" or "bad". */
  farmStatus?: string;
  emptyPlot?: boolean | 0 | 1;
  /** How many times somebody can help. */
  helpCounts?: number;
}

/** How a farm is doing, in small pictures. */
export class fyn_status extends Widget<{ status: FarmStatus }> {
  protected override create(): void {
    super.create();
    const { farmStatus = 'okay', emptyPlot, helpCounts = 0 } = this.options.status;
    this.element.classList.add('farmStatus');
    setContent(
      this.element,
      html`${picture(`face_${farmStatus}`)}${Boolean(emptyPlot) && picture('icon_farm')}${picture('friend_plot', 'small')}${helpCounts}`,
    );
  }
}
