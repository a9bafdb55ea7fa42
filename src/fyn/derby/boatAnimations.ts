import { make } from '../../platform/dom.ts';
import { imageAt } from '../../platform/images.ts';
import type { Html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import type { GamesId } from '../api/records.ts';
import { animateAndRemove, areAnimationsOff } from '../ui/screen/flights.ts';

/** Position and size of a boat within this layer, in pixels. */
interface Berth {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Pixels that content rises above a boat. */
const RISE = 30;
/** Durations in milliseconds. Several fish jump one after the other, `APART` milliseconds apart. */
const FLOAT = 2500;
const LEAP = 900;
const APART = 140;
const CAST = 1300;

/**
 * Draws animations above the boats. Because it is a separate layer with cached positions, they do not cause a new
 * layout of the boats.
 */
export class BoatAnimations extends Widget<{ boats: ReadonlyMap<GamesId, Element> }> {
  private readonly berths = new Map<GamesId, Berth>();

  protected override create(): void {
    super.create();
    this.element.classList.add('air');
    this.listenSize(() => this.measure());
  }

  /** Lets content rise above a boat and fade out. */
  float(userId: GamesId, content: Html | string, duration = FLOAT): void {
    const berth = this.berthOf(userId);
    if (!berth || document.hidden) return;
    const note = make('span', 'risen', content);
    place(note, berth, { width: 1 });
    const end = areAnimationsOff() ? 'none' : `translateY(-${RISE}px)`;
    const frames = [
      { opacity: 0, transform: 'scale(0.4)' },
      { opacity: 1, transform: 'scale(1.15)', offset: 0.1 },
      { opacity: 1, transform: 'scale(1)', offset: 0.2 },
      { opacity: 1, transform: end, offset: 0.8 },
      { opacity: 0, transform: end },
    ];
    this.show(note, frames, { duration, easing: 'ease-out' });
  }

  /** Lets fish jump out of the water into a boat. */
  leap(userId: GamesId, fishes: readonly string[]): void {
    const berth = this.berthOf(userId);
    if (!berth || areAnimationsOff()) return;
    for (const [i, address] of fishes.entries()) {
      const fish = imageAt(address, 'leaping');
      place(fish, berth, { x: 0.32, y: 0.3, width: 0.36 });
      const side = i % 2 ? 1 : -1;
      const frames = [
        { opacity: 0, transform: `translate(${side * 140}%, 60%) rotate(${side * 70}deg)` },
        { opacity: 1, transform: `translate(${side * 90}%, -110%) rotate(${side * 20}deg)`, offset: 0.4 },
        { opacity: 1, transform: `translate(${side * 25}%, -140%) rotate(${side * -30}deg)`, offset: 0.6 },
        { opacity: 0, transform: `translate(0, 0) rotate(${side * -90}deg) scale(0.5)` },
      ];
      this.show(fish, frames, { duration: LEAP, delay: i * APART, fill: 'backwards', easing: 'ease-in-out' });
    }
  }

  /** Draws a line from one boat to another, to show who acts on whom. */
  cast(from: GamesId, to: GamesId, isMine: boolean): void {
    const [start, end] = [this.berthOf(from), this.berthOf(to)];
    if (!start || !end || from === to || areAnimationsOff()) return;
    const [[x, y], [toX, toY]] = [hullOf(start), hullOf(end)];
    const line = make('span', 'line');
    const opacity = isMine ? 1 : 0.5;
    line.style.width = `${Math.hypot(toX - x, toY - y)}px`;
    const position = `translate(${x}px, ${y}px) rotate(${Math.atan2(toY - y, toX - x)}rad)`;
    const frames = [
      { opacity, transform: `${position} scaleX(0)` },
      { opacity, transform: `${position} scaleX(1)`, offset: 0.3 },
      { opacity, transform: `${position} scaleX(1)`, offset: 0.7 },
      { opacity: 0, transform: `${position} scaleX(1)` },
    ];
    this.show(line, frames, { duration: CAST, easing: 'ease-out' });
  }

  private berthOf(userId: GamesId): Berth | undefined {
    if (!this.berths.size) this.measure();
    return this.berths.get(userId);
  }

  private measure(): void {
    const { left, top } = this.element.getBoundingClientRect();
    for (const [userId, boat] of this.options.boats) {
      const { x, y, width, height } = boat.getBoundingClientRect();
      this.berths.set(userId, { x: x - left, y: y - top, width, height });
    }
  }

  private show(element: HTMLElement, frames: Keyframe[], options: KeyframeAnimationOptions): void {
    this.element.append(element);
    void animateAndRemove(element, frames, options);
  }
}

const hullOf = ({ x, y, width, height }: Berth): [number, number] => [x + width / 2, y + height * 0.55];

/** Positions an element. The values are relative to the size of the boat. */
function place({ style }: HTMLElement, berth: Berth, { x = 0, y = 0, width = 1 }): void {
  style.left = `${berth.x + x * berth.width}px`;
  style.top = `${berth.y + y * berth.height}px`;
  style.width = `${width * berth.width}px`;
}
