import { string } from '../../core/strings.ts';
import { make, partsOf } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { onClick } from '../../widgets/taps.ts';
import type { BarnStack, ItemId, PayType, StoreOffer } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { resync } from '../models/resync.ts';
import { readyToShow } from '../models/store.ts';
import { getImageUrlNoAnimate, picture } from '../pictures.ts';
import type { Choice } from '../ui/controls/itemGrid.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import type { fyn_modal } from '../ui/dialogs/modal.ts';
import { confirmPrice } from '../ui/money/confirmPrice.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { DerbyLobby } from './lobby.ts';
import { Reward } from './rewards.ts';
import { timber } from './stage.ts';
import { showTierRewards } from './tierRewards.ts';

/** A ticket for a derby, from the barn or from the store. */
export interface Ticket extends Choice {
  join: { itemId: ItemId | string; source: 'store' | 'inventory'; payType?: PayType };
}

interface TicketsOptions {
  store?: StoreOffer[];
  inventory?: BarnStack[];
}

interface Tier {
  itemId: ItemId;
  tickets: Ticket[];
}

/** Groups the tickets by type, sorted by item id. Tickets that the player owns come first. */
export function tiersOf({ store = [], inventory = [] }: TicketsOptions): Tier[] {
  const tickets = [...inventory.map(fromBarn), ...store.map(fromStore)];
  const kinds = [...new Set(tickets.map(({ itemId }) => itemId))].sort((a, b) => a - b);
  return kinds.map((itemId) => ({ itemId, tickets: tickets.filter((ticket) => ticket.itemId === itemId) }));
}

const fromBarn = (stack: BarnStack): Ticket => ({
  ...stack,
  itemImgUrl: getImageUrlNoAnimate(stack),
  note: string('labelFromZedo'),
  join: { itemId: stack.itemId, source: 'inventory' },
});

function fromStore(offer: StoreOffer): Ticket {
  const { itemId, specialId, itemDisplayName, itemImgUrl, buyPrice, vcPrice = 0 } = readyToShow(offer, false);
  const payType = offer.payType ?? (buyPrice ? 'bbs' : 'vc');
  const amount = payType === 'vc' ? vcPrice : (buyPrice ?? vcPrice);
  return {
    itemId,
    itemDisplayName,
    itemImgUrl,
    cost: { payType, amount },
    join: { itemId: specialId || itemId, source: 'store', payType },
  };
}

/** Lets the player choose a ticket to join a derby. */
export class Tickets extends DerbyLobby<TicketsOptions> {
  readonly joined = new Signal();
  private readonly tiers = make('ul', 'tiers');

  protected override create(): void {
    super.create();
    this.element.classList.add('harbour', 'notReady');
    const panel = timber('admission', make('h2', '', string('titleDerbyAdmission')), this.tiers);
    const reward = make('div');
    this.element.append(reward, panel);
    Reward.on(reward);
    this.addGames();
    this.addFeedback();
    theItem.complete(
      tiersOf(this.options),
      this.whileAlive((tiers) =>
        this.tiers.append(...tiers.map(({ item, tickets }) => this.tier(item, tickets))),
      ),
    );
  }

  private tier({ itemId, level = 1, itemDisplayName }: Item, tickets: Ticket[]): HTMLLIElement {
    const row = make(
      'li',
      'tier',
      html`
        <button class="rewards" data-itemid="${itemId}" aria-label="${string('labelDerbyRewards')}: ${itemDisplayName}">
          ${picture(`derby_tier${level}Icon`)}<i class="fi-info"></i>
        </button>
        <button class="button play" data-itemid="${itemId}" aria-label="${string('buttonPlay')}: ${itemDisplayName}">${string('buttonPlay')}</button>`,
    );
    const { rewards, play } = partsOf(row, 'rewards', 'play');
    onClick(rewards, () => showTierRewards(level));
    onClick(play, () => this.choose(tickets));
    return row;
  }

  private choose(choices: Ticket[]): void {
    const options = {
      id: 'derbyTickets',
      title: string('titleDerbyAdmission'),
      empty: string('bodyEmptyList'),
    };
    const layer = chooseItem({ ...options, choices }, (ticket) => {
      const { cost, itemImgUrl: image } = ticket;
      const join = (): void => this.join(ticket, layer);
      // Barn bucks are earned by farming, so only other prices need a confirmation.
      if (cost?.payType === 'vc') confirmPrice(cost, join, { image });
      else join();
    });
    // This screen also ends when the player joins a derby in another tab.
    this.addCleanup(() => layer.close());
  }

  /** Joins a derby. Afterwards, even if the response was lost, the game service is asked for the player's state. */
  private join({ join }: Ticket, layer: fyn_modal): void {
    const joined = this.whileAlive(() => this.joined.publish());
    const over = (): void => {
      layer.close();
      joined();
    };
    sendChange(layer, (...callbacks) => fyn.api.joinDerby(join, ...callbacks), {
      context: 'derby',
      onSuccess: () => {
        // The response may not contain the price of the ticket, so the balance is reloaded.
        resync();
        over();
      },
      onLostResponse: over,
    });
  }
}
