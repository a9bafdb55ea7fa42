import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { make } from '../platform/dom.ts';
import { listen, raise } from '../platform/events.ts';
import { html } from '../platform/markup.ts';
import { Animate, Animator, Job, theAnimate } from './animate.ts';
import { Drag, type DragStart } from './drag.ts';
import { gc_draggable, gc_undraggable } from './draggable.ts';
import { loadFont, loadStyle, matrix, slide, transform } from './gcss.ts';
import { block, pause, stage } from './testing.ts';
import { gc_text, type TextOptions } from './text.ts';
import { gc_toast, Toast } from './toast.ts';

beforeEach(() => void stage());
afterEach(() => void vi.useRealTimers());

test('a slide calls back once and leaves no styles on the element, with or without a transition', async () => {
  const element = stage(10, 10);
  const done = vi.fn();
  slide(element, 20, 0, 0.02, done);
  const hidden = make('div');
  slide(hidden, 20, 0, 0.02, done);
  await pause(120);
  expect(done).toHaveBeenCalledTimes(2);
  expect(element.style.transform).toBe('');
  expect(transform(element)).toEqual(['']);
});

test.each([
  ['matrix(1, 0, 0, 1, 10.5, -20)', ['1', '0', '0', '1', '10.5', '-20']],
  ['matrix3d(1, 0, 6.1e-17, .5)', ['1', '0', '6.1e-17', '.5']],
  ['none', ['']],
])('the numbers of the transform %s', (text, numbers) => expect(matrix(text)).toEqual(numbers));

test('fonts and style sheets are awaited, but not for long if they fail to load', async () => {
  const loaded: string[] = [];
  loadStyle(['late'], () => loaded.push('style'));
  loadStyle(['late', 'never'], () => loaded.push('both'));
  loadFont('nowhere', '/no/such/file', () => loaded.push('font'));
  document.body.append(make('style', '', '.late { font-size: 99px }'));
  await vi.waitFor(() => expect(loaded).toHaveLength(3));
  expect(loaded.indexOf('style')).toBeLessThan(loaded.indexOf('both'));
  await pause(50);
  expect(loaded).toHaveLength(3);
  expect(document.querySelector('body > span')).toBeNull();
});

test('an animator runs its steps one after the other, even if no transition ends', async () => {
  const steps: string[] = [];
  const animator = new Animator(make('div'));
  await new Promise<void>((done) =>
    animator.loop(
      2,
      (turn) => steps.push(`reset ${turn}`),
      () => steps.push('out'),
      () => steps.push('back'),
      0.01,
      'opacity',
      done,
    ),
  );
  expect(steps).toEqual(['reset 0', 'out', 'reset 1', 'back', 'reset 0', 'out', 'reset 1', 'back']);
});

test('a cancelled step reaches its final styles, and its callback does not run', async () => {
  const end = vi.fn();
  const element = stage(10, 10);
  const animator = new Animator(element).start();
  animator.animate(({ style }) => Object.assign(style, { opacity: '0' }), end, 0.03, 'opacity');
  animator.cancel();
  await pause(80);
  expect(end).not.toHaveBeenCalled();
  expect(getComputedStyle(element).opacity).toBe('0');
});

test('a step that changes several styles ends with the slowest transition, and its events do not end the next step', async () => {
  const element = stage(10, 10);
  const animator = new Animator(element).start();
  const reached: string[] = [];
  const to = (size: string, seconds: number, next = (): void => {}): void =>
    animator.animate(
      () => Object.assign(element.style, { width: size, height: size }),
      () => {
        reached.push(getComputedStyle(element).width);
        next();
      },
      seconds,
      'all',
    );
  to('50px', 0.05, () => to('10px', 0.1));
  await vi.waitFor(() => expect(reached).toHaveLength(2));
  expect(reached).toEqual(['50px', '10px']);
});

test('a new repetition replaces the previous one', async () => {
  const animator = new Animator(make('div'));
  const [first, second] = [vi.fn(), vi.fn()];
  animator.repeat(first, first, 0.01);
  animator.unrepeat();
  animator.repeat(second, second, 0.01);
  await pause(100);
  animator.unrepeat();
  expect(first).toHaveBeenCalledTimes(1);
  expect(second.mock.calls.length).toBeGreaterThan(1);
});

