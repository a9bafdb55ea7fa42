import { string } from '../../../../core/strings.ts';
import { make, partsOf, setContent } from '../../../../platform/dom.ts';
import { raise } from '../../../../platform/events.ts';
import { latest, type Wrap } from '../../../../platform/latest.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import { Widget } from '../../../../platform/widget.ts';
import { theFriends } from '../../../../vod/caches/people.ts';
import { theProfiles } from '../../../../vod/caches/profiles.ts';
import { theUser } from '../../../../vod/users.ts';
import { topLayer } from '../../../../widgets/layerStack.ts';
import { shield } from '../../../../widgets/shield.ts';
import { onClick } from '../../../../widgets/taps.ts';
import { CONFIG } from '../../../config.ts';
import { showAddFriend, showItemInfo, showOnlineUsers } from '../../../doors.ts';
import { LANDMARKS, plotOnScreen } from '../../../landmarks.ts';
import { type Farm, theAccount } from '../../../models/account.ts';
import type { PlotKey } from '../../../models/gameEvents.ts';
import type { Plot } from '../../../models/plots.ts';
import { fyn_endsIn } from '../../../ui/controls/countdown.ts';
import { type fyn_modal, showModal } from '../../../ui/dialogs/modal.ts';
import { showPortraits } from '../../../ui/players/portrait.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { plotName } from '../../names.ts';
import { type ActionButton, getActions, plantFromBarnButton } from '../actions/actions.ts';
import { awaitedHelpers, findHelpers } from '../buildings/helpers.ts';
import { dressPet } from '../pet/dressPet.ts';
import { showPetNews } from '../pet/petNews.ts';
import { plantableStacks } from '../pickers/supplies.ts';
import { TradeDetail } from '../pickers/trade.ts';
import { extraPlotDetails } from './extras.ts';
import { cachedReferences, loadReferences, NOTHING_KNOWN, plotFacts } from './facts.ts';
import { performAction } from './performAction.ts';
import { farmViewPlot } from './plotDialog.html.ts';
import '../texts.ts';

const SECOND = 1000;

/** Returns a text that changes when the details of the plot have to be loaded again. */
const detailsKey = ({ land, itemId, actions }: Plot): string =>
  `${land.id} ${itemId} ${Boolean(actions.plant?.store)}`;

interface PlotDialogOptions {
  plot: PlotKey;
  layer: fyn_modal;
}

/** The content of the plot dialog: occupant, progress, actions and helpers. */
class PlotDialog extends Widget<PlotDialogOptions> {
  private known = NOTHING_KNOWN;
  private readonly detailRequests = latest();
  private readonly helperRequests = latest();
  /** The `detailsKey` of the plot when its details were loaded. */
  private loadedFor = '';
  /** True if the barn has something to plant here. */
  private plantable = false;
  private helpers = html``;
  private extras = '';
  /** The buttons as drawn. Some appear or disappear with time, such as those of a contest. */
  private actions: ActionButton[] = [];
  /** Trade id and button ids as last drawn. */
  private offered = '';

  protected override create(): void {
    super.create();
    this.listen('fyn.plot', (changed) => this.shows(changed) && this.onChange(), window);
    this.listen('fyn.farmDrawn', () => this.update(), window);
    onClick(this.element, (target) => this.onTap(target));
    this.every(() => this.tick(), SECOND);
    this.show(this.options.plot);
  }

  private show(plot: PlotKey): void {
    this.options.plot = plot;
    Object.assign(this.element.dataset, { crd: plot.s_crd, kind: plot.plotType });
    this.loadedFor = '';
    this.offered = '';
    this.update();
  }

  private get plot(): Plot | undefined {
    return theAccount.plot(this.options.plot);
  }

  private get farm(): Farm | undefined {
    return theAccount.known(this.options.plot.gamesId);
  }

  private shows({ gamesId, plotType, s_crd }: PlotKey): boolean {
    const { plot } = this.options;
    return plot.gamesId === gamesId && plot.plotType === plotType && plot.s_crd === s_crd;
  }

  /** Draws the current state of the plot. Loads the details if the land or the occupant has changed. */
  private update(): void {
    const { plot } = this;
    if (!plot) return;
    if (this.loadedFor !== detailsKey(plot)) this.loadDetails(plot);
    this.render();
  }

  /** Reloads the helpers: the player who has changed the plot may be a new one. */
  private onChange(): void {
    const { plot } = this;
    if (plot && this.loadedFor === detailsKey(plot)) this.loadHelpers(plot);
    this.update();
  }

  private loadDetails(plot: Plot): void {
    this.loadedFor = detailsKey(plot);
    this.known = cachedReferences(plot);
    this.plantable = false;
    this.helpers = awaitedHelpers(plot);
    const answered = this.detailRequests();
    const withRender: Wrap = (take) =>
      this.whileAlive(
        answered((...args) => {
          take(...args);
          this.render();
        }),
      );
    loadReferences(
      plot,
      withRender((known) => {
        this.known = known;
      }),
    );
    this.loadHelpers(plot);
    if (!plot.actions.plant?.store) return;
    plantableStacks(
      plot,
      withRender((stacks) => {
        this.plantable = stacks.length > 0;
      }),
      // If the barn cannot be read, the dialog only lacks the button to plant from it.
      () => {},
    );
  }

