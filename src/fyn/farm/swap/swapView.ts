import { dict, string } from '../../../core/strings.ts';
import { make, partOf, partsOf, remove, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theUser } from '../../../vod/users.ts';
import { registerLayer } from '../../../widgets/layerStack.ts';
import { onClick } from '../../../widgets/taps.ts';
import type { ActionReply, PlotCrd } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { LANDMARKS } from '../../landmarks.ts';
import { theAccount } from '../../models/account.ts';
import { type Item, theItem } from '../../models/items.ts';
import type { Plot } from '../../models/plots.ts';
import { type Cost, costsOf } from '../../models/store.ts';
import { picture } from '../../pictures.ts';
import { showNotification } from '../../ui/dialogs/notification.ts';
import { smokeySimple } from '../../ui/dialogs/toast.ts';
import { price } from '../../ui/money/price.ts';
import { opening } from '../../ui/screen/opening.ts';
import { sendChange } from '../../ui/screen/sendChange.ts';
import { updateCurrentView } from '../../ui/screen/title.ts';
import { layGround } from '../ground.ts';
import { occupantName } from '../names.ts';
import { premiumIcon, tile } from '../tile.html.ts';
import { exchanges } from './exchanges.ts';
import '../plots/texts.ts';

interface SwapOptions {
  /** The elements of the farm below this view. */
  covered: Element[];
  plots: Plot[];
  /** Credits for one exchange. */
  unitPrice: number;
}

const SWAP = 383;
/** Marks this view's entry in the browser history. */
const HERE = 'swap';

/**
 * Lets the player rearrange their plots. Two plots change places when one is dragged onto the other, or when both are
 * tapped.
 */
class SwapView extends Widget<SwapOptions> {
  /** The plots in their new order. */
  private order: Plot[] = [];
  /** Index of the first tapped plot, and of the dragged one. */
  private picked: number | undefined;
  private dragged: number | undefined;
  /** Index of the last plot under the dragged one. Stays the same when the pointer leaves the grid. */
  private passed: number | undefined;

  protected override create(): void {
    super.create();
    const { plots } = this.options;
    this.order = [...plots];
    const columns = Math.max(...plots.map(({ s_crd }) => Number(s_crd.split('_')[1]))) + 1;
    const rows = Math.ceil(plots.length / columns);
    this.element.id = 'farmSwap';
    this.element.role = 'dialog';
    this.element.ariaLabel = string('labelMyFarmEditMode');
    setContent(this.element, swapView(columns, rows));
    layGround(this.element);
    updateCurrentView(string('labelMyFarmEditMode'));
    const { swapSubmit, swapReset, swapCancel, swapplots } = partsOf(
      this.element,
      'swapSubmit',
      'swapReset',
      'swapCancel',
      'swapplots',
    );
    onClick(swapSubmit, () => this.submit());
    onClick(swapReset, () => this.arrange([...plots]));
    onClick(swapCancel, () => this.close());
    this.listen(
      'gc.drag.start',
      (press, event) => {
        press.bubble = false;
        event.stopPropagation();
        this.dragged = placeAt(press);
        this.mark(this.dragged);
      },
      swapplots,
    );
    this.listen('gc.drag.move', (move) => this.pass(placeAt(move)), swapplots);
    this.listen(
      'gc.drag.end',
      (end) => {
        this.pass(placeAt(end));
        this.drop();
      },
      swapplots,
    );
    onClick(swapplots, (target) => this.pick(placeOf(target)));
    this.arrange(this.order);
    registerLayer(this, { dismiss: () => this.close(), covered: this.options.covered });
    this.addCleanup(() => updateCurrentView(string('labelMyFarm')));
    this.leaveByBack();
  }

  /** The browser's back button returns to the farm instead of leaving it. */
  private leaveByBack(): void {
    history.pushState(HERE, '');
    const left = (): void => remove(this.element);
    addEventListener('popstate', left);
    this.addCleanup(() => removeEventListener('popstate', left));
  }

  /** Selects a plot, or exchanges it with the selected one. */
  private pick(place: number | undefined): void {
    const before = this.picked;
    this.picked = place === before ? undefined : place;
    if (before === undefined || place === undefined || place === before) this.mark();
    else this.swap(before, place);
  }

  private pass(place: number | undefined): void {
    if (this.dragged === undefined || place === undefined) return;
    this.passed = place;
    this.mark(place);
  }

  private drop(): void {
    const { dragged: from, passed: place } = this;
    this.dragged = undefined;
    this.passed = undefined;
    if (from === undefined || place === undefined || place === from) this.mark();
    else this.swap(from, place);
  }

