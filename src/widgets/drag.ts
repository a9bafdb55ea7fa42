import { raise } from '../platform/events.ts';
import { pathOf, remaining, tapTarget } from '../platform/redrawn.ts';
import { markPressed, type Ring, ringAround } from './answer.ts';

export interface Point {
  x: number;
  y: number;
}

/** One move of a gesture: when it came, and how far it went. */
export interface Sample {
  t: number;
  dx: number;
  dy: number;
}

export interface DragStart extends Point {
  e: Event;
  /** A listener that takes the gesture sets `handled`, which keeps the browser from scrolling or selecting. */
  handled: boolean;
  /** False keeps the press from those around the game, too. */
  bubble: boolean;
  /** The press has stopped something in its movement, as a listener may say, too: it is no tap then. */
  stops?: boolean;
  /** Whoever waits for a hold here says around what a ring fills until it counts. */
  ring?: Element;
}

export interface DragMove extends Point {
  e: Event;
  dx: number;
  dy: number;
}

export interface DragEnd extends Point {
  /** The release; none when the gesture was cancelled, or taken as a hold. */
  e?: Event;
  /** The last burst of moves, from which a scroller works out a fling. */
  mxy: Sample[];
  dx: number;
  dy: number;
}

export interface DragHold extends Point {
  /** A listener that takes the hold ends the gesture: no click follows. */
  handled: boolean;
}

declare module '../platform/events.ts' {
  interface GcEvents {
    'gc.drag.focus': undefined;
    'gc.drag.start': DragStart;
    'gc.drag.move': DragMove;
    'gc.drag.blur': undefined;
    'gc.drag.end': DragEnd;
    /** A tap. Code that taps on the player's behalf may leave out where. */
    'gc.drag.click': Point | undefined;
    'gc.drag.hold': DragHold;
    'gc.drag.wheel': Point & { dx: number; dy: number };
  }
}

interface Gesture {
  /** The pressed element and all around it. Any of them may be drawn anew meanwhile. */
  path: Element[];
  start: Point;
  last: Point & { dx: number; dy: number };
  mxy: Sample[];
  moved: boolean;
  /** The browser will make no click of its own. */
  custom: boolean;
  /** The finger that began it; none for the mouse. */
  finger: number | undefined;
  /** Ends what shows the press. */
  release: () => void;
}

/** A press that may become a hold. */
interface Holding {
  timer: ReturnType<typeof setTimeout>;
  path: Element[];
  at: Point;
  ring?: Ring;
}

const HOLD_DELAY = 250;
/** In square pixels: as far as a finger trembles. */
const MOVE_THRESHOLD = 10;
const BURST_GAP = 200;
/** What the browser scrolls tells of it in each frame, and not everywhere of the end. */
const SCROLL_GAP = 100;
const FORM_CONTROLS = ['SELECT', 'TEXTAREA', 'INPUT', 'A'];

let users = 0;
let gesture: Gesture | undefined;
/** What waits for its end. */
const waiting: (() => void)[] = [];
/** Browsers follow a touch up with mouse events. Those are no gesture of their own. */
let afterTouch = false;
/** Ends the hearing of the touch under way. */
let touching: AbortController | undefined;
/** The last gesture was no tap: a click that the browser makes of its release counts for nothing. */
let spent = false;
/** What the browser scrolls, and when it has last told of it. */
let scrolled: { area: EventTarget | null; at: number } | undefined;
let holding: Holding | undefined;

/**
 * The one gesture source: it hears touch, mouse and keyboard on the whole document and raises "gc.drag" events on the
 * element that was pressed. One gesture runs at a time.
 */
