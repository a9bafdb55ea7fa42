/*
 * Tests the life of widgets in a real page: options, events, timers, cleanup and signals. Small
 * widget classes count what reaches them, so that a test can tell from a number whether a listener
 * or timer was still active. Several tests end a widget first and then trigger it again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { make, partOf, partsOf, remove, setContent } from './dom.ts';
import { listen, raise, raiseOwn } from './events.ts';
import { html } from './markup.ts';
import { Signal } from './signal.ts';
import { liveWidgets, Widget } from './widget.ts';

/**
 * Adds the test's own events to the typed event list, so that listen and raise accept their names
 * and data.
 */
declare module './events.ts' {
  interface GcEvents {
    'test.ask': { answer: string };
    /**
     * Browsers have a native event of this name too, which one test uses to check that the two
     * stay apart.
     */
    toggle: undefined;
  }
}

interface LampOptions {
  colour: string;
  watts: number;
}

class Lamp<O extends LampOptions = LampOptions> extends Widget<O> {
  static override defaults: LampOptions = { colour: 'white', watts: 40 };
  events = 0;
  ticks = 0;

  protected override create(): void {
    super.create();
    this.start();
  }

  /**
   * Separate from create, so that a test can call it again on a widget that has already ended.
   */
  start(): void {
    this.listen('test.ask', () => this.events++);
    this.later(() => this.ticks++, 5);
  }
}

/** A list that listens to its rows, and has a callback for a late response. */
class Rows extends Widget {
  events = 0;

  row(): HTMLElement {
    const row = make('button');
    this.element.append(row);
    // With the row as third argument, the listener belongs to the row and ends with it, even while
    // the widget lives on.
    this.listen('toggle', () => this.events++, row);
    return row;
  }

  answer = this.whileAlive(() => this.events++);
}

class RedLamp extends Lamp {
  static override defaults = { ...Lamp.defaults, colour: 'red' };
}

afterEach(() => {
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

test('a widget takes its options from the caller, its class and the parent classes, in this order', () => {
  const element = make('div');
  // An undefined option counts as not given, so the 40 watts of the parent class remain.
  const lamp = RedLamp.on(element, { watts: undefined });
  expect(lamp.options).toEqual({ colour: 'red', watts: 40 });
  // A second call on the same element returns the existing widget and merges the new options:
  // watts becomes 60, colour stays red.
  expect(RedLamp.on(element, { watts: 60 })).toBe(lamp);
  expect(lamp.options).toEqual({ colour: 'red', watts: 60 });
  expect(Lamp.of(element)).toBe(lamp);
});

test('removing an element destroys the widgets on it and inside it, with their listeners and timers', async () => {
  // Compared with the count before, not with zero, because widgets of other tests may still be
  // alive.
  const before = liveWidgets();
  const outer = make('div');
  const inner = make('span');
  outer.append(inner);
  document.body.append(outer);
  const lamps = [Lamp.on(outer), Lamp.on(inner)];
  remove(outer);
  // A response may arrive after the widget has ended.
  lamps[1]?.start();
  raise(inner, 'test.ask', { answer: '' });
  // The timers would fire after 5 milliseconds, so 20 are enough to notice one that survived.
  await new Promise((done) => setTimeout(done, 20));
  expect(lamps.map((lamp) => lamp.events + lamp.ticks)).toEqual([0, 0]);
  expect(liveWidgets()).toBe(before);
});

test('listeners share one data object, run from the innermost element outwards, and ignore native events of the same name', () => {
  const outer = make('div');
  const inner = make('div');
  outer.append(inner);
  const record = { answer: '' };
  listen(outer, 'test.ask', (data) => (data.answer += 'b'));
  listen(inner, 'test.ask', (data) => (data.answer += 'a'));
  // This one travels outwards and adds "a", then "b". The raiseOwn call after it stays on the
  // inner element and adds only another "a", which gives "aba".
  raise(inner, 'test.ask', record);
  raiseOwn(inner, 'test.ask', record);
  expect(record.answer).toBe('aba');

  const toggled = vi.fn();
  listen(inner, 'toggle', toggled);
  inner.dispatchEvent(new Event('toggle'));
  expect(toggled).not.toHaveBeenCalled();
});

test('text inserted into the page is not interpreted as HTML', () => {
  const element = make('div');
  setContent(element, '<b>hi</b>');
  expect(element.innerHTML).toBe('&lt;b&gt;hi&lt;/b&gt;');
});

test('listeners on a row end with the row, and late responses are ignored once the widget has ended', () => {
  const rows = Rows.on(make('div'));
  const row = rows.row();
  raise(row, 'toggle');
  remove(row);
  raise(row, 'toggle');
  expect(rows.events).toBe(1);
  // Counts as the second event, since the widget is still alive. The same call after destroy must
  // change nothing.
  rows.answer();
  rows.destroy();
  rows.answer();
  expect(rows.events).toBe(2);
});

test('a widget that throws while it is created is removed, and one failing cleanup does not stop the others', () => {
  const before = liveWidgets();
  const reported = vi.spyOn(globalThis, 'reportError').mockImplementation(() => {});
  const ended = vi.fn();
  class Broken extends Widget {
    protected override create(): void {
      // Both cleanups are registered before create throws, so both must run although the widget
      // was never finished.
      this.addCleanup(ended);
      this.addCleanup(() => {
        throw new Error('ending');
      });
      throw new Error('making');
    }
  }
  // The caller gets the error from create, while the one from the cleanup is only reported and
  // does not replace it.
  expect(() => Broken.on(make('div'))).toThrow('making');
  expect(ended).toHaveBeenCalledOnce();
  expect(reported).toHaveBeenCalledOnce();
  expect(liveWidgets()).toBe(before);
});

test('a signal reaches all listeners, even if one of them throws', () => {
  const reported = vi.spyOn(globalThis, 'reportError').mockImplementation(() => {});
  const opened = new Signal<string>();
  const events: string[] = [];
  opened.addListener(() => {
    throw new Error('deaf');
  });
  const stop = opened.addListener((id) => events.push(id));
  opened.publish('first');
  stop();
  opened.publish('second');
  expect(events).toEqual(['first']);
  // The throwing listener stays subscribed and fails on both calls, whereas the other was removed
  // after the first.
  expect(reported).toHaveBeenCalledTimes(2);
});

test('rendered parts are found by class, and a missing one throws', () => {
  // The input has two classes, and either one alone must be enough to find it.
  const form = make('form', '', html`<input class="name big"><button class="send"></button>`);
  expect(partsOf(form, 'send').send.tagName).toBe('BUTTON');
  expect(partOf(form, 'name', HTMLInputElement).value).toBe('');
  expect(() => partsOf(form, 'sent')).toThrow('sent');
});