  private swap(a: number, b: number): void {
    const [one, other] = [this.order[a], this.order[b]];
    if (one && other) this.arrange(this.order.with(a, other).with(b, one));
  }

  private mark(place?: number): void {
    for (const [i, cell] of this.cells().entries()) {
      cell.classList.toggle('picked', [this.picked, this.dragged, place].includes(i));
      cell.ariaPressed = String(i === this.picked);
    }
  }

  private cells(): HTMLElement[] {
    return [...this.element.querySelectorAll<HTMLElement>('.swapplots > .sector')];
  }

  private arrange(order: Plot[]): void {
    this.order = order;
    this.picked = undefined;
    const grid = partOf(this.element, 'swapplots', HTMLElement);
    const moved = new Set(this.exchanges().flat());
    const focused = placeOf(document.activeElement);
    setContent(grid, html`${order.map((plot, i) => cell(plot, i, moved.has(i)))}`);
    if (focused !== undefined) this.cells()[focused]?.focus();
    const { creditcnt, swapsnum } = partsOf(this.element, 'creditcnt', 'swapsnum');
    setContent(creditcnt, price(this.cost()));
    swapsnum.textContent = String(this.exchanges().length);
    this.mark();
  }

  private exchanges(): [number, number][] {
    return exchanges(this.options.plots, this.order);
  }

  private cost(): Cost {
    const amount = this.exchanges().length * this.options.unitPrice;
    return costsOf({ vcPrice: amount })[0] ?? { payType: 'vc', amount };
  }

  private submit(): void {
    const crd = (place: number): PlotCrd => this.options.plots[place]?.s_crd ?? '';
    const pairs = this.exchanges().map(([from, to]): [PlotCrd, PlotCrd] => [crd(from), crd(to)]);
    if (!pairs.length) return smokeySimple(string('bodyNoChange'));
    const done = (reply: ActionReply): void => {
      showCost(reply, new Set(pairs.flat()).size);
      this.close();
      theAccount.expire(theUser.userId);
      fyn.currentFarm?.refresh();
    };
    sendChange(this, (...callbacks) => fyn.api.doSwapFarm(pairs, ...callbacks), {
      context: 'swap',
      onSuccess: done,
    });
  }

  close(): void {
    remove(this.element);
    if (history.state === HERE) history.back();
  }
}

const placeAt = ({ x, y }: { x: number; y: number }): number | undefined =>
  placeOf(document.elementFromPoint(x, y));

function placeOf(target: EventTarget | null): number | undefined {
  const cell = target instanceof Element && target.closest<HTMLElement>('.swapplots > .sector');
  return cell ? Number(cell.dataset.place) : undefined;
}

function showCost({ Misc }: ActionReply, count: number): void {
  const { fc, vc } = Misc?.monetaryChange ?? {};
  const amount = Math.abs(fc || vc || 0);
  if (!amount) return;
  showNotification({
    msg: dict('bodySwapPlotSuccess', count, price({ payType: fc ? 'fc' : 'vc', amount })),
    images: [picture('cowLove')],
  });
}

const cell = (plot: Plot, place: number, moved: boolean): Html => html`
  <button class="sector ${moved && 'swap'}" data-place="${place}" aria-label="${occupantName(plot)}">
    ${tile(plot)}${plot.premium && !plot.plotLocked && picture(premiumIcon(plot.premium), 'premium')}
  </button>`;

const swapView = (columns: number, rows: number): Html => html`
  <div class="farmContainer" style="--columns: ${columns}; --rows: ${rows}">
    <div class="swapBar">
      <p class="swapGuide">${string('bodySwapPlotGuide')}</p>
      <p class="swapCount"><span>⇄ <b class="swapsnum">0</b></span><span class="creditcnt"></span></p>
      <button class="button swapSubmit">${string('buttonSubmit')}</button>
      <button class="button quiet swapReset">${string('buttonReset')}</button>
      <button class="button quiet swapCancel">${string('buttonCancel')}</button>
    </div>
    <div class="sectors swapplots"></div>
  </div>`;

export function swapPlots(): void {
  const plots = Object.values(theAccount.mine()?.sectors ?? {});
  const show = opening()(([swap]: Item[]) => {
    if (!swap) return smokeySimple(string('errorServerTrouble'));
    const element = make('div', 'swapView');
    const main = document.getElementById(LANDMARKS.main);
    const covered = [...(main?.children ?? [])];
    main?.append(element);
    SwapView.on(element, { plots, unitPrice: swap.vcPrice ?? 2, covered });
  });
  theItem.all([SWAP], show);
}
