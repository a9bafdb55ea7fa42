import { expect, test, vi } from 'vitest';
import { make, partOf, remove } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { requests } from '../../../vod/testing.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn } from '../../fyn.ts';
import '../../texts.ts';
import { Comments } from './comments.ts';
import './texts.ts';

test('what is posted is not kept for another try, also where the player has left before the answer', () => {
  requests();
  vi.spyOn(fyn.api, 'getComments').mockImplementation((_user, _page, success) =>
    success({ comments: [], count: 0 }),
  );
  let answer = (): void => {};
  vi.spyOn(fyn.api, 'postComment').mockImplementation((_user, _text, success) => {
    answer = () => success({ Misc: {} });
  });
  const open = (): { place: HTMLElement; field: HTMLInputElement } => {
    const place = make('div');
    stage(300, 300, place);
    Comments.on(place, { userId: 'moss' });
    return { place, field: partOf(place, 'chatinput', HTMLElement).querySelector('input') ?? make('input') };
  };
  const { place, field } = open();
  field.value = 'What a farm!';
  raise(partOf(place, 'send', HTMLElement), 'gc.drag.click');
  remove(place);
  answer();
  expect(open().field.value).toBe('');
});
