import { expect, test, vi } from 'vitest';
import { make, partOf, remove } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { http } from '../../../vod/http.ts';
import { newWorld } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import { createApi } from '../../api/fynAPI.ts';
import { fyn } from '../../fyn.ts';
import '../../texts.ts';
import { Comments } from './comments.ts';
import './texts.ts';

test('after leaving and coming back, a comment that was being sent is in the list, and not in the input field', async () => {
  await newWorld('comments');
  fyn.api = createApi();
  new User();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
  vi.spyOn(fyn.api, 'getComments').mockImplementation((_user, _page, success) =>
    success({ comments: [], count: 0 }),
  );
  let answer = (): void => {};
  const post = vi.spyOn(fyn.api, 'postComment').mockImplementation((_user, text, success) => {
    const comment = { _id: '1', userId: 'reed', msg: text, timestamp: 1 };
    answer = () => success({ msg: { comment } });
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
  const back = open();
  expect(back.field.value).toBe('');
  await vi.waitFor(() => expect(post).toHaveBeenCalled());
  answer();
  await vi.waitFor(() =>
    expect(back.place.querySelector('.commentBox')?.textContent).toContain('What a farm!'),
  );
});
