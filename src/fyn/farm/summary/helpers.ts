import { setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import type { GamesId } from '../../api/records.ts';
import { theFarmHelpers } from '../../models/social.ts';
import type { fyn_modal } from '../../ui/dialogs/modal.ts';
import { portraitOf, showPortraits } from '../../ui/players/portrait.ts';

const MAX_HELPERS = 12;

/** Shows the players who have recently helped on a farm, and how often. */
export function showHelpers(layer: fyn_modal, place: HTMLElement, owner: GamesId): void {
  theFarmHelpers.get(
    owner,
    layer.whileAlive((list) => {
      place.hidden = !list.length;
      const helpers = list.slice(0, MAX_HELPERS);
      setContent(
        place,
        html`${helpers.map(({ sourceGamesId, count }) => portraitOf(sourceGamesId, html`<b>${count}</b>`))}`,
      );
      showPortraits(place);
    }),
    () => {},
  );
}
