import { make } from '../../../platform/dom.ts';
import { emoteButton } from './emotePicker.ts';

/**
 * Creates the row below a field for a longer text: an emote button and a character count. `longest` is the maximum
 * length; 0 for no limit.
 */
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
