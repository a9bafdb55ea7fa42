/*
 * Fills a ranking with players sorted by score and reveals its rows from the last place to the
 * first. `create` hides the rows and requests the profiles, `seat` fills in the players, and
 * `showWinners` then calls itself through timers until the first place is visible. Rows, score
 * blocks and sorted ids are matched by index, so the markup must list the places in order, best
 * first.
 */
import { thousands } from '../../../core/format.ts';
import { string } from '../../../core/strings.ts';
import { remove, setContent } from '../../../platform/dom.ts';
import { Widget } from '../../../platform/widget.ts';
import type { Profile } from '../../../vod/records.ts';
import { profiles } from '../../../vod/user/profile.ts';
import { Center, gc_center } from '../../../widgets/center.ts';
import { prefersReducedMotion } from '../../../widgets/gcss.ts';
import { registerLayer } from '../../../widgets/layerStack.ts';
import { onClick } from '../../../widgets/taps.ts';
import { kp_portrait } from '../../portrait.ts';
import '../../texts.ts';
import { find } from '../screen.ts';
import { ranking } from './rank.html.ts';

export interface RankOptions {
  /** The element that the ranking covers. */
  $parent: HTMLElement;
  /** Scores by player id. */
  scores: Record<string, number | undefined>;
  /** Called when the winner is shown, or if there are no players. */
  onEnd: () => void;
}

/** Milliseconds before the first place appears, and between two places. */
const START_DELAY = 200;
/**
 * Also the base of the animations: a row pops in within half of it, and a sparkle takes one to two
 * times as long for each direction.
 */
const PLACE_TIME = 500;
const POP_IN: Keyframe[] = [
  { opacity: 0, transform: 'scale(0.8)' },
  { opacity: 1, transform: 'none' },
];
const PULSE: Keyframe[] = [{ transform: 'none' }, { transform: 'scale(0.8)' }];
const TWINKLE: Keyframe[] = [{ opacity: 1 }, { opacity: 0.5 }];

/** Shows the ranking of a game, from the last place to the first. A tap closes it. */
export class kp_rank extends Widget<RankOptions> {
  static override defaults = { scores: {}, onEnd: (): void => {} };

  protected override create(): void {
    super.create();
    const { element, options } = this;
    // A game can supply its own markup in the element. It needs the same classes, and in each
    // `.finalScore` a canvas, a name with a span, and a point element.
    if (!element.childElementCount) setContent(element, ranking());
    element.classList.add('kp_rank');
    options.$parent.append(element);
    const dismiss = (): void => remove(element);
    onClick(element, dismiss);
    registerLayer(this, { dismiss });
    // Hidden rows keep their space, so the layout does not jump when they appear.
    for (const place of this.all('.rank')) place.style.visibility = 'hidden';
    const { scores } = options;
    // Highest score first, with a missing score as 0: `{ b: undefined, a: 12 }` gives a, then b.
    // Equal scores keep the order of the keys.
    const ids = Object.keys(scores).sort((a, b) => (scores[b] ?? 0) - (scores[a] ?? 0));
    profiles(
      ids,
      this.whileAlive((people) => this.seat(ids, people)),
    );
  }

  private all(selector: string): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>(selector)];
  }

  private seat(ids: string[], people: Record<string, Profile>): void {
    const blocks = this.all('.finalScore');
    for (const [i, block] of blocks.entries()) {
      // Undefined if there are fewer players than blocks; such a block is hidden. Players beyond
      // the last block are not shown.
      const userId = ids[i];
      block.hidden = !userId;
      if (!userId) continue;
      const player = people[userId] ?? {};
      kp_portrait.on(find(block, 'canvas'), { userId, photo: player });
      // Set as text, so that markup in a name is displayed and not interpreted.
      find(block, '.name span').textContent = player.display ?? string('unknown');
      find(block, '.point').textContent = thousands(this.options.scores[userId] ?? 0);
    }
    for (const container of this.all('.rankContainer')) {
      const picture = container.querySelector('img');
      if (picture) gc_center.on(picture, { fill: Center.Single, horizontal: true, hide: false });
    }
    // Two players in four rows start at index 1, so the unused rows are never revealed.
    const count = Math.min(ids.length, blocks.length);
    if (count) this.later(() => this.showWinners(count - 1), START_DELAY);
    else this.options.onEnd();
  }

  /** Shows one place, then those before it. */
  private showWinners(last: number): void {
    // The wait comes before each place, including the last one. With two players, the rows appear
    // 700 and 1200 ms after seating.
    this.later(() => {
      const place = this.all('.rank')[last];
      if (place) place.style.visibility = 'visible';
      if (!prefersReducedMotion()) place?.animate(POP_IN, PLACE_TIME / 2);
      if (last) this.showWinners(last - 1);
      else this.animateWinner();
    }, PLACE_TIME);
  }

  private animateWinner(): void {
    // Comes before the check for reduced motion, because the game needs this call in either case.
    this.options.onEnd();
    if (prefersReducedMotion()) return;
    for (const winner of this.all('.first .rankContainer img')) this.repeat(winner, PULSE, PLACE_TIME);
    // Different speeds, so that the sparkles do not blink in unison.
    for (const sparkle of this.all('img.sparkle'))
      this.repeat(sparkle, TWINKLE, PLACE_TIME + Math.random() * PLACE_TIME);
  }

  private repeat(element: HTMLElement, frames: Keyframe[], duration: number): void {
    const options = { duration, iterations: Number.POSITIVE_INFINITY, direction: 'alternate' } as const;
    const animation = element.animate(frames, options);
    // These animations repeat forever, so they have to be cancelled when the widget ends.
    this.addCleanup(() => animation.cancel());
  }
}
