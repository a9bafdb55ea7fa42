import { once } from '../../../core/flow.ts';
import { addressOf } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { fyn } from '../../fyn.ts';
import type { Money } from '../../models/gameEvents.ts';
import { areAnimationsOff, bump, flightOrigin, fly, spotOf } from '../screen/flights.ts';
import { numberWithCommas } from '../words/formats.ts';

/** The currencies in the money box (barn bucks, credits and crop coins), with their icons. */
export const MONEY = { bb: 'icon_barnbucks', credits: 'icon_credits', cropCoins: 'icon_crop_coin' } as const;
export type MoneyType = keyof typeof MONEY;

const TYPES: readonly MoneyType[] = ['cropCoins', 'credits', 'bb'];
/** Amounts with more characters use a smaller font. */
const LONG = 7;
const COUNTING = 900;
/** Milliseconds for which an amount keeps the colour of its last change. */
const COLOUR_DURATION = 2000;
/** Milliseconds between two steps of a counting number. */
const COUNT_INTERVAL = 50;
const COINS = 5;

/** Rewards that the player already owns and a card is about to hand over. The money box does not count them before. */
const heldBackRewards = { bb: 0, credits: 0, cropCoins: 0 };

/** Holds back a reward from the money box. The reward's card calls the returned function to add it. */
export function holdBackReward(type: MoneyType, amount: number): () => void {
  heldBackRewards[type] += amount;
  return once(() => {
    heldBackRewards[type] -= amount;
    const purse = document.querySelector<HTMLElement>('.moneyBox');
    if (purse) MoneyBox.of(purse)?.change(type, amount);
  });
}

/**
 * Shows how much money the player has. Earned coins fly from the touched place into the box before the number grows;
 * spent coins fly the other way.
 */
export class MoneyBox extends Widget {
  private readonly owned: Money = {};
  private readonly shown: Money = {};
  private readonly fading = new Map<MoneyType, () => void>();

  protected override create(): void {
    super.create();
    this.update(fyn.user);
    this.listen('fyn.money', (news) => this.update(news), window);
  }

  private update(news: Money): void {
    for (const type of TYPES) {
      const [before, amount] = [this.owned[type], news[type]];
      if (amount === undefined || amount === before) continue;
      this.owned[type] = amount;
      if (before === undefined) this.write(type, 0);
      else this.change(type, amount - before);
    }
  }

  /** Animates coins that come in or go out. Earned coins count when they land. */
  change(type: MoneyType, by: number): void {
    const coin = this.element.querySelector(`.${type} > img`);
    const [purse, place] = [spotOf(coin), flightOrigin()];
    // Spent money is subtracted at once, even while rewards are held back.
    if (by < 0) this.shown[type] = (this.shown[type] ?? 0) + by;
    const showChange = (): void => {
      bump(coin);
      this.write(type);
      this.colour(type, by > 0);
    };
    const picture = addressOf(MONEY[type]) ?? '';
    const coins = { picture, width: 28, scale: 0.8, count: Math.min(Math.abs(by), COINS) };
    if (purse && place && by > 0) return void fly({ ...coins, from: place, to: purse, landed: showChange });
    showChange();
    if (purse && place) void fly({ ...coins, from: purse, to: place });
  }

  private write(type: MoneyType, duration?: number): void {
    const field = this.element.querySelector(`.${type}`);
    const text = field?.querySelector('span');
    const { [type]: most = 0 } = this.owned;
    // An amount that is already on screen is not reduced because of a held-back reward.
    const amount = Math.min(Math.max(this.shown[type] ?? most, most - heldBackRewards[type]), most);
    this.shown[type] = amount;
    field?.classList.toggle('long', numberWithCommas(amount).length > LONG);
    if (text) count(text, amount, duration);
  }

  /** Colours an amount for a while after a change, even if animations are off. */
  private colour(type: MoneyType, gain: boolean): void {
    const field = this.element.querySelector(`.${type}`);
    field?.classList.toggle('gain', gain);
    field?.classList.toggle('loss', !gain);
    this.fading.get(type)?.();
    this.fading.set(
      type,
      this.later(() => field?.classList.remove('gain', 'loss'), COLOUR_DURATION),
    );
  }
}

interface Count {
  shown: number;
  goal: number;
  timer?: ReturnType<typeof setTimeout>;
}

const counts = new WeakMap<Element, Count>();

/** Counts a number up or down from its displayed value. A new goal replaces the running animation. */
export function count(text: Element, goal: number, duration = COUNTING, done: () => void = () => {}): void {
  const before = counts.get(text);
  if (before?.goal === goal) return;
  clearTimeout(before?.timer);
  const from = before?.shown ?? 0;
  const state: Count = { shown: from, goal };
  counts.set(text, state);
  const begun = performance.now();
  const step = (): void => {
    const passed = duration && !areAnimationsOff() ? Math.min((performance.now() - begun) / duration, 1) : 1;
    const eased = 1 - (1 - passed) ** 2;
    state.shown = Math.round(from + (goal - from) * eased);
    const amount = numberWithCommas(state.shown);
    // Setting the same text again would trigger a layout of the bar.
    if (text.textContent !== amount) text.textContent = amount;
    if (passed < 1 && text.isConnected) state.timer = setTimeout(step, COUNT_INTERVAL);
    else done();
  };
  step();
}
