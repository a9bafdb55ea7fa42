import { make } from '../../platform/dom.ts';
import { Widget } from '../../platform/widget.ts';
import { isCalm } from '../../widgets/gcss.ts';
import { CONFIG } from '../config.ts';
import type { Farm } from '../models/account.ts';
import { isVIP } from '../models/membership.ts';
import { setBackground } from '../pictures.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import type { FarmView } from './farmView.ts';

/** What falls and flies over the farms of VIP players. */

interface DrifterOptions {
  /** Seconds of the slowest passage. */
  time: number;
}

/** One way across the farm, from its upper left corner on. */
interface Passage {
  left: number;
  top: number;
  begin?: string;
  end: string;
}

const between = (least: number, most: number): number => least + Math.random() * (most - least);
const tangent = (degrees: number): number => Math.tan((degrees * Math.PI) / 180);

/** Crosses its place again and again. */
abstract class Drifter<O extends DrifterOptions> extends Widget<O> {
  protected override create(): void {
    super.create();
    this.element.hidden = true;
    this.later(() => this.cross(), between(0, this.options.time / 2) * 1000);
  }

  /** What is nearer is larger and faster. */
  protected abstract plan(width: number, height: number, nearness: number): Passage;

  private cross(): void {
    const { element } = this;
    const { clientWidth = 0, clientHeight = 0 } = element.parentElement ?? {};
    const nearness = Math.random();
    const { left, top, begin = 'none', end } = this.plan(clientWidth, clientHeight, nearness);
    const duration = this.options.time * (1 - nearness / 2) * 1000;
    Object.assign(element.style, { left: `${left}px`, top: `${top}px` });
    element.hidden = false;
    element.animate([{ transform: begin }, { transform: end }], { duration, fill: 'forwards' });
    this.later(() => this.cross(), duration + between(0, 1000));
  }
}

class fyn_snow extends Drifter<DrifterOptions & { rotate: boolean }> {
  static override defaults = { time: 20, rotate: false };

  protected override plan(width: number, height: number, nearness: number): Passage {
    const fall = `translate(${-tangent(between(-5, 5)) * height}px, ${height}px)`;
    const turns = `rotateY(${between(-180, 180)}deg) rotateZ(${between(-180, 180)}deg)`;
    return {
      left: between(0.1, 0.9) * width,
      top: between(-50, -30),
      begin: `scale(${nearness})`,
      end: this.options.rotate ? `${fall} ${turns}` : fall,
    };
  }
}

class fyn_flyAcross extends Drifter<DrifterOptions & { upOnly: boolean }> {
  static override defaults = { time: 20, upOnly: false };

  protected override plan(width: number, height: number): Passage {
    const up = this.options.upOnly || Math.random() < 0.5;
    const climb = tangent(between(-5, 35)) * width;
    return {
      left: -this.element.offsetWidth - 60,
      top: between(0.1, 0.9) * height,
      end: `translate(${width + 120}px, ${up ? -climb : climb}px)`,
    };
  }
}

const SEASONS: Record<string, (add: (count: number, picture: string) => HTMLElement[]) => void> = {
  winter: (add) => {
    for (const flake of add(15, 'snow')) fyn_snow.on(flake);
  },
  spring: (add) => {
    for (const blossom of add(15, 'cherry')) fyn_snow.on(blossom, { time: 30, rotate: true });
  },
  fall: (add) => {
    for (const witch of add(1, 'witch_sprite')) fyn_flyAcross.on(witch, { upOnly: true });
    for (const bat of add(4, 'bat_sprite')) fyn_flyAcross.on(bat);
  },
};

/** Lets the configured season show in the air, unless the player has switched that off. */
export function showSeason(view: FarmView, farm: Farm): void {
  const season = SEASONS[CONFIG.theme ?? ''];
  if (!season || !isVIP(farm) || isCalm()) return;
  getStaticVars(
    view.whileHere(({ snow }) => {
      if (snow === 0) return;
      const air = make('div', 'air');
      view.element.append(air);
      season((count, picture) => {
        const all = Array.from({ length: count }, () => setBackground(make('div', picture), picture));
        air.append(...all);
        return all;
      });
    }),
  );
}
