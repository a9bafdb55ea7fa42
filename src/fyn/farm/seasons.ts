import { make } from '../../platform/dom.ts';
import { CONFIG } from '../config.ts';
import { setBackground } from '../pictures.ts';
import { animateInSteps } from '../ui/screen/animatedWidget.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import type { FarmView } from './farmView.ts';

/** Seasonal weather and flying things over the farms of VIP players. */

/** The path of one thing across the farm. Positions are relative to the farm's upper left corner. */
interface Passage {
  left: number;
  top: number;
  begin?: string;
  end: string;
}

interface Flyer {
  picture: string;
  count: number;
  /** Seconds that the slowest of these things needs. */
  time: number;
  /** Plans one path. `nearness` is between 0 and 1; near things are larger and faster. */
  plan: (width: number, height: number, nearness: number) => Passage;
}

/** Seconds between the first start and the last. */
const SPREAD = 8;

const between = (least: number, most: number): number => least + Math.random() * (most - least);
const tangent = (degrees: number): number => Math.tan((degrees * Math.PI) / 180);

const fall =
  (turns: boolean) =>
  (width: number, height: number, nearness: number): Passage => {
    const path = `translate(${-tangent(between(-5, 5)) * height}px, ${height + 50}px)`;
    const rotation = `rotateY(${between(-180, 180)}deg) rotateZ(${between(-180, 180)}deg)`;
    return {
      left: between(0.1, 0.9) * width,
      top: between(-50, -30),
      begin: `scale(${nearness})`,
      end: turns ? `${path} ${rotation}` : path,
    };
  };

const fly =
  (upOnly: boolean) =>
  (width: number, height: number): Passage => {
    const climb = tangent(between(-5, 35)) * width;
    const up = upOnly || Math.random() < 0.5;
    return {
      left: -120,
      top: between(0.1, 0.9) * height,
      end: `translate(${width + 180}px, ${up ? -climb : climb}px)`,
    };
  };

const SEASONS = new Map<string | undefined, Flyer[]>([
  ['winter', [{ picture: 'snow', count: 15, time: 20, plan: fall(false) }]],
  ['spring', [{ picture: 'cherry', count: 15, time: 30, plan: fall(true) }]],
  [
    'fall',
    [
      { picture: 'witch_sprite', count: 1, time: 20, plan: fly(true) },
      { picture: 'bat_sprite', count: 4, time: 20, plan: fly(false) },
    ],
  ],
]);

/** Enables the effect of the configured season, unless the player has switched it off. The farm must be that of a VIP. */
export function showSeason(view: FarmView): void {
  const flyers = SEASONS.get(CONFIG.theme);
  if (!flyers) return;
  getStaticVars(
    view.whileAlive(({ snow }) => {
      if (snow !== 0)
        view.animations.weather = (air) => Math.max(...flyers.map((flyer) => takeOff(air, flyer)));
    }),
  );
}

/** Lets a group of things cross the farm once. Returns the seconds until the last one is gone. */
function takeOff(air: HTMLElement, { picture, count, time, plan }: Flyer): number {
  const { clientWidth, clientHeight } = air;
  for (let i = 0; i < count; i++) {
    const nearness = Math.random();
    const { left, top, begin = 'none', end } = plan(clientWidth, clientHeight, nearness);
    const thing = setBackground(make('div', picture), picture);
    Object.assign(thing.style, { left: `${left}px`, top: `${top}px` });
    air.append(thing);
    animateInSteps(
      thing,
      [{ transform: begin }, { transform: end }],
      time * (1 - nearness / 2),
      between(0, SPREAD),
    );
  }
  return time + SPREAD;
}
