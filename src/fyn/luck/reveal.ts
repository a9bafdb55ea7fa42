/*
 * Plays the result of a spin in a fullscreen layer: the bags appear together, open one by one, and
 * a dialog then lists the winnings. The layer advances by index, and a separate widget plays each
 * bag and signals when it is done, which removes it and opens the next. After the last bag, or
 * when the player skips, the winnings appear. Closing their dialog sends the prizes to the barn
 * and removes the layer, which tells the caller that it has closed.
 */
import { string } from '../../core/strings.ts';
import { addContent, make, partsOf, remove } from '../../platform/dom.ts';
import { createImage } from '../../platform/images.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { type FullscreenOptions, gc_fullscreen } from '../../widgets/layer.ts';
import { onHold } from '../../widgets/taps.ts';
import type { SpinLoot } from '../api/endpoints/events.ts';
import { setPictureVariables } from '../pictures.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { Media } from '../ui/screen/media.ts';
import { move, pause } from './motion.ts';
import { pictureOf } from './spins.ts';
import './texts.ts';

/** The durations of the steps, in milliseconds. */
const BEFORE = 1000;
const BAGS_COME = 1000;
/**
 * A won bag takes TRAVEL, OPEN, BURST, LIGHTS and LEAVE, 5200 in total. A lost one has WASH in
 * place of LIGHTS, 4700.
 */
const TRAVEL = 1000;
const OPEN = 1000;
const BURST = 1000;
const LIGHTS = 2000;
const WASH = 1500;
const LEAVE = 200;

interface LootsOptions extends FullscreenOptions {
  loot: readonly SpinLoot[];
  isSuper: boolean;
}

/** Opens the bags of a spin one after the other, then lists what the player has won. */
export class fyn_loots extends gc_fullscreen<LootsOptions> {
  /** Raised when the layer closes. */
  readonly closed = new Signal();
  private readonly bags: HTMLElement[] = [];
  /**
   * The bag that is being opened. Undefined before the first one and once the winnings are listed;
   * skipping does nothing at those times.
   */
  private shown: fyn_winlose | undefined;

  protected override create(): void {
    const { element, options } = this;
    element.id = 'loots';
    element.ariaLabel = string(options.isSuper ? 'labelSuper' : 'labelDaily');
    setPictureVariables(element, 'day', 'puff', 'shine', 'sparkle', 'water');
    super.create();
    // As a cleanup, this runs whichever way the layer ends.
    this.addCleanup(() => this.closed.publish());
    onHold(element, () => this.skip());
    // The bags have the same indexes as the loot, which open relies on.
    this.bags.push(...options.loot.map((loot, i) => bag(loot, this.labelOf(i))));
    void this.begin();
  }

  private labelOf(i: number): string {
    return `${string(this.options.isSuper ? 'textSuper' : 'textDay')} ${i + 1}`;
  }

  private async begin(): Promise<void> {
    await pause(this, BEFORE);
    this.element.classList.add('shade');
    this.element.append(make('div', 'bags', ...this.bags), make('p', 'skip', string('labelHoldToSkip')));
    await pause(this, BAGS_COME);
    this.open(0);
  }

  /**
   * Opens one bag and continues with the next when it is done. An index past the end finds no
   * prize and leads to the winnings, so an empty loot goes there directly.
   */
  private open(index: number): void {
    const { loot, isSuper } = this.options;
    const [prize, from] = [loot[index], this.bags[index]];
    if (!prize || !from) return this.showWinnings();
    // The place joins the document before the widget is created, because the widget measures
    // positions as soon as it starts to play.
    const place = make('div', 'win');
    this.element.append(place);
    // Only the pictures of the bag fly; its label stays in the row.
    this.shown = fyn_winlose.on(place, { loot: prize, from: partsOf(from, 'loot').loot, isSuper });
    this.shown.done.addListener(() => {
      remove(place);
      this.open(index + 1);
    });
  }

  protected override dismiss(): void {
    this.skip();
  }

  private skip(): void {
    // Removing the widget ends its remaining steps, so it does not signal that it is done and no
    // further bag opens behind the winnings.
    if (!this.shown) return;
    remove(this.shown.element);
    this.showWinnings();
  }

  private showWinnings(): void {
    // Cleared first, so that holding again cannot open a second dialog.
    this.shown = undefined;
    const { loot, isSuper } = this.options;
    const element = make('div', isSuper ? 'super' : '');
    element.id = 'windlg';
    const hasWon = loot.some(({ win }) => win);
    const dialog = fyn_dialog.on(element, {
      title: string(hasWon ? 'titleWin' : 'titleLose'),
      content: winnings(loot),
      buttons: [{ id: 'buttonWin', text: string(hasWon ? 'buttonWin' : 'buttonLose') }],
    });
    // The dialog is not inside this layer, so it has to be closed along with it.
    this.addCleanup(() => dialog.close());
    dialog.closed.addListener(() => {
      // The images and the wins must pair up by index, so this filter keeps the same prizes for
      // which winnings draws an image. A prize without an id is passed over inside the loop
      // instead: if the first of two has none, the second still starts from image 1.
      const seen = element.querySelectorAll('.prizes > img');
      const wins = loot.filter(({ win, url }) => win && url);
      for (const [i, { id, url = '', count }] of wins.entries())
        if (id) flyToBarn({ itemImgUrl: url }, seen[i], count);
      remove(this.element);
    });
  }
}

