import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { make, partOf, partsOf, remove, setContent } from '../../platform/dom.ts';
import { copyOf } from '../../platform/images.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId, PlotCrd } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { showPastNames, showSummary, showTutorial } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Farm, refreshPlot, theAccount } from '../models/account.ts';
import { type FriendlyDisplay, getFriendlyDisplay } from '../models/blocks.ts';
import { theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { isVIP } from '../models/membership.ts';
import type { PlotKey } from '../models/news.ts';
import type { Plot } from '../models/plots.ts';
import { getStaticVars } from '../ui/deviceSettings.ts';
import { readableSeconds } from '../ui/durations.ts';
import { apiError } from '../ui/failures.ts';
import { setBackground } from '../ui/pictures.ts';
import { fyn_portrait } from '../ui/portrait.ts';
import { mainArea, Screen } from '../ui/screen.ts';
import { carrierCheck } from './carrierClaim.ts';
import { BUILDINGS, farm as farmTemplate } from './farm.html.ts';
import { markFarm, markSanctuary } from './marks.ts';
import { plotName } from './names.ts';
import { showSeason } from './seasons.ts';
import { holdPlot, tapBuilding, tapPlot } from './taps.ts';
import { shownTime, tile } from './tile.html.ts';

export interface FarmOptions {
  userId: GamesId;
  /** A plot that gets a tap once the farm is drawn. */
  crd?: PlotCrd;
}

const TICK = 500;
/** So much later the catalogue is asked again for what it did not tell. */
const NAMES_AGAIN = 10_000;

/** One player's farm: the plots, the buildings above them, and how much time is left until they need somebody. */
export class FarmView extends Screen<FarmOptions> {
  farm: Farm | undefined;
  profile: FriendlyDisplay | undefined;
  /** Plots whose time is up, until the service has told how they are now. */
  private readonly asked = new Set<PlotCrd>();

  protected override create(): void {
    super.create();
    fyn.currentFarm = this;
    this.own(() => {
      if (fyn.currentFarm === this) fyn.currentFarm = undefined;
    });
    this.listen('fyn.plot', (plot) => this.onPlot(plot), window);
    this.listen('fyn.farm', (userId) => userId === this.userId && this.refresh(), window);
    this.every(() => this.tick(), TICK);
    getStaticVars(({ timer }) => this.element.classList.toggle('withoutTimers', timer === 0));
    this.load();
  }

  get userId(): GamesId {
    return this.options.userId;
  }

  get isOwn(): boolean {
    return this.userId === theUser.userId;
  }

  plot(crd: PlotCrd): Plot | undefined {
    return this.farm?.sectors[`sector_${crd}`];
  }

  building(kind: (typeof BUILDINGS)[number]): Plot | undefined {
    return this.farm?.freeholds[`freehold_0_${BUILDINGS.indexOf(kind)}`];
  }

  /** Reads the farm anew. Until it is here, the old one stays. */
  refresh(): void {
    theAccount.del(this.userId);
    if (this.isOwn) theInventory.forget();
    this.load();
  }

  /** Keeps a second action off a plot. Gives the operation that ends this; nothing when one is under way. */
  lock(plot: PlotKey): (() => void) | undefined {
    const element = this.elementOf(plot);
    if (!element || element.querySelector('.wait')) return undefined;
    const sign = make('span', 'wait', copyOf('ajaxLoader'));
    element.append(sign);
    return () => remove(sign);
  }

  private load(): void {
    getFriendlyDisplay(
      this.userId,
      this.whileHere((profile) => {
        this.profile = profile;
        this.loadFarm();
      }),
    );
  }

  private loadFarm(): void {
    // Other players' farms change while the player is away.
    if (!this.isOwn) theAccount.del(this.userId);
    theAccount.get(
      this.userId,
      this.whileHere((farm) => this.show(farm)),
      this.whileHere((error) => apiError(error, () => this.load())),
    );
  }

  private show(farm: Farm): void {
    const first = !this.farm;
    this.farm = farm;
    this.asked.clear();
    const crds = Object.values(farm.sectors).map(({ s_crd }) => s_crd.split('_').map(Number));
    const largest = (place: 0 | 1): number => Math.max(...crds.map((crd) => crd[place] ?? 0)) + 1;
    this.draw(farmTemplate({ farm, rows: largest(0), columns: largest(1) }));
    fyn_portrait.on(partOf(this.element, 'profilePic', HTMLCanvasElement), { userId: this.userId });
    this.bind();
    this.tick();
    markFarm(this, farm);
    showSeason(this, farm);
    this.name();
    this.namePlots([...Object.values(farm.sectors), ...Object.values(farm.freeholds)]);
    const { crd } = this.options;
    const plot = first && crd && this.plot(crd);
    if (plot) tapPlot(this, plot);
    carrierCheck();
    showTutorial();
  }

  private bind(): void {
    const { fence, farmOwner, sectors } = partsOf(this.element, 'fence', 'farmOwner', 'sectors');
    setBackground(fence, CONFIG.theme === 'winter' ? 'tileFenceSnow' : 'fenceTile');
    this.listen('gc.drag.click', () => showSummary(this.userId), farmOwner);
    const under = (target: EventTarget | null): Plot | undefined => {
      const element = target instanceof Element && target.closest('.sectors > .sector');
      return element ? this.plot(element.id.slice(2)) : undefined;
    };
    // The plots are drawn anew all the time: their place hears for them.
    this.listen(
      'gc.drag.click',
      (_, { target }) => {
        const plot = under(target);
        if (plot) tapPlot(this, plot);
      },
      sectors,
    );
    this.listen(
      'gc.drag.hold',
      (press, { target }) => {
        const plot = under(target);
        press.handled = true;
        if (plot) holdPlot(this, plot);
      },
      sectors,
    );
    for (const kind of BUILDINGS) {
      const element = this.element.querySelector(`#freehold_${kind}`);
      if (!element) continue;
      this.listen('gc.drag.click', () => tapBuilding(this, kind), element);
    }
  }

  private name(): void {
    if (this.isOwn) return this.say(string('labelMyFarm'));
    this.say(this.profile?.display ?? '', {
      isUsername: true,
      vip: isVIP(this.farm),
      onTap: () => showPastNames(this.userId),
    });
  }

  /** Tells what stands on plots to who cannot see it, at first without the names that have to be asked for. */
  private namePlots(plots: Plot[]): void {
    const names = (): void => {
      for (const plot of plots) {
        const element = this.elementOf(plot);
        if (element) element.ariaLabel = plotName(plot, this.farm?.relationship ?? 'stranger');
      }
    };
    names();
    const itemIds = plots.flatMap(({ itemId }) => itemId || []);
    const ask = (): void => theItem.all([...new Set(itemIds)], this.whileHere(names), this.whileHere(again));
    const again = (): void => void this.later(ask, NAMES_AGAIN);
    ask();
  }

  private onPlot(key: PlotKey): void {
    const plot = key.gamesId === this.userId && theAccount.plot(key);
    const element = plot && this.elementOf(plot);
    if (!element) return;
    this.asked.delete(plot.s_crd);
    setContent(element, tile(plot));
    this.namePlots([plot]);
    if (this.farm && element.id === 'freehold_sanctuary') markSanctuary(this, this.farm, element);
    this.tick();
  }

  private elementOf({ plotType, s_crd }: PlotKey): HTMLElement | null {
    const id = plotType === 'sector' ? `s_${s_crd}` : `freehold_${BUILDINGS[Number(s_crd.slice(2))]}`;
    return this.element.querySelector<HTMLElement>(`#${id}`);
  }

  /** Writes the time that is left on each plot. One whose time is up is asked how it is now. */
  private tick(): void {
    for (const plot of Object.values(this.farm?.sectors ?? {})) {
      if (!shownTime(plot) || this.asked.has(plot.s_crd)) continue;
      const left = Math.ceil(((plot.timeRemainTillAction?.endsAt ?? 0) - now()) / 1000);
      const timer = this.elementOf(plot)?.querySelector('.timer');
      if (timer) timer.textContent = left > 0 ? readableSeconds(left, { trim: true }) : '';
      if (left > 0) continue;
      this.asked.add(plot.s_crd);
      refreshPlot(plot);
    }
  }
}

/** Opens the farm of a player. */
export function showFarm(userId: GamesId, options: { crd?: PlotCrd } = {}): void {
  FarmView.on(mainArea(), { userId, ...options });
}
