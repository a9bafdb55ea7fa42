/*
 * Checks the counter, the timer bar, the cell sheets and the sounds by what they put on the page
 * or pass to a callback. Fake timers drive the bar, while the sheet is drawn on real canvases and
 * sound files go through the browser's own decoder. The clock and GC.native are shared by the
 * tests, so both are put back after each one.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { GC } from '../../core/gc.ts';
import { make } from '../../platform/dom.ts';
import { block, picture, stage } from '../../widgets/testing.ts';
import { Audio } from './audio.ts';
import { ImageBuffer } from './imageBuffer.ts';
import { NumberText } from './numberText.ts';
import { Timer } from './timer.ts';

afterEach(() => {
  vi.useRealTimers();
  // Audio chooses between app and browser by this object when it is constructed, so a leftover app
  // would change later tests.
  GC.native = { ready: 0 };
});

// The bar in the last column separates the child elements. 7 is padded to 0007 and splits into
// 0,00 and 7, while 0 keeps its last digit as the number.
test.each([
  [7, 4, '', undefined, '0,00|7'],
  [7, 4, '', '', '000|7'],
  [12_345, 4, '$', undefined, '$|12,345'],
  [0, 4, '', undefined, '0,00|0'],
  [-3, 0, '', undefined, '0'],
])('a counter at %d with %d digits', (value, digits, prefix, separator, shown) => {
  const element = make('div');
  new NumberText(element, digits, prefix, separator).reset(value);
  expect([...element.children].map((part) => part.textContent).join('|')).toBe(shown);
});

test('a counter never falls below zero', () => {
  const counter = new NumberText(make('div')).reset(3);
  expect([counter.add(-10), counter.add(2)]).toEqual([0, 2]);
});

test('a bar shrinks with its time, can be extended, and ends once', () => {
  vi.useFakeTimers();
  const bar = make('div', 'bar');
  const ticks: boolean[] = [];
  const timer = new Timer(make('div', '', bar), 5000, (over) => ticks.push(over)).reset();
  expect(bar.style.width).toBe('100%');
  // The second start is ignored because the timer already runs, so the rate stays 500. Two ticks
  // in 1000 ms use up 1000 each, which leaves 60% of 5000.
  timer.start(500).start(9);
  vi.advanceTimersByTime(1000);
  expect([ticks, bar.style.width]).toEqual([[false, false], '60%']);
  timer.add(2000);
  expect(bar.style.width).toBe('100%');
  vi.advanceTimersByTime(10_000);
  // Adding 2000 took the used time back to 0, so five more ticks follow the first two, and only
  // the seventh reports the end.
  expect([ticks.length, ticks.indexOf(true), timer.running()]).toEqual([7, 6, false]);
});

test('single cells are drawn from a sheet, scaled to whole pixels', async () => {
  const holder = block(1, 1);
  stage(300, 200, holder);
  const buffer = new ImageBuffer(holder);
  // Cells measure 100 x 100 in the picture; with only the width of 50 given, the height follows as
  // 50.
  buffer.add('sheet', await picture(300, 200), 2, 3, 50);
  expect([buffer.width('sheet'), buffer.height('sheet'), buffer.__width('sheet')]).toEqual([50, 50, 300]);
  const canvas = Object.assign(make('canvas'), { width: 100, height: 100 });
  const brush = canvas.getContext('2d');
  if (!brush) throw new Error('no canvas');
  const filled = (x: number, y: number): boolean => brush.getImageData(x, y, 1, 1).data[3] === 255;
  buffer.draw('sheet', 1, 2, brush, 10, 10);
  buffer.draw('unknown', 0, 0, brush, 0, 0);
  // Without create() there is no scaled canvas to copy from, so nothing is painted yet.
  expect(filled(20, 20)).toBe(false);
  buffer.create();
  buffer.draw('sheet', 1, 2, brush, 10, 10);
  expect([filled(9, 9), filled(10, 10), filled(59, 59), filled(60, 60)]).toEqual([false, true, true, false]);
});

/** Creates a sound file with half a second of silence. */
function silence(): string {
  const samples = 4000;
  // Samples are unsigned bytes, where 128 is the middle level and therefore silent.
  const bytes = new Uint8Array(44 + samples).fill(128, 44);
  const view = new DataView(bytes.buffer);
  const text = (at: number, letters: string): void => bytes.set(new TextEncoder().encode(letters), at);
  text(0, 'RIFF');
  text(8, 'WAVEfmt ');
  text(36, 'data');
  // This size leaves out the first 8 bytes of the file: 44 + 4000 - 8 = 4036.
  view.setUint32(4, 36 + samples, true);
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, 1, true);
  view.setUint32(24, 8000, true);
  view.setUint32(28, 8000, true);
  view.setUint16(32, 1, true);
  view.setUint16(34, 8, true);
  view.setUint32(40, samples, true);
  return URL.createObjectURL(new Blob([bytes]));
}

test('a sound is ready after decoding, and an invalid file fails', async () => {
  const load = (address: string): Promise<string> =>
    new Promise(
      (done) =>
        new Audio(
          address,
          () => done('ready'),
          () => done('failed'),
        ),
    );
  expect([await load(silence()), await load('/package.json')]).toEqual(['ready', 'failed']);
});

test('the phone app plays its own copy of a sound', () => {
  // Even a failed preload makes the sound ready, and its id is set before the app answers, so
  // play() still reaches the app.
  const preloadFX = vi.fn((_id: string, _file: string, _done: () => void, fail: () => void) => fail());
  const play = vi.fn();
  GC.native = { ready: 1, audio: { preloadFX, play } };
  for (const address of ['/sounds/moo.mp3', 'sounds/moo.mp3']) {
    new Audio(address, (sound) => sound.play(), vi.fn());
    expect(preloadFX.mock.lastCall?.slice(0, 2)).toEqual(['moo.mp3', 'sounds/moo.mp3']);
  }
  expect(play.mock.calls).toEqual([['moo.mp3'], ['moo.mp3']]);
});
