import { numeral } from '../../core/language.ts';
import { dict, string, type TextKey } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import type { GamesId, ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { costsOf, theStoreSummary } from '../models/store.ts';
import { confirm } from '../ui/confirm.ts';
import { onError } from '../ui/failures.ts';
import { type Choice, fyn_store } from '../ui/itemGrid.ts';
import { type fyn_modal, showModal } from '../ui/modal.ts';
import { picture } from '../ui/pictures.ts';
import { price } from '../ui/price.ts';
import { processNotification } from '../ui/replies.ts';
import { smokeySimple } from '../ui/toast.ts';
import { fyn_vipSubscription } from './vipSubscription.ts';
import '../ui/priceList.css';
import './club.css';
import './texts.ts';

/** Time in the farm club, and rented plots: bought, or taken from the barn, for oneself or for a friend. */

interface Package extends Choice {
  source: 'store' | 'inventory';
  /** What the service knows it by. */
  id: ItemId | string;
  days: number;
}

interface Kind {
  itemTypeName: string;
  title: TextKey;
  question: 'bodyFWBPurchaseConfirm' | 'bodyPlotRentalConfirm';
  about: Html;
  /** What is said once it is bought, with the number of days. */
  done?: 'bodyRent1Unlocked';
  /** Hears that it is bought. */
  bought?: () => void;
}

const DAY = 86_400;

const PERKS: [image: string, label: TextKey, description: TextKey][] = [
  ['FWB_group', 'labelFWBDescription1', 'bodyFWBDescription1'],
  ['FWB_LandUnlock', 'labelFWBDescription2', 'bodyFWBDescription2'],
  ['FWB_extrafriendplanting', 'labelFWBDescription3', 'bodyFWBDescription3'],
  ['auction_50', 'labelFWBDescription4', 'bodyFWBDescription4'],
];

export function buyMembership(userId = theUser.userId, bought: () => void = () => {}): void {
  const perks = PERKS.map(
    ([image, label, description]) => html`
      <li class="fwbPerk">${picture(image)}<div><b>${string(label)}</b><br>${string(description)}</div></li>`,
  );
  open(userId, {
    itemTypeName: 'fwbPackage',
    title: 'titleFWBPurchase',
    question: 'bodyFWBPurchaseConfirm',
    about: html`<p>${string('bodyFWBSummary')}</p><ul class="fwbInfo">${perks}</ul>`,
    bought,
  });
}

export const rentPlots = (userId: GamesId): void =>
  open(userId, {
    itemTypeName: 'PlotRental',
    title: 'titlePlotRental',
    question: 'bodyPlotRentalConfirm',
    about: html``,
    done: 'bodyRent1Unlocked',
  });

function open(userId: GamesId, kind: Kind): void {
  const isFriend = userId === theUser.userId ? 0 : 1;
  const fits = (item: { itemTypeName: string; isFriend?: 0 | 1 }): boolean =>
    item.itemTypeName === kind.itemTypeName && Number(item.isFriend ?? 0) === isFriend;
  theInventory.search(fits, (stacks) =>
    theStoreSummary.search(fits, (offers) =>
      theItem.all([...new Set([...stacks, ...offers].map(({ itemId }) => itemId))], (items) => {
        const described = (itemId: ItemId): Pick<Package, 'days' | 'mark'> => describe(items, itemId);
        const packages: Package[] = [
          ...stacks.map(
            (stack): Package => ({
              ...stack,
              ...described(stack.itemId),
              source: 'inventory',
              id: stack.itemId,
              note: string('labelFromZedo'),
            }),
          ),
          ...offers
            .toSorted((a, b) => a.itemId - b.itemId)
            .flatMap((offer) =>
              costsOf(offer).map(
                (cost): Package => ({
                  itemId: offer.itemId,
                  itemDisplayName: offer.itemDisplayName,
                  itemImgUrl: offer.itemImgUrl,
                  ...described(offer.itemId),
                  cost,
                  source: 'store',
                  id: offer.specialId ?? offer.itemId,
                }),
              ),
            ),
        ];
        if (!isFriend)
          return show(userId, string('bodyYourself'), string('labelPurchaseForYourself'), packages, kind);
        getFriendlyDisplay(userId, ({ display }) =>
          show(userId, display, string('labelPurchaseFor', display), packages, kind),
        );
      }),
    ),
  );
}

function describe(items: Item[], wanted: ItemId): Pick<Package, 'days' | 'mark'> {
  const { subscriptionDuration = 0 } = items.find(({ itemId }) => itemId === wanted) ?? {};
  const days = subscriptionDuration / DAY;
  return { days, mark: numeral(days, 'labelSDays') };
}

const Grid = fyn_store<Package>;

function show(userId: GamesId, name: string, receiver: string, choices: Package[], kind: Kind): void {
  const markup = html`
    <div class="modalContainer wide fwbPurchase">
      <h2 class="title">${string(kind.title)}</h2>
      <p class="hint">${receiver}</p>
    </div>`;
  showModal(markup, { id: 'fwbPurchase' }, (layer) => {
    const area = make('div', 'yscroller');
    const grid = make('div', 'fwbItems');
    area.append(grid, make('div', '', kind.about));
    layer.modal.querySelector('.fwbPurchase')?.append(area);
    Grid.on(grid, { choices, empty: string('bodyEmptyList') }).open.hear((choice) =>
      ask(layer, userId, name, choice, kind),
    );
    if (userId !== theUser.userId) return;
    const vip = make('div');
    area.append(vip);
    fyn_vipSubscription.on(vip).redirected.hear(() => layer.close());
  });
}

function ask(layer: fyn_modal, userId: GamesId, name: string, choice: Package, kind: Kind): void {
  const go = (): void => buy(layer, userId, choice, kind);
  const { cost, days, itemImgUrl } = choice;
  const title = string(kind.question, days, name);
  // What lies in the barn has been paid for.
  if (!cost) return void confirm({ title, image: itemImgUrl }, go);
  const terms = kind.done ? '' : string('bodyFWBTerms');
  confirm({ title, body: html`${dict('bodyCost', price(cost))}<br>${terms}`, image: itemImgUrl }, go);
}

function buy(
  layer: fyn_modal,
  userId: GamesId,
  { id, source, cost, days }: Package,
  { done, bought }: Kind,
): void {
  if (isBusy(layer)) return;
  const answered = busy(layer);
  const options = source === 'inventory' ? { source } : { source, payType: cost?.payType ?? ('vc' as const) };
  fyn.api.useItem(
    userId,
    id,
    options,
    answered((reply) => {
      layer.close();
      if (processNotification(reply)) return;
      if (done) smokeySimple(string(done, days));
      fyn.currentFarm?.refresh();
      bought?.();
    }),
    answered(onError('fwbPurchase')),
  );
}
