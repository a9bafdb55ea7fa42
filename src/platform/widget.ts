import { safely } from './errors.ts';
import { type DataOf, type EventName, GcEvent, type Listener, listen, raise, raiseOwn } from './events.ts';

type OptionsOf<W> = W extends Widget<infer O> ? O : never;
interface WidgetClass<W extends Widget> {
  new (element: HTMLElement, options: OptionsOf<W>): W;
  defaults: object;
}
/** The options for which a class has a value of its own. */
type Filled<D> = { [K in keyof D as undefined extends D[K] ? never : K]: D[K] };
/** What a creator gives: all that the class has no default for, and whatever else it likes. */
type Given<O, D> = Partial<O> & Omit<O, keyof Filled<D>>;
type OptionsArgument<G> = object extends G ? [options?: G] : [options: G];

/** A class of widgets, where a caller chooses which kind is made. */
export interface Maker<O extends object> {
  on(element: HTMLElement, options: O): Widget<O>;
}

type NativeEvents = HTMLElementEventMap & DocumentEventMap;

const widgets = new WeakMap<Element, Set<Widget>>();
/** What ends with an element, beside the widgets on it. */
const ties = new WeakMap<Element, Set<() => void>>();
let count = 0;

/** How many widgets are alive on the page. */
export const liveWidgets = (): number => count;

/**
 * A piece of behaviour on a page element. Whatever a widget starts through `listen`, `later` and `own`
 * ends with it, and a widget ends when its element is removed (see dom.ts).
 */
export class Widget<O extends object = object> {
  /** What options have when a creator leaves them out. A subclass takes up its parent's. */
  static defaults: object = {};

  readonly element: HTMLElement;
  readonly options: O;
  private readonly endings = new Set<() => void>();
  private ended = false;

  constructor(element: HTMLElement, options: O) {
    this.element = element;
    this.options = options;
  }

  /** Makes the widget on an element. Where the element already has one, only sets the given options. */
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

  /** The widget of this class, or of a class derived from it, that lives on the element. */
  static of<W extends Widget>(this: abstract new (...args: never[]) => W, element: Element): W | undefined {
    return onElement(element).find((widget) => widget instanceof this) as W | undefined;
  }

  /** Builds the widget, once its fields and options exist. A subclass calls its parent's first. */
  protected create(): void {}

  /** Changes options of a living widget, one after the other. */
  setOptions(options: Partial<O>): void {
    for (const key in options) this._setOption(key, options[key] as O[typeof key]);
  }

  /** Changes one option. A subclass that must draw anew does so after its parent's. */
  _setOption<K extends keyof O>(key: K, value: O[K]): void {
    this.options[key] = value;
  }

  /** Raises an event on the widget's element; its ancestors hear it, too. */
  protected raise<K extends EventName>(name: K, ...data: DataOf<K>): void {
    raise(this.element, name, ...data);
  }

  /** Raises an event that only listeners on the widget's element hear. */
  protected raiseOwn<K extends EventName>(name: K, ...data: DataOf<K>): void {
    raiseOwn(this.element, name, ...data);
  }

  /** Hears a framework event of the widget's element, or of another target, for as long as both are there. */
  protected listen<K extends EventName>(
    name: K,
    listener: Listener<K>,
    target: EventTarget = this.element,
  ): void {
    this.tie(target, listen(target, name, listener));
  }

  /** Hears a native event, never a framework event of the same name, for as long as the widget lives. */
  protected listenNative<K extends keyof NativeEvents>(
    target: EventTarget,
    name: K,
    listener: (event: NativeEvents[K]) => void,
    options?: AddEventListenerOptions,
  ): void {
    const hear = (event: Event): void => {
      // The browser raises the kind of event that its name promises.
      if (!(event instanceof GcEvent)) listener(event as NativeEvents[K]);
    };
    target.addEventListener(name, hear, options);
    this.tie(target, () => target.removeEventListener(name, hear, options));
  }

  /** Hears how large an element is, and whenever that changes. Gives the operation that ends this. */
  protected listenSize(callback: (box: DOMRectReadOnly) => void, target: Element = this.element): () => void {
    const observer = new ResizeObserver(([entry]) => entry && callback(entry.contentRect));
    observer.observe(target);
    return this.own(() => observer.disconnect());
  }

  /** Runs a callback after a delay, unless the widget ends before. Gives the operation that cancels it. */
  protected later(callback: () => void, delay: number): () => void {
    const timer = setTimeout(() => {
      cancel();
      callback();
    }, delay);
    const cancel = this.own(() => clearTimeout(timer));
    return cancel;
  }

  /** Runs a callback again and again until the widget ends. Gives the operation that stops it. */
  protected every(callback: () => void, interval: number): () => void {
    const timer = setInterval(callback, interval);
    return this.own(() => clearInterval(timer));
  }

  /**
   * The same callback, silent once the widget has ended. Every answer to a question that a widget asks goes through
   * it: the screen can be gone by then.
   */
  whileHere<A extends unknown[]>(callback: (...args: A) => void): (...args: A) => void {
    return (...args) => {
      if (!this.ended) callback(...args);
    };
  }

  /**
   * Keeps an operation that runs when the widget ends; for one that has ended, it runs at once. Gives the operation
   * that runs it earlier.
   */
  own(ending: () => void): () => void {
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

  /** An ending that does not wait for the widget when its target, such as a row of a list, goes before. */
  private tie(target: EventTarget, ending: () => void): void {
    const end = this.own(ending);
    if (!(target instanceof Element) || target === this.element || this.ended) return;
    ties.set(target, (ties.get(target) ?? new Set()).add(end));
  }

  /** Ends the widget and leaves its element in the page. A second call does nothing. */
  destroy(): void {
    if (this.ended) return;
    this.ended = true;
    widgets.get(this.element)?.delete(this);
    count--;
    runEach([...this.endings].reverse());
  }
}

/** Ends every widget that lives on the element itself, and what others hear from it. */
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
