/*
 * Runs `gc_scroll` in a real layout, mostly by raising the gesture events that a finger would
 * cause. The viewport is 300 by 200 pixels, and offsets are negative: content 1000 pixels high
 * ends at 200 - 1000 = -800. An offset changes at once, even while a transition still moves the
 * content on screen, so most checks need no waiting. The others wait for a resize observer, a
 * native scroll event or the end of a transition.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { make, setContent } from '../platform/dom.ts';
import { raise } from '../platform/events.ts';
import type { Sample } from './drag.ts';
import { gc_scroll, type ScrollOptions } from './scroll.ts';
import { block, stage } from './testing.ts';

/**
 * The scroller writes to the press it receives, so tests raise a copy.
 */
const press = { e: new Event('press'), x: 0, y: 0, handled: false, bubble: true };

function scroller(width: number, height: number, options: Partial<ScrollOptions> = {}): gc_scroll {
  return gc_scroll.on(stage(300, 200, make('div', '', block(width, height))), options);
}

/**
 * The start has to come first, since the scroller ignores moves and ends without it. Without
 * samples, the release causes no fling.
 */
function drag({ element }: gc_scroll, dx: number, dy: number, mxy: Sample[] = []): void {
  raise(element, 'gc.drag.start', { ...press });
  raise(element, 'gc.drag.move', { ...press, dx, dy });
  raise(element, 'gc.drag.end', { mxy, x: 0, y: 0, dx, dy });
}

const flick = (dx: number, dy: number): Sample[] => [0, 16, 32].map((t) => ({ t, dx, dy }));

test('the content follows the finger, up to its ends', () => {
  const scroll = scroller(300, 1000);
  const listener = vi.fn();
  scroll.scrolled.addListener(listener);
  drag(scroll, 30, -100);
  // The 30 pixels sideways are lost, because the content is exactly as wide as the viewport.
  expect(listener).toHaveBeenCalledWith({ x: 0, y: -100, maxX: 0, maxY: -800 });
  drag(scroll, 0, -5000);
  expect(scroll.position().top).toBe(-800);
  drag(scroll, 0, 5000);
  expect(scroll.position().top).toBe(0);
});

test('a fling continues at the speed of its last moves, at most one viewport further', () => {
  const scroll = scroller(300, 1000);
  drag(scroll, 0, -10, flick(0, -10));
  expect(scroll.position().top).toBe(-10 - 87);
  // The press settles the first fling at -97. The faster one is then cut off at the viewport's
  // height, 200.
  drag(scroll, 0, 0, flick(0, -100));
  expect(scroll.position().top).toBe(-97 - 200);
});

test('a change of size scrolls back to the top, unless an option keeps the position', () => {
  for (const [options, top] of [
    [{}, 0],
    [{ preserve: 1 }, -500],
    [{ bottom: 1 }, -800],
  ] as const) {
    const scroll = scroller(300, 1000, options);
    scroll.scroll(0, -500);
    scroll.resize();
    expect(scroll.position().top).toBe(top);
  }
});

test('short content is at the bottom if the end has to be visible', () => {
  const scroll = scroller(300, 50, { bottom: 1 });
  // The content gets 200 - 50 = 150 pixels of padding at its top, so it fills the viewport and has
  // nothing to scroll.
  expect(scroll.element.firstElementChild?.getBoundingClientRect().height).toBe(200);
  expect(scroll.position().maxY).toBe(0);
});

test('pages turn one at a time, by a flick or by more than half a page', () => {
  const pages: number[] = [];
  const scroll = scroller(900, 200, { dock: 'horizontal' });
  scroll.turned.addListener((page) => pages.push(page));
  drag(scroll, -40, 0, flick(-40, 0));
  expect(scroll.pageX()).toBe(1);
  // Less than half of the 300 pixels of a page: the strip slides back to page 1, and `turned`
  // stays silent.
  drag(scroll, -100, 0);
  expect(scroll.pageX()).toBe(1);
  drag(scroll, -160, 0);
  expect(scroll.pageX()).toBe(2);
  expect(pages).toEqual([1, 2]);
});

test('pulling down triggers a refresh, and the list slides back', async () => {
  const scroll = scroller(300, 1000, { pulldown: 1 });
  const listener = vi.fn();
  const pulled = vi.fn();
  scroll.scrolled.addListener(({ y }) => listener(y));
  scroll.pulled.addListener(pulled);
  drag(scroll, 0, 100);
  // The 100 pixels are cut to the height of the row, 44. The release then publishes the final
  // offset 0 at once, before the slide is over.
  expect(listener.mock.calls).toEqual([[44], [0]]);
  expect(pulled).toHaveBeenCalledTimes(1);
  // The wheel stops at 0, so it cannot open the row as a finger can.
  raise(scroll.element, 'gc.drag.wheel', { x: 0, y: 0, dx: 0, dy: -30 });
  expect(scroll.position().top).toBe(0);
  // The row is hidden again and does not cover the list.
  const first = scroll.element.firstElementChild?.firstElementChild;
  // The slide back takes 44 * 0.0005 = 0.022 seconds, and until then the content is not yet at the
  // top.
  await vi.waitFor(() => expect(document.elementFromPoint(150, 10)).toBe(first));
});

