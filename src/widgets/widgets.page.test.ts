import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make } from '../platform/dom.ts';
import { listen, raise } from '../platform/events.ts';
import { Animator, theAnimate } from './animate.ts';
import { gc_draggable } from './draggable.ts';
import { matrix, slide, transform } from './gcss.ts';
import { block, pause, stage } from './testing.ts';
import { gc_text } from './text.ts';
import { gc_toast } from './toast.ts';

beforeEach(() => void stage());
afterEach(() => void vi.useRealTimers());

test('a slide calls back once and leaves nothing on the element, with or without a transition', async () => {
  const element = stage(10, 10);
  const done = vi.fn();
  slide(element, 20, 0, 0.02, done);
  const hidden = make('div');
  slide(hidden, 20, 0, 0.02, done);
  await pause(120);
  expect(done).toHaveBeenCalledTimes(2);
  expect(element.style.transform).toBe('');
  expect(matrix('matrix(1, 0, 0, 1, 10.5, -20)').slice(4)).toEqual(['10.5', '-20']);
  expect(transform(element)).toEqual(['']);
});

test('an animator takes its steps one after the other, also where no transition ends', async () => {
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

test('an alarm goes off once, and the loop rests afterwards', async () => {
  const rung = vi.fn();
  theAnimate.alarm(20, rung);
  await pause(80);
  expect(rung).toHaveBeenCalledTimes(1);
  expect(theAnimate.jobs.size).toBe(0);
});

test('Enter in a field leads on to its target', async () => {
  const next = make('button');
  next.id = 'next';
  const clicked = vi.fn();
  next.addEventListener('click', clicked);
  const box = stage(200, 30);
  document.body.append(next);
  const field = gc_text.on(box, { defaultText: 'E-mail', text: 'fern@farm', target: 'next' });
  const heard = vi.fn();
  listen(box, 'text', heard);
  field.textbox().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  await vi.waitFor(() => expect(clicked).toHaveBeenCalled());
  expect(heard).toHaveBeenCalledWith('fern@farm', expect.anything());
  box.querySelector<HTMLElement>('.icon')?.click();
  expect(field.text()).toBe('');
  expect(document.activeElement).toBe(field.textbox());
});

test('a toast stays longer for more lines, and takes up a second text', () => {
  vi.useFakeTimers();
  const element = stage(300, 0);
  element.style.cssText = 'position:absolute;line-height:16px;padding:0';
  const toast = gc_toast.on(element);
  toast.show('Watered');
  const inView = element.style.transform;
  toast.show('Fed <b>Bess</b>');
  expect(element.textContent).toBe('Watered\nFed <b>Bess</b>');
  vi.advanceTimersByTime(2999);
  expect(element.style.transform).toBe('translate3d(0px,32px,0px)'.replaceAll(',', ', '));
  vi.advanceTimersByTime(1);
  expect(element.style.transform).not.toBe(inView);
  toast.show('Ripe');
  expect(element.textContent).toBe('Ripe');
});

test('a dragged element stays where it is dropped, and knows its target', () => {
  const target = block(50, 50);
  target.id = 'barn';
  const room = stage(300, 200, target);
  room.style.position = 'relative';
  const cow = block(20, 20);
  cow.style.left = cow.style.top = '100px';
  room.append(cow);
  gc_draggable.on(cow, { dropId: 'barn' });
  const heard: string[] = [];
  for (const name of ['gc.draggable.drop', 'gc.draggable.end'] as const)
    listen(cow, name, () => heard.push(name));
  const { left, top } = room.getBoundingClientRect();
  const drag = (x: number, y: number): void => {
    const at = { e: new Event('press'), x: left + 110, y: top + 110 };
    raise(cow, 'gc.drag.start', { ...at, handled: false, bubble: true });
    raise(cow, 'gc.drag.move', { ...at, x: left + x, y: top + y, dx: 0, dy: 0 });
    raise(cow, 'gc.drag.end', { x: left + x, y: top + y, dx: 0, dy: 0, mxy: [] });
  };
  drag(210, 120);
  expect([cow.style.left, cow.style.top]).toEqual(['200px', '110px']);
  drag(60, 60);
  expect(heard).toEqual(['gc.draggable.end', 'gc.draggable.drop']);
});
