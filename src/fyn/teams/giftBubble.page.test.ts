import { beforeEach, expect, test, vi } from 'vitest';
import { http } from '../../vod/http.ts';
import { newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import type { OpenedBox } from '../api/endpoints/events.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { theGuilds } from '../models/guilds.ts';
import { theItem } from '../models/items.ts';
import { theCharity, theTeamProfile } from '../models/social.ts';
import { GiftBubble } from './giftBubble.ts';
import '../texts.ts';

let boxes: { id: string }[];

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('boxes');
  fyn.api = createApi();
  new User();
  await new Promise<void>((done, fail) => theUser.me('moss', () => done(), fail));
  http.apiKey = 'moss';
  theGuilds.guildId = 'owls';
  vi.spyOn(theCharity, 'get').mockImplementation((_, found) => found(boxes));
  vi.spyOn(theTeamProfile, 'get').mockImplementation((found) =>
    found({ gift: { level: 0, points: 0, ptsReq: 50 }, progress: {} }),
  );
});

test('several boxes open while responses are pending, and one dialog shows what was in them', async () => {
  const { itemId } = await new Promise<{ itemId: number }>((done) => theItem.one('SuperFeed', done));
  boxes = ['a', 'b', 'c', 'gone'].map((id) => ({ id }));
  const open = vi.spyOn(fyn.api, 'openGift').mockImplementation(() => {});
  const bubble = GiftBubble.on(stage()).element;
  const shown = [...bubble.querySelectorAll<HTMLElement>('.open')];
  const last = shown.pop() ?? expect.fail();
  for (const box of shown) {
    press(box);
    press(box);
  }
  expect(open.mock.calls.map(([id]) => id)).toEqual(['a', 'b', 'c']);
  const reply: OpenedBox = { data: { items: [{ itemId, count: 1 }] } };
  for (const [id, , success] of open.mock.calls) {
    boxes = boxes.filter((box) => box.id !== id);
    success(reply);
  }
  // The player has already opened the last box on another device.
  open.mockImplementation((_id, _chosen, _success, fail) => fail({ status: 404 }));
  press(last);
  await vi.waitFor(() => expect(document.body.textContent).toContain('Super feed (3)'));
  expect(document.querySelectorAll('#guildGiftsReceived')).toHaveLength(1);
});

test('a box that is being opened is offered again only if opening it fails', () => {
  boxes = [{ id: 'mine' }];
  const open = vi.spyOn(fyn.api, 'openGift').mockImplementation(() => {});
  const boxesOf = (): NodeListOf<HTMLElement> =>
    GiftBubble.on(stage()).element.querySelectorAll<HTMLElement>('.open');
  press(boxesOf()[0] ?? expect.fail());
  expect(boxesOf()).toHaveLength(0);
  open.mock.calls[0]?.[3]({ status: 503 });
  expect(boxesOf()).toHaveLength(1);
});
