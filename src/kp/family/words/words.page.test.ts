/*
 * Draws texts and fields in a real page and compares what ends up in the DOM. Each emoticon is
 * swapped for its background position, so the expected strings show which cell of the sheet was
 * chosen.
 */
import { expect, test } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { resources } from '../../../platform/images.ts';
import { picture } from '../../../widgets/testing.ts';
import { kp_text } from './text.ts';
import { kp_textarea } from './textarea.ts';

/** Returns the text as a player sees it, with the cell's position in place of each emoticon. */
async function drawn(text: string, { markup = false, height = 128 } = {}): Promise<string> {
  // At 32 pixels per cell, 160 by 128 gives five columns and four rows. Height 0 means no sheet,
  // so the typed signs stay.
  if (height) resources.$images.emote = await picture(160, height);
  else delete resources.$images.emote;
  const element = make('p', '', text);
  kp_text.on(element, { markup });
  for (const sign of element.querySelectorAll<HTMLElement>('.emote'))
    sign.replaceWith(`[${sign.style.backgroundPosition}]`);
  return element.innerHTML;
}

// For example, (6) has index 14, so column 4 and row 2: 100% across, and 200 / 3 cut to 66% down.
test.each<[string, string, Parameters<typeof drawn>[1]?]>([
  ['Hi :) <b>(6)', 'Hi [0% 0%] &lt;b&gt;[100% 66%]'],
  ['>) <) (&) ;)', '&gt;) &lt;) [75% 100%] [75% 0%]'],
  ["(XO) :'( :D:d (W)", '[50% 33%] [100% 100%] [25% 0%][25% 0%] [50% 100%]'],
  ['):)', ')[0% 0%]'],
  [':(', '[0% 0%]', { height: 32 }],
  ['*a* :)', '*a* [0% 0%]'],
  ['*a :)* b\\\\c \\ *', '<strong>a [0% 0%]</strong> b<br>c \\ *', { markup: true }],
  ['*a* :)', '<strong>a</strong> :)', { markup: true, height: 0 }],
])('%s is drawn as %s', async (text, shown, options) => {
  expect(await drawn(text, options)).toBe(shown);
});

test('a field limits the length of its text, however it is entered', () => {
  const field = make('textarea');
  const $text = make('small');
  kp_textarea.on(field, { length: 5, $text });
  expect($text.textContent).toBe('0/5');
  field.value = 'seven letters';
  // Setting the value from a script fires no event, so the test raises it.
  field.dispatchEvent(new Event('input'));
  expect([field.value, $text.textContent]).toEqual(['seven', '5/5']);
});