test('a job that throws does not stop the other jobs', () => {
  const loop = new Animate(60_000);
  const work = vi.fn();
  const failing = loop.register(new Job(0));
  const working = loop.register(new Job(0));
  working.animate = work;
  failing.animate = () => {
    loop.unregister(failing);
    throw new Error('broken');
  };
  expect(() => loop.animate()).toThrow('broken');
  loop.animate();
  expect(work).toHaveBeenCalledTimes(1);
  loop.unregister(working);
});

test('an alarm runs once, and the loop stops afterwards', async () => {
  const callback = vi.fn();
  theAnimate.alarm(20, callback);
  await pause(80);
  expect(callback).toHaveBeenCalledTimes(1);
  expect(theAnimate.jobs.size).toBe(0);
});

test('Enter in a field taps its target', async () => {
  const next = make('button');
  next.id = 'next';
  const clicked = vi.fn();
  next.addEventListener('click', clicked);
  const tapped = vi.fn();
  listen(next, 'gc.drag.click', tapped);
  const box = stage(200, 30);
  document.body.append(next);
  const field = gc_text.on(box, { defaultText: 'E-mail', text: 'fern@farm', target: 'next' });
  const listener = vi.fn();
  field.entered.addListener(listener);
  field.textbox().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  await vi.waitFor(() => expect(clicked).toHaveBeenCalledTimes(1));
  expect(tapped).toHaveBeenCalledTimes(1);
  expect(listener).toHaveBeenCalledWith('fern@farm');
  box.querySelector<HTMLElement>('.icon')?.click();
  expect(field.text()).toBe('');
  expect(document.activeElement).toBe(field.textbox());
});

test('clearing a field does not take its focus, so that the phone keeps its keyboard open', async () => {
  Drag.start();
  const widget = gc_text.on(stage(200, 40));
  await userEvent.click(widget.textbox());
  await userEvent.keyboard('Moss');
  const blurred = vi.fn();
  widget.textbox().addEventListener('blur', blurred);
  await userEvent.click(widget.button(0) ?? document.body);
  expect([widget.text(), blurred.mock.calls.length]).toEqual(['', 0]);
  Drag.stop();
});

test.each<[Partial<TextOptions>, { focus: boolean; raised: number; passedOn: number }]>([
  [{}, { focus: false, raised: 0, passedOn: 1 }],
  [{ autoClose: false }, { focus: true, raised: 0, passedOn: 1 }],
  [
    { autoClose: false, target: () => {} },
    { focus: false, raised: 1, passedOn: 0 },
  ],
])(
  'Enter in a field closes the keyboard, reports the text and propagates as the options say: %o',
  (options, expected) => {
    const box = stage(200, 30);
    const widget = gc_text.on(box, options).keyboard();
    const field = widget.textbox();
    const raised = vi.fn();
    const passedOn = vi.fn();
    widget.entered.addListener(raised);
    box.addEventListener('keydown', passedOn);
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
    const focus = document.activeElement === field;
    expect({ focus, raised: raised.mock.calls.length, passedOn: passedOn.mock.calls.length }).toEqual(
      expected,
    );
  },
);

test.each([{ isComposing: true }, { keyCode: 229 }])(
  'Enter that only selects characters for the typed text submits nothing: %o',
  (how) => {
    const field = gc_text.on(stage(200, 30), { target: () => {} }).keyboard();
    const entered = vi.fn();
    field.entered.addListener(entered);
    field.textbox().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', ...how }));
    expect([entered.mock.calls.length, document.activeElement]).toEqual([0, field.textbox()]);
  },
);

test('a field gets its icons once it has a height, in the matching size', async () => {
  const box = stage(200, 0);
  box.style.display = 'none';
  const field = gc_text.on(box, { leftIcon: () => make('canvas'), rightIcon: 0 });
  await pause(20);
  expect(field.button(0)).toBeUndefined();
  box.style.cssText = 'height:50px';
  field.createButtons();
  field.createButtons();
  expect(box.querySelectorAll('button')).toHaveLength(1);
  expect(box.querySelector('canvas')?.getBoundingClientRect()).toMatchObject({ width: 44, height: 44 });
});

