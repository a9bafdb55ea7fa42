import { dict, string } from '../../core/strings.ts';
import { isVisible, make, partsOf, remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { Drag } from '../../widgets/drag.ts';
import { topLayer } from '../../widgets/layerStack.ts';
import { shieldBelow } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { buildingOnScreen } from '../landmarks.ts';
import { picture } from '../pictures.ts';
import { faceOf, showPortraits } from '../ui/players/portrait.ts';
import { signInBar } from './signInBar.ts';
import { type DueStep, ICONS, type Step } from './steps.ts';
import './texts.ts';

interface HintOptions {
  offer: DueStep;
  /** Shows an arrow. A tap elsewhere does not end the hint, unless it is about the whole screen. */
  points?: boolean;
  /** Whether this hint reminds a guest that they may have an account. */
  isReminder: () => boolean;
  signOut: () => void;
}

interface Ending {
  /** The player has pressed the hint's button, skipped the hint, or tapped something themselves. */
  done: (how: 'followed' | 'declined' | 'passed') => void;
}

/** Milliseconds. A tap elsewhere within this time does not end the hint, as the player may not have seen it yet. */
const MIN_HINT_TIME = 2000;
const CHECK_INTERVAL = 200;
/** Pixels between a hint and its target. */
const GAP = 12;
/** Fraction of the window's height that is reserved for the bars. */
const EDGE = 0.12;
const ID = 'tutorial';

/** Points at one element of the screen and says what to do with it. It does not block any taps. */
class Hint extends Widget<HintOptions & Ending> {
  private readonly born = performance.now();
  private readonly layer = topLayer();
  private readonly box = make('div', 'hintBox');
  private readonly arrow = make('div', 'hintArrow', picture('tutorial_arrow', 'tip'));
  /** The element that had the focus before. */
  private readonly before = document.activeElement;

  protected override create(): void {
    super.create();
    const { offer, points, isReminder } = this.options;
    const { element, box } = this;
    element.id = ID;
    element.classList.toggle('points', Boolean(points));
    box.role = 'status';
    box.classList.toggle('wordless', Boolean(offer.wordless));
    box.append(...make('div', '', points ? shortHint(offer) : fullHint(offer)).childNodes);
    element.append(box);
    if (points && !offer.calm) element.append(this.arrow);
    if (isReminder()) element.append(signInBar(() => this.signOut()));
    // The focus cannot leave the dialog on top, so the hint has to be inside it.
    (this.layer ?? document.body).append(element);
    shieldBelow(this);
    showPortraits(element);
    this.bind();
    this.anchor?.scrollIntoView({ block: 'nearest' });
    this.look();
    this.every(() => this.look(), CHECK_INTERVAL);
    this.addCleanup(() => unmark());
    this.takeKeyboard();
  }

  private bind(): void {
    const { follow, skip } = partsOf(this.box, 'follow', 'skip');
    onClick(follow, () => this.follow());
    onClick(skip, () => this.end('declined'));
    // Captures the tap before the tapped element handles it and changes the screen.
    for (const name of ['gc.drag.click', 'gc.drag.hold']) {
      document.addEventListener(name, this.onTap, true);
      this.addCleanup(() => document.removeEventListener(name, this.onTap, true));
    }
    addEventListener('hashchange', this.leave);
    this.addCleanup(() => removeEventListener('hashchange', this.leave));
  }

  private get anchor(): HTMLElement | null {
    return document.querySelector<HTMLElement>(this.options.offer.anchor);
  }

  /**
   * Follows the target, which may move or be redrawn. The hint closes if the target disappears or a dialog covers it.
   */
  private look(): void {
    const { anchor } = this;
    const { calm, grows } = this.options.offer;
    if (!anchor || !isVisible(anchor) || topLayer() !== this.layer) return this.leave();
    if (!calm && !anchor.classList.contains('tutorialAnchor')) {
      unmark();
      anchor.classList.add('tutorialAnchor');
      anchor.parentElement?.classList.add('aroundAnchor');
      if (grows) grow(anchor);
    }
    this.place(anchor.getBoundingClientRect());
  }

  /**
   * Places the hint low on the screen, or next to the arrow, without covering the target. If there is no other space,
   * the hint goes beside it.
   */
  private place({ left, right, width, top, bottom }: DOMRect): void {
    const { box, arrow, layer } = this;
    const { offsetHeight: height, offsetWidth } = box;
    const edge = innerHeight * EDGE;
    const [from, to] = besideToast();
    const low = Math.min(innerHeight - (layer ? GAP : edge), to - GAP) - height;
    const { calm } = this.options.offer;
    const covers = (y: number): boolean => y < bottom + GAP && y + height + GAP > top;
    const put = (place: number): void => {
      const y = Math.max(Math.min(place, low), from + GAP);
      const isBeside = !calm && covers(y);
      const after = right + GAP + offsetWidth < innerWidth;
      const x = after ? right + GAP : Math.max(left - GAP - offsetWidth, GAP);
      Object.assign(box.style, {
        top: `${y}px`,
        left: isBeside ? `${x}px` : '',
        right: isBeside ? 'auto' : '',
      });
    };
    if (calm) return put(low);
    if (!arrow.isConnected) return put(covers(low) && edge + height + GAP < top ? edge : low);
    const { offsetHeight: length, offsetWidth: breadth } = arrow;
    const isBelow = innerHeight - bottom > length + height + 3 * GAP || bottom < innerHeight / 2;
    arrow.classList.toggle('down', !isBelow);
    arrow.style.left = `${left + (width - breadth) / 2}px`;
    arrow.style.top = `${isBelow ? bottom + GAP : top - GAP - length}px`;
    put(isBelow ? bottom + length + 2 * GAP : top - length - height - 2 * GAP);
  }

  /** Moves the focus to the hint for players who use the keyboard, unless they are typing. */
  private takeKeyboard(): void {
    // On a phone, the last key may have been the one that has sent the password.
    const isPhone = matchMedia('(pointer: coarse)').matches;
    if (!Drag.byKeys || isPhone || this.before?.matches('input, textarea, select')) return;
    const { wordless } = this.options.offer;
    const aim = wordless ? this.anchor : this.box.querySelector<HTMLElement>('.follow');
    aim?.focus({ preventScroll: true });
  }

  private readonly leave = (): void => remove(this.element);

  private signOut(): void {
    this.options.signOut();
    this.leave();
  }

  /** Performs the tap that the hint suggests. */
  private follow(): void {
    const { anchor } = this;
    const { calm, clickThrough } = this.options.offer;
    // When the opened dialog closes, the focus returns to the target. Only for the keyboard: after a tap, the focus
    // ring would stay on the farm.
    if (Drag.byKeys) anchor?.focus({ preventScroll: true });
    this.end('followed');
    if ((!calm || clickThrough) && anchor?.isConnected) raise(anchor, 'gc.drag.click');
  }

  private readonly onTap = ({ target }: Event): void => {
    if (!(target instanceof Element) || this.element.contains(target)) return;
    // The shield has blocked the second tap of a double tap.
    if (target.matches('.shield')) return;
    const { offer, points } = this.options;
    const isTarget = offer.clickThrough || this.anchor?.contains(target);
    const mayEnd = (!points || offer.calm) && performance.now() - this.born > MIN_HINT_TIME;
    // Ends the hint immediately, because this tap may close the dialog around it.
    if (isTarget || mayEnd) this.end('passed');
  };

  private end(how: Parameters<Ending['done']>[0]): void {
    const { activeElement } = document;
    if (this.element.contains(activeElement) && this.before instanceof HTMLElement) {
      this.before.focus({ preventScroll: true });
    }
    remove(this.element);
    this.options.done(how);
  }
}

/**
 * Returns the vertical range that a toast leaves free. Toasts appear at the bottom or, above a low dialog, at the top.
 */
function besideToast(): [from: number, to: number] {
  const toast = document.getElementById('smokey')?.getBoundingClientRect();
  if (!toast) return [0, innerHeight];
  return toast.top < innerHeight / 2 ? [toast.bottom, innerHeight] : [0, toast.top];
}

/** Enlarges a plot towards the middle of the screen. */
function grow(anchor: HTMLElement): void {
  const { left, top, width, height } = anchor.getBoundingClientRect();
  const part = (place: number, room: number): string => `${Math.round((100 * place) / Math.max(room, 1))}%`;
  anchor.style.setProperty('--grow-x', part(left, innerWidth - width));
  anchor.style.setProperty('--grow-y', part(top, innerHeight - height));
  anchor.classList.add('grows');
}

function unmark(): void {
  for (const marked of document.querySelectorAll('.tutorialAnchor, .aroundAnchor'))
    marked.classList.remove('tutorialAnchor', 'aroundAnchor', 'grows');
}

const textOf = ({ step }: DueStep): Html => {
  const icon = ICONS[step];
  const shown = icon ? picture(icon) : trophyFor(step);
  // The word joiner keeps the picture on the line of its text. The text's non-breaking space alone does not.
  return dict(`tutorial${step}`, { icon: html`<span class="beside">\u2060${shown}</span>` });
};

/** Steps about a new level show the trophy that is on the farm now. */
function trophyFor(step: Step): Html {
  const shown = step.startsWith('LevelUp') && buildingOnScreen('bling')?.querySelector('img');
  return shown ? html`<img src="${shown.src}" alt="">` : html``;
}

const buttons = ({ calm }: DueStep, skips: boolean): Html => html`
  <div class="buttons"><button class="button follow">${string(calm ? 'labelOkay' : 'buttonShowMe')}</button>
  <button class="link skip" ${!skips && 'hidden'}>${string('buttonSkipStep')}</button></div>`;

const fullHint = (offer: DueStep): Html => html`
  ${picture('tutorial_ruvarer', 'guide')}
  <p>${textOf(offer)}</p>
  ${offer.step === 'VorevIntro' && greeting()}
  ${buttons(offer, !offer.calm || offer.step === 'Invite')}`;

/** The second guide introduces herself. */
const greeting = (): Html => html`
  <p class="neighbour">${CONFIG.catId && faceOf(CONFIG.catId)}<b>${string('tutorialVorevHi')}</b></p>`;

const shortHint = (offer: DueStep): Html => {
  const icon = offer.grows && ICONS[offer.step];
  const speaker = offer.step === 'VorevIntro' ? 'tutorial_vorev' : 'tutorial_cow';
  return html`
    ${picture(icon || speaker, icon ? 'guide icon' : 'guide')}
    <p>${offer.step === 'VorevIntro' ? string('tutorialVorevHiME') : textOf(offer)}</p>
    ${buttons(offer, false)}`;
};

export const isHinting = (): boolean => Boolean(document.getElementById(ID));

/** Shows one hint at a time, and only if its target is on the page and no dialog covers it. */
export function showHint(options: HintOptions, done: Ending['done']): void {
  const anchor = document.querySelector(options.offer.anchor);
  const top = topLayer();
  if (isHinting() || !anchor || (top && !top.contains(anchor))) return;
  Hint.on(make('div'), { ...options, done });
}
