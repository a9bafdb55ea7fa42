import { make } from '../../../platform/dom.ts';
import { emoteButton } from './emotePicker.ts';

/** What stands below a field for a longer text: emotes for it, and how much is written. 0 is for any length. */
export function writingRow(field: HTMLTextAreaElement, longest: number): HTMLElement {
  const counter = make('small', 'length');
  const count = (): void => {
    const { length } = field.value;
    counter.textContent = longest ? `${length}/${longest}` : String(length);
  };
  if (longest) field.maxLength = longest;
  field.addEventListener('input', count);
  count();
  return make('div', 'writing', emoteButton(field), counter);
}