export const Drag = {
  /** The last press of a finger or the mouse, by the window and the device's clock. */
  pressed: undefined as (Point & { at: number }) | undefined,

  /** The player's last input was a key. */
  byKeys: false,

  /** Logs every press of the mouse. */
  debug: 0,

  /** Counts who needs gestures; `stop` gives the use back. */
  start(): void {
    users++;
    if (users === 1)
      for (const [name, hear, options] of listeners) document.addEventListener(name, hear, options);
  },

  stop(): void {
    users--;
    if (users === 0)
      for (const [name, hear, options] of listeners) document.removeEventListener(name, hear, options);
  },

  /** Ends the gesture under way as a release does, but without a click. */
  cancel(): void {
    Drag.hold.end();
    Drag.move.end();
  },

  /**
   * Runs what takes away the element that a finger may be on, and has nothing to put there at once: after the press, if there
   * is one.
   */
  afterPress(callback: () => void): void {
    if (gesture) waiting.push(callback);
    else callback();
  },

  /** Whether the browser itself must handle presses on such an element. */
  input: (tag: string): boolean => FORM_CONTROLS.includes(tag),

  _targetAt: (x: number, y: number): Element | null => document.elementFromPoint(x - scrollX, y - scrollY),

  /** The control that a press on a node is meant for: texts and spans only dress it. */
  _clickable(node: Node | null): Element | null {
    if (!(node instanceof Element)) return node && Drag._clickable(node.parentNode);
    return node.tagName === 'SPAN' ? Drag._clickable(node.parentNode) : node;
  },

  hold: {
    start(element: Element, x: number, y: number): void {
      if (holding) return;
      const decide = (): void => {
        if (begun === holding) onHold();
      };
      // A page that was busy hears only with its next frames that the finger has long moved on.
      const look = (): number => requestAnimationFrame(() => requestAnimationFrame(decide));
      const begun: Holding = { path: pathOf(element), at: { x, y }, timer: setTimeout(look, HOLD_DELAY + 1) };
      holding = begun;
    },

    end(): void {
      clearTimeout(holding?.timer);
      holding?.ring?.remove();
      holding = undefined;
    },
  },

  move: {
    start(e: Event, element: Element, x: number, y: number, finger?: number): void {
      if (gesture) return e.preventDefault();
      for (const field of document.querySelectorAll<HTMLInputElement>('input.gc_focus')) {
        field.blur();
        // A press that became a scroll left it without the focus.
        field.classList.remove('gc_focus');
      }
      const path = pathOf(element);
      const begun: Gesture = {
        path,
        start: { x, y },
        last: { x, y, dx: 0, dy: 0 },
        mxy: [],
        moved: false,
        custom: false,
        finger,
        release: markPressed(path),
      };
      gesture = begun;
      Drag.hold.start(element, x, y);
      raise(element, 'gc.drag.focus');
      const press: DragStart = { handled: false, bubble: true, stops: stopsScroll(e, element), e, x, y };
      raise(element, 'gc.drag.start', press);
      if (!press.bubble) e.stopPropagation();
      if (!press.bubble || press.handled) e.preventDefault();
      begun.custom = e.defaultPrevented || press.handled;
      if (press.stops) leaveTap(begun);
      else if (press.ring && holding) holding.ring = ringAround(press.ring, { x, y }, HOLD_DELAY);
    },

    move(e: Event, x: number, y: number): void {
      if (!gesture) return;
      const { path, start, last, mxy } = gesture;
      const dx = x - last.x;
      const dy = y - last.y;
      if (!gesture.moved && (x - start.x) ** 2 + (y - start.y) ** 2 > MOVE_THRESHOLD) leaveTap(gesture);
      raise(remaining(path), 'gc.drag.move', { e, x, y, dx, dy });
      last.x = x;
      last.y = y;
      last.dx = dx;
      last.dy = dy;
      const t = Date.now();
      const newest = mxy.at(-1);
      if (newest && t - newest.t > BURST_GAP) mxy.length = 0;
      mxy.push({ t, dx, dy });
    },

    end(e?: Event): void {
      if (!gesture) return;
      const ended = gesture;
      const { path, last, mxy, moved, custom } = ended;
      // First of all, so that listeners meet an idle source.
      gesture = undefined;
      touching?.abort();
      spent = !e || (custom && moved);
      blur(ended);
      Drag.hold.end();
      raise(remaining(path), 'gc.drag.end', { e, mxy, ...last });
      if (e && !moved) tap(e, path, last, custom);
      // The browser's own click is still to come.
      for (const callback of waiting.splice(0)) setTimeout(callback);
    },
  },
};

