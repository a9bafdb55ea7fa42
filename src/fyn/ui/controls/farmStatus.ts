import { string } from '../../../core/strings.ts';
import { partsOf, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import type { FarmStatus } from '../../api/records.ts';
import { picture } from '../../pictures.ts';

interface StatusOptions {
  status: Partial<FarmStatus>;
}

/** Shows the state of a farm as small pictures. */
export class fyn_status extends Widget<StatusOptions> {
  protected override create(): void {
    super.create();
    const { farmStatus = 'okay', emptyPlots, emptyPlot, helpCounts = 0 } = this.options.status;
    this.element.classList.add('farmStatus');
    setContent(
      this.element,
      html`
        ${picture(`face_${farmStatus}`, '', string(`labelFarm_${farmStatus}`))}
        ${Boolean(emptyPlots || emptyPlot) && picture('icon_farm', '', string('labelEmptyPlot'))}
        ${picture('friend_plot', 'small', string('labelHelpReceived'))}${helpCounts}`,
    );
  }
}

/** Shows the state of a player's farm in their row. */
export function showFarmStatus(row: Element, status: Partial<FarmStatus> = {}): void {
  fyn_status.on(partsOf(row, 'farmStatus').farmStatus, { status });
}
