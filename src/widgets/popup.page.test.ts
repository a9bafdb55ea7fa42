/*
 * Checks popups and what is built on them: questions, alerts and the busy box, along with option
 * changes of a button and a text field. Taps are mostly raised as the toolkit's own event through
 * `tap`, and signals are collected in arrays, so that a comparison also catches surplus or
 * misplaced reports. Alerts and the busy box are shared by the whole page. The hook after each
 * test therefore closes them, or one test's leftovers would be visible to the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { addTexts } from '../core/strings.ts';
import { make, remove } from '../platform/dom.ts';
import { raise } from '../platform/events.ts';
import { Alert, Confirm } from './alert.ts';
import { gc_button } from './button.ts';
import { gc_confirm } from './confirm.ts';
import { gc_popup } from './popup.ts';
import { stage } from './testing.ts';
import { gc_text } from './text.ts';
import { gc_wait, Wait } from './wait.ts';

/**
 * Accepts a missing element, so that lookups can be passed on directly. Nothing is raised then,
 * and the test fails at its comparison.
 */
function tap(element: Element | null | undefined): void {
  if (element) raise(element, 'gc.drag.click');
}

/**
 * `offsetParent` is null inside an element with `display: none`, which leaves out alerts that are
 * on the page but hidden.
 */
const shown = (): string[] =>
  [...document.querySelectorAll<HTMLElement>('.gc_alert .msg')]
    .filter((one) => one.offsetParent)
    .map((one) => one.textContent ?? '');

beforeEach(() => void stage());
afterEach(() => {
  // One `stop` closes only the newest alert, and a failed test may leave several.
  while (Alert.$alert) Alert.stop();
  Wait.stop();
});

test('a tap on a button reports that button; a tap outside the popup cancels it, a tap inside does not', () => {
  const popup = gc_popup.on(make('div'), {
    title: 'Seeds',
    text: 'Plant them?',
    ok: ['Yes', { text: 'Later', id: 'later' }],
    shade: 1,
  });
  const events: unknown[] = [];
  popup.chosen.addListener((button) => events.push(button));
  popup.closed.addListener(() => events.push('closed'));
  const [yes, later] = popup.footer().children;
  tap(yes);
  tap(later);
  // This tap must add nothing: the list still holds just the two buttons afterwards.
  tap(popup.body());
  expect(events).toEqual([
    { index: 0, id: 'gc_popup_b0' },
    { index: 1, id: 'later' },
  ]);
  // The parent is the popup's layer, which counts as outside. The third event is `closed`.
  tap(popup.element.parentElement);
  expect(events).toHaveLength(3);
  expect(document.querySelector('.gc_popup')).toBeNull();
});

test('only one popup with the same id can be open', () => {
  // The second popup finds the id on the page and stops in `create`, before it gets its class or a
  // layer.
  for (let i = 0; i < 2; i++) gc_popup.on(make('div'), { uniqueId: 'invite', text: 'Join?' });
  expect(document.querySelectorAll('.gc_popup')).toHaveLength(1);
});

test('a question reports yes or no, but not that it has closed', () => {
  const confirm = gc_confirm.on(make('div'), { text: 'Sell it?' });
  const events: string[] = [];
  for (const name of ['agreed', 'refused', 'closed'] as const)
    confirm[name].addListener(() => events.push(name));
  // The second button is the refusal. All three signals are listened to, so a `closed` after it
  // would make the list too long.
  tap(confirm.footer().children[1]);
  expect(events).toEqual(['refused']);
});

test('the newest alert is visible, and closing it shows the previous one again', () => {
  const closed: string[] = [];
  // Each alert notes its own text on closing, which gives the order in which they went.
  for (const text of ['first', 'second', 'third']) Alert.start('', text, '', () => closed.push(text));
  expect(shown()).toEqual(['third']);
  Alert.stop();
  expect(shown()).toEqual(['second']);
  Alert.stop();
  Alert.stop();
  expect(closed).toEqual(['third', 'second', 'first']);
  expect(Alert.$alert).toBeUndefined();
});

test('an alert that is removed without its close button leaves the others in order', () => {
  const [first, second, third] = ['first', 'second', 'third'].map((text) => Alert.start('', text));
  const close = (alert: HTMLElement | undefined): void => void (alert && gc_popup.of(alert)?.close());
  // Closing a covered alert must neither show another one nor change which is the newest.
  close(second);
  expect([shown(), Alert.$alert]).toEqual([['third'], third]);
  // Takes away the whole layer, as other code might do, without going through `close`.
  if (third?.parentElement) remove(third.parentElement);
  expect([shown(), Alert.$alert]).toEqual([['first'], first]);
  close(first);
  expect(Alert.$alert).toBeUndefined();
});

test('an alert whose picture fails to load shows its text only', async () => {
  const alert = Alert.start('', 'offline', '/none.png');
  // Loading fails some time later, hence the wait. The check also fails if no alert was made, as
  // the expression is then undefined and not null.
  await vi.waitFor(() => expect(alert?.querySelector('img')).toBeNull());
  expect(shown()).toEqual(['offline']);
  Alert.stop();
});

test('an alert that opens while another one closes is the visible one', () => {
  Alert.start('', 'below');
  // The callback runs while `above` is closing. The order must then be `below`, `news`, and not
  // fall back to `below` at once.
  Alert.start('', 'above', undefined, () => void Alert.start('', 'news'));
  Alert.stop();
  expect(shown()).toEqual(['news']);
  Alert.stop();
  expect(shown()).toEqual(['below']);
});