type Hearing = [name: string, hear: EventListener, options?: AddEventListenerOptions];
const releases: Hearing[] = [
  ['touchend', on((event: TouchEvent) => byTouch() && Drag.move.end(event))],
  ['touchcancel', on(() => byTouch() && loseTouch())],
];
const listeners: Hearing[] = [
  ['touchstart', on(onTouchStart), { passive: false }],
  ...releases,
  ['pointerdown', on(onPointerDown), { capture: true }],
  ['mousedown', on(onMouseDown)],
  ['mousemove', on(onMouseMove)],
  ['mouseup', on(onMouseUp)],
  ['wheel', on(onWheel), { passive: true }],
  ['scroll', on(onScroll), { capture: true, passive: true }],
  ['scrollend', on(onScrollEnd), { capture: true, passive: true }],
  // From here on, the browser keeps the mouse to itself.
  ['dragstart', on(() => Drag.cancel())],
  ['keydown', on(onKeyDown), { capture: true }],
  ['click', on(onClick), { capture: true }],
  ['contextmenu', on(onContextMenu)],
];

/** The document hands each listener the kind of event that its name promises. */
function on<E extends Event>(hear: (event: E) => void): EventListener {
  return hear as EventListener;
}

const byTouch = (): boolean => gesture?.finger !== undefined;

function onPointerDown({ pointerType, clientX: x, clientY: y }: PointerEvent): void {
  Drag.pressed = { x, y, at: Date.now() };
  Drag.byKeys = false;
  afterTouch = pointerType === 'touch';
  spent = false;
}

function onTouchStart(event: TouchEvent): void {
  afterTouch = true;
  const touch = event.changedTouches[0];
  if (!touch || !(touch.target instanceof Element)) return;
  // The only finger on the screen: an earlier gesture lost its release, with an element that left the page.
  if (event.touches.length === 1 && byTouch()) Drag.cancel();
  spent = false;
  press(event, touch.target, touch, touch.identifier);
  if (gesture?.finger === touch.identifier) follow(touch.target);
}

/** A touch stays with the element that it began on: once that has left the page, the document hears no more of it. */
function follow(target: Element): void {
  touching?.abort();
  touching = new AbortController();
  const { signal } = touching;
  const moves: Hearing = ['touchmove', on(onTouchMove)];
  for (const [name, hear] of [moves, ...releases])
    target.addEventListener(name, hear, { passive: name === 'touchmove', signal });
}

function onTouchMove(event: TouchEvent): void {
  for (const { identifier, pageX, pageY } of event.changedTouches)
    if (identifier === gesture?.finger) Drag.move.move(event, pageX, pageY);
}

/**
 * The browser has taken the touch for itself: it scrolls, or the page was too busy to answer it in time. Of a tap it
 * then tells as if it came from a mouse, also of one that has only stopped a list.
 */
function loseTouch(): void {
  const mayTap = !gesture?.moved;
  Drag.cancel();
  if (!mayTap) return;
  afterTouch = false;
  spent = false;
}

function onMouseDown(event: MouseEvent): void {
  // An assistive device may send a press that counts no clicks, and then a click, which is all that matters.
  const assisted = event.isTrusted && event.detail === 0;
  if (event.button !== 0 || afterTouch || assisted) return;
  const element = Drag._clickable(event.target as Node | null);
  if (Drag.debug) console.debug('darg.start', element, event.pageX, event.pageY);
  if (element) press(event, element, event);
}

function onMouseMove(event: MouseEvent): void {
  if (!gesture || byTouch()) return;
  // The button was let go where the page could not hear it.
  if (event.buttons === 0) Drag.cancel();
  else Drag.move.move(event, event.pageX, event.pageY);
}

function onMouseUp(event: MouseEvent): void {
  if (!byTouch()) Drag.move.end(event);
}

function onWheel(event: WheelEvent): void {
  const element = Drag._clickable(event.target as Node | null);
  if (!element) return;
  const { clientX: x, clientY: y, deltaX, deltaY } = event;
  // Some browsers leave it to the page that the wheel turns sideways with the Shift key.
  const sideways = event.shiftKey && !deltaX;
  raise(element, 'gc.drag.wheel', { x, y, dx: sideways ? deltaY : deltaX, dy: sideways ? 0 : deltaY });
}

function onScroll({ target, timeStamp }: Event): void {
  scrolled = { area: target, at: timeStamp };
}

function onScrollEnd(): void {
  scrolled = undefined;
}

