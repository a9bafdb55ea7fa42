import { expect, test } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { draftOf } from '../controls/drafts.ts';
import { PostDialog } from './postDialog.ts';

const open = (): PostDialog =>
  PostDialog.on(make('div'), { title: '', submit: '', asksSubject: true, draft: draftOf('here') });

const fieldsOf = ({ element }: PostDialog) => [
  ...element.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>('input, textarea'),
];

function type(dialog: PostDialog, ...words: string[]): void {
  for (const [i, field] of fieldsOf(dialog).entries()) field.value = words[i] ?? '';
}

test.each<[string, (dialog: PostDialog) => unknown, string[]]>([
  ['interrupted', (dialog) => dialog.close(), ['Rain', 'Will it']],
  ['discarded', (dialog) => dialog.discardText(), ['', '']],
  ['sent', (dialog) => [dialog.sending(), dialog.close()], ['', '']],
  ['refused', (dialog) => [dialog.sending().onRefused(), dialog.close()], ['Rain', 'Will it']],
  ['sent without a response', (dialog) => dialog.sending().onLostResponse(), ['Rain', 'Will it']],
  [
    'refused after the dialog was closed',
    (dialog) => {
      const { onRefused: refused } = dialog.sending();
      dialog.close();
      const meanwhile = open();
      type(meanwhile, '', 'today?');
      meanwhile.close();
      refused();
    },
    ['Rain', 'Will it today?'],
  ],
])('after a post was %s, the next dialog contains the text that is still unsent', (_, end, left) => {
  const dialog = open();
  type(dialog, 'Rain', 'Will it');
  end(dialog);
  const next = open();
  expect(fieldsOf(next).map(({ value }) => value)).toEqual(left);
  next.discardText();
});

test('a thread that is refused while the player writes another one returns after that one', () => {
  const first = open();
  type(first, 'Rain', 'Will it?');
  const { onRefused: refused } = first.sending();
  first.close();
  const second = open();
  type(second, 'Sun', 'At last!');
  refused();
  second.close();
  for (const written of [
    ['Sun', 'At last!'],
    ['Rain', 'Will it?'],
    ['', ''],
  ]) {
    const next = open();
    expect(fieldsOf(next).map(({ value }) => value)).toEqual(written);
    next.discardText();
  }
});

test('the fields are locked while a post is being sent, and unlocked if it is refused', () => {
  const dialog = open();
  const [subject] = fieldsOf(dialog);
  const canWrite = (): boolean => {
    subject?.blur();
    subject?.focus();
    return document.activeElement === subject;
  };
  const { onRefused: refused } = dialog.sending();
  expect(canWrite()).toBe(false);
  refused();
  expect(canWrite()).toBe(true);
  dialog.discardText();
});
