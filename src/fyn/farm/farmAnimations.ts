import { make, remove } from '../../platform/dom.ts';
import { CONFIG } from '../config.ts';
import type { Plot } from '../models/plots.ts';
import { setBackground } from '../pictures.ts';
import { AnimatedWidget, AVERAGE, animateInSteps, RATE } from '../ui/screen/animatedWidget.ts';

/** Idle animations of the farm. Now and then one or two things move; in between, nothing does, to save battery. */

interface Move {
  frames: Keyframe[];
  seconds: number;
}

/** Number of random points to try before giving up the search for something that can move. */
const ATTEMPTS = 25;
/** Seconds that a butterfly takes to cross the farm. */
const FLIGHT = 5;

const swing = (turn: (by: number) => string, ...path: number[]): Keyframe[] =>
  path.map((by) => ({ transform: turn(by), easing: 'ease-in-out' }));
/** All animals face left. The transform keeps their feet and the shadow in place. */
const bow = (by: number): string => `skewX(${by}deg) scaleY(${1 - by / 130})`;

const SWAY: Move = { frames: swing((by) => `skewX(${by}deg)`, 0, -5, 4, -2.5, 1, 0), seconds: 1.8 };
const NOD: Move = { frames: swing(bow, 0, 8, 6, 9, 7, 0), seconds: 1.6 };
const PECK: Move = { frames: swing(bow, 0, 18, 5, 18, 8, 18, 0), seconds: 1.1 };
const JUMP: Move = { frames: swing((by) => `translateY(${by}%)`, 0, -16, 0, -6, 0), seconds: 0.8 };

/** Swims to the left and back, always facing forwards. */
const SWIM: Move = {
  frames: [
    { transform: 'none', easing: 'ease-in-out' },
    { transform: 'translateX(-130%)', offset: 0.45 },
    { transform: 'translateX(-130%) scaleX(-1)', offset: 0.55, easing: 'ease-in-out' },
    { transform: 'scaleX(-1)', offset: 0.93 },
    { transform: 'none' },
  ],
  seconds: 6,
};

/** Movements by type of occupant. */
const MOVES = new Map([
  ['crop', SWAY],
  ['tree', SWAY],
  ['livestock', NOD],
  ['babyLivestock', NOD],
  ['contest', NOD],
  ['Pandemic', NOD],
]);
const BIRD = /chick|hen|rooster|duck|goose|swan|turkey/i;

function moveOf({ occupant: { type = '', icon = '' } }: Plot): Move | undefined {
  const move = MOVES.get(type);
  return move === NOD && BIRD.test(icon) ? PECK : move;
}

export class FarmAnimations extends AnimatedWidget<{ plotAt: (element: Element) => Plot | undefined }> {
  /**
   * Starts the weather effect of the season and returns its duration in seconds. It is the first animation after the
   * farm opens or, if its code loads later, the next one.
   */
  weather: ((air: HTMLElement) => number) | undefined;
  private hadWeather = false;

  protected override create(): void {
    super.create();
    this.scheduleNext(1500);
  }

  protected override move(): void {
    if (this.weather && (!this.hadWeather || Math.random() < 0.01)) {
      this.hadWeather = true;
      // The pause is shorter than usual: this effect lasts so long that other animations would otherwise hardly ever run.
      return this.scheduleNext(2000 * this.cross(this.weather));
    }
    const chance = Math.random();
    const seconds = chance < 0.05 ? this.cross(cloud) : chance < 0.12 ? this.flutter() : this.stirTwo();
    this.scheduleNext((1000 * seconds * RATE) / AVERAGE);
  }

  /** Both animations share their frames, so two cost no more than one. Returns the duration in seconds. */
  private stirTwo(): number {
    return Math.max(this.stir(), this.stir());
  }

  /** Animates something at a random visible point of the farm that nothing covers. */
  private stir(): number {
    const { left, top, width, height } = this.element.getBoundingClientRect();
    for (let i = 0; i < ATTEMPTS; i++) {
      const [x, y] = [left + Math.random() * width, top + Math.random() * height];
      const place = document.elementFromPoint(x, y)?.closest('.sector, .yieldModifier, .onPond');
      const seconds = place && this.stirAt(place);
      if (seconds) return seconds;
    }
    return this.flutter();
  }

  private stirAt(place: Element): number | undefined {
    if (place instanceof HTMLElement && place.matches('.yieldModifier')) return walk(place);
    if (place.matches('.onPond')) return play(place, SWIM);
    const sign = place.querySelector('.status, .invitation');
    if (sign && Math.random() < 0.4) return play(sign, JUMP);
    const picture = place.querySelector('.itemImage');
    const plot = this.options.plotAt(place);
    const move = plot && moveOf(plot);
    return picture && move ? play(picture, move) : undefined;
  }

  /** In winter, a cloud takes the butterfly's place. */
  private flutter(): number {
    return this.cross(CONFIG.theme === 'winter' ? cloud : butterfly);
  }

  /** Lets something cross the visible part of the farm. Returns the duration in seconds. */
  private cross(pass: (air: HTMLElement) => number): number {
    const air = make('div', 'farmAir');
    air.style.top = `${this.element.scrollTop}px`;
    this.element.append(air);
    const seconds = pass(air);
    this.later(() => remove(air), seconds * 1000);
    return seconds;
  }
}

function play(thing: Element, { frames, seconds }: Move): number {
  animateInSteps(thing, frames, seconds);
  return seconds;
}

/** Flies across the farm on a wavy path. */
function butterfly(air: HTMLElement): number {
  const { clientWidth: width, clientHeight: height } = air;
  const thing = setBackground(make('div', 'butterfly'), 'butterfly');
  const top = (0.15 + 0.5 * Math.random()) * height;
  const direction = Math.random() < 0.5 ? 1 : -1;
  const beats = FLIGHT * RATE;
  const frames = Array.from({ length: beats + 1 }, (_, i) => {
    const gone = i / beats;
    const x = (width + 40) * (direction > 0 ? gone : 1 - gone) - 40 + 24 * Math.sin(gone * 21);
    const y = top + 40 * Math.sin(gone * 9) + 14 * Math.sin(gone * 37);
    // Alternates between open and half-closed wings.
    return {
      transform: `translate(${x}px, ${y}px) rotate(${direction * 25}deg) scaleX(${i % 4 < 2 ? 1 : 0.4})`,
    };
  });
  air.append(thing);
  return play(thing, { frames, seconds: FLIGHT });
}

function cloud(air: HTMLElement): number {
  const shadow = make('div', 'cloudShadow');
  air.append(shadow);
  const frames = [{ transform: 'translateX(-100%)' }, { transform: `translateX(${air.clientWidth}px)` }];
  return play(shadow, { frames, seconds: 9 });
}

/** Length of one step, as a fraction of the fence. */
const STEP = 0.08;

/** Moves the yield modifier one step along the fence, and turns it around at the ends. */
function walk(walker: HTMLElement): number {
  const { style } = walker;
  const back = walker.classList.contains('back');
  const at = Number(style.getPropertyValue('--at')) + (back ? -STEP : STEP);
  style.setProperty('--at', String(Math.min(Math.max(at, 0), 1)));
  if (at <= 0 || at >= 1) walker.classList.toggle('back');
  return 2;
}
