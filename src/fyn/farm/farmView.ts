import { now } from '../../core/clock.ts';
import { retryWhenOnline } from '../../core/connection.ts';
import { MINUTE } from '../../core/dates.ts';
import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import { make, partOf, partsOf, remove, setContent } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { createImage } from '../../platform/images.ts';
import { theUser } from '../../vod/users.ts';
import { shieldPlace } from '../../widgets/shield.ts';
import { onClick, onHold } from '../../widgets/taps.ts';
import type { GamesId, PlotCrd } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import {
  mewheistPersona,
  showInterstitial,
  showPastNames,
  showSeason,
  showSummary,
  showTutorial,
} from '../doors.ts';
import { fyn } from '../fyn.ts';
import { BUILDINGS, type Building, buildingId, buildingOn, LANDMARKS, plotId } from '../landmarks.ts';
import { type Farm, theAccount } from '../models/account.ts';
import { type FriendlyDisplay, getFriendlyDisplay } from '../models/blocks.ts';
import type { Letter, PlotKey } from '../models/gameEvents.ts';
import { theInventory } from '../models/inventory.ts';
import { isVIP } from '../models/membership.ts';
import type { Plot } from '../models/plots.ts';
import { theUserQuests } from '../models/social.ts';
import { setBackground } from '../pictures.ts';
import { fyn_portrait } from '../ui/players/portrait.ts';
import { getStaticVars } from '../ui/screen/deviceSettings.ts';
import { apiError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { showNewComment, showNote } from './bubbles.ts';
import { carrierCheck } from './carrierClaim.ts';
import { farm as farmTemplate } from './farm.html.ts';
import { FarmAnimations } from './farmAnimations.ts';
import { layGround } from './ground.ts';
import { inviteToPlant } from './invitation.ts';
import { markBarn, markFarm, markNext, markSanctuary } from './marks.ts';
import { namePlots } from './names.ts';
import { awaitPictures } from './picturePlaceholders.ts';
import { pendingPlots } from './plots/actions/pendingPlots.ts';
import { dressPet } from './plots/pet/dressPet.ts';
import { heldPart, holdPlot, tapBuilding, tapPlot } from './taps.ts';
import { tile } from './tile.html.ts';
import { Timers } from './timers.ts';

interface FarmOptions {
  userId: GamesId;
  /** A plot to tap once the farm is drawn. */
  crd?: PlotCrd;
}

const TICK = 500;
/** Milliseconds between checks whether the farm is outdated. */
const AGE_CHECK_INTERVAL = MINUTE / 2;
const MAX_AGE = 5 * MINUTE;
/** Number of plots that fill a phone's screen. Only these are drawn at first; the others follow in batches. */
const SCREENFUL = 80;
const BATCH_SIZE = 30;

/** The farm of one player: plots, buildings, and the time until each needs attention. */
export class FarmView extends Screen<FarmOptions> {
  profile: FriendlyDisplay | undefined;
  private drawn = false;
  readonly animations = FarmAnimations.on(this.element, { plotAt: (element) => this.plotAt(element) });
  private readonly timers = new Timers(this);
  private drawnAt = 0;
  private readonly again = this.whileAlive(() => this.load());

  protected override create(): void {
    super.create();
    fyn.currentFarm = this;
    this.addCleanup(() => {
      if (fyn.currentFarm === this) fyn.currentFarm = undefined;
    });
    this.listen('fyn.plot', (plot) => this.onPlot(plot), window);
    this.listen('fyn.plotPending', (userId) => userId === this.userId && this.showPending(), window);
    this.listen('fyn.farm', (userId) => userId === this.userId && this.refresh(), window);
    // A farm that is loading updates the barn mark itself once it has loaded.
    this.listen('fyn.barn', () => !this.element.ariaBusy && this.farm && markBarn(this, this.farm), window);
    this.listen('fyn.letter', (letter) => this.onLetter(letter), window);
    this.every(() => this.timers.tick(), TICK);
    this.every(() => this.reloadIfOld(), AGE_CHECK_INTERVAL);
    getStaticVars(({ timer }) => this.element.classList.toggle('withoutTimers', timer === 0));
    this.updateTitle();
    this.load();
  }

  get userId(): GamesId {
    return this.options.userId;
  }

  get isOwn(): boolean {
    return this.userId === theUser.userId;
  }

  /** The latest cached version of the farm; undefined until the farm is drawn. */
  get farm(): Farm | undefined {
    return this.drawn ? theAccount.known(this.userId) : undefined;
  }

  plot(crd: PlotCrd): Plot | undefined {
    return this.farm?.sectors[`sector_${crd}`];
  }

  private plotAt({ id }: Element): Plot | undefined {
    const kind = BUILDINGS.find((building) => buildingId(building) === id);
    return kind ? this.building(kind) : this.plot(id.slice(plotId('').length));
  }

  building(kind: Building): Plot | undefined {
    return this.farm?.freeholds[`freehold_0_${BUILDINGS.indexOf(kind)}`];
  }

  /** Reloads the farm. The old version stays visible meanwhile. */
  refresh(): void {
    theAccount.expire(this.userId);
    theUserQuests.invalidate(this.userId);
    if (this.isOwn) theInventory.expireAll();
    // The cache repeats a pending request by itself. Thanks to the microtask, many letters that arrive together cause a
    // single reload.
    if (this.element.ariaBusy) return;
    this.element.ariaBusy = 'true';
    queueMicrotask(this.whileAlive(() => this.load()));
  }

  /** Shows a spinner on each plot that has a pending action. */
  private showPending(): void {
    const waiting = new Set(pendingPlots(this.userId).map((plot) => this.elementOf(plot)));
    for (const sign of this.element.querySelectorAll('.wait')) {
      if (!waiting.delete(sign.parentElement)) remove(sign);
    }
    for (const element of waiting) element?.append(make('span', 'wait', createImage('ajaxLoader')));
  }

  private load(): void {
    if (GC.native.ready) void showInterstitial();
    getFriendlyDisplay(
      this.userId,
      this.whileAlive((profile) => {
        this.profile = profile;
        this.updateTitle();
      }),
    );
    // Other players' farms change while the player is away.
    if (!this.isOwn) theAccount.expire(this.userId);
    this.element.ariaBusy = 'true';
    theAccount.get(
      this.userId,
      this.whileAlive((farm) => {
        this.element.ariaBusy = null;
        this.show(farm);
        showNote(this, farm);
        carrierCheck();
        showTutorial();
      }),
      this.whileAlive((error) => {
        // The old version stays visible until the connection is back.
        if (this.drawn && error.unreachable) return retryWhenOnline(this.again);
        this.element.ariaBusy = null;
        apiError(error, this.again);
      }),
    );
  }

  /** Reloads a farm that was drawn some minutes ago, because other players may have changed it. */
  private reloadIfOld(): void {
    if (!this.drawn || document.hidden || now() - this.drawnAt < MAX_AGE) return;
    theAccount.get(
      this.userId,
      this.whileAlive((farm) => this.show(farm)),
      () => {},
    );
  }

  private show(farm: Farm): void {
    const first = !this.drawn;
    this.drawn = true;
    this.drawnAt = now();
    const plots = Object.values(farm.sectors);
    const crds = plots.map(({ s_crd }) => s_crd.split('_').map(Number));
    const largest = (place: 0 | 1): number => Math.max(...crds.map((crd) => crd[place] ?? 0)) + 1;
    const drawnCount = first ? SCREENFUL : plots.length;
    this.draw(farmTemplate({ farm, rows: largest(0), columns: largest(1), drawn: drawnCount }));
    awaitPictures(this.element);
    this.bind();
    this.timers.tick();
    markFarm(this, farm);
    inviteToPlant(this);
    if (CONFIG.theme && isVIP(farm)) void showSeason(this);
    this.updateTitle();
    this.showPending();
    if (first) requestAnimationFrame(() => this.later(() => this.finish(farm, drawnCount), 0));
    else this.finish(farm, drawnCount);
    const { crd } = this.options;
    const plot = first && crd && this.plot(crd);
    if (plot) tapPlot(this, plot);
    raise(window, 'fyn.farmDrawn', this.userId);
  }

  /** Draws everything that the first frame can do without. */
  private finish(farm: Farm, drawnCount: number): void {
    const plots = Object.values(farm.sectors);
    fyn_portrait.on(partOf(this.element, 'profilePic', HTMLCanvasElement), { userId: this.userId });
    namePlots(this, [...plots.slice(0, drawnCount), ...Object.values(farm.freeholds)]);
    this.showPersona(this.building('bling'));
    this.dressPet(this.building('mood'));
    this.drawOn(plots.slice(drawnCount));
  }

  /** Draws the remaining plots in batches, so that taps are handled in between. */
  private drawOn(plots: Plot[]): void {
    if (!plots.length) return;
    this.redraw(plots.slice(0, BATCH_SIZE).flatMap(({ s_crd }) => this.plot(s_crd) ?? []));
    this.later(() => this.drawOn(plots.slice(BATCH_SIZE)), 0);
  }

  /** The main trophy can be the owner's figure from the sister game. */
  private showPersona(plot: Plot | undefined): void {
    const element = plot?.occupant.mhId && this.elementOf(plot);
    if (element) void mewheistPersona(element, plot.occupant.mhId);
  }

  private dressPet(plot: Plot | undefined): void {
    const element = plot && this.elementOf(plot);
    if (element) dressPet(this, element, plot);
  }

  private bind(): void {
    const { fence, farmOwner, farmRefresh, sectors } = partsOf(
      this.element,
      'fence',
      'farmOwner',
      'farmRefresh',
      'sectors',
    );
    layGround(this.element);
    setBackground(fence, CONFIG.theme === 'winter' ? 'tileFenceSnow' : 'fenceTile');
    onClick(farmOwner, () => showSummary(this.userId));
    onClick(farmRefresh, () => this.refresh());
    const under = (target: Element): Plot | undefined => {
      const element = target.closest('.sectors > .sector');
      return element ? this.plotAt(element) : undefined;
    };
    // Plots are redrawn all the time, so their common parent handles the events.
    onClick(sectors, (target) => {
      const plot = under(target);
      if (plot) tapPlot(this, plot);
    });
    onHold(
      sectors,
      (target) => {
        const plot = under(target);
        if (plot) holdPlot(this, plot);
      },
      (target) => {
        const plot = under(target);
        return plot && heldPart(this, plot);
      },
    );
    for (const kind of BUILDINGS) {
      const element = this.element.querySelector(`#${buildingId(kind)}`);
      if (!element) continue;
      onClick(element, () => tapBuilding(this, kind));
    }
  }

  private updateTitle(): void {
    // A screen or dialog on top of the farm sets its own title.
    if (this.element.inert) return;
    if (this.isOwn) return this.setTitle(string('labelMyFarm'));
    this.setTitle(this.profile?.display ?? '', {
      isUsername: true,
      vip: isVIP(this.farm),
      onTap: () => showPastNames(this.userId),
    });
  }

  private onPlot(key: PlotKey): void {
    const plot = key.gamesId === this.userId && theAccount.plot(key);
    const element = plot && this.elementOf(plot);
    if (!element) return;
    this.redraw([plot]);
    this.showPersona(plot);
    this.dressPet(plot);
    if (this.farm && element.id === buildingId('sanctuary')) markSanctuary(this, this.farm, element);
    if (this.farm && element.id === buildingId('zedo')) markBarn(this, this.farm);
  }

  private redraw(plots: Plot[]): void {
    for (const plot of plots) {
      const element = this.elementOf(plot);
      if (!element) continue;
      const before = element.querySelector('.itemImage');
      const need = element.querySelector('.status')?.className;
      setContent(element, tile(plot));
      if (need !== element.querySelector('.status')?.className) shieldPlace(element);
      awaitPictures(element, before);
    }
    this.showPending();
    namePlots(this, plots);
    markNext(this);
    inviteToPlant(this);
    this.timers.tick();
  }

  /** Shows a new comment on this farm, unless the comments are open and show it themselves. */
  private onLetter(letter: Letter): void {
    if (letter.about !== 'comment' || letter.message.system?.data?.commentedOn !== this.userId) return;
    if (letter.shown || document.getElementById(LANDMARKS.comments)) return;
    letter.shown = true;
    showNewComment(this);
  }

  elementOf(plot: PlotKey): HTMLElement | null {
    const building = buildingOn(plot);
    const id = building ? buildingId(building) : plotId(plot.s_crd);
    return this.element.querySelector<HTMLElement>(`#${id}`);
  }
}

export function showFarm(userId: GamesId, options: { crd?: PlotCrd } = {}): void {
  FarmView.on(mainArea(), { userId, ...options });
}
