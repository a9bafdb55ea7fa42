import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { generateEmoteHash, theEmotes } from '../../models/emotes.ts';
import { processUserInput } from './userInput.ts';

const EMOTES = {
  default: [
    { id: 1, key: 'smile', icon: 'smile', alias: ':)' },
    { id: 2, key: 'grin', icon: 'grin', alias: ':))' },
    { id: 3, key: 'cow', icon: 'cow', alias: '(Cow)' },
  ],
  premium: [{ id: 1234, key: 'Windmill', icon: 'Windmill' }],
};

/** Returns what a player sees of a text: words, the heights of emotes in pixels, and tags. */
function read(text: string): (string | number)[] {
  const [line] = make('p', '', processUserInput(text)).children;
  return [...(line?.childNodes ?? [])].map((node) => {
    if (!(node instanceof HTMLElement)) return node.textContent ?? '';
    if (!node.matches('.emote')) return `<${node.dataset.itemkey ?? 'player'}> ${node.textContent}`;
    return Number.parseFloat(node.style.height || node.getAttribute('height') || '');
  });
}

test.each<[text: string, seen: (string | number)[]]>([
  ['', []],
  [':)', [50]],
  [':)):)', [50, 50]],
  ['(1234:4)', [70]],
  ['(cow:4)', [50]],
  ['(1234:15)', [105]],
  ['(1234:0) (1234)', [50, ' ', 50]],
  ['Hi (1234:4)', ['Hi ', 25]],
  ['(9999)', ['(9999)']],
  ['Ask  @Moss now', ['Ask  ', '<player> @Moss', ' now']],
  ['#Apple_Red_Apple_{old}', ['<Apple> Red Apple (old)']],
  ['#12_Apple #Apple', ['#12_Apple #Apple']],
])('"%s" is shown as %j', (text, seen) => {
  vi.spyOn(theEmotes, 'get').mockImplementation((success) => success(EMOTES));
  generateEmoteHash(
    () => {},
    () => {},
  );
  expect(read(text)).toEqual(seen);
});