/** Whether a finger has come down on a list that still coasts. */
function stopsScroll(press: Event, element: Element): boolean {
  if (!isTouch(press)) return false;
  // Most browsers say so themselves: nobody can claim such a touch.
  if (!press.cancelable) return true;
  if (!scrolled || press.timeStamp - scrolled.at > SCROLL_GAP) return false;
  return scrolled.area instanceof Node && scrolled.area.contains(element);
}

function onClick(event: MouseEvent): void {
  if (!event.isTrusted) return;
  if (event.detail === 0) return onKeyboardClick(event);
  if (!spent) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** A phone opens its own menu after a long touch: not over what a hold has just opened, and not for mere pictures. */
function onContextMenu(event: MouseEvent): void {
  if (afterTouch && (spent || event.target instanceof HTMLImageElement)) event.preventDefault();
}

/** With the Shift key, Enter stands for a hold. A key that stays down presses a button once. */
function onKeyDown(event: KeyboardEvent): void {
  const { target, key, repeat, shiftKey } = event;
  Drag.byKeys = true;
  if (key !== 'Enter' || !(target instanceof Element)) return;
  if (repeat ? target.matches('button, a') : shiftKey && holdByKey(target)) event.preventDefault();
}

function holdByKey(element: Element): boolean {
  if (Drag.input(element.tagName)) return false;
  const { left, top, width, height } = element.getBoundingClientRect();
  return raiseHold(element, { x: left + width / 2 + scrollX, y: top + height / 2 + scrollY });
}

/** A click that no pointer made, by the Enter key or an assistive device, is a tap like any other. */
function onKeyboardClick(event: MouseEvent): void {
  const element = Drag._clickable(event.target as Node | null);
  if (!element || Drag.input(element.tagName)) return;
  markPressed(pathOf(element))();
  raise(element, 'gc.drag.click');
}

function press(event: Event, element: Element, at: { pageX: number; pageY: number }, finger?: number): void {
  if (Drag.input(element.tagName)) focusControl(element);
  else Drag.move.start(event, element, at.pageX, at.pageY, finger);
}

function focusControl(element: Element): void {
  if (element.classList.contains('noblur') || element.matches(':disabled')) return;
  element.classList.add('gc_focus');
  element.addEventListener('blur', unmark, { once: true });
}

function unmark({ currentTarget }: Event): void {
  if (currentTarget instanceof Element) currentTarget.classList.remove('gc_focus');
}

function onHold(): void {
  if (!holding) return;
  const { path, at, ring } = holding;
  holding = undefined;
  const target = tapTarget(path, Drag._targetAt(at.x, at.y));
  const taken = target && raiseHold(target, at);
  if (taken) Drag.cancel();
  ring?.[taken ? 'burst' : 'remove']();
}

/** Tells whether somebody has taken the hold. */
function raiseHold(target: Element, at: Point): boolean {
  const hold: DragHold = { ...at, handled: false };
  raise(target, 'gc.drag.hold', hold);
  return hold.handled;
}

function blur({ path, release }: Gesture): void {
  release();
  raise(remaining(path), 'gc.drag.blur');
}

function leaveTap(begun: Gesture): void {
  begun.moved = true;
  Drag.hold.end();
  blur(begun);
}

const isTouch = (event: Event): event is TouchEvent => 'changedTouches' in event;

/** Raises a tap on what it is meant for, and sees to it that one click follows there. */
function tap(release: Event, path: Element[], { x, y }: Point, claimed: boolean): void {
  const target = tapTarget(path, Drag._targetAt(x, y));
  if (target?.closest('button:disabled')) return;
  if (target) raise(target, 'gc.drag.click', { x, y });
  const place = isTouch(release) ? release.changedTouches[0] : release instanceof MouseEvent && release;
  if (!place) return;
  const { clientX, clientY, screenX, screenY } = place;
  // After a touch, the browser clicks what lies there now, and nothing when the touch was claimed.
  const byBrowser = !isTouch(release) || (!claimed && document.elementFromPoint(clientX, clientY) === target);
  if (byBrowser && target === path[0]) return;
  if (isTouch(release)) release.preventDefault();
  else spent = true;
  const made = {
    bubbles: true,
    cancelable: true,
    detail: 1,
    view: window,
    clientX,
    clientY,
    screenX,
    screenY,
  };
  target?.dispatchEvent(new MouseEvent('click', made));
}
