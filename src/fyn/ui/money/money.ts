import { addressOf } from '../../../platform/images.ts';
import { Widget } from '../../../platform/widget.ts';
import { fyn } from '../../fyn.ts';
import type { Money } from '../../models/news.ts';
import { calm, fly, spotOf } from '../screen/flights.ts';
import { numberWithCommas } from '../words/formats.ts';

/** What the money box shows: barn bucks, credits and crop coins. */
export const MONEY = { bb: 'icon_barnbucks', credits: 'icon_credits', cropCoins: 'icon_crop_coin' } as const;
export type MoneyType = keyof typeof MONEY;

const TYPES: readonly MoneyType[] = ['cropCoins', 'credits', 'bb'];
/** More digits have to be smaller. */
const LONG = 7;
const COUNTING = 2000;
/** Nobody reads more numbers than one in so many milliseconds. */
const GLANCE = 50;

/** Shows what the player owns. Amounts that change count up or down, while coins fly into the box or out of it. */
export class MoneyBox extends Widget {
  private readonly shown: Money = {};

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
    if (before === undefined) {
      text.textContent = numberWithCommas(amount);
      return;
    }
    const gain = amount > before;
    field.classList.remove('gain', 'loss');
    field.classList.add(gain ? 'gain' : 'loss');
    count(text, before, amount, () => field.classList.remove('gain', 'loss'));
    fly(() => {
      const box = spotOf(field.querySelector('img'));
      // Over a plot, money would seem to be for it.
      const away = spotOf(document.getElementById('nav'));
      const picture = addressOf(MONEY[type]);
      if (!box || !away || !picture) return undefined;
      const [from, to] = gain ? [away, box] : [box, away];
      return { picture, width: 28, from, to, scale: gain ? 0.8 : 1.6, count: 5 };
    });
  }
}

const counts = new WeakMap<Element, ReturnType<typeof setTimeout>>();

/** Counts a text from one number to another. A new count takes over from the one under way. */
export function count(text: Element, from: number, to: number, done: () => void = () => {}): void {
  const begun = performance.now();
  clearTimeout(counts.get(text));
  const step = (): void => {
    const passed = Math.min((performance.now() - begun) / COUNTING, 1);
    const eased = (1 - Math.cos(passed * Math.PI)) / 2;
    const amount = numberWithCommas(passed < 1 && !calm() ? Math.trunc(from + (to - from) * eased) : to);
    // The same text once more would lay out the bar anew.
    if (text.textContent !== amount) text.textContent = amount;
    if (passed < 1 && text.isConnected) counts.set(text, setTimeout(step, GLANCE));
    else done();
  };
  step();
}
