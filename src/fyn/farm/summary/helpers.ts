import { string } from '../../../core/strings.ts';
import { setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { photo } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import type { GamesId } from '../../api/records.ts';
import { theFarmHelpers } from '../../models/social.ts';
import type { fyn_modal } from '../../ui/modal.ts';

const MOST = 12;
const PICTURE = 100;

/** Shows who has helped on a farm of late, and how often. */
export function showHelpers(layer: fyn_modal, place: HTMLElement, owner: GamesId): void {
  theFarmHelpers.get(
    owner,
    layer.whileHere((list) => {
      const counts = new Map<GamesId, number>();
      for (const { sourceGamesId: id } of list) counts.set(id, (counts.get(id) ?? 0) + 1);
      const helpers = [...counts].slice(0, MOST);
      place.hidden = !helpers.length;
      theDisplays.get(
        helpers.map(([id]) => id),
        layer.whileHere((people) =>
          setContent(
            place,
            html`${helpers.map(([id, count]) => {
              const profile = people[id] ?? {};
              const name = profile.display ?? string('unknown');
              return html`
                <a class="helperBox" href="#/user/${id}" title="${name}">
                  <img src="${photo(User.instance, profile, PICTURE, PICTURE)}" alt="${name}"><b>${count}</b>
                </a>`;
            })}`,
          ),
        ),
      );
    }),
    () => {},
  );
}
