import { string } from '../../../core/strings.ts';
import { make, partOf, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theFriends } from '../../../vod/caches/people.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { photo } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { CONFIG } from '../../config.ts';
import { showAddFriend, showItemInfo } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { theAccount } from '../../models/account.ts';
import { type Item, theItem } from '../../models/items.ts';
import type { PlotKey } from '../../models/news.ts';
import type { Plot } from '../../models/plots.ts';
import { type fyn_modal, showModal } from '../../ui/modal.ts';
import { type ActionButton, getActions, plantFromBarnButton } from './actions.ts';
import { plantableStacks } from './choices.ts';
import { extraPlotDetails } from './extras.ts';
import { farmViewPlot, friendlyFarmers } from './plotDialog.html.ts';
import { press } from './press.ts';
import { TradeDetail } from './trade.ts';
import './texts.ts';

const MOST_HELPERS = 7;

interface PlotDialogOptions {
  plot: PlotKey;
  layer: fyn_modal;
}

/** One plot, large: what stands there, how far it is, what can be done, and who has helped. */
class PlotDialog extends Widget<PlotDialogOptions> {
  private item: Item | undefined;
  /** The barn has something that can be planted here. */
  private plantable = false;

  protected override create(): void {
    super.create();
    this.listen('fyn.plot', (changed) => this.shows(changed) && this.render(), window);
    this.listen('gc.drag.click', (_, { target }) => target instanceof Element && this.onTap(target));
    this.show(this.options.plot);
  }

  private show(plot: PlotKey): void {
    this.options.plot = plot;
    this.item = undefined;
    this.plantable = false;
    this.element.querySelector('.friendlyFarmerBox')?.replaceChildren();
    this.render();
    const shown = theAccount.plot(plot);
    if (shown?.actions.plant?.store) {
      plantableStacks(
        shown,
        this.whileHere((stacks) => {
          if (!this.shows(plot)) return;
          this.plantable = stacks.length > 0;
          this.render();
        }),
      );
    }
    if (!shown?.itemId) return;
    theItem.one(
      shown.itemId,
      this.whileHere((item) => {
        this.item = item;
        this.render();
      }),
      () => {},
    );
    this.findHelpers();
  }

  private shows({ gamesId, plotType, s_crd }: PlotKey): boolean {
    const { plot } = this.options;
    return plot.gamesId === gamesId && plot.plotType === plotType && plot.s_crd === s_crd;
  }

  private render(): void {
    const plot = theAccount.plot(this.options.plot);
    if (!plot) return;
    const actions = this.actionsOf(plot);
    const item = plot.itemId === this.item?.itemId ? this.item : undefined;
    const helpers = this.element.querySelector('.friendlyFarmerBox');
    const farm = theAccount.known(plot.gamesId);
    const extras = farm ? extraPlotDetails({ plot, item, farm, own: farm.relationship === 'self' }) : html``;
    setContent(
      this.element,
      farmViewPlot({ plot, item, actions, extras, paged: plot.plotType === 'sector' }),
    );
    const { trade } = plot.details;
    const done = (): void => this.options.layer.close();
    if (trade) TradeDetail.on(partOf(this.element, 'tradeDetail', HTMLElement), { plot, trade, done });
    if (helpers) this.element.querySelector('.friendlyFarmerBox')?.replaceWith(helpers);
  }

  private onTap(target: Element): void {
    const plot = theAccount.plot(this.options.plot);
    const button = target.closest<HTMLElement>('.buttonWrap');
    if (!plot) return;
    if (target.closest('.sectorPrev')) this.page(plot, -1);
    else if (target.closest('.sectorNext')) this.page(plot, 1);
    else if (target.closest('.shown') && plot.itemId) showItemInfo(plot.itemId);
    else if (button) {
      const action = this.actionsOf(plot)[Number(button.dataset.index)];
      if (action) press(plot, action, this.options.layer);
    }
  }

  private actionsOf(plot: Plot): ActionButton[] {
    const { actions } = getActions(plot, theAccount.known(plot.gamesId)?.relationship ?? 'stranger');
    return this.plantable ? [plantFromBarnButton(), ...actions] : actions;
  }

  /** Goes on to the next open plot of the farm, around its end. */
  private page(plot: Plot, step: 1 | -1): void {
    const all = Object.values(theAccount.known(plot.gamesId)?.sectors ?? {}).filter(
      ({ plotLocked }) => !plotLocked,
    );
    const place = all.findIndex(({ s_crd }) => s_crd === plot.s_crd);
    const next = all.at((place + step) % all.length);
    if (next) this.show(next);
  }

  private findHelpers(): void {
    const { plot } = this.options;
    const { gamesId, s_crd, plotType } = plot;
    fyn.api.getPlotHelpers(
      gamesId,
      s_crd,
      plotType,
      this.whileHere((reply) => {
        const last = Object.values(reply)
          .toSorted((a, b) => b.time - a.time)
          .slice(0, MOST_HELPERS);
        if (!last.length) return;
        theDisplays.get(
          last.map((helper) => helper.gamesId),
          this.whileHere((displays) => {
            if (!this.shows(plot)) return;
            const box = this.element.querySelector<HTMLElement>('.friendlyFarmerBox');
            const shown = last.map(({ gamesId: userId }) => {
              const profile = displays[userId] ?? {};
              return {
                userId,
                display: profile.display ?? '',
                photo: photo(User.instance, profile, 100, 100),
              };
            });
            if (box) setContent(box, friendlyFarmers(shown));
          }),
        );
      }),
      () => {},
    );
  }
}

/** Shows one plot large. An empty one of a farmer whom the player does not know is theirs alone. */
export function showPlot(key: PlotKey): void {
  const plot = theAccount.plot(key);
  if (!plot) return;
  const open = (): void => {
    const content = make('div', 'modalContainer viewPlotContainer');
    showModal(content, { id: 'viewPlot', label: string('labelPlot') }, (layer) =>
      PlotDialog.on(content, { plot: key, layer }),
    );
  };
  const { gamesId, itemId } = plot;
  if (itemId || gamesId === theUser.userId || gamesId === CONFIG.catId) return open();
  theFriends.isFriend(theUser.userId, gamesId, (isFriend) => (isFriend ? open() : showAddFriend(gamesId)));
}
