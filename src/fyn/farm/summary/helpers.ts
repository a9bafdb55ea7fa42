import { setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import type { GamesId } from '../../api/records.ts';
import { theFarmHelpers } from '../../models/social.ts';
import type { fyn_modal } from '../../ui/dialogs/modal.ts';
import { portraitOf, showPortraits } from '../../ui/players/portrait.ts';

const MOST = 12;

/** Shows who has helped on a farm of late, and how often. */
export function showHelpers(layer: fyn_modal, place: HTMLElement, owner: GamesId): void {
  theFarmHelpers.get(
    owner,
    layer.whileHere((list) => {
      const counts = new Map<GamesId, number>();
      for (const { sourceGamesId: id } of list) counts.set(id, (counts.get(id) ?? 0) + 1);
      const helpers = [...counts].slice(0, MOST);
      place.hidden = !helpers.length;
      setContent(place, html`${helpers.map(([id, count]) => portraitOf(id, html`<b>${count}</b>`))}`);
      showPortraits(place);
    }),
    () => {},
  );
}
