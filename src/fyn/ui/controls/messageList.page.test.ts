/*
 * Checks in a real page when a message list follows its end: after messages are added, after its
 * box shrinks and after the player's own message, but not while older ones are being read. The
 * steps share one list, so each starts from the scroll position that the previous one left.
 */
import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { User } from '../../../vod/user/user.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn_messages, type MessageRow } from './messageList.ts';

const lines = (...numbers: number[]): MessageRow[] =>
  numbers.map((number) => ({ text: html`<p>Line ${number}</p>` }));
const upTo = (count: number): number[] => Array.from({ length: count }, (_, i) => i);

test('messages stay scrolled to the end, unless the player is reading older ones', async () => {
  new User();
  const element = make('div');
  element.style.height = '200px';
  stage().append(element);
  const list = fyn_messages.on(element);
  const fromEnd = (): number => Math.round(element.scrollHeight - element.scrollTop - element.clientHeight);
  list.add(...lines(...upTo(30)));
  expect(fromEnd()).toBe(0);

  element.style.height = '120px';
  await vi.waitFor(() => expect(fromEnd()).toBe(0));

  // The list learns only from the scroll event that the player has left the end, so the next
  // message must wait for it.
  const scrolled = new Promise((done) => element.addEventListener('scroll', done, { once: true }));
  element.scrollTop = 100;
  await scrolled;
  const read = element.querySelectorAll('.message')[5];
  const place = read?.getBoundingClientRect().top;
  list.add(...lines(99));
  expect(Math.round(read?.getBoundingClientRect().top ?? 0)).toBe(Math.round(place ?? -1));

  list.add({ text: html`Mine`, userId: 'fern', mine: true });
  expect(fromEnd()).toBe(0);
});
