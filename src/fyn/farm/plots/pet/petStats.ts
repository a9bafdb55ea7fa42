/*
 * Requests the figures for the day before now and shows them in a dialog as a list of labels and
 * numbers. The dialog is built only when the answer arrives. Both callbacks go through the same
 * answered wrapper, which is created before the request.
 */
import { now } from '../../../../core/clock.ts';
import { DAY, dateText } from '../../../../core/dates.ts';
import { string } from '../../../../core/strings.ts';
import { make } from '../../../../platform/dom.ts';
import { html } from '../../../../platform/markup.ts';
import { fyn } from '../../../fyn.ts';
import { fyn_dialog } from '../../../ui/dialogs/dialog.ts';
import { onError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { numberWithCommas } from '../../../ui/words/formats.ts';

/** Shows yesterday's statistics about the illness of the pets on all farms. */
export function showPetStats(): void {
  const yesterday = dateText('yyyy-MM-dd', now() - DAY);
  const answered = opening();
  fyn.api.getPetStats(
    yesterday,
    answered(({ healthtest = 0, positive = 0, total: { recovered = 0, mutated = 0 } = {} }) => {
      // The const assertion keeps the labels as literal types, so that string() accepts them as
      // text keys.
      const rows = [
        ['labelPandemicStats_healthtest', healthtest],
        ['labelPandemicStats_positive', positive],
        ['labelPandemicStats_total_recovered', recovered],
        ['labelPandemicStats_total_mutated', mutated],
      ] as const;
      const element = make('div');
      element.id = 'pandemicStats';
      fyn_dialog.on(element, {
        title: string('labelAction_stats'),
        content: html`
          <dl class="stats">
            ${rows.map(([label, value]) => html`<dt>${string(label)}</dt><dd>${numberWithCommas(value)}</dd>`)}
          </dl>`,
      });
    }),
    answered(onError('plot')),
  );
}
