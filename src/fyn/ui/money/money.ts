import { once } from '../../../core/flow.ts';
import { addressOf } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { fyn } from '../../fyn.ts';
import type { Money } from '../../models/news.ts';
import { bump, calm, fly, source, spotOf } from '../screen/flights.ts';
import { numberWithCommas } from '../words/formats.ts';

/** What the money box shows: barn bucks, credits and crop coins. */
export const MONEY = { bb: 'icon_barnbucks', credits: 'icon_credits', cropCoins: 'icon_crop_coin' } as const;
export type MoneyType = keyof typeof MONEY;

const TYPES: readonly MoneyType[] = ['cropCoins', 'credits', 'bb'];
/** More digits have to be smaller. */
const LONG = 7;
const COUNTING = 900;
/** So long a change keeps its colour. */
const TOLD = 2000;
/** Nobody reads more numbers than one in so many milliseconds. */
const GLANCE = 50;
const COINS = 5;

/** What the player owns by now, and a card is about to hand over. The purse need not count it before. */
const promised = { bb: 0, credits: 0, cropCoins: 0 };

/** Lets the purse wait for money that a card will tell of. Gives the operation that hands it over. */
export function promise(type: MoneyType, amount: number): () => void {
  promised[type] += amount;
  return once(() => {
    promised[type] -= amount;
    const purse = document.querySelector<HTMLElement>('.moneyBox');
    if (purse) MoneyBox.of(purse)?.change(type, amount);
  });
}

/**
 * Shows what the player owns. What they earn flies into the purse from what they have touched, and then the number
 * grows; what they spend leaves it for there.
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

  /** Lets coins come or go. What comes counts once it is there. */
  change(type: MoneyType, by: number): void {
    const coin = this.element.querySelector(`.${type} > img`);
    const [purse, place] = [spotOf(coin), source()];
    // It is gone at once, also while more is promised.
    if (by < 0) this.shown[type] = (this.shown[type] ?? 0) + by;
    const tell = (): void => {
      bump(coin);
      this.write(type);
      this.colour(type, by > 0);
    };
    const picture = addressOf(MONEY[type]) ?? '';
    const coins = { picture, width: 28, scale: 0.8, count: Math.min(Math.abs(by), COINS) };
    if (purse && place && by > 0) return void fly({ ...coins, from: place, to: purse, landed: tell });
    tell();
    if (purse && place) void fly({ ...coins, from: purse, to: place });
  }

  private write(type: MoneyType, duration?: number): void {
    const field = this.element.querySelector(`.${type}`);
    const text = field?.querySelector('span');
    const { [type]: most = 0 } = this.owned;
    // What has been counted already is not taken back for being promised.
    const amount = Math.min(Math.max(this.shown[type] ?? most, most - promised[type]), most);
    this.shown[type] = amount;
    field?.classList.toggle('long', numberWithCommas(amount).length > LONG);
    if (text) count(text, amount, duration);
  }

  /** The colour of the last change stays for a while, also where nothing moves. */
  private colour(type: MoneyType, gain: boolean): void {
    const field = this.element.querySelector(`.${type}`);
    field?.classList.toggle('gain', gain);
    field?.classList.toggle('loss', !gain);
    this.fading.get(type)?.();
    this.fading.set(
      type,
      this.later(() => field?.classList.remove('gain', 'loss'), TOLD),
    );
  }
}

interface Count {
  shown: number;
  goal: number;
  timer?: ReturnType<typeof setTimeout>;
}

const counts = new WeakMap<Element, Count>();

/** Counts a text on from the number that it shows. A new goal takes over from the one before. */
export function count(text: Element, goal: number, duration = COUNTING, done: () => void = () => {}): void {
  const before = counts.get(text);
  if (before?.goal === goal) return;
  clearTimeout(before?.timer);
  const from = before?.shown ?? 0;
  const state: Count = { shown: from, goal };
  counts.set(text, state);
  const begun = performance.now();
  const step = (): void => {
    const passed = duration && !calm() ? Math.min((performance.now() - begun) / duration, 1) : 1;
    const eased = 1 - (1 - passed) ** 2;
    state.shown = Math.round(from + (goal - from) * eased);
    const amount = numberWithCommas(state.shown);
    // The same text once more would lay out the bar anew.
    if (text.textContent !== amount) text.textContent = amount;
    if (passed < 1 && text.isConnected) state.timer = setTimeout(step, GLANCE);
    else done();
  };
  step();
}
