import { dict } from '../../../core/strings.ts';
import { make, partsOf, remove } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import type { GamesId } from '../../api/records.ts';
import { getAssetImage } from '../../pictures.ts';
import { bump, fly, spotOf } from '../screen/flights.ts';
import { count } from './money.ts';

interface Fish {
  weight: number;
  /** Selects the picture `derby_fish_<size>`. */
  size: string;
}

/** Pixels between two fish. */
const APART = 12;
const COUNTING = 1500;
const SEEN = 800;

/**
 * Animates fish that change owner in a derby: they fly to the new owner's box, which counts up their total weight.
 * Returns a function that ends the animation at once.
 */
export function derbyFishFly(from: GamesId, to: GamesId, fishes: readonly Fish[]): () => void {
  const receiver = document.getElementById(`fisherBox_${to}`);
  const [start, end] = [spotOf(document.getElementById(`fisherBox_${from}`)), spotOf(receiver)];
  const sky = make('div');
  const clear = (): void => remove(sky);
  if (!receiver || !start || !end) return clear;
  const width = receiver.offsetWidth;
  document.body.append(sky);
  const flights = fishes.map(({ size }, i) => {
    const picture = getAssetImage(`derby_fish_${size}`);
    const place = { left: start.left + (i % 3) * APART, top: start.top + (i % 2) * APART };
    return (
      picture && fly({ picture, width, from: place, to: end, scale: 0.3, landed: () => bump(receiver) }, sky)
    );
  });
  const counter = make('b', 'fishCount', dict('labelKg', html`<span class="weight"></span>`));
  Object.assign(counter.style, { left: `${end.left}px`, top: `${receiver.getBoundingClientRect().top}px` });
  sky.append(counter);
  const total = fishes.reduce((sum, { weight }) => sum + weight, 0);
  count(partsOf(counter, 'weight').weight, total, COUNTING, () =>
    setTimeout(() => Promise.allSettled(flights).then(clear), SEEN),
  );
  return clear;
}
