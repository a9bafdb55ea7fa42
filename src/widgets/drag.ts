import { raise } from '../platform/events.ts';
import { nearestConnected, pathOf, tapTarget } from '../platform/replacedElements.ts';
import { markPressed, type Ring, ringAround } from './pressFeedback.ts';

export interface Point {
  x: number;
  y: number;
}

/** One move of a gesture: its time and its distance. */
export interface Sample {
  t: number;
  dx: number;
  dy: number;
}

export interface DragStart extends Point {
  e: Event;
  /** Set by a listener that handles the gesture. The browser then does not scroll or select text. */
  handled: boolean;
  /** If false, the native event stops propagating, too. */
  bubble: boolean;
  /** The press has stopped a moving list, so it is not a tap. Listeners can set this, too. */
  stops?: boolean;
  /** Set by a listener for holds: a ring fills around this element until the press counts as a hold. */
  ring?: Element;
}

export interface DragMove extends Point {
  e: Event;
  dx: number;
  dy: number;
}

export interface DragEnd extends Point {
  /** The release. Undefined if the gesture was cancelled or became a hold. */
  e?: Event;
  /** The last moves without a break, from which a scroller computes a fling. */
  mxy: Sample[];
  dx: number;
  dy: number;
}

export interface DragHold extends Point {
  /** Set by a listener that handles the hold. The gesture ends, and no click follows. */
  handled: boolean;
}

declare module '../platform/events.ts' {
  interface GcEvents {
    'gc.drag.focus': undefined;
    'gc.drag.start': DragStart;
    'gc.drag.move': DragMove;
    'gc.drag.blur': undefined;
    'gc.drag.end': DragEnd;
    /** A tap. Scripts and the keyboard may leave out the position. */
    'gc.drag.click': Point | undefined;
    'gc.drag.hold': DragHold;
    'gc.drag.wheel': Point & { dx: number; dy: number };
  }
}

