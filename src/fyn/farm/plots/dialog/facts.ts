import { ago } from '../../../../core/ago.ts';
import { now } from '../../../../core/clock.ts';
import { string } from '../../../../core/strings.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import type { GamesId, ItemId } from '../../../api/records.ts';
import type { Farm } from '../../../models/account.ts';
import { type Item, theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { picture } from '../../../pictures.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { drawNames } from '../../../ui/players/names.ts';
import { portraitOf } from '../../../ui/players/portrait.ts';
import { readableSeconds } from '../../../ui/words/durations.ts';
import { premiumIcon } from '../../tile.html.ts';

/** Facts about a plot in the dialog: who planted it, how many harvests are left, and which items were used on it. */

/** Items and players that the record of a plot refers to. */
export interface PlotReferences {
  item?: Item;
  itemOf: (id: ItemId | string) => Item | undefined;
  names: Record<GamesId, Html>;
}

export const NOTHING_KNOWN: PlotReferences = { itemOf: () => undefined, names: {} };

/** Returns the items that are in the cache, so that the first drawing already shows them. */
export const cachedReferences = ({ itemId }: Plot): PlotReferences => ({
  item: theItem.known(itemId),
  itemOf: (id) => theItem.known(id),
  names: {},
});

const MUNCHIES = 'LivestockMunchiesInjection';

/** Loads all items and players that a plot refers to. Those that cannot be loaded stay unknown. */
export function loadReferences(
  { itemId, isFriend, occupant, details }: Plot,
  callback: (known: PlotReferences) => void,
): void {
  const { owner, firstBreedItemId, secondBreedItemId, shrinkageItemId } = occupant;
  const goals = Object.keys(details.phase?.list ?? {}).filter((key) => key !== 'all');
  const worn = [occupant.protectionItem?.id, occupant.opinionItem?.id];
  const things = [...worn, itemId, firstBreedItemId, secondBreedItemId, shrinkageItemId, ...goals];
  const players = [isFriend && owner, occupant.firstBreedUser, occupant.secondBreedUser];
  const tell = (items: Item[]): void => {
    const itemOf = (id: ItemId | string): Item | undefined =>
      items.find((item) => String(item.itemId) === String(id) || item.itemStringKey === id);
    drawNames(
      players.flatMap((id) => id || []),
      (names) => callback({ item: itemOf(itemId), itemOf, names }),
    );
  };
  theItem.all(
    things.flatMap((id) => id || []),
    (items) => {
      if (!occupant.foodFrequency) return tell(items);
      theItem.one(
        MUNCHIES,
        (munchies) => tell([...items, munchies]),
        () => tell(items),
      );
    },
  );
}

const fact = (image: string, text: string): Html => html`<li>${picture(image)}<span>${text}</span></li>`;

export function plotFacts(plot: Plot, known: PlotReferences, farm?: Farm): Html {
  const { isFriend, type, state, occupant, details, actions } = plot;
  const { owner, lifetimes } = occupant;
  const { treaters, numGiftsGiven } = details;
  const meals = mealsHurried(plot, known);
  const opening = (known.item?.conditions?.open ?? 0) * 1000;
  const shrunk = type === 'dirtPlot' ? known.itemOf(occupant.shrinkageItemId ?? 0) : undefined;
  const worn = [occupant.protectionItem, occupant.opinionItem].map((one) => known.itemOf(one?.id ?? 0));
  const facts = [
    premium(plot, farm),
    type === 'friendBasic' &&
      !plot.itemId &&
      farm?.relationship === 'self' &&
      fact('friend_plot', string('bodyFriendsPlant')),
    Boolean(isFriend && owner) &&
      html`<li>${string('labelPlantedBy')} ${portraitOf(owner ?? '', known.names[owner ?? ''])}</li>`,
    Boolean(lifetimes) &&
      state !== 'build' &&
      type !== 'stockingPlot' &&
      fact('cycle', string('labelHarvestsLeft', lifetimes ?? 0)),
    Boolean(meals) && fact('action_usemunchies', `×${meals}`),
    treaters &&
      fact(
        'status_ghost',
        `${string('bodyFraction', treaters.current, treaters.max)} ${string('labelTricksters')}`,
      ),
    Boolean(actions.showGifts) && fact('action_gift', string('labelNumOfGifts', Number(actions.showGifts))),
    Boolean(numGiftsGiven) && fact('action_gift', string('labelNumGiftsGiven', numGiftsGiven ?? 0)),
    Boolean(actions.showGifts) &&
      opening > now() &&
      fact('action_speedup', string('labelOpenIn', ago(opening))),
    ...[shrunk, ...worn].map(
      (item) => item && html`<li>${itemButton(item)}<span>${item.itemDisplayName}</span></li>`,
    ),
  ].filter(Boolean);
  return html`
    ${facts.length > 0 && html`<ul class="plotFacts">${facts}</ul>`}
    ${breeders(plot, known, farm?.relationship === 'self')}`;
}

/** Draws an item as a button that opens its details. */
export const itemButton = (item?: Item): Html | undefined =>
  item &&
  html`<button class="thing" data-itemid="${item.itemId}" aria-label="${item.itemDisplayName}">${itemImage(item)}</button>`;

/** Shows members and tenants how long they keep the plot. */
function premium({ premium: kind }: Plot, farm?: Farm): Html | false {
  if (!kind || farm?.relationship !== 'self') return false;
  const { fwbExpireTime = 0, plotRentals } = farm;
  const end = kind === 'fwb' ? fwbExpireTime : Math.max(plotRentals?.rent1 ?? 0, fwbExpireTime);
  const left = end - now() / 1000;
  return left > 0 && fact(premiumIcon(kind), string('labelPlotYours', readableSeconds(left, { trim: true })));
}

/** Returns how many times munchies have shortened the feeding interval. */
function mealsHurried({ occupant }: Plot, { item, itemOf }: PlotReferences): number {
  const usual = item?.foodFrequency;
  const part = (itemOf(MUNCHIES)?.feedIntervalMultiplier ?? 100) / 100;
  if (!usual || !occupant.foodFrequency || part >= 1) return 0;
  return Math.round(Math.log(occupant.foodFrequency / usual) / Math.log(part));
}

/** Draws both breeding animals and the players who brought them. The second place is for a friend. */
function breeders({ occupant }: Plot, { itemOf, names }: PlotReferences, own: boolean): Html | undefined {
  const { firstBreedItemId, firstBreedUser, secondBreedItemId, secondBreedUser } = occupant;
  if (!firstBreedItemId || !firstBreedUser) return undefined;
  const side = (id: ItemId, userId: GamesId): Html =>
    html`<li>${itemButton(itemOf(id))}${portraitOf(userId, names[userId])}</li>`;
  const free = picture('breederheart2');
  const second =
    secondBreedItemId && secondBreedUser
      ? side(secondBreedItemId, secondBreedUser)
      : html`<li>${own ? free : html`<button class="breed" aria-label="${string('labelInput')}">${free}</button>`}</li>`;
  return html`<ul class="breeders">${side(firstBreedItemId, firstBreedUser)}${second}</ul>`;
}
