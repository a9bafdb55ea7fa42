import type { Milliseconds } from '../api/records.ts';
import { areAnimationsOff } from '../ui/screen/flights.ts';

/** Animations of the derby. They use only transform and opacity, which need no new layout. */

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

/** Plays an animation, unless the player prefers reduced motion. */
export function play(element: Element, frames: Keyframe[], duration: Milliseconds): void {
  if (!areAnimationsOff()) element.animate(frames, { duration, easing: 'ease-in-out' });
}
