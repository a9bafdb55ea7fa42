import { string } from '../../../../core/strings.ts';
import type { GameError, LandOffer } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { LANDMARKS } from '../../../landmarks.ts';
import { type Item, theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { coinsFirst, costsOf } from '../../../models/store.ts';
import { getImageUrl } from '../../../pictures.ts';
import type { Choice } from '../../../ui/controls/itemGrid.ts';
import { chooseItem } from '../../../ui/dialogs/chooseItem.ts';
import type { fyn_modal } from '../../../ui/dialogs/modal.ts';
import { askToBuy, type FetchPrice, type TrackPurchase } from '../../../ui/money/buyAtConfirmedPrice.ts';
import { priceBelow } from '../../../ui/money/confirmPrice.ts';
import { apiError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { changeLand, type OnResult } from '../actions/operations.ts';

/** A group of similar land. */
interface LandCategory extends Choice {
  pool: string;
  order: number;
  lands: Land[];
}

interface Land extends Choice {
  landId: LandOffer['id'];
}

/** Barn bucks. A price this high is probably a mistake, so the confirmation asks about the price itself. */
const FORTUNE = 100_000_000;

/** Lets the player choose new land for a plot: first the category, then the land. */
export function pickLand(plot: Plot, done: OnResult = () => {}): void {
  const answered = opening();
  readKinds(
    plot,
    answered((choices) => {
      const options = {
        id: LANDMARKS.landDialog,
        title: string('titleLandTypes'),
        choices,
        empty: string('bodyEmptyList'),
      };
      chooseItem(options, (kind, layer) => pickFrom(plot, kind, layer, done));
    }),
    answered((error) => apiError(error, () => pickLand(plot, done))),
  );
}

/**
 * Loads the land for sale. The list is not cached: plots can be swapped, and a purchase for one plot changes the offers
 * for all others.
 */
function readKinds(
  { s_crd }: Plot,
  callback: (kinds: LandCategory[], allPrices: number) => void,
  fail: (error: GameError) => void,
): void {
  fyn.api.getLandBuyList(
    s_crd,
    (offers) =>
      theItem.all(
        offers.map(({ itemId }) => itemId),
        (items) => callback(categories(offers, items), allPrices(offers)),
      ),
    fail,
  );
}

/**
 * Returns the sum of all prices. Prices rise with each purchase, so a different sum means that a purchase has
 * succeeded.
 */
const allPrices = (offers: LandOffer[]): number =>
  offers.flatMap(({ prices }) => Object.values(prices)).reduce((sum, price) => sum + price, 0);

/**
 * Groups land into categories, in display order. The last land of a category decides its position. Categories without
 * land are left out.
 */
export function categories(offers: LandOffer[], items: Item[]): LandCategory[] {
  const found = new Map<string, LandCategory>();
  const seen = new Set<LandOffer['id']>();
  for (const offer of offers) {
    const { pool, id, itemId, categoryDisplay: itemDisplayName, isSeasonal, priorityPlacement } = offer;
    if (seen.has(id)) continue;
    seen.add(id);
    const lands = landsOf(offer, items.find((item) => item.itemId === itemId)?.itemDisplayName);
    const before = found.get(pool);
    if (!before && !lands.length) continue;
    const first = priorityPlacement || pool === 'basic';
    found.set(pool, {
      itemId,
      itemDisplayName,
      itemImgUrl: getImageUrl(offer),
      pool,
      ...before,
      mark: isSeasonal && !priorityPlacement ? string('lableSeasonal') : before?.mark,
      order: first ? 0 : 2 - Number(Boolean(isSeasonal)),
      lands: [...(before?.lands ?? []), ...lands],
    });
  }
  return [...found.values()].toSorted((a, b) => a.order - b.order);
}

/** Returns one choice for each way to pay. */
function landsOf(offer: LandOffer, itemDisplayName = offer.categoryDisplay): Land[] {
  const { id, itemId, prices, isBeingViewed, maxReached } = offer;
  const land = {
    itemId,
    landId: id,
    itemDisplayName,
    itemImgUrl: getImageUrl(offer),
  };
  if (isBeingViewed) return [{ ...land, unavailable: string('labelUsing') }];
  if (maxReached) return [{ ...land, unavailable: string('labelMaxReached') }];
  return coinsFirst(costsOf({ prices })).map((cost) => ({ ...land, cost }));
}

function pickFrom(
  plot: Plot,
  { pool, itemDisplayName: title, lands }: LandCategory,
  before: fyn_modal,
  done: OnResult,
): void {
  const options = { id: 'buyLand', title, choices: lands, empty: string('bodyEmptyList') };
  chooseItem(options, ({ landId, cost, itemImgUrl }, layer, grid) => {
    if (!cost) return;
    const settled: OnResult = (result) => {
      if (result !== 'refused') {
        layer.close();
        before.close();
      }
      done(result);
    };
    const look: FetchPrice = (success, fail) =>
      readKinds(
        plot,
        (kinds, turn) => {
          const now = kinds.find((kind) => kind.pool === pool)?.lands ?? [];
          layer.whileAlive(() => grid.show(now))();
          success(now.find((one) => one.landId === landId && one.cost?.payType === cost.payType)?.cost, turn);
        },
        fail,
      );
    const buy = (tracked: TrackPurchase): void => changeLand(plot, landId, cost.payType, tracked, settled);
    const isFortune = cost.payType === 'bb' && cost.amount >= FORTUNE;
    const question = isFortune ? undefined : priceBelow('bodyChangeLandConfirm');
    askToBuy(cost, { name: 'land', context: 'Plot', image: itemImgUrl, question, fetchPrice: look, buy });
  });
}