interface Gesture {
  /** The pressed element and its ancestors. Any of them may be replaced during the gesture. */
  path: Element[];
  start: Point;
  last: Point & { dx: number; dy: number };
  mxy: Sample[];
  moved: boolean;
  /** A listener has handled the press. After such a touch, the browser dispatches no click. */
  handled: boolean;
  /** The identifier of the touch. Undefined for the mouse. */
  finger: number | undefined;
  /** Ends the visual feedback. */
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
/** Square pixels. Shorter movements still count as a tap, since fingers tremble. */
const MOVE_THRESHOLD = 10;
const BURST_GAP = 200;
/**
 * Milliseconds. While the browser scrolls, it dispatches an event in each frame, but not every browser reports the end.
 */
const SCROLL_GAP = 100;
const FORM_CONTROLS = ['SELECT', 'TEXTAREA', 'INPUT', 'A'];

let users = 0;
let gesture: Gesture | undefined;
/** Callbacks that wait for the end of the gesture. */
const waiting: (() => void)[] = [];
/**
 * Whether the last press was a touch. After a tap, browsers also dispatch mouse events, which must not start another
 * gesture.
 */
let afterTouch = false;
/** Removes the listeners of the current touch. */
let touching: AbortController | undefined;
/** The last gesture was not a tap: ignore the click that the browser dispatches after the release. */
let ignoresNextClick = false;
/** The element that the browser scrolls, and the time of its last scroll event. */
let scrolled: { area: EventTarget | null; at: number } | undefined;
let holding: Holding | undefined;

/**
 * The only source of gestures. Listens to touch, mouse and keyboard on the whole document, and dispatches "gc.drag"
 * events on the pressed element. Only one gesture runs at a time.
 */
export const Drag = {
  /** The last press of a finger or the mouse: its position in the window, and its time by the device's clock. */
  pressed: undefined as (Point & { at: number }) | undefined,

  /** Whether the player's last input was a key. */
  byKeys: false,

  /** Logs every press of the mouse. */
  debug: 0,

  /** Counts the widgets that need gestures. Each of them has to call `stop` in the end. */
  start(): void {
    users++;
    if (users === 1)
      for (const [name, handler, options] of listeners) document.addEventListener(name, handler, options);
  },

  stop(): void {
    users--;
    if (users === 0)
      for (const [name, handler, options] of listeners) document.removeEventListener(name, handler, options);
  },

  /** Ends the current gesture like a release, but without a click. */
  cancel(): void {
    Drag.hold.end();
    Drag.move.end();
  },

  /**
   * Runs a callback after the current press, or at once if there is none. For changes that remove the element under the
   * player's finger and do not replace it at once.
   */
  afterPress(callback: () => void): void {
    if (gesture) waiting.push(callback);
    else callback();
  },

  /** Whether the browser itself must handle presses on such an element. */
  input: (tag: string): boolean => FORM_CONTROLS.includes(tag),

  _targetAt: (x: number, y: number): Element | null => document.elementFromPoint(x - scrollX, y - scrollY),

  /** Returns the element that a press on a node is meant for. Text and spans only decorate it. */
  _clickable(node: Node | null): Element | null {
    if (!(node instanceof Element)) return node && Drag._clickable(node.parentNode);
    return node.tagName === 'SPAN' ? Drag._clickable(node.parentNode) : node;
  },

  hold: {
    start(element: Element, x: number, y: number): void {
      if (holding) return;
      const checkHold = (): void => {
        if (begun === holding) onHold();
      };
      // If the page was busy, pending move events arrive only in the next frames.
      const onDelay = (): number => requestAnimationFrame(() => requestAnimationFrame(checkHold));
      const begun: Holding = {
        path: pathOf(element),
        at: { x, y },
        timer: setTimeout(onDelay, HOLD_DELAY + 1),
      };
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
        // If the press became a scroll, the field never had the focus, so `blur` does not remove the class.
        field.classList.remove('gc_focus');
      }
      const path = pathOf(element);
      const begun: Gesture = {
        path,
        start: { x, y },
        last: { x, y, dx: 0, dy: 0 },
        mxy: [],
        moved: false,
        handled: false,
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
      begun.handled = e.defaultPrevented || press.handled;
      if (press.stops) leaveTap(begun);
      else if (press.ring && holding) holding.ring = ringAround(press.ring, { x, y }, HOLD_DELAY);
    },

    move(e: Event, x: number, y: number): void {
      if (!gesture) return;
      const { path, start, last, mxy } = gesture;
      const dx = x - last.x;
      const dy = y - last.y;
      if (!gesture.moved && (x - start.x) ** 2 + (y - start.y) ** 2 > MOVE_THRESHOLD) leaveTap(gesture);
      raise(nearestConnected(path), 'gc.drag.move', { e, x, y, dx, dy });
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
      const { path, last, mxy, moved, handled } = ended;
      // Reset first, so that listeners can start a new gesture.
      gesture = undefined;
      touching?.abort();
      ignoresNextClick = !e || (handled && moved);
      blur(ended);
      Drag.hold.end();
      raise(nearestConnected(path), 'gc.drag.end', { e, mxy, ...last });
      if (e && !moved) tap(e, path, last, handled);
      // The browser's own click is dispatched after this.
      for (const callback of waiting.splice(0)) setTimeout(callback);
    },
  },
};

type EventBinding = [name: string, handler: EventListener, options?: AddEventListenerOptions];
const releases: EventBinding[] = [
  ['touchend', on((event: TouchEvent) => byTouch() && Drag.move.end(event))],
  ['touchcancel', on(() => byTouch() && onTouchCancel())],
];
const listeners: EventBinding[] = [
  ['touchstart', on(onTouchStart), { passive: false }],
  ...releases,
  ['pointerdown', on(onPointerDown), { capture: true }],
  ['mousedown', on(onMouseDown)],
  ['mousemove', on(onMouseMove)],
  ['mouseup', on(onMouseUp)],
  ['wheel', on(onWheel), { passive: true }],
  ['scroll', on(onScroll), { capture: true, passive: true }],
  ['scrollend', on(onScrollEnd), { capture: true, passive: true }],
  // From here on, the browser sends no mouse events to the page.
  ['dragstart', on(() => Drag.cancel())],
  ['keydown', on(onKeyDown), { capture: true }],
  ['click', on(onClick), { capture: true }],
  ['contextmenu', on(onContextMenu)],
];

/** The document passes each listener the event type that belongs to its name. */
function on<E extends Event>(handler: (event: E) => void): EventListener {
  return handler as EventListener;
}

const byTouch = (): boolean => gesture?.finger !== undefined;

function onPointerDown({ pointerType, clientX: x, clientY: y }: PointerEvent): void {
  Drag.pressed = { x, y, at: Date.now() };
  Drag.byKeys = false;
  afterTouch = pointerType === 'touch';
  ignoresNextClick = false;
}

function onTouchStart(event: TouchEvent): void {
  afterTouch = true;
  const touch = event.changedTouches[0];
  if (!touch || !(touch.target instanceof Element)) return;
  // This is the only finger on the screen. An earlier gesture has lost its release, because its element left the page.
  if (event.touches.length === 1 && byTouch()) Drag.cancel();
  ignoresNextClick = false;
  press(event, touch.target, touch, touch.identifier);
  if (gesture?.finger === touch.identifier) follow(touch.target);
}

/**
 * Touch events are dispatched on the element where the touch began. Once that has left the page, the document does not
 * receive them, so this listens on the element itself.
 */
function follow(target: Element): void {
  touching?.abort();
  touching = new AbortController();
  const { signal } = touching;
  const moves: EventBinding = ['touchmove', on(onTouchMove)];
  for (const [name, handler] of [moves, ...releases])
    target.addEventListener(name, handler, { passive: name === 'touchmove', signal });
}

function onTouchMove(event: TouchEvent): void {
  for (const { identifier, pageX, pageY } of event.changedTouches)
    if (identifier === gesture?.finger) Drag.move.move(event, pageX, pageY);
}

/**
 * The browser has cancelled the touch. If the page was too busy to respond in time, Chrome on Android still dispatches
 * the mouse events of a tap, which then count as the tap. After a touch that has moved or has stopped a moving list, they
 * are ignored.
 */
function onTouchCancel(): void {
  const mayTap = !gesture?.moved;
  Drag.cancel();
  if (!mayTap) return;
  afterTouch = false;
  ignoresNextClick = false;
}

function onMouseDown(event: MouseEvent): void {
  // An assistive device may send a press with a click count of 0, followed by a click. Only the click matters.
  const assisted = event.isTrusted && event.detail === 0;
  if (event.button !== 0 || afterTouch || assisted) return;
  const element = Drag._clickable(event.target as Node | null);
  if (Drag.debug) console.debug('darg.start', element, event.pageX, event.pageY);
  if (element) press(event, element, event);
}

function onMouseMove(event: MouseEvent): void {
  if (!gesture || byTouch()) return;
  // The button was released outside of the page.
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
  // Some browsers leave it to the page to scroll sideways with the Shift key.
  const sideways = event.shiftKey && !deltaX;
  raise(element, 'gc.drag.wheel', { x, y, dx: sideways ? deltaY : deltaX, dy: sideways ? 0 : deltaY });
}

function onScroll({ target, timeStamp }: Event): void {
  scrolled = { area: target, at: timeStamp };
}

function onScrollEnd(): void {
  scrolled = undefined;
}

/** Whether a finger has touched a list that was still moving. */
function stopsScroll(press: Event, element: Element): boolean {
  if (!isTouch(press)) return false;
  // Most browsers report this themselves: such a touch cannot be cancelled.
  if (!press.cancelable) return true;
  if (!scrolled || press.timeStamp - scrolled.at > SCROLL_GAP) return false;
  return scrolled.area instanceof Node && scrolled.area.contains(element);
}

function onClick(event: MouseEvent): void {
  if (!event.isTrusted) return;
  if (event.detail === 0) return onKeyboardClick(event);
  if (!ignoresNextClick) return;
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * Phones open a context menu after a long touch. Prevents it after a hold, which has opened something else, and on
 * pictures.
 */
function onContextMenu(event: MouseEvent): void {
  if (afterTouch && (ignoresNextClick || event.target instanceof HTMLImageElement)) event.preventDefault();
}

/** Shift+Enter stands for a hold. A key that is held down presses a button only once. */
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

/** A click without a pointer, by the Enter key or an assistive device, counts as a tap. */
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

/** Dispatches a hold, and returns whether a listener has handled it. */
function raiseHold(target: Element, at: Point): boolean {
  const hold: DragHold = { ...at, handled: false };
  raise(target, 'gc.drag.hold', hold);
  return hold.handled;
}

function blur({ path, release }: Gesture): void {
  release();
  raise(nearestConnected(path), 'gc.drag.blur');
}

function leaveTap(begun: Gesture): void {
  begun.moved = true;
  Drag.hold.end();
  blur(begun);
}

const isTouch = (event: Event): event is TouchEvent => 'changedTouches' in event;

/** Dispatches a tap on its target, and makes sure that exactly one click follows there. */
function tap(release: Event, path: Element[], { x, y }: Point, handled: boolean): void {
  const target = tapTarget(path, Drag._targetAt(x, y));
  if (target?.closest('button:disabled')) return;
  if (target) raise(target, 'gc.drag.click', { x, y });
  const place = isTouch(release) ? release.changedTouches[0] : release instanceof MouseEvent && release;
  if (!place) return;
  const { clientX, clientY, screenX, screenY } = place;
  // After a touch, the browser clicks the element that is now at this position, and none if the touch was handled.
  const byBrowser = !isTouch(release) || (!handled && document.elementFromPoint(clientX, clientY) === target);
  if (byBrowser && target === path[0]) return;
  if (isTouch(release)) release.preventDefault();
  else ignoresNextClick = true;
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
