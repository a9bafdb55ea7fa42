import { afterEach, expect, test, vi } from 'vitest';
import { make, remove, setContent } from './dom.ts';
import { listen, raise, raiseOwn } from './events.ts';
import { liveWidgets, Widget } from './widget.ts';

declare module './events.ts' {
  interface GcEvents {
    'test.ask': { answer: string };
    toggle: undefined;
  }
}

interface LampOptions {
  colour: string;
  watts: number;
}

class Lamp<O extends LampOptions = LampOptions> extends Widget<O> {
  static override defaults: LampOptions = { colour: 'white', watts: 40 };
  heard = 0;
  ticks = 0;

  protected override create(): void {
    super.create();
    this.start();
  }

  start(): void {
    this.listen('test.ask', () => this.heard++);
    this.later(() => this.ticks++, 5);
  }
}

class RedLamp extends Lamp {
  static override defaults = { ...Lamp.defaults, colour: 'red' };
}

afterEach(() => document.body.replaceChildren());

test('a widget takes its options from the creator, its class and the classes above, in this order', () => {
  const element = make('div');
  const lamp = RedLamp.on(element, { watts: undefined });
  expect(lamp.options).toEqual({ colour: 'red', watts: 40 });
  expect(RedLamp.on(element, { watts: 60 })).toBe(lamp);
  expect(lamp.options).toEqual({ colour: 'red', watts: 60 });
  expect(Lamp.of(element)).toBe(lamp);
});

test('removing an element ends the widgets on it and inside it, with listeners and timers', async () => {
  const before = liveWidgets();
  const outer = make('div');
  const inner = make('span');
  outer.append(inner);
  document.body.append(outer);
  const lamps = [Lamp.on(outer), Lamp.on(inner)];
  remove(outer);
  // An answer may come after the end.
  lamps[1]?.start();
  raise(inner, 'test.ask', { answer: '' });
  await new Promise((done) => setTimeout(done, 20));
  expect(lamps.map((lamp) => lamp.heard + lamp.ticks)).toEqual([0, 0]);
  expect(liveWidgets()).toBe(before);
});

test('listeners share one record, innermost first, and do not hear native events of the same name', () => {
  const outer = make('div');
  const inner = make('div');
  outer.append(inner);
  const record = { answer: '' };
  listen(outer, 'test.ask', (data) => (data.answer += 'b'));
  listen(inner, 'test.ask', (data) => (data.answer += 'a'));
  raise(inner, 'test.ask', record);
  raiseOwn(inner, 'test.ask', record);
  expect(record.answer).toBe('aba');

  const toggled = vi.fn();
  listen(inner, 'toggle', toggled);
  inner.dispatchEvent(new Event('toggle'));
  expect(toggled).not.toHaveBeenCalled();
});

test('text put into the page stays text', () => {
  const element = make('div');
  setContent(element, '<b>hi</b>');
  expect(element.innerHTML).toBe('&lt;b&gt;hi&lt;/b&gt;');
});
