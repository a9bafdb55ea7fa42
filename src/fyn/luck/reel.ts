import { make } from '../../platform/dom.ts';
import { Widget } from '../../platform/widget.ts';
import { Media } from '../ui/screen/media.ts';
import { move } from './motion.ts';
import { LOOT_TYPES } from './spins.ts';

/** Number of pictures in the strip. The last ones repeat the first, so that the strip can rotate endlessly. */
const CELLS = 15;
const REPEATED = 3;
const ROUND = CELLS - REPEATED;
/** Index of the picture that shows the result. */
const RESULT = 1;

const SWING = 200;
const LAP = 1000;
const SETTLE = 260;

const at = (cell: number): string => `translateX(${(cell / CELLS) * 100}%)`;

/** One reel: a strip of bags that rotates until the result is known. */
export class fyn_spinner extends Widget {
  private readonly cells = Array.from({ length: CELLS }, () => make('i'));
  private readonly strip = make('div', 'strip', ...this.cells);
  /** The bag to stop at. Undefined until it is known; null to stop without a result. */
  private result: number | null | undefined;

  protected override create(): void {
    super.create();
    this.element.append(this.strip);
    this.fill();
  }

  /** Rotates until the result is known, and then for one more lap. */
  async spin(): Promise<void> {
    this.result = undefined;
    this.element.classList.remove('locked');
    await move(this, this.strip, [at(0), at(0.5)], SWING, 'ease-out');
    let start = 0.5;
    let isLast: boolean;
    do {
      isLast = this.result !== undefined;
      await move(this, this.strip, [at(start), at(-ROUND)], LAP);
      start = 0;
    } while (!isLast && this.result !== null);
    if (this.result !== null) this.fill(this.result);
    new Media('lock').play();
    this.element.classList.add('locked');
    await move(this, this.strip, [at(-0.5), at(0.12), at(0)], SETTLE, 'ease-out');
  }

  stopAt(result: number): void {
    this.result = result;
  }

  /** Stops immediately, without a result. */
  stop(): void {
    this.result = null;
    for (const animation of this.strip.getAnimations()) animation.finish();
  }

  private fill(result?: number): void {
    const bags = this.cells.map(() => Math.floor(Math.random() * LOOT_TYPES.length));
    if (result !== undefined) bags[RESULT] = result;
    for (const [i, cell] of this.cells.entries()) cell.dataset.loot = String(bags[i % ROUND]);
  }
}
