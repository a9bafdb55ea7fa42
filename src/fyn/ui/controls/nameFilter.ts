import { string, type TextKey } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';

interface Named {
  itemDisplayName: string;
  itemName?: string;
}

/** Creates a field that filters items by a part of their name while the player types. */
export function nameFilter<T extends Named>(
  items: readonly T[],
  hint: TextKey,
  show: (found: readonly T[], word: string) => void,
): HTMLInputElement {
  const field = make('input', 'searchField');
  Object.assign(field, { type: 'search', placeholder: string(hint) });
  field.addEventListener('input', () => {
    const word = field.value.trim().toLowerCase();
    const fits = ({ itemName = '', itemDisplayName }: T): boolean =>
      `${itemName}\n${itemDisplayName}`.toLowerCase().includes(word);
    show(items.filter(fits), word);
  });
  return field;
}
