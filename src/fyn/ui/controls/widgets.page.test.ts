import { beforeEach, expect, test, vi } from 'vitest';
import { make, partOf, remove } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { html } from '../../../platform/markup.ts';
import { theUser } from '../../../vod/users.ts';
import { pause, stage } from '../../../widgets/testing.ts';
import type { ItemRecord } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import { type Emote, emotes } from '../../models/emotes.ts';
import { chooseItem } from '../dialogs/chooseItem.ts';
import { showModal } from '../dialogs/modal.ts';
import { fyn_userInput } from '../dialogs/textDialog.ts';
import { endPageTransition, startPageTransition } from '../screen/pageTransition.ts';
import { fyn_chatfooter } from './chatFooter.ts';
import { showEmotes } from './emotePicker.ts';

beforeEach(() => void stage());

const tap = (element: Element): void => raise(element, 'gc.drag.click');

const type = (element: Element, text: string): void => {
  const field = element.querySelector('input');
  if (field) field.value = text;
};

test('a page transition covers the page once, calls back when it is covered, and disappears', async () => {
  const covered = vi.fn();
  showModal(html`<p>Old</p>`);
  for (const call of ['first', 'second']) startPageTransition(() => covered(call));
  expect(document.querySelectorAll('.transition, .modal-container')).toHaveLength(1);
  await pause(300);
  expect(covered).not.toHaveBeenCalled();
  await pause(400);
  startPageTransition(() => covered('third'));
  expect(covered.mock.calls).toEqual([['first'], ['second'], ['third']]);
  endPageTransition();
  startPageTransition();
  await pause(600);
  expect(document.querySelectorAll('.transition')).toHaveLength(1);
  endPageTransition();
  await pause(600);
  expect(document.querySelectorAll('.transition')).toHaveLength(0);
});

const write = (footer: fyn_chatfooter, line: string): void => {
  type(footer.element, line);
  tap(partOf(footer.element, 'send', HTMLButtonElement));
};

test('a line that is being sent is not kept as a draft, and returns to the player if it could not be sent', () => {
  const open = (): fyn_chatfooter => fyn_chatfooter.on(make('div'), { defaultText: '', place: 'barn' });
  const footer = open();
  let giveBack = (): void => {};
  footer.posted.addListener((post) => {
    ({ giveBack } = post);
  });
  write(footer, 'Hello');
  type(footer.element, 'Fern');
  giveBack();
  expect(footer.text()).toBe('Fern');
  write(footer, 'Fern');
  expect(footer.text()).toBe('Hello');
  write(footer, 'Again');
  remove(footer.element);
  const next = open();
  expect(next.text()).toBe('');
  giveBack();
  remove(next.element);
  expect(open().text()).toBe('Again');
});

test('lines are sent one after another, and none after another player has signed in', async () => {
  theUser.set({ userId: 'fern' });
  const footer = fyn_chatfooter.on(make('div'), { defaultText: '' });
  const sent: string[] = [];
  let answer = (): void => {};
  footer.posted.addListener(({ text, sendInOrder }) =>
    sendInOrder((over) => {
      sent.push(text);
      answer = over;
    }),
  );
  for (const line of ['One', 'Two', 'Three']) write(footer, line);
  await expect.poll(() => sent).toEqual(['One']);
  answer();
  await expect.poll(() => sent).toEqual(['One', 'Two']);
  theUser.set({ userId: 'moss' });
  answer();
  await pause(50);
  expect(sent).toEqual(['One', 'Two']);
});

test('the on-screen keyboard stays open after Enter, and after a tap on a button beside the field', () => {
  const footer = fyn_chatfooter.on(stage(), { defaultText: '' });
  const field = partOf(footer.element, 'gc_text', HTMLElement).querySelector('input');
  const [posted, blurred] = [vi.fn(), vi.fn()];
  footer.posted.addListener(({ text }) => posted(text));
  field?.focus();
  field?.addEventListener('blur', blurred);
  type(footer.element, 'Hello');
  field?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  expect([posted.mock.calls, blurred.mock.calls]).toEqual([[['Hello']], []]);
  // Otherwise, the browser moves the focus to the button.
  const takesFocus = (target: Element | null | undefined): boolean | undefined =>
    target?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true }));
  expect([...footer.element.querySelectorAll('button, input')].map(takesFocus)).toEqual([false, true, false]);
});