/**
 * The closed and the opened picture share one span, which later moves as a whole and receives the
 * classes for each step.
 */
const bag = (loot: SpinLoot, label: string): HTMLElement =>
  make(
    'div',
    'bag',
    make(
      'span',
      'loot',
      createImage('loots', '', pictureOf(loot)),
      createImage('loots2', 'opened', pictureOf(loot)),
    ),
    make('b', 'label', label),
  );

/** Lists the prizes. If a bag was lost, a hint tells how to prevent that. */
export function winnings(loot: readonly SpinLoot[]): Html {
  // A win without a picture still gets its line of text. The hint compares the lengths, so it
  // appears as soon as one bag has no win.
  const wins = loot.filter(({ win }) => win);
  return html`
    <div class="prizes">${wins.map(({ url }) => url && html`<img src="${url}" alt="">`)}</div>
    ${wins.map((prize) => html`<p class="msg" dir="auto"><b>${nameOf(prize)}</b></p>`)}
    ${wins.length < loot.length && html`<p class="msg lost">${string('msgLose')}</p>`}`;
}

/**
 * A missing count means one, and the count is only mentioned from 2 upwards.
 */
function nameOf({ name, count = 1 }: SpinLoot): string {
  const known = name || string('labelUnknown');
  return count > 1 ? string('labelItemCount', known, count) : known;
}

interface WinloseOptions {
  loot: SpinLoot;
  /** The bag that moves to the middle of the screen. */
  from: HTMLElement;
  isSuper: boolean;
}

/** Opens one bag. Its content either shines or is washed away. */
class fyn_winlose extends Widget<WinloseOptions> {
  readonly done = new Signal();

  protected override create(): void {
    super.create();
    // The content comes before play, which looks up the prize element in it. Both variants contain
    // one.
    addContent(this.element, this.options.loot.win ? prizeWon(this.options) : prizeLost(this.options));
    void this.play();
  }

  private async play(): Promise<void> {
    const { element, options } = this;
    const { from, loot } = options;
    const goal = partsOf(element, 'prize').prize;
    // The bag stays at the goal after its flight, so the later steps happen there.
    await move(this, from, ['none', flight(from, goal)], TRAVEL, 'ease-in-out');
    from.classList.add('open');
    await pause(this, OPEN);
    new Media('smoke').play();
    from.classList.add('gone');
    element.classList.add('burst');
    await pause(this, BURST);
    new Media(loot.win ? 'ahhh' : 'wash').play();
    element.classList.add(loot.win ? 'won' : 'lost');
    await pause(this, loot.win ? LIGHTS : WASH);
    element.classList.add('leaving');
    await pause(this, LEAVE);
    this.done.publish();
  }
}

const PUFFS = html`<i class="puff"></i><i class="puff"></i><i class="puff"></i>`;
const picture = ({ url, name }: SpinLoot): Html =>
  html`${url && html`<img src="${url}" alt="${name ?? ''}">`}`;

const prizeWon = ({ loot, isSuper }: WinloseOptions): Html => html`
  <i class="light"></i><i class="light back"></i>
  <div class="prize">${picture(loot)}${isSuper && html`<i class="star"></i><i class="star"></i><i class="star"></i>`}</div>
  ${PUFFS}`;

/**
 * The text is split at spaces to give each word its own element; text without spaces stays in one.
 */
const prizeLost = ({ loot }: WinloseOptions): Html => html`
  <div class="prize">${picture(loot)}</div>
  <div class="waters"><i></i><i></i><i></i></div>
  <b class="wash">${string('labelWashed')
    .split(' ')
    .map((word) => html`<span>${word}</span>`)}</b>
  ${PUFFS}`;

/** Returns the transform that gives an element the position and size of another one. */
function flight(element: HTMLElement, goal: HTMLElement): string {
  // Works from the centres of both boxes. From left 20 and width 80 to left 100 and width 160, the
  // centre moves from 60 to 180, so x is 120 and the scale 2. The scale comes from the widths
  // alone.
  const [from, to] = [element.getBoundingClientRect(), goal.getBoundingClientRect()];
  const x = to.left + to.width / 2 - from.left - from.width / 2;
  const y = to.top + to.height / 2 - from.top - from.height / 2;
  // The translation stands before the scale, as the distance would otherwise be multiplied by it.
  return `translate(${x}px, ${y}px) scale(${to.width / from.width})`;
}
