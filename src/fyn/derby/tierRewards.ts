import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import type { ItemCount } from '../api/endpoints/events.ts';
import { showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { getAssetImage } from '../pictures.ts';
import { type Choice, fyn_store } from '../ui/controls/itemGrid.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';

interface Prize {
  items?: ItemCount[];
  numSelect?: number;
}

/** A range of places with the same prizes, such as "4-10". */
interface Band extends Prize {
  places: string;
}

/** Returns the prizes by ranges of places. The keys of `rank` are the last places of the ranges. */
export function bandsOf(rank: Record<string, Prize>): Band[] {
  const ends = Object.keys(rank).sort((a, b) => Number(a) - Number(b));
  return ends.map((end, i) => {
    const first = Number(ends[i - 1] ?? 0) + 1;
    return { ...rank[end], places: Number(end) > first ? `${first}-${end}` : String(first) };
  });
}

/** Shows the prizes for the places in a derby. */
export function showTierRewards(tier: number): void {
  const answered = opening();
  fyn.api.getDerbyTierRewards(
    tier,
    ({ rank = {} }) => {
      const bands = bandsOf(rank);
      const ids = bands.flatMap(({ items = [], numSelect }) =>
        numSelect ? [] : items.map(({ itemId }) => itemId),
      );
      theItem.all(
        ids,
        answered((items) => bands.length && open(bands, items)),
      );
    },
    answered(onError('derby')),
  );
}

function open(bands: Band[], items: Item[]): void {
  const dialog = make('div');
  dialog.id = 'derbyTierRewards';
  const content = make('div', '', ...bands.map((band) => show(band, items)));
  fyn_dialog.on(dialog, { title: string('labelDerbyRewards'), content });
}

function show({ places, items = [], numSelect = 0 }: Band, known: Item[]): HTMLElement {
  const text = numSelect
    ? string('bodyDerbyReceiveBoxes', places, numSelect)
    : string('bodyDerbyReceiveItems', places);
  const choices = numSelect
    ? Array.from({ length: numSelect }, box)
    : items.flatMap(({ itemId, count }): Choice[] => {
        const item = known.find((one) => one.itemId === itemId);
        if (!item) return [];
        const { itemDisplayName: name } = item;
        return [{ ...item, itemDisplayName: count > 1 ? string('labelItemCount', name, count) : name }];
      });
  const grid = make('div');
  fyn_store.on(grid, {
    choices,
    empty: string('bodyEmptyList'),
    onHold: ({ itemId }) => itemId && showItemInfo(itemId),
  });
  return make('section', 'band', make('b', '', text), grid);
}

/** The player chooses the content of this box later. */
const box = (): Choice => ({
  itemId: 0,
  itemDisplayName: '',
  itemImgUrl: getAssetImage('gift_unknown') ?? '',
});
