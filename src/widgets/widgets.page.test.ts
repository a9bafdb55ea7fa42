import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make } from '../platform/dom.ts';
import { listen, raise } from '../platform/events.ts';
import { Animator, theAnimate } from './animate.ts';
import { Center, fill, gc_center } from './center.ts';
import { gc_checkbutton } from './checkbutton.ts';
import { gc_draggable } from './draggable.ts';
import { Fill } from './fill.ts';
import { Fullscreen } from './fullscreen.ts';
import { matrix, slide, transform } from './gcss.ts';
import { gc_ibutton } from './ibutton.ts';
import { gc_resize } from './resize.ts';
import { block, pause, stage } from './testing.ts';
import { gc_text } from './text.ts';
import { gc_toast } from './toast.ts';

/** A picture of a given size, as the loader hands them out. */
async function picture(width: number, height: number): Promise<HTMLImageElement> {
  const canvas = Object.assign(make('canvas'), { width, height });
  canvas.getContext('2d')?.fillRect(0, 0, width, height);
  const image = Object.assign(new Image(), { src: canvas.toDataURL() });
  await image.decode();
  return image;
}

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

test('a picture fills its room whole, or covers it', () => {
  const room = { width: 100, height: 100 };
  const wide = { width: 200, height: 100 };
  expect(fill(Center.Single, wide, room)).toEqual({ width: 100, height: 50 });
  expect(fill(Center.Double, wide, room)).toEqual({ width: 200, height: 100 });
  expect(fill(Center.DownHorizontal, { width: 50, height: 500 }, room)).toBeUndefined();
});

test('what is centred stays so when its room changes', async () => {
  const child = block(20, 21);
  const room = stage(100, 100, child);
  gc_center.on(child, { horizontal: 1 });
  expect([child.style.left, child.style.top, child.style.visibility]).toEqual(['40px', '39px', 'inherit']);
  room.style.height = '200px';
  await vi.waitFor(() => expect(child.style.top).toBe('89px'));
});

test('a burst of changes of the window costs one layout, also for a widget that was made anew', async () => {
  const element = stage();
  const laidOut = vi.fn();
  class Probe extends gc_resize {
    override resize = laidOut;
  }
  Probe.on(element).destroy();
  Probe.on(element);
  raise(window, 'resized');
  raise(window, 'resized');
  await pause(40);
  expect(laidOut).toHaveBeenCalledTimes(1);
});

test('a size is reported once it rests, or after the last try', async () => {
  const readings = [0, 10, 20, 20, 30];
  const size = await new Promise((done) => Fullscreen.watch({}, () => readings.shift() ?? 0, 0, 10, done));
  expect(size).toBe(20);
});

test('the caps of a button are as wide as their picture at the height of the text', async () => {
  const side = await picture(60, 48);
  const button = stage(200, 30);
  gc_ibutton.on(button, { side, text: 'Start' });
  await vi.waitFor(() => expect(gc_ibutton.of(button)?.left().style.width).toBe('19px'));
  const broken = stage(200, 30);
  gc_ibutton.on(broken, { side: '/missing.png', text: 'Start' });
  await pause(50);
  expect(getComputedStyle(broken).visibility).toBe('visible');
});

test('a button background is painted once for each size and colour', async () => {
  const [side, middle] = [await picture(60, 48), await picture(4, 48)];
  const red = Fill.color('b', 200, 40, side, middle, 'red');
  expect(Fill.color('b', 200, 40, side, middle, 'red')).toBe(red);
  expect(Fill.color('b', 200, 40, side, middle, 'blue')).not.toBe(red);
  expect([...(red.getContext('2d')?.getImageData(100, 20, 1, 1).data ?? [])]).toEqual([255, 0, 0, 255]);
  Fill.reset();
  expect(document.querySelector('canvas')).toBeNull();
});

test('two taps on a check button bring it back', () => {
  const check = gc_checkbutton.on(stage(), { text: 'Sound' });
  const states = [0, 1].map(() => {
    raise(check.element, 'gc.drag.click');
    return check.selected();
  });
  expect(states).toEqual([1, 0]);
});
