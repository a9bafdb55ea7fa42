import { make, remove } from '../../platform/dom.ts';
import { imageAt } from '../../platform/images.ts';
import type { Html } from '../../platform/markup.ts';
import type { Milliseconds } from '../api/records.ts';
import { calm } from '../ui/screen/flights.ts';

/** How things move in a derby: by transform and opacity only. */

export const PUMP: Keyframe[] = [
  { transform: 'scale(1)' },
  { transform: 'scale(1.25) rotate(-4deg)', offset: 0.2 },
  { transform: 'scale(0.94)', offset: 0.45 },
  { transform: 'scale(1.1)', offset: 0.65 },
  { transform: 'scale(1)' },
];

export const SHAKE: Keyframe[] = [0, -9, 9, -7, 7, -4, 4, 0].map((angle) => ({
  transform: `translateX(${angle / 2}px) rotate(${angle}deg)`,
}));

export const GLOW: Keyframe[] = [
  { opacity: 0, transform: 'scale(0.6)' },
  { opacity: 1, transform: 'scale(1.15)', offset: 0.3 },
  { opacity: 0, transform: 'scale(1.4)' },
];

/** Moves an element and brings it back. With reduced motion, it stays. */
export function play(element: Element, frames: Keyframe[], duration: Milliseconds): void {
  if (!calm()) element.animate(frames, { duration, easing: 'ease-in-out' });
}

/** How far down in a fisher's box the boat lies. */
const HULL = 0.55;

const RISE = 30;
const SAID = 2500;

/** Lets something rise over an element and go. */
export function float(element: Element, content: Html | string, duration = SAID): void {
  if (document.hidden) return;
  const note = make('span', 'risen', content);
  element.append(note);
  const end = calm() ? 'none' : `translateY(-${RISE}px)`;
  const frames = [
    { opacity: 0, transform: 'scale(0.4)' },
    { opacity: 1, transform: 'scale(1.15)', offset: 0.1 },
    { opacity: 1, transform: 'scale(1)', offset: 0.2 },
    { opacity: 1, transform: end, offset: 0.8 },
    { opacity: 0, transform: end },
  ];
  goAfter(note, frames, { duration, easing: 'ease-out' });
}

const LEAP = 900;
const APART = 140;

/** Lets fish jump out of the water into a boat. */
export function leap(boat: Element, fishes: readonly string[]): void {
  if (calm()) return;
  for (const [i, address] of fishes.entries()) {
    const fish = imageAt(address, 'leaping');
    boat.append(fish);
    const side = i % 2 ? 1 : -1;
    const frames = [
      { opacity: 0, transform: `translate(${side * 140}%, 60%) rotate(${side * 70}deg)` },
      { opacity: 1, transform: `translate(${side * 90}%, -110%) rotate(${side * 20}deg)`, offset: 0.4 },
      { opacity: 1, transform: `translate(${side * 25}%, -140%) rotate(${side * -30}deg)`, offset: 0.6 },
      { opacity: 0, transform: `translate(0, 0) rotate(${side * -90}deg) scale(0.5)` },
    ];
    goAfter(fish, frames, { duration: LEAP, delay: i * APART, fill: 'backwards', easing: 'ease-in-out' });
  }
}

const CAST = 1300;

/** Lets a line fly from one place to another, so that everybody sees who does something to whom. */
export function cast(water: Element, from: Element, to: Element): void {
  if (calm()) return;
  const [sea, start, end] = [water, from, to].map((element) => element.getBoundingClientRect());
  if (!sea || !start || !end) return;
  const middle = (box: DOMRect): [number, number] => [
    box.left + box.width / 2 - sea.left,
    box.top + box.height * HULL - sea.top,
  ];
  const [[x, y], [toX, toY]] = [middle(start), middle(end)];
  const line = make('span', 'line');
  line.style.width = `${Math.hypot(toX - x, toY - y)}px`;
  water.append(line);
  const place = `translate(${x}px, ${y}px) rotate(${Math.atan2(toY - y, toX - x)}rad)`;
  const frames = [
    { opacity: 1, transform: `${place} scaleX(0)` },
    { opacity: 1, transform: `${place} scaleX(1)`, offset: 0.3 },
    { opacity: 1, transform: `${place} scaleX(1)`, offset: 0.7 },
    { opacity: 0, transform: `${place} scaleX(1)` },
  ];
  goAfter(line, frames, { duration: CAST, easing: 'ease-out' });
}

/** An animation ends also where its element has gone before. */
function goAfter(element: Element, frames: Keyframe[], options: KeyframeAnimationOptions): void {
  const over = (): void => remove(element);
  element.animate(frames, options).finished.then(over, over);
}
