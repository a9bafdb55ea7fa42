import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { showEmotes } from '../../ui/emotePicker.ts';
import { onClick } from '../../ui/modal.ts';

/** A line to write a comment in, with emotes. Nothing is not sent. */
export function writingLine(send: (text: string, field: HTMLInputElement) => void): HTMLElement {
  const field = make('input', 'searchField');
  const smile = make('button', 'button quiet', ':)');
  const post = make('button', 'button', string('labelPost'));
  const hint = string('labelSaySomething');
  Object.assign(field, { placeholder: hint, ariaLabel: hint });
  const submit = (): void => {
    const text = field.value.trim();
    if (text) send(text, field);
  };
  onClick(smile, () => showEmotes(field));
  onClick(post, submit);
  field.addEventListener('keydown', ({ key, isComposing }) => {
    if (key === 'Enter' && !isComposing) submit();
  });
  return make('div', 'writing', smile, field, post);
}