test('a tall toast at the bottom slides in only partly, and adds new lines on top', () => {
  vi.useFakeTimers();
  const element = stage(300, 0);
  element.style.cssText = 'position:fixed;line-height:150px;padding:0';
  const toast = gc_toast.on(element, { direction: Toast.Bottom, duration: 3000 });
  toast.show('Watered');
  toast.show('', html`<b>Fed</b>`);
  expect(element.innerHTML).toBe('<b>Fed</b>Watered');
  toast.show('Ripe');
  expect(element.textContent).toBe('Ripe\nFedWatered');
  expect(element.style.transform).toBe('translate3d(0px, -100px, 0px)');
  vi.advanceTimersByTime(3999);
  expect(element.style.transform).toBe('translate3d(0px, -100px, 0px)');
  vi.advanceTimersByTime(1);
  expect(element.style.transform).toBe('translate3d(0px, 100px, 0px)');
});

test('a toast stays longer for more lines, and adds a second text', () => {
  vi.useFakeTimers();
  const element = stage(300, 0);
  element.style.cssText = 'position:absolute;line-height:16px;padding:0';
  const toast = gc_toast.on(element);
  toast.show('Watered');
  const inView = element.style.transform;
  toast.show('Fed <b>Bess</b>');
  expect(element.textContent).toBe('Watered\nFed <b>Bess</b>');
  vi.advanceTimersByTime(2999);
  expect(element.style.transform).toBe('translate3d(0px, 32px, 0px)');
  vi.advanceTimersByTime(1);
  expect(element.style.transform).not.toBe(inView);
  toast.show('Ripe');
  expect(element.textContent).toBe('Ripe');
});

describe('a dragged element', () => {
  let room: HTMLElement;
  let cow: HTMLElement;
  let events: string[];

  beforeEach(() => {
    const target = block(50, 50);
    target.id = 'barn';
    room = stage(300, 200, target);
    room.style.cssText += ';position:relative;border:5px solid';
    cow = block(20, 20);
    cow.style.cssText += ';left:100px;top:100px;margin:7px';
    room.append(cow);
    events = [];
    for (const name of ['gc.draggable.drop', 'gc.draggable.end'] as const)
      listen(cow, name, () => events.push(name));
  });

  /** Drags the cow from (110, 110) to a point of the room. */
  function drag(x: number, y: number): DragStart {
    const { left, top } = room.getBoundingClientRect();
    const press = { e: new Event('press'), x: left + 110, y: top + 110, handled: false, bubble: true };
    const end = { x: left + x, y: top + y, dx: 0, dy: 0 };
    raise(cow, 'gc.drag.start', press);
    raise(cow, 'gc.drag.move', { ...end, e: press.e });
    raise(cow, 'gc.drag.end', { ...end, mxy: [] });
    return press;
  }

  test('stays where it is dropped', () => {
    gc_draggable.on(cow);
    const before = cow.getBoundingClientRect();
    drag(210, 120);
    const after = cow.getBoundingClientRect();
    expect([after.left - before.left, after.top - before.top]).toEqual([100, 10]);
    expect(cow.style.transform).toBe('');
  });

  test('can be dropped up to half its own size beside its target', () => {
    gc_draggable.on(cow, { dropId: 'barn' });
    // The barn ends at 55, after the border.
    drag(65, 65);
    drag(66, 65);
    expect(events).toEqual(['gc.draggable.drop', 'gc.draggable.end']);
  });

  test('comes to the front unless it is disabled, and hides the gesture from outer elements', () => {
    gc_undraggable.on(room);
    const around = vi.fn();
    listen(document.body, 'gc.drag.start', around);
    const widget = gc_draggable.on(cow, { noposition: true });
    expect(drag(10, 10)).toMatchObject({ handled: true, bubble: false });
    const first = Number(cow.style.zIndex);
    drag(10, 10);
    expect(Number(cow.style.zIndex)).toBe(first + 1);
    widget.setOptions({ enabled: false });
    expect(drag(10, 10)).toMatchObject({ handled: true, bubble: false });
    expect(Number(cow.style.zIndex)).toBe(first + 1);
    expect(around).not.toHaveBeenCalled();
    expect([cow.style.left, cow.style.position]).toEqual(['100px', '']);
  });
});
