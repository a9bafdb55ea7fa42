import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import type { GameError } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type Farm, publicStacks, theAccount } from '../models/account.ts';
import { byItem } from '../models/inventory.ts';
import { getImageUrl } from '../pictures.ts';
import { type Choice, fyn_store } from '../ui/controls/itemGrid.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { responseCallbacks } from '../ui/screen/sendChange.ts';

interface Shown extends Choice {
  /** The id of the stack in the barn. */
  id: string;
}

const choicesOf = (farm: Farm): Shown[] =>
  byItem(publicStacks(farm))
    .toSorted((a, b) => a.itemId - b.itemId)
    .map((stack) => ({
      ...stack,
      itemImgUrl: getImageUrl(stack),
      note: stack.ur ? undefined : string('labelFromZedo'),
      unavailable: stack.ur ? string('bodyRequestExists') : undefined,
    }));

/** Lets the player request an item from a friend's barn. */
export function showPublicBarn(farm: Farm, name: string): void {
  const title = string('titleZedoDisplay', name);
  const options = { id: 'zedoDisplay', title, choices: choicesOf(farm), empty: string('bodyEmptyList') };
  chooseItem(options, ({ id }, _, grid) => request(farm, id, grid));
}

/** Draws the same items as a strip into another screen. Hides the strip if there are none. */
export function drawPublicBarn(place: HTMLElement, farm: Farm, name: string): void {
  const choices = choicesOf(farm);
  place.hidden = !choices.length;
  if (place.hidden) return;
  const strip = make('div', 'strip');
  setContent(place, make('h2', '', string('titleZedoDisplay', name)), strip);
  const Grid = fyn_store<Shown>;
  const grid = Grid.on(strip, { choices, empty: '' });
  grid.open.addListener(({ id }) => request(farm, id, grid));
}

/** Marks the item as requested right away, and undoes this if the server refuses. */
function request(farm: Farm, id: string, grid: fyn_store<Shown>): void {
  const redraw = grid.whileAlive(() => grid.update(choicesOf(farm)));
  const mark = (asked: 0 | 1): void => {
    const stack = publicStacks(farm).find((one) => one.id === id);
    if (stack) stack.ur = asked;
    redraw();
  };
  /** Removes an item that the owner no longer offers. */
  const takeOut = (): void => {
    const { zedo } = farm.inventory ?? {};
    if (zedo) zedo.idList = zedo.idList.filter((one) => one !== id);
    redraw();
    theAccount.markOutdated(farm.gamesId);
  };
  confirm({ body: string('bodyRequestPublicZedoItem') }, () => {
    mark(1);
    const outcome = {
      context: 'Public Zedo',
      onSuccess: () => smokeySimple(string('bodySuccess')),
      onRefused: ({ status }: GameError) => (status === 404 ? takeOut() : mark(0)),
    };
    fyn.api.requestPublicZedoItem(farm.gamesId, id, ...responseCallbacks(outcome));
  });
}
