import { make, partsOf, remove, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ItemId } from '../api/records.ts';
import { theItem } from '../models/items.ts';
import { picture, setBackground } from '../pictures.ts';
import { type CardDetails, detailsOf } from './cards.ts';
import { play, SHAKE } from './motion.ts';

interface Slot {
  place: HTMLElement;
  id: ItemId;
  /** Set as soon as the card is drawn. */
  card?: CardDetails;
  button?: HTMLButtonElement;
  /** True while the result of the card is pending. */
  played: boolean;
}

/** Milliseconds. A second tap within this time is a double tap, and does not cancel the choice of a target. */
const DOUBLE_TAP_TIME = 400;
const REFUSAL = 400;
/** Milliseconds until a card that could not be loaded is requested again. */
const AGAIN = 2000;

const face = ({ fg, name, energyRequired, strength }: CardDetails): Html => html`
  ${picture(fg, 'subject')}
  ${strength && html`<b class="strength">×${strength}</b>`}
  <span class="cardName">${name}</span>
  <b class="cost">${energyRequired}</b>
  <span class="charge"></span>
  <span class="underWay">${picture('emo_RollOverEmote')}</span>`;

/** The player's cards. A card can be played when there is enough energy for it. */
export class Hand extends Widget<{ cards: readonly ItemId[] }> {
  /** Raised when the player selects a card. Some cards then need a target. */
  readonly chosen = new Signal<CardDetails>();
  /** Raised when the player cancels a card that waits for its target. */
  readonly withdrawn = new Signal();
  readonly refused = new Signal<'energy' | 'target'>();
  private slots: Slot[] = [];
  private energy = 0;
  private aiming: { slot: Slot; since: number } | undefined;

  protected override create(): void {
    super.create();
    this.element.classList.add('hand');
    this.deal(this.options.cards);
  }

  /** Total energy cost of the cards whose results are pending. */
  get reserved(): number {
    return this.slots.reduce((sum, { played, card }) => sum + (played ? (card?.energyRequired ?? 0) : 0), 0);
  }

  /** Updates the hand to the given cards. Unchanged cards stay in place. */
  deal(cards: readonly ItemId[]): void {
    this.endAim();
    while (this.slots.length > cards.length) {
      const slot = this.slots.pop();
      if (slot) remove(slot.place);
    }
    for (const [i, id] of cards.entries()) {
      const slot = this.slots[i] ?? this.addSlot();
      this.release(slot);
      if (slot.id !== id) this.showCard(slot, id);
    }
  }

  /** Shades the missing energy on each card. While one waits for its target, the others are shaded completely. */
  charge(energy: number): void {
    this.energy = energy;
    for (const { card, button } of this.slots) {
      if (!card || !button) continue;
      const lack = Math.max(1 - energy / (card.energyRequired || 1), 0);
      const isBlocked = this.aiming && this.aiming.slot.button !== button;
      const shade = isBlocked ? 1 : lack && Math.max(lack, 0.02);
      button.classList.toggle('able', !shade);
      const { charge } = partsOf(button, 'charge');
      charge.style.transform = `scaleY(${shade.toFixed(2)})`;
    }
  }

  /** Marks the card as played once its target is chosen. */
  send(): void {
    if (this.aiming) this.aiming.slot.played = true;
    this.aiming = undefined;
  }

  /** Makes a card available again. */
  giveBack(id: ItemId): void {
    const slot = this.find(id);
    if (slot) this.release(slot);
  }

  replaceCard(old: ItemId, next: ItemId): void {
    const slot = this.find(old);
    if (!slot) return;
    this.release(slot);
    this.showCard(slot, next, () => {
      // The focused button is gone, so keyboard players continue with the new card.
      if (document.activeElement === document.body) slot.button?.focus({ preventScroll: true });
    });
  }

  /** Finds the slot of a card. Of two identical cards, the played one comes first. */
  private find(id: ItemId): Slot | undefined {
    const same = this.slots.filter((slot) => slot.id === id);
    return same.find(({ played }) => played) ?? same[0];
  }

  private addSlot(): Slot {
    const slot: Slot = { place: make('div', 'slot'), id: 0, played: false };
    this.slots.push(slot);
    this.element.append(slot.place);
    return slot;
  }

  /** Draws a card into a slot. Id 0 leaves the slot empty. */
  private showCard(slot: Slot, id: ItemId, shown: () => void = () => {}): void {
    Object.assign(slot, { id, card: undefined, button: undefined });
    setContent(slot.place);
    if (!id) return;
    theItem.one(
      id,
      this.whileAlive((item) => {
        if (slot.id !== id || slot.button) return;
        const card = detailsOf(item);
        const button = make('button', 'card', face(card));
        button.id = `card_${id}`;
        setBackground(button, card.bg);
        onClick(button, () => this.tap(slot));
        Object.assign(slot, { card, button });
        setContent(slot.place, button);
        this.charge(this.energy);
        shown();
      }),
      // The round continues, so the client retries without asking the player.
      this.whileAlive(() => this.later(() => slot.id === id && this.showCard(slot, id, shown), AGAIN)),
    );
  }

  private tap(slot: Slot): void {
    const { card, button } = slot;
    const { aiming } = this;
    if (!card || !button || slot.played) return;
    if (aiming) {
      if (aiming.slot !== slot) return this.refused.publish('target');
      if (Date.now() - aiming.since < DOUBLE_TAP_TIME) return;
      this.endAim();
      return this.withdrawn.publish();
    }
    if (card.energyRequired > this.energy) {
      play(button, SHAKE, REFUSAL);
      return this.refused.publish('energy');
    }
    button.classList.add('waiting');
    if (card.choose) this.aiming = { slot, since: Date.now() };
    else slot.played = true;
    this.chosen.publish(card);
  }

  private endAim(): void {
    if (this.aiming) this.release(this.aiming.slot);
    this.aiming = undefined;
  }

  private release(slot: Slot): void {
    slot.played = false;
    slot.button?.classList.remove('waiting');
  }
}
