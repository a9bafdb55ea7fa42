/*
 * Redraws a list through setContent and checks which row has the focus afterwards. Every button
 * has the same text, so only the text of its row can tell the replacement from a wrong one.
 */
import { afterEach, expect, test } from 'vitest';
import { empty, make, setContent } from './dom.ts';
import { html } from './markup.ts';

afterEach(() => empty(document.body));

const rows = (names: string[]) =>
  html`<ul>${names.map((name) => html`<li>${name}<button>Buy</button></li>`)}</ul>`;
const focusedRow = (): string | null | undefined =>
  document.activeElement?.closest('li')?.firstChild?.textContent;

test.each<[string, string[][], string | undefined]>([
  ['a row keeps the focus when it moves', [['Tea', 'Corn', 'Hay']], 'Corn'],
  ['a row gets the focus back after a loading message', [[], ['Hay', 'Corn']], 'Corn'],
  ['no other row gets the focus when its row disappears', [['Tea', 'Hay']], undefined],
])('%s', (_, redraws, focused) => {
  const list = make('div', '', rows(['Corn', 'Hay']));
  document.body.append(list);
  // This is the button in the Corn row, the first of the two.
  list.querySelector('button')?.focus();
  for (const names of redraws) setContent(list, names.length ? rows(names) : 'One moment');
  expect(focusedRow()).toBe(focused);
});

test('the focus does not return if the player has moved it in the meantime', () => {
  const [list, other] = [make('div', '', rows(['Corn', 'Hay'])), make('button')];
  document.body.append(list, other);
  list.querySelector('button')?.focus();
  // Emptying the list takes the focused button away, but its path is remembered. Focusing the
  // other button must make the next redraw forget it.
  setContent(list);
  other.focus();
  setContent(list, rows(['Corn', 'Hay']));
  expect(document.activeElement).toBe(other);
});
