/*
 * Tests the nudge, the tutorial and the picture viewer through what a player would see or do. The
 * tests read computed visibility, element positions and the element under the pointer, so they
 * need a browser with real layout. Each starts on a fresh stage, and the hooks undo fake timers
 * and mocks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make, remove } from '../../../platform/dom.ts';
import { resources } from '../../../platform/images.ts';
import { html } from '../../../platform/markup.ts';
import { press } from '../../../widgets/pressable.ts';
import { picture, stage } from '../../../widgets/testing.ts';
import { kp_nudge } from './nudge.ts';
import { kp_resources } from './resources.ts';
import { kp_tutorial } from './tutorial.ts';

// Vitest treats a function returned from this hook as cleanup, so `void` discards the result.
beforeEach(() => void stage());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a nudge tilts the element to both sides, leaves it upright, and can be repeated', () => {
  // The clock must be replaced first, because a nudge starts and sets its timer as soon as it is
  // created.
  vi.useFakeTimers();
  const element = make('div');
  const onEnd = vi.fn();
  const tilts: string[] = [];
  const nudge = kp_nudge.on(element, { onEnd });
  // Samples are taken at 0, 100, 200, 300 and 400 ms. The fifth tilt is undone within the same
  // call, so the last sample is 0.
  for (let time = 0; time <= 400; time += 100) {
    tilts.push(element.style.transform.match(/-?\d+/)?.[0] ?? '');
    vi.advanceTimersByTime(100);
  }
  expect([tilts, onEnd.mock.calls.length]).toEqual([['10', '-10', '10', '-10', '0'], 1]);

  vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: true } as MediaQueryList);
  nudge.start();
  // The second call cancels the timer of the first. Two steps are now done, and the other three
  // follow at 100, 200 and 300 ms, so the end is reported once.
  nudge.start();
  expect(element.style.transform).toBe('rotate(0deg)');
  vi.advanceTimersByTime(1000);
  expect(onEnd).toHaveBeenCalledTimes(2);
  nudge.start();
  // Destroying the nudge must also stop its pending timer, so the count stays at 2.
  nudge.destroy();
  vi.advanceTimersByTime(1000);
  expect(onEnd).toHaveBeenCalledTimes(2);
});

function openTutorial(pages: string[], onClose?: () => void): kp_tutorial {
  const markup = html`
    <div class="contents"><div class="scroller">${pages.map((page) => html`<p>${page}</p>`)}</div></div>
    <div class="pages"></div><button id="prev"></button><button id="next"></button><button class="exit"></button>`;
  return kp_tutorial.on(make('div', '', markup), { onClose });
}
const tap = (selector: string): void => {
  const button = document.querySelector<HTMLElement>(selector);
  if (button) press(button);
};
/** Describes what the player sees: the page, the position of its dot, and the buttons. */
const seen = (): string =>
  [...document.querySelectorAll<HTMLElement>('.scroller > *, .pages > *, #prev, #next')]
    .filter((one) => one.checkVisibility({ visibilityProperty: true }))
    .map((one) => one.textContent || (one.classList.contains('selected') ? '*' : one.id || '.'))
    .join(' ');

test('a tutorial has a first and a last page, and reports which page closes and which one opens', () => {
  // The tutorial must have left the document by the time `onClose` runs.
  const onClose = vi.fn(() => expect(document.querySelector('.gc_fullscreen')).toBeNull());
  const events: string[] = [];
  openTutorial(['one', 'two', 'three'], onClose).tab.addListener(({ page, open }) =>
    events.push(`${page.textContent} ${open}`),
  );
  expect(seen()).toBe('one * . . next');
  // On the first page this tap has no effect, so the two events below come from the next tap
  // alone.
  tap('#prev');
  tap('#next');
  expect([seen(), events]).toEqual(['two . * . prev next', ['one false', 'two true']]);
  tap('#next');
  // The last page is already open, so this tap adds nothing: two page changes make 4 events.
  tap('#next');
  expect([seen(), events.length]).toEqual(['three . . * prev', 4]);
  tap('.exit');
  expect(onClose).toHaveBeenCalledOnce();

  openTutorial(['all']);
  expect(seen()).toBe('all *');
});

test('a developer sees all loaded pictures with their names and sizes', async () => {
  const small = await picture(20, 10);
  const large = await picture(300, 200);
  // The keys are added out of order to check the sorting, and `a` has two pictures to check the
  // numbered names.
  Object.assign(resources.images, { b: small.src, a: [small.src, large.src] });
  Object.assign(resources.$images, { b: small, a: [small, large] });
  const element = make('div');
  kp_resources.on(element);
  // The viewer is narrower than the large picture, so a label near the right edge has to be moved
  // left to fit.
  Object.assign(element.style, { right: 'auto', width: '240px' });
  const label = element.querySelector('.label');
  const labels = await vi.waitFor(() =>
    [...element.querySelectorAll('.sheet > img')].map((one) => {
      const { left, top } = one.getBoundingClientRect();
      const at = { clientX: left + 5, clientY: top + 5 };
      // The event must bubble, since the viewer listens on the sheet and not on each picture.
      one.dispatchEvent(new PointerEvent('pointermove', { ...at, bubbles: true }));
      expect(label?.textContent).not.toBe('');
      const box = label?.getBoundingClientRect();
      return [label?.textContent, box?.top, box && Math.floor(box.right) <= 240];
    }),
  );
  expect(labels).toEqual(['a.0 @20x10', 'a.1 @300x200', 'b @20x10'].map((text) => [text, 0, true]));
  remove(element);
  // These tables are shared by the whole module graph, so the entries would otherwise outlast the
  // test.
  for (const key of ['a', 'b']) for (const table of [resources.images, resources.$images]) delete table[key];
});
