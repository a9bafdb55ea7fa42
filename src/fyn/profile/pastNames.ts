import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import './texts.ts';

/** Shows the earlier names of a player, by default those of the owner of the current farm. */
export function showPastNames(userId: GamesId | undefined = fyn.currentFarm?.userId): void {
  if (!userId || document.getElementById('pastNames')) return;
  const names = make('div', 'pastNames', string('labelLoading'));
  const element = make('div');
  element.id = 'pastNames';
  const dialog = fyn_dialog.on(element, { title: string('titlePastNames'), content: names });
  fyn.api.getDisplayNameHistory(
    userId,
    dialog.whileAlive(({ history }) => {
      if (!history.length) return setContent(names, string('bodyNameUnchanged'));
      const former = history.map((name) => html`<li><bdi>${name}</bdi></li>`);
      setContent(names, html`<p>${string('bodyFarmerPlayedAs')}</p><ul class="rows">${former}</ul>`);
    }),
    dialog.whileAlive(() => setContent(names, string('bodyServerBusy'))),
  );
}
