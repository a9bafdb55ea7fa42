import { safely } from './errors.ts';
import { type DataOf, type EventName, GcEvent, type Listener, listen, raise, raiseOwn } from './events.ts';
import type { Droppable } from './latest.ts';

type OptionsOf<W> = W extends Widget<infer O> ? O : never;
interface WidgetClass<W extends Widget> {
  new (element: HTMLElement, options: OptionsOf<W>): W;
  defaults: object;
}
/** The options for which a class has a default value. */
type Filled<D> = { [K in keyof D as undefined extends D[K] ? never : K]: D[K] };
/** The options that a caller passes: those without a default are required, all others are optional. */
type Given<O, D> = Partial<O> & Omit<O, keyof Filled<D>>;
type OptionsArgument<G> = object extends G ? [options?: G] : [options: G];

/** A widget class, for callers that choose which kind of widget to create. */
export interface Maker<O extends object> {
  on(element: HTMLElement, options: O): Widget<O>;
}

type NativeEvents = HTMLElementEventMap & DocumentEventMap;

const widgets = new WeakMap<Element, Set<Widget>>();
/** Cleanup functions that run when an element is removed, in addition to those of its widgets. */
const ties = new WeakMap<Element, Set<() => void>>();
let count = 0;

/** Returns the number of widgets on the page. */
export const liveWidgets = (): number => count;

/**
 * A piece of behaviour on a page element. Everything that a widget registers with `listen`, `later` and `addCleanup`
 * ends with the widget, and a widget ends when its element is removed (see dom.ts).
 */
export class Widget<O extends object = object> {
  /** Default values of the options. A subclass includes those of its parent. */
  static defaults: object = {};

  readonly element: HTMLElement;
  readonly options: O;
  private readonly endings = new Set<() => void>();
  private ended = false;

  constructor(element: HTMLElement, options: O) {
    this.element = element;
    this.options = options;
  }

  /** Creates the widget on an element. If the element already has one, only sets the given options. */
  static on<W extends Widget, D extends object>(
    this: WidgetClass<W> & { defaults: D },
    element: HTMLElement,
    ...[options]: OptionsArgument<Given<OptionsOf<W>, D>>
  ): W {
    const given = withoutUndefined<Partial<OptionsOf<W>>>(options ?? {});
    const present = onElement(element).find((widget) => widget.constructor === this);
    if (present instanceof this) {
      present.setOptions(given);
      return present;
    }
    const all: object = { ...this.defaults, ...given };
    const widget = new this(element, all as OptionsOf<W>);
    widgets.set(element, (widgets.get(element) ?? new Set()).add(widget));
    count++;
    try {
      widget.create();
    } catch (error) {
      widget.destroy();
      throw error;
    }
    return widget;
  }

  /** Returns the widget of this class, or of a subclass, on the element. */
  static of<W extends Widget>(this: abstract new (...args: never[]) => W, element: Element): W | undefined {
    return onElement(element).find((widget) => widget instanceof this) as W | undefined;
  }

  /** Builds the widget, once its fields and options are set. A subclass calls `super.create()` first. */
  protected create(): void {}

  /** Changes options of an existing widget, one after the other. */
  setOptions(options: Partial<O>): void {
    for (const key in options) this._setOption(key, options[key] as O[typeof key]);
  }

  /** Changes one option. A subclass that has to render again does so after calling its parent's method. */
  _setOption<K extends keyof O>(key: K, value: O[K]): void {
    this.options[key] = value;
  }

  /** Dispatches an event on the widget's element. The event bubbles to all ancestors. */
  protected raise<K extends EventName>(name: K, ...data: DataOf<K>): void {
    raise(this.element, name, ...data);
  }

  /** Dispatches an event on the widget's element that does not bubble. */
  protected raiseOwn<K extends EventName>(name: K, ...data: DataOf<K>): void {
    raiseOwn(this.element, name, ...data);
  }

  /** Listens to a framework event on the widget's element, or on another target, until one of them is removed. */
  protected listen<K extends EventName>(
    name: K,
    listener: Listener<K>,
    target: EventTarget = this.element,
  ): void {
    this.tie(target, listen(target, name, listener));
  }

  /**
   * Listens to a native event, but not to a framework event of the same name, until the widget or the target is
   * removed.
   */
  protected listenNative<K extends keyof NativeEvents>(
    target: EventTarget,
    name: K,
    listener: (event: NativeEvents[K]) => void,
    options?: AddEventListenerOptions,
  ): void {
    const handler = (event: Event): void => {
      // The browser dispatches the event type that belongs to this name.
      if (!(event instanceof GcEvent)) listener(event as NativeEvents[K]);
    };
    target.addEventListener(name, handler, options);
    this.tie(target, () => target.removeEventListener(name, handler, options));
  }

  /** Calls back with the size of an element, now and whenever it changes. Returns a function that stops this. */
  protected listenSize(callback: (box: DOMRectReadOnly) => void, target: Element = this.element): () => void {
    const observer = new ResizeObserver(([entry]) => entry && callback(entry.contentRect));
    observer.observe(target);
    return this.addCleanup(() => observer.disconnect());
  }

  /** Runs a callback after a delay, unless the widget ends before. Returns a function that cancels it. */
  protected later(callback: () => void, delay: number): () => void {
    const timer = setTimeout(() => {
      cancel();
      callback();
    }, delay);
    const cancel = this.addCleanup(() => clearTimeout(timer));
    return cancel;
  }

  /** Runs a callback repeatedly until the widget ends. Returns a function that stops it. */
  protected every(callback: () => void, interval: number): () => void {
    const timer = setInterval(callback, interval);
    return this.addCleanup(() => clearInterval(timer));
  }

  /**
   * Returns the same callback, which does nothing once the widget has ended. Use it for every response to a request of
   * a widget: the screen may be closed by then.
   */
  whileAlive<A extends unknown[]>(callback: (...args: A) => void): Droppable<A> {
    return (...args) => {
      if (!this.ended) callback(...args);
    };
  }

  /**
   * Registers a cleanup function that runs when the widget ends, or at once if it already has. Returns a function that
   * runs it earlier.
   */
  addCleanup(ending: () => void): () => void {
    let over = false;
    const end = (): void => {
      if (over) return;
      over = true;
      this.endings.delete(end);
      ending();
    };
    if (this.ended) end();
    else this.endings.add(end);
    return end;
  }

  /**
   * Registers a cleanup function that also runs when its target, such as a row of a list, is removed before the widget.
   */
  private tie(target: EventTarget, ending: () => void): void {
    const end = this.addCleanup(ending);
    if (!(target instanceof Element) || target === this.element || this.ended) return;
    ties.set(target, (ties.get(target) ?? new Set()).add(end));
  }

  /** Ends the widget and leaves its element in the page. Further calls do nothing. */
  destroy(): void {
    if (this.ended) return;
    this.ended = true;
    widgets.get(this.element)?.delete(this);
    count--;
    runEach([...this.endings].reverse());
  }
}

/** Ends all widgets on an element, and removes the listeners that other widgets have on it. */
export function endWidgets(element: Element): void {
  runEach(
    onElement(element)
      .reverse()
      .map((widget) => () => widget.destroy()),
  );
  runEach(ties.get(element) ?? []);
  ties.delete(element);
}

function runEach(operations: Iterable<() => void>): void {
  for (const operation of operations) safely(operation);
}

function onElement(element: Element): Widget[] {
  return [...(widgets.get(element) ?? [])];
}

function withoutUndefined<T extends object>(options: T): T {
  return Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined)) as T;
}