  private loadHelpers(plot: Plot): void {
    const answered = this.helperRequests();
    const show = (drawn: Html): void => {
      this.helpers = drawn;
      this.render();
    };
    findHelpers(plot, this.whileAlive(answered(show)));
  }

  private render(): void {
    const { plot, farm, known } = this;
    if (!plot) return;
    const name = plotName(plot, farm?.relationship ?? 'stranger');
    const dialog = this.element.closest('[role="dialog"]');
    if (dialog) dialog.ariaLabel = name;
    this.actions = this.actionsOf(plot);
    this.shieldChanges(plot);
    setContent(
      this.element,
      farmViewPlot({
        plot,
        item: known.item,
        name,
        actions: this.actions,
        facts: plotFacts(plot, known, farm),
        paged: plot.plotType === 'sector',
      }),
    );
    const parts = partsOf(this.element, 'tradeDetail', 'friendlyFarmerBox');
    const timer = this.element.querySelector<HTMLElement>('.planted .timer');
    if (timer) fyn_endsIn.on(timer, { endsIn: plot.timeRemainTillAction?.endsAt ?? 0 });
    const tile = this.element.querySelector('.planted > .shown');
    if (tile) dressPet(this, tile, plot);
    const { trade } = plot.details;
    if (trade) TradeDetail.on(parts.tradeDetail, { plot, trade, layer: this.options.layer });
    setContent(parts.friendlyFarmerBox, this.helpers);
    showPortraits(this.element);
    this.extras = '';
    this.tick();
  }

  /**
   * Blocks taps for a moment when the actions have changed, so that the player does not tap a button they have not
   * read.
   */
  private shieldChanges({ tradeId }: Plot): void {
    const offered = [tradeId, ...this.actions.map(({ btnId }) => btnId)].join();
    const isOnTop = topLayer() === this.options.layer.element;
    if (this.offered && this.offered !== offered && isOnTop) this.addCleanup(shield());
    this.offered = offered;
  }

  /** Updates everything that depends on the time, such as how long a farm hand still works. */
  private tick(): void {
    const { plot, farm, known } = this;
    const place = this.element.querySelector('.extraPlotDetail');
    if (!plot || !farm || !place) return;
    // A contest has started or ended.
    if (this.actionsOf(plot).length !== this.actions.length) return this.render();
    const extras = extraPlotDetails({ plot, known, farm, own: farm.relationship === 'self' });
    if (String(extras) === this.extras) return;
    this.extras = String(extras);
    setContent(place, extras);
  }

  private onTap(target: Element): void {
    const { plot } = this;
    if (!plot) return;
    const { layer } = this.options;
    const button = target.closest<HTMLElement>('.buttonWrap');
    const thing = target.closest<HTMLElement>('.thing');
    const { actions } = this;
    const breeding = target.closest('.breed') && actions.find(({ btnId }) => btnId === 'actionInput');
    const action = button ? actions[Number(button.dataset.index)] : breeding;
    if (target.closest('.sectorPrev')) this.page(plot, -1);
    else if (target.closest('.sectorNext')) this.page(plot, 1);
    else if (thing) showItemInfo(Number(thing.dataset.itemid));
    else if (target.closest('button.shown')) showItemInfo(plot.itemId);
    else if (target.closest('.needHelp')) void showOnlineUsers();
    else if (target.closest('.petNews')) showPetNews(plot.occupant.dId ?? 0);
    else if (action) performAction(plot, action, layer);
  }

  private actionsOf(plot: Plot): ActionButton[] {
    const { actions } = getActions(plot, this.farm?.relationship ?? 'stranger');
    return this.plantable && plot.actions.plant?.store ? [plantFromBarnButton(), ...actions] : actions;
  }

  /**
   * Shows the next or previous plot of the farm, and wraps around at the ends. A locked plot closes the dialog and
   * offers its owner to unlock it.
   */
  private page(plot: Plot, step: 1 | -1): void {
    const { sectors = {}, relationship } = this.farm ?? {};
    const all = Object.values(sectors).filter(({ plotLocked }) => relationship === 'self' || !plotLocked);
    const place = all.findIndex(({ s_crd }) => s_crd === plot.s_crd);
    const next = all.at((place + step) % all.length);
    if (!next) return;
    if (!next.plotLocked) return this.show(next);
    this.options.layer.close();
    const tile = plotOnScreen(next.s_crd);
    if (tile) raise(tile, 'gc.drag.click');
  }
}

/** Opens the dialog of a plot. Empty plots are open to friends and team mates of their owner only. */
export function showPlot(key: PlotKey): void {
  const plot = theAccount.plot(key);
  if (!plot) return;
  const open = (): void => {
    const content = make('div', `modalContainer ${LANDMARKS.plotContent}`);
    showModal(content, { id: LANDMARKS.plotDialog, label: string('labelPlot') }, (layer) =>
      PlotDialog.on(content, { plot: key, layer }),
    );
  };
  const { gamesId, itemId } = plot;
  if (itemId || gamesId === theUser.userId || gamesId === CONFIG.catId) return open();
  const answer = opening()((isWelcome: boolean) => (isWelcome ? open() : void showAddFriend(gamesId)));
  theFriends.isFriend(theUser.userId, gamesId, (isFriend) => {
    if (isFriend) answer(true);
    else theProfiles.areTeamMates(theUser.userId, gamesId, answer);
  });
}