test('a touch ends a fling at once, at its final position', () => {
  const scroll = scroller(300, 1000);
  const top = (): number | undefined => scroll.element.firstElementChild?.getBoundingClientRect().top;
  const before = top() ?? 0;
  drag(scroll, 0, 0, flick(0, -100));
  // `position` would already return the final offset here. Only the rectangle shows that the
  // transition is still under way.
  expect(top()).toBeGreaterThan(before - 200);
  raise(scroll.element, 'gc.drag.start', { ...press });
  expect(top()).toBe(before - 200);
});

test('content that is inserted later moves like the first', async () => {
  const scroll = scroller(300, 1000);
  const content = block(300, 600);
  setContent(scroll.element, content);
  // This makes the scroller adopt the new child: it positions it, observes its size and listens
  // for the end of its transitions.
  scroll.resize();
  drag(scroll, 0, 0, flick(0, -16));
  expect(scroll.position()).toMatchObject({ top: -200, maxY: -400 });
  // The transition is removed when it ends, which needs the listener on the new content.
  await vi.waitFor(() => expect(getComputedStyle(content).transitionProperty).toBe('none'));
});

test('the wheel scrolls in both directions, sideways with the Shift key, unless the option is off', () => {
  const scroll = scroller(1000, 1000);
  const turn = (init: WheelEventInit): void => {
    scroll.element.dispatchEvent(new WheelEvent('wheel', { bubbles: true, ...init }));
  };
  turn({ deltaX: 10, deltaY: 30 });
  // With Shift, the 40 pixels are added to the 10 on the left, and the top stays at -30.
  turn({ deltaY: 40, shiftKey: true });
  expect(scroll.position()).toMatchObject({ left: -50, top: -30 });
  scroll.setOptions({ wheel: 0 });
  turn({ deltaY: 30 });
  expect(scroll.position().top).toBe(-30);
});

test('the list scrolls to the control with the focus, down and up again', () => {
  const content = block(300, 1000);
  content.innerHTML = '<button>first</button><button style="position:absolute;top:900px">last</button>';
  const scroll = gc_scroll.on(stage(300, 200, content));
  const [first, last] = content.querySelectorAll('button');
  last?.focus();
  expect(scroll.position().top).toBe(-800);
  // The browser also scrolls the viewport on focus. That has to be undone, or both shifts would
  // add up.
  expect(scroll.element.scrollTop).toBe(0);
  first?.focus();
  expect(scroll.position().top).toBe(0);
});

test('text without controls can be scrolled with the keyboard', async () => {
  const scroll = scroller(300, 1000);
  // Tab reaches the viewport itself, which gets a `tabIndex` of 0 as long as there is something to
  // scroll.
  await userEvent.keyboard('{Tab}{PageDown}{ArrowDown}');
  expect(scroll.position().top).toBe(-200);
  await userEvent.keyboard('{End}');
  expect(scroll.position().top).toBe(-800);
});

test("scrolling by the browser's text search updates the scroll position", async () => {
  const scroll = scroller(300, 1000);
  scroll.element.scrollTop = 300;
  // The scroll event arrives later. Its listener moves the 300 pixels into the offset and sets
  // `scrollTop` back to 0.
  await vi.waitFor(() => expect(scroll.position().top).toBe(-300));
  expect(scroll.element.scrollTop).toBe(0);
});

test('late pictures and a new width are measured, and the scroll position stays', async () => {
  const scroll = scroller(900, 400, { dock: 'horizontal' });
  scroll.scrollPage(2);
  scroll.element.style.width = '150px';
  // The page is kept, not the offset: page 2 was at -600 and is at -2 * 150 = -300 in the narrower
  // viewport.
  await vi.waitFor(() => expect(scroll.position()).toMatchObject({ left: -300, maxX: -750 }));
  const chat = scroller(300, 400, { bottom: 1 });
  chat.element.firstElementChild?.append(block(300, 100));
  // The chat was at its end, 200 - 400 = -200, so it follows the end to 200 - 500 = -300.
  await vi.waitFor(() => expect(chat.position()).toMatchObject({ top: -300, maxY: -300 }));
});

test('in right-to-left text, pages start at the right end and turn to the left', () => {
  const strip = make('div', '', block(900, 200));
  strip.style.width = '900px';
  const room = stage(300, 200, strip);
  // The direction has to be set before the scroller is created, as it decides where the content
  // starts.
  room.dir = 'rtl';
  const scroll = gc_scroll.on(room, { dock: 'horizontal' });
  const turned: number[] = [];
  scroll.turned.addListener((page) => turned.push(page));
  expect([scroll.position().left, scroll.pageX()]).toEqual([-600, 0]);
  drag(scroll, 40, 0, flick(40, 0));
  // Page 1 lies 300 pixels from the right end: -600 + 300 = -300.
  expect([scroll.position().left, turned]).toEqual([-300, [1]]);
  scroll.scrollPage(-1);
  expect(scroll.position().left).toBe(-600);
});

test('a press that stops a fling is not a tap', () => {
  const scroll = scroller(300, 1000);
  drag(scroll, 0, 0, flick(0, -100));
  // The scroller reports through the press itself, so the test keeps this object to read `stops`
  // from it.
  const second = { ...press, stops: false };
  raise(scroll.element, 'gc.drag.start', second);
  expect(second.stops).toBe(true);
});