test('a popup closes once, even if a listener closes it again', () => {
  const popup = gc_popup.on(make('div'));
  // Relies on `close` marking the popup as over before it publishes `closed`. In the other order
  // the two would call each other endlessly.
  const closed = vi.fn(() => popup.cancel());
  popup.closed.addListener(closed);
  popup.cancel();
  expect(closed).toHaveBeenCalledTimes(1);
});

test('long text can be scrolled, and nothing moves behind a popup', () => {
  const open = (height: string): [handled: boolean, tabIndex: number] => {
    const text = (body: HTMLElement): void => {
      // A body 100 pixels high holds a line of 20 or of 900. Only the latter overflows, so it gets
      // the `tabIndex` 0 and its press stays unhandled, free for scrolling.
      body.style.cssText = 'height:100px;overflow:auto';
      const line = make('div');
      line.style.height = height;
      body.append(line);
    };
    const body = gc_popup.on(make('div'), { text }).body();
    // The record is read again after the event: a listener reports by setting `handled` on it.
    const press = { handled: false, bubble: true, e: new Event('touchstart'), x: 0, y: 0 };
    raise(body, 'gc.drag.start', press);
    return [press.handled, body.tabIndex];
  };
  expect([open('20px'), open('900px')]).toEqual([
    [true, -1],
    [false, 0],
  ]);
});

test('an alert shows the most helpful part of an error record, and never as markup', () => {
  addTexts({ error500: 'Oopsies!' });
  // From the most to the least helpful: message, name, status, the record as JSON, and the general
  // text for an empty record. Had the first been parsed as markup, its `textContent` would lack
  // the tags.
  const cases = [
    [{ msg: 'No <b>seeds</b> left' }, 'No <b>seeds</b> left'],
    [{ name: 'Outstanding' }, 'Outstanding'],
    [{ status: 500 }, 'Error: 500'],
    [{ code: 7 }, '{"code":7}'],
    [{}, 'Oopsies!'],
  ] as const;
  for (const [record, text] of cases) {
    Alert.start('', record);
    expect(shown()).toEqual([text]);
    Alert.stop();
  }
});

test('confirming calls only `yes`, and the alert below returns', () => {
  const [yes, no] = [vi.fn(), vi.fn()];
  Alert.start('', 'below');
  Confirm.start('', 'Sure?', undefined, undefined, yes, no);
  document.querySelector<HTMLElement>('.gc_alert .footer button')?.click();
  expect([yes, no].map((call) => call.mock.calls.length)).toEqual([1, 0]);
  expect(shown()).toEqual(['below']);
});

test('there is only one busy box, and its timeout does not close a later one', async () => {
  // Comes before the first `start`, so that its timeout of 100 ms already runs on the fake clock.
  vi.useFakeTimers();
  const first = Wait.start('Planting ...', undefined, 100);
  expect(Wait.start('Watering ...')).toBe(first);
  expect(first?.textContent).toBe('Watering ...');
  Wait.stop();
  expect(Wait.busy()).toBe(false);
  Wait.start('Harvesting ...');
  // 200 ms is past the first box's limit of 100, so a timeout that outlived `stop` would close the
  // third box here.
  vi.advanceTimersByTime(200);
  vi.useRealTimers();
  expect(Wait.busy()).toBe(true);
});

test('the focus stays in the topmost layer and returns to where it was', () => {
  const field = make('input');
  document.body.append(field);
  field.focus();
  const popup = gc_popup.on(make('div'), { ok: 'Ok' });
  // The attempt to leave the popup: the focus has to be back within its layer by the next line.
  field.focus();
  expect(popup.element.parentElement?.contains(document.activeElement)).toBe(true);
  // The listener for keys sits on the window, so the event must bubble to get there. The popup has
  // a close button by default, so Escape may cancel it.
  popup.element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  expect(document.activeElement).toBe(field);
  remove(field);
});

test('a busy box that has been removed from the page no longer counts as open', () => {
  const box = Wait.start('Loading ...');
  // Removed without `Wait.stop`, so the widget has to notice its end by itself.
  if (box) remove(box);
  expect(Wait.busy()).toBe(false);
  expect(box && gc_wait.of(box)).toBeUndefined();
});

test('changed options of existing widgets are visible at once', () => {
  const popup = gc_popup.on(make('div'), { title: 'Seeds', text: 'Plant them?', ok: ['Yes', 'No'] });
  popup.setOptions({ title: 'Hens', text: 'Feed them?', ok: 'Feed' });
  // Title, body and footer follow each other without a gap. The old buttons are gone, and the
  // close button adds no text.
  expect(popup.element.textContent).toBe('HensFeed them?Feed');
  const button = gc_button.on(make('button'), { text: 'Feed', $icon: make('i') });
  button.setOptions({ text: 'Fed', inline: 0 });
  // The icon outlives the change of text, and `inline: 0` takes the class away.
  expect([button.element.innerHTML, button.element.matches('.inline')]).toEqual(['<i></i>Fed', false]);
  const field = gc_text.on(stage(200, 30), { text: 'Ruby' });
  field.setOptions({ defaultText: 'Name', rightIcon: 0 });
  expect([field.text(), field.textbox().placeholder, field.button(0)]).toEqual(['Ruby', 'Name', undefined]);
});
