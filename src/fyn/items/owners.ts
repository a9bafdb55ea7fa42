import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getFriendlyDisplays } from '../models/blocks.ts';
import type { Item } from '../models/items.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { drawNames } from '../ui/players/names.ts';
import { addPlayerRows } from '../ui/players/playerRow.ts';
import { photoOf } from '../ui/players/portrait.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import type { Fact } from './facts.ts';

const PICTURE = 100;

/** Returns the owners of a limited item, in the order in which they got it. */
const ownersOf = ({ itemId }: Item): Promise<GamesId[]> =>
  new Promise((found, lost) =>
    fyn.api.getItemProvenance(itemId, ({ owners = [] }) => found(owners.map(({ userId }) => userId)), lost),
  );

const number = (index: number, { limitedQty = 0 }: Item): string =>
  string('bodyFraction', index + 1, limitedQty);

/** Returns the first owners of a limited item. */
export async function owners(item: Item, most: number): Promise<Fact[]> {
  const people = (await ownersOf(item)).slice(0, most);
  return new Promise((resolve) =>
    getFriendlyDisplays(people, (profiles) =>
      resolve(
        people.map((userId, i) => ({
          itemImgUrl: photoOf(profiles[userId], PICTURE),
          text: html`<bdi>${profiles[userId]?.display}</bdi> ${number(i, item)}`,
          userId,
        })),
      ),
    ),
  );
}

export async function showOwners(item: Item): Promise<void> {
  const answered = opening();
  const show = answered((people: GamesId[]) => {
    const list = make('ul', 'playerList');
    drawNames(people, (names) =>
      addPlayerRows(
        people.map((userId, i) => ({ userId, name: names[userId], end: number(i, item) })),
        (rows) => list.append(...rows),
      ),
    );
    const element = make('div');
    element.id = 'farmerList';
    const content = people.length ? list : make('p', '', string('bodyNoCustomOwners'));
    fyn_dialog.on(element, { title: string('titleOwners'), content });
  });
  await ownersOf(item).then(show, answered(onError()));
}
