import { type DataOf, type EventName, GcEvent, type Listener, listen, raise, raiseOwn } from './events.ts';

type OptionsOf<W> = W extends Widget<infer O> ? O : never;
type WidgetClass<W> = { new (element: HTMLElement, options: OptionsOf<W>): W; defaults: object };

/** A class of widgets, where a caller chooses which kind is made. */
export interface Maker<O extends object> {
  on(element: HTMLElement, options?: Partial<O>): Widget<O>;
}

const widgets = new WeakMap<Element, Set<Widget>>();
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
  static on<W extends Widget>(
    this: WidgetClass<W>,
    element: HTMLElement,
    options: Partial<OptionsOf<W>> = {},
  ): W {
    const given = withoutUndefined(options);
    const present = onElement(element).find((widget) => widget.constructor === this);
    if (present instanceof this) {
      present.setOptions(given);
      return present;
    }
    const widget = new this(element, { ...this.defaults, ...given } as OptionsOf<W>);
    const all = widgets.get(element) ?? new Set();
    widgets.set(element, all.add(widget));
    count++;
    widget.create();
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

  /** Hears a framework event of the widget's element, or of another target, for as long as the widget lives. */
  protected listen<K extends EventName>(
    name: K,
    listener: Listener<K>,
    target: EventTarget = this.element,
  ): void {
    this.own(listen(target, name, listener));
  }

  /** Hears a native event, never a framework event of the same name, for as long as the widget lives. */
  protected listenNative<K extends keyof HTMLElementEventMap>(
    target: EventTarget,
    name: K,
    listener: (event: HTMLElementEventMap[K]) => void,
    options?: AddEventListenerOptions,
  ): void {
    const hear = (event: Event): void => {
      // The browser raises the kind of event that its name promises.
      if (!(event instanceof GcEvent)) listener(event as HTMLElementEventMap[K]);
    };
    target.addEventListener(name, hear, options);
    this.own(() => target.removeEventListener(name, hear, options));
  }

  /** Runs a callback after a delay, unless the widget ends before. Gives the operation that cancels it. */
  protected later(callback: () => void, delay: number): () => void {
    const timer = setTimeout(() => {
      this.endings.delete(cancel);
      callback();
    }, delay);
    const cancel = (): void => {
      clearTimeout(timer);
      this.endings.delete(cancel);
    };
    this.own(cancel);
    return cancel;
  }

  /** Keeps an operation that runs when the widget ends. For one that has ended, it runs at once. */
  protected own(ending: () => void): void {
    if (this.ended) ending();
    else this.endings.add(ending);
  }

  /** Ends the widget and leaves its element in the page. A second call does nothing. */
  destroy(): void {
    if (this.ended) return;
    this.ended = true;
    widgets.get(this.element)?.delete(this);
    count--;
    for (const ending of [...this.endings].reverse()) ending();
    this.endings.clear();
  }
}

/** Ends every widget that lives on the element itself. */
export function endWidgets(element: Element): void {
  for (const widget of onElement(element).reverse()) widget.destroy();
}

function onElement(element: Element): Widget[] {
  return [...(widgets.get(element) ?? [])];
}

function withoutUndefined<T extends object>(options: T): T {
  return Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined)) as T;
}
