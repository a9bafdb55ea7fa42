import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { setClock } from '../../../core/clock.ts';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { pause, stage } from '../../../widgets/testing.ts';
import { fyn_dialog } from '../dialogs/dialog.ts';
import { fyn_btnGroup } from './buttonGroup.ts';
import { fyn_endsIn } from './countdown.ts';
import { fyn_status } from './farmStatus.ts';
import { fyn_incrementer } from './incrementer.ts';
import { fyn_tabs } from './tabs.ts';

beforeEach(() => void stage());
afterEach(() => {
  vi.useRealTimers();
  setClock(Date.now());
});

const tap = (element: Element | null | undefined): void => {
  if (element) raise(element, 'gc.drag.click');
};

test('a dialog closes by its close button or by a tap beside it, and handles its other buttons', () => {
  const pressed: string[] = [];
  class Offer extends fyn_dialog {
    protected override onAction(id: string): void {
      pressed.push(id);
    }
  }
  const closed = vi.fn();
  const open = (simpleClose: boolean): Offer => {
    const dialog = Offer.on(make('div'), { simpleClose, buttons: [{ id: 'buy', text: 'Buy' }] });
    dialog.closed.addListener(closed);
    return dialog;
  };
  const first = open(true);
  tap(first.element.querySelector('#buy'));
  tap(first.element.querySelector('.body'));
  expect(first.element.isConnected).toBe(true);
  tap(first.element);
  const second = open(false);
  tap(second.element);
  expect(second.element.isConnected).toBe(true);
  tap(second.element.querySelector('.close'));
  expect(document.querySelector('.dialogContainer')).toBeNull();
  expect([pressed, closed.mock.calls.length]).toEqual([['buy'], 2]);
});

test.each(['input', 'textarea'] as const)(
  'a touch beside a dialog keeps the text of its %s, and only closes the keyboard',
  (tag) => {
    const field = make(tag);
    const { element } = fyn_dialog.on(make('div'));
    element.querySelector('.body')?.append(field);
    const touchBeside = (): void => {
      element.dispatchEvent(new PointerEvent('pointerdown', { pointerType: 'touch' }));
      tap(element);
    };
    field.value = 'Hello';
    field.focus();
    touchBeside();
    expect([element.isConnected, document.activeElement === field]).toEqual([true, false]);
    touchBeside();
    expect(element.isConnected).toBe(false);
  },
);

test('a number field stays within its limits, whether tapped, held or typed', async () => {
  const counter = fyn_incrementer.on(make('div'), { value: 7, minimum: 1, maximum: 10 });
  const reported: unknown[] = [];
  counter.updated.addListener((value) => reported.push(value));
  const [minus, plus] = counter.element.querySelectorAll('button');
  tap(minus);
  if (plus) raise(plus, 'gc.drag.start', { handled: false, bubble: true, e: new Event('press'), x: 0, y: 0 });
  await vi.waitFor(() => expect(reported).toContain(10));
  tap(plus);
  expect(reported).toEqual([6, 7, 8, 9, 10]);
  // After holding a button, the player continues with the keyboard.
  if (plus) raise(plus, 'gc.drag.end', { mxy: [], x: 0, y: 0, dx: 0, dy: 0 });
  await pause(0);
  tap(minus);
  expect(counter.value).toBe(9);
  const input = counter.element.querySelector('input');
  if (input) input.value = '99';
  input?.dispatchEvent(new Event('change'));
  expect([counter.value, input?.value]).toEqual([10, '10']);
});

test('typing replaces the number in the field', async () => {
  const counter = fyn_incrementer.on(make('div'), { value: 37, minimum: 1, maximum: 500 });
  stage(300, 50, counter.element);
  counter.element.querySelector('input')?.focus();
  await userEvent.keyboard('5');
  expect(counter.value).toBe(5);
});

test.each(['', '0', '1e2', '2.5', '-40'])('a number field does not accept "%s"', (typed) => {
  const counter = fyn_incrementer.on(make('div'), { value: 7, minimum: 1, maximum: 500 });
  const reported = vi.fn();
  counter.updated.addListener(reported);
  const input = counter.element.querySelector('input');
  if (input) input.value = typed;
  input?.dispatchEvent(new Event('input'));
  input?.dispatchEvent(new Event('change'));
  expect([counter.value, input?.value, reported.mock.calls]).toEqual([undefined, typed, [[undefined]]]);
});

test('tabs report a new tab before they mark it, and ignore taps while they are disabled', () => {
  const tabs = fyn_tabs.on(make('div'), {
    tabs: [
      { tabId: 'a', tabName: 'A' },
      { tabId: 'b', tabName: 'B' },
    ],
  });
  const reported: unknown[] = [];
  tabs.open.addListener(({ index, tab }) => reported.push([tabs.selected(), index, tab.tabId]));
  tap(tabs.element.lastElementChild);
  tabs.disable();
  tabs.select(0);
  expect(reported).toEqual([[0, 1, 'b']]);
  expect(tabs.element.querySelector('.active')?.textContent).toBe('B');
});

test('a group of buttons keeps the selected value', () => {
  const group = (fyn_btnGroup<number>).on(make('div'), {
    btnList: [1, 7].map((days) => ({ label: String(days), btnData: days })),
  });
  expect(group.selectedVal()).toBeUndefined();
  tap(group.element.lastElementChild);
  expect(group.selectedVal()).toBe(7);
});

test('a countdown reports its end once', async () => {
  const done = vi.fn();
  const countdown = fyn_endsIn.on(make('div'), { endsIn: Date.now() + 500 });
  countdown.done.addListener(done);
  await pause(2300);
  expect(done).toHaveBeenCalledOnce();
});

test('a countdown that ended because of a wrong clock reports its end again', () => {
  vi.useFakeTimers();
  const done = vi.fn();
  fyn_endsIn.on(make('div'), { endsIn: Date.now() + 60_000 }).done.addListener(done);
  for (const [ahead, passes, ends] of [
    [90_000, 2000, 1],
    [0, 50_000, 1],
    [0, 20_000, 2],
  ] as const) {
    setClock(Date.now() + ahead);
    vi.advanceTimersByTime(passes);
    expect(done).toHaveBeenCalledTimes(ends);
  }
});

test.each([
  [2, {}],
  [2, { emptyPlots: 0 }],
  [3, { emptyPlots: 4 }],
  [3, { emptyPlot: 1 as const }],
])('%i pictures show the state of a farm with %o', (count, status) => {
  const { element } = fyn_status.on(make('div'), { status });
  expect(element.querySelectorAll('img')).toHaveLength(count);
});
