/*
 * Checks in a real browser how widgets size and place elements, and how layers hold the keyboard
 * focus. The layout tests put an element on a stage, attach a widget with `on`, change the window,
 * the parent or the element, and read the outcome from styles and boxes. Widgets may react some
 * time after a change, so these tests wait with `pause` or `vi.waitFor` before they compare. The
 * layer tests open layers through `openLayer`, which leaves their removal to the caller, and
 * follow `document.activeElement`.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { make, remove } from '../platform/dom.ts';
import { raise } from '../platform/events.ts';
import { Center, fill, gc_center } from './center.ts';
import { Fullscreen } from './fullscreen.ts';
import { gc_fullscreen } from './layer.ts';
import { gc_resize } from './resize.ts';
import { block, pause, picture, stage } from './testing.ts';

beforeEach(() => void stage());

test('several changes of the window in a row cause one layout, even if the widget was created again', async () => {
  const element = stage();
  const laidOut = vi.fn();
  class Probe extends gc_resize {
    override resize = laidOut;
  }
  // The first widget ends before its replacement comes. A layout still due for the old one would
  // show up as a second call.
  Probe.on(element).destroy();
  Probe.on(element);
  raise(window, 'resized');
  raise(window, 'resized');
  // The wait is needed for both sides of the check: the layout comes late, and a surplus one would
  // come later still.
  await pause(40);
  expect(laidOut).toHaveBeenCalledTimes(1);
});

test('an element is notified of window changes until its last widget has ended', async () => {
  const element = stage();
  const laidOut = vi.fn();
  class Probe extends gc_resize {
    override resize = laidOut;
  }
  const other = gc_center.on(element);
  Probe.on(element);
  // The widget that came first on the element ends, while `Probe` still needs the window's
  // changes.
  other.destroy();
  raise(window, 'resized');
  await pause(40);
  expect(laidOut).toHaveBeenCalledTimes(1);
});

test('a size is reported once it no longer changes, or after the last try', async () => {
  // Each call takes the next reading. In the first list 20 comes twice in a row, so it is reported
  // and 30 plays no part. In the second nothing repeats, and with 2 retries the third reading, 20,
  // is the answer.
  const watch = (readings: number[], retries: number): Promise<number> =>
    new Promise((done) => Fullscreen.watch({}, () => readings.shift() ?? 0, 0, retries, done));
  expect(await Promise.all([watch([0, 10, 20, 20, 30], 10), watch([0, 10, 20, 30], 2)])).toEqual([20, 20]);
});

test('a picture fits into its parent, or covers it', () => {
  const room = { width: 100, height: 100 };
  const wide = { width: 200, height: 100 };
  // The smaller ratio counts for fitting: min(100/200, 100/100) = 0.5 gives 100 by 50. Covering
  // takes the larger ratio, 1, and keeps 200 by 100.
  expect(fill(Center.Single, wide, room)).toEqual({ width: 100, height: 50 });
  expect(fill(Center.Double, wide, room)).toEqual({ width: 200, height: 100 });
  // The width of 50 is within the room's 100, so there is no new size, although the height of 500
  // exceeds the room.
  expect(fill(Center.DownHorizontal, { width: 50, height: 500 }, room)).toBeUndefined();
});

test('a centred element stays centred when its parent changes', async () => {
  const child = block(20, 21);
  gc_center.on(child, { horizontal: 1 });
  const room = stage(100, 100, child);
  await vi.waitFor(() => expect(child.style.visibility).toBe('inherit'));
  // (100 - 20) / 2 = 40, and (100 - 21) / 2 = 39.5, of which the half pixel is dropped. The odd
  // height is there to test this.
  expect([child.style.left, child.style.top]).toEqual(['40px', '39px']);
  await pause(20);
  room.style.height = '200px';
  await vi.waitFor(() => expect(child.style.top).toBe('89px'));
});

test('a picture that is shown later covers its parent, without an error', async () => {
  const errors = vi.fn();
  window.addEventListener('error', errors);
  const image = await picture(40, 20);
  stage(100, 100, image);
  // A hidden image has no layout box, so its size reads as 0 until it is shown.
  image.hidden = true;
  gc_center.on(image, { fill: Center.Double, horizontal: 1 });
  await pause(40);
  image.hidden = false;
  // Covering 100 by 100 with a picture of 40 by 20 takes the factor max(2.5, 5) = 5. That makes
  // 200 by 100, and (100 - 200) / 2 = -50.
  await vi.waitFor(() => expect(image.style.left).toBe('-50px'));
  expect([image.offsetWidth, image.offsetHeight]).toEqual([200, 100]);
  await pause(40);
  expect(errors).not.toHaveBeenCalled();
  window.removeEventListener('error', errors);
});

test('the Tab key stays in the topmost layer, and the focus returns to where the first layer was opened', async () => {
  const opener = make('button', '', 'Open');
  stage().append(opener);
  opener.focus();
  const lower = openLayer('Lower');
  const pressed = lower.querySelector('button');
  pressed?.focus();
  const upper = openLayer('First', 'Middle', 'Last');
  expect(Number(upper.style.zIndex)).toBe(Number(lower.style.zIndex) + 1);
  expect(document.activeElement).toBe(upper);
  const visited: (string | null | undefined)[] = [];
  // These are real key presses. A `KeyboardEvent` made by script would not make the browser move
  // the focus between the controls.
  for (const keys of ['{Tab}', '{Tab}', '{Tab}', '{Tab}', '{Shift>}{Tab}{/Shift}']) {
    await userEvent.keyboard(keys);
    visited.push(document.activeElement?.textContent);
  }
  expect(visited).toEqual(['First', 'Middle', 'Last', 'First', 'Last']);
  // The lower layer replaces its button, and is removed first.
  if (pressed) remove(pressed);
  // The upper layer was opened from inside the lower one. With that button and its layer gone, the
  // focus can only return to where the lower layer was opened from.
  remove(lower);
  remove(upper);
  expect(document.activeElement).toBe(opener);
});

test('from a page of a form, the Tab key moves to the first field of that page', async () => {
  const field = make('input');
  const page = make('div', '', field);
  // With -1 a script can focus the page, but it is no Tab stop itself.
  page.tabIndex = -1;
  openLayer('Back').append(page);
  page.focus();
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(field);
});

test('a layer that lets taps through leaves the focus in the game', () => {
  const field = make('input');
  stage().append(field);
  field.focus();
  const layer = make('div');
  // This has to be set before the widget is created, because opening a layer is what moves the
  // focus.
  layer.style.pointerEvents = 'none';
  gc_fullscreen.on(layer);
  expect(document.activeElement).toBe(field);
  remove(layer);
});

function openLayer(...buttons: string[]): HTMLElement {
  const layer = make('div', '', ...buttons.map((text) => make('button', '', text)));
  return gc_fullscreen.on(layer).element;
}

test('an element is centred correctly in right-to-left text', () => {
  const box = block(100, 50);
  const room = stage(300, 200, box);
  room.dir = 'rtl';
  room.style.position = 'relative';
  const places = ['relative', 'absolute'].map((position) => {
    // `inset: auto` clears the offsets of the round before, so that both positions start alike.
    Object.assign(box.style, { position, inset: 'auto' });
    const widget = gc_center.on(box, { horizontal: true });
    const left = box.getBoundingClientRect().left - room.getBoundingClientRect().left;
    widget.destroy();
    return left;
  });
  // (300 - 100) / 2 = 100 from the left edge. In right-to-left text a relative box starts at 200
  // instead of 0, so an offset worked out from the left would miss the middle.
  expect(places).toEqual([100, 100]);
});

test('a layer runs its first layout after its subclass has been built', async () => {
  class Barn extends gc_fullscreen {
    rows: HTMLElement | undefined;
    layouts = 0;
    protected override create(): void {
      super.create();
      // If `create` ran inside the base constructor, the field initialisers of `Barn` would come
      // after it and could reset what it had set.
      this.rows = make('div');
    }
    override resize(): void {
      if (!this.rows) throw new Error('too early');
      this.layouts++;
    }
  }
  const barn = Barn.on(make('div'));
  await vi.waitFor(() => expect(barn.layouts).toBe(1));
});
