import { expect, test, vi } from 'vitest';
import { make, partOf, remove } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { http } from '../../../vod/http.ts';
import { newWorld } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import { createApi } from '../../api/fynAPI.ts';
import type { FarmComment } from '../../api/records.ts';
import { fyn } from '../../fyn.ts';
import type { Letter } from '../../models/gameEvents.ts';
import '../../texts.ts';
import { Comments } from './comments.ts';
import './texts.ts';

async function signIn(world: string): Promise<void> {
  await newWorld(world);
  fyn.api = createApi();
  new User();
  await new Promise<void>((done, fail) => theUser.me('fern', () => done(), fail));
  http.apiKey = 'fern';
}

test('after leaving and coming back, a comment that was being sent is in the list, and not in the input field', async () => {
  await signIn('comments');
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

test('a new comment does not move the ones that the player reads, and ignores taps that were meant for another', async () => {
  await signIn('new comments');
  const comments = [...Array(10).keys()].map(
    (i): FarmComment => ({ _id: `c${i}`, userId: 'reed', msg: `Comment ${i}`, timestamp: 100 - i }),
  );
  vi.spyOn(fyn.api, 'getComments').mockImplementation((_user, _page, success) =>
    success({ comments: [...comments], count: comments.length }),
  );
  const place = make('div');
  stage(300, 300, place);
  Comments.on(place, { userId: theUser.userId });
  const list = partOf(place, 'comments', HTMLElement);
  Object.assign(list.style, { height: '200px', overflow: 'auto' });
  /** Receives a new comment. Returns whether a tap 400 ms later can remove a comment. */
  const receive = (_id: string): Promise<boolean> => {
    comments.unshift({ _id, userId: 'reed', msg: 'New', timestamp: 200 });
    const message = { userId: 'reed', system: { data: { commentedOn: theUser.userId } } };
    return new Promise((done) => {
      new MutationObserver(() => {
        for (const shield of document.getAnimations()) shield.currentTime = 400;
        done(isRemovable());
      }).observe(list, { childList: true });
      raise(window, 'fyn.letter', { about: 'comment', message } as unknown as Letter);
    });
  };
  await vi.waitFor(() => expect(document.getElementById('c9')).not.toBeNull());

  const isRemovable = (): boolean => {
    const { x, y, width, height } = partOf(list, 'commentClose', HTMLElement).getBoundingClientRect();
    return Boolean(document.elementFromPoint(x + width / 2, y + height / 2)?.closest('.commentClose'));
  };
  expect(isRemovable()).toBe(true);
  expect(await receive('first')).toBe(false);
  await vi.waitFor(() => expect(isRemovable()).toBe(true));

  const read = document.getElementById('c5');
  read?.scrollIntoView();
  const before = read?.getBoundingClientRect().top;
  await receive('second');
  expect(read?.getBoundingClientRect().top).toBeCloseTo(before ?? 0, 0);
});