test('emotes are inserted at the cursor, premium ones with the level that the player owns', () => {
  const emote = (id: number, premium: boolean): Emote => ({
    id,
    key: `e${id}`,
    icon: 'e',
    alias: premium ? `(${id})` : ':)',
    premium,
  });
  Object.assign(emotes, { basic: [emote(1, false)], premium: [emote(2, true), emote(3, true)] });
  fyn.user.emotes = { e2: 4 };
  const field = Object.assign(make('input'), { value: 'Hello Fern' });
  stage().append(field);
  field.setSelectionRange(5, 5);
  let followed = '';
  field.addEventListener('input', () => {
    followed = field.value;
  });
  showEmotes(field, true);
  const layer = document.getElementById('emotes') ?? document.body;
  const [basic, premium] = layer.querySelectorAll('.tabs > button');
  const choose = (tab: Element | undefined): void => {
    if (tab) tap(tab);
    tap(partOf(layer, 'emoteBox', HTMLButtonElement));
  };
  choose(basic);
  choose(premium);
  expect(layer.querySelectorAll('.emoteBox')).toHaveLength(1);
  expect([followed, layer.isConnected]).toEqual(['Hello:)(2:4) Fern', true]);
  showEmotes(field);
  tap(partOf(document.querySelector('#emotes ~ #emotes') ?? layer, 'emoteBox', HTMLButtonElement));
  expect([field.value, document.querySelectorAll('#emotes').length]).toEqual(['Hello:)(2:4):) Fern', 1]);

  // A full field accepts no emote, and has the focus again after the dialog.
  field.maxLength = field.value.length + 3;
  for (let i = 0; i < 2; i++) choose(basic);
  expect(field.value).toHaveLength(field.maxLength - 1);
  remove(layer);
  return vi.waitFor(() => expect(document.activeElement).toBe(field));
});

test('an empty text is not posted', () => {
  const dialog = fyn_userInput.on(make('div'), { message: html`<b>Moss</b>` });
  const posted = vi.fn();
  dialog.posted.addListener(posted);
  for (const line of [' ', ' Hello ']) {
    type(dialog.element, line);
    tap(partOf(dialog.element, 'footer', HTMLElement).children[0] ?? dialog.element);
  }
  expect(posted.mock.calls).toEqual([['Hello']]);
});

test('a search shows the matching choices in their order, and ignores all but the latest response', async () => {
  const answers: ((found: ItemRecord[]) => void)[] = [];
  vi.spyOn(fyn.api, 'getItemsBySearchKeyword').mockImplementation((_word, _options, success) => {
    if (success) answers.push(success);
  });
  const all = Array.from({ length: 20 }, (_, i) => i + 1);
  const choices = all.map((itemId) => ({ itemId, itemDisplayName: `${itemId}`, itemImgUrl: '' }));
  const { element } = chooseItem({ id: 'x', title: '', choices, empty: '', search: true }, () => {});
  const search = (word: string): void => {
    type(element, word);
    tap(partOf(element, 'button', HTMLElement));
  };
  const found = (...ids: number[]): ItemRecord[] => ids.map((itemId) => ({ itemId }) as ItemRecord);
  const shows = (...ids: number[]): Promise<void> =>
    vi.waitFor(() => {
      const names = [...element.querySelectorAll('.item > .name')].map(({ textContent }) => textContent);
      expect(names).toEqual(ids.map(String));
    });
  search('corn');
  search('tree');
  answers[1]?.(found(12, 3, 99));
  answers[0]?.(found(8));
  await shows(3, 12);
  search('');
  await shows(...all);
});
