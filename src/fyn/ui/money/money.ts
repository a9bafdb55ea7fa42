import { addressOf } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { fyn } from '../../fyn.ts';
import type { Money } from '../../models/news.ts';
import { bump, calm, type Flight, fly, type Spot, source, spotOf } from '../screen/flights.ts';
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

/**
 * Shows what the player owns. What they earn flies into the purse from what they have touched, and then the number
 * grows; what they spend leaves it for there.
 */
export class MoneyBox extends Widget {
  private readonly shown: Money = {};
  private readonly fading = new Map<HTMLElement, () => void>();

  protected override create(): void {
    super.create();
    this.update(fyn.user);
    this.listen('fyn.money', (news) => this.update(news), window);
  }

  private update(news: Money): void {
    for (const type of TYPES) {
      const amount = news[type];
      if (amount !== undefined) this.show(type, amount);
    }
  }

  private show(type: MoneyType, amount: number): void {
    const before = this.shown[type];
    this.shown[type] = amount;
    const field = this.element.querySelector<HTMLElement>(`.${type}`);
    const text = field?.querySelector('span');
    if (!field || !text || before === amount) return;
    field.classList.toggle('long', numberWithCommas(amount).length > LONG);
    if (before === undefined) return count(text, amount, 0);
    const gain = amount > before;
    const tell = (): void => {
      field.classList.toggle('gain', gain);
      field.classList.toggle('loss', !gain);
      // More may have come meanwhile.
      count(text, this.shown[type] ?? amount);
      this.fade(field);
    };
    // A card that celebrates has yet to tell of it, and sends the money from there.
    const place = document.querySelector('.festive') ? undefined : source();
    if (gain) return flyToPurse(type, place, amount - before, tell);
    tell();
    const coin = coinOf(type);
    const purse = spotOf(coin);
    bump(coin);
    if (purse && place) void fly({ ...coins(type, before - amount), from: purse, to: place });
  }

  /** The colour of the last change stays for a while, also where nothing moves. */
  private fade(field: HTMLElement): void {
    this.fading.get(field)?.();
    this.fading.set(
      field,
      this.later(() => field.classList.remove('gain', 'loss'), TOLD),
    );
  }
}

const coinOf = (type: MoneyType): Element | null => document.querySelector(`.moneyBox > .${type} > img`);

const coins = (type: MoneyType, amount: number): Pick<Flight, 'picture' | 'width' | 'scale' | 'count'> => ({
  picture: addressOf(MONEY[type]) ?? '',
  width: 28,
  scale: 0.8,
  count: Math.min(amount, COINS),
});

/** What the player has earned somewhere flies into their purse. `landed` runs with each coin. */
export function flyToPurse(
  type: MoneyType,
  from: Spot | undefined,
  amount: number,
  landed: () => void = () => {},
): void {
  const coin = coinOf(type);
  const to = spotOf(coin);
  const arrive = (): void => {
    bump(coin);
    landed();
  };
  if (from && to) void fly({ ...coins(type, amount), from, to, landed: arrive });
  else arrive();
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
