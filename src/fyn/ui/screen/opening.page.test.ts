/*
 * Checks that a dialog whose data or module arrives late opens only if the player is still where
 * they asked for it. `opening()` is called at the moment of the tap, and the function it returns
 * wraps what runs when the answer comes. Between the two, each test changes the screen, the
 * address or the open dialogs. The last test covers dialogs that nobody asked for, which wait for
 * a pause.
 */
import { expect, test, vi } from 'vitest';
import { make, remove, setContent } from '../../../platform/dom.ts';
import { Wait } from '../../../widgets/wait.ts';
import { lazyDialog, lazyScreen } from '../../lazyModules.ts';
import { type fyn_modal, showModal } from '../dialogs/modal.ts';
import { opening, whenPlayerPauses } from './opening.ts';
import { mainArea } from './screen.ts';

const moment = (): Promise<unknown> => new Promise((go) => setTimeout(go, 20));
const layer = (id: string): fyn_modal => showModal(make('p'), { id });
const layers = (): string[] => [...document.querySelectorAll('.modal-container')].map(({ id }) => id);

/**
 * Resets the page for each case, including dialogs left in the body by the previous round. The
 * pause at the end lets the `hashchange` event pass, so that it does not fall into the test
 * itself.
 */
async function begin(): Promise<void> {
  location.hash = '#/here';
  const main = make('div');
  main.id = 'main';
  setContent(document.body, main);
  mainArea();
  await moment();
}

/** What the player does between a tap and the response, and which dialogs are open in the end. */
const MEANWHILE: [string, () => void, string[]][] = [
  ['waits', () => {}, ['before', 'late']],
  ['goes to another screen', mainArea, ['before']],
  ['follows a link', () => location.assign('#/there'), ['before']],
  ['closes the dialog', () => remove(document.querySelector('#before') as Element), []],
  ['opens something else', () => layer('other'), ['before', 'other']],
];

/** A lazily loaded module that arrives when the test says so. */
function lateRoom(show: () => unknown): { load: () => Promise<{ show: () => unknown }>; arrive: () => void } {
  // The promise runs its executor at once, so `arrive` is already the resolving function when it
  // is returned.
  let arrive = (): void => {};
  const room = new Promise<{ show: () => unknown }>((done) => {
    arrive = () => done({ show });
  });
  return { load: () => room, arrive };
}

test.each(MEANWHILE)('a dialog that opens late, for a player who %s', async (_, meanwhile, open) => {
  // Both ways of being late must behave alike: a response wrapped by `opening()`, and a dialog
  // whose module is still loading. In the first case nobody waits for `room`, so its arrival has
  // no effect.
  for (const late of ['answer', 'room']) {
    await begin();
    layer('before');
    const show = (): void => void layer('late');
    const room = lateRoom(show);
    const answer = late === 'answer' ? opening()(show) : undefined;
    if (!answer) lazyDialog(room.load, 'show')();
    await moment();
    expect(Wait.busy(), late).toBe(true);
    meanwhile();
    answer?.();
    room.arrive();
    await moment();
    expect(layers(), late).toEqual(open);
    // The busy state has to end even if the dialog was dropped.
    expect(Wait.busy(), late).toBe(false);
  }
});

test('a dialog that is tapped while a screen loads opens after the screen', async () => {
  await begin();
  // The screen module calls `mainArea`, which cancels a late dialog in the table above. Here the
  // tap came while that screen was already loading, so the change does not count against it.
  const room = lateRoom(mainArea);
  void lazyScreen(room.load, 'show')();
  const show = opening()(() => layer('late'));
  await moment();
  room.arrive();
  await moment();
  show();
  expect(layers()).toEqual(['late']);
});

test('a dialog still opens if its tap closes the menu', async () => {
  await begin();
  const menu = layer('menu');
  const show = opening()(() => layer('late'));
  // The menu closes in the same task as the tap. In the table above, the dialog closes a moment
  // later, and that cancels the late one.
  menu.close();
  await moment();
  show();
  expect(layers()).toEqual(['late']);
});

test('after repeated taps, only the first response opens a dialog', async () => {
  await begin();
  const answers = ['first', 'second'].map((id) => opening()(() => layer(id)));
  await moment();
  // The answers arrive in reverse order: `second` opens its dialog, and `first` then finds
  // something new open and is dropped.
  for (const answer of answers.reverse()) answer();
  expect(layers()).toEqual(['second']);
});

test('a dialog that opens by itself waits for a pause in the input and for other dialogs, and ignores taps at first', async () => {
  await begin();
  // Comes after `begin`, whose pause needs the real `setTimeout`. `requestAnimationFrame` is not
  // faked, because the shield check below waits for a real frame.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'performance'] });
  window.dispatchEvent(new PointerEvent('pointerdown', { buttons: 1 }));
  whenPlayerPauses(() => layer('news'));
  vi.advanceTimersByTime(2000);
  // The pointer was held for 2000 ms without a dialog. Now each input comes 900 ms after the one
  // before, so 3600 ms pass in total without a long enough pause.
  for (const type of ['pointerup', 'keydown', 'keydown', 'wheel']) {
    window.dispatchEvent(type === 'pointerup' ? new PointerEvent(type) : new Event(type));
    vi.advanceTimersByTime(900);
  }
  expect(layers()).toEqual([]);
  const other = layer('other');
  vi.advanceTimersByTime(5000);
  expect(layers()).toEqual(['other']);
  other.close();
  vi.advanceTimersByTime(1001);
  expect(layers()).toEqual(['news']);
  // The time starts with the first frame.
  await new Promise(requestAnimationFrame);
  const isShielded = (): boolean => document.elementFromPoint(200, 400)?.className === 'shield';
  // The shield still covers the point after 700 ms and is gone after 900 ms.
  vi.advanceTimersByTime(700);
  expect(isShielded()).toBe(true);
  vi.advanceTimersByTime(200);
  expect(isShielded()).toBe(false);
  vi.useRealTimers();
});
