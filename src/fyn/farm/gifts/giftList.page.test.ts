import { expect, test, vi } from 'vitest';
import { newWorld } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import { createApi } from '../../api/fynAPI.ts';
import { fyn } from '../../fyn.ts';
import { preparePlot } from '../../models/plots.ts';
import { showGifts } from './giftList.ts';
import '../../texts.ts';

test('only its owner takes gifts out of a basket, whatever the service would allow', async () => {
  await newWorld('gifts');
  fyn.api = createApi();
  const me = new User();
  me.initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  const { userId } = theUser;
  const gift = { giftId: '1', gifter: userId, itemId: 115, count: 2, canUnwrap: 1, canMove: 1 } as const;
  vi.spyOn(fyn.api, 'getGifts').mockImplementation((_, __, ___, done) =>
    done({ gifts: [gift], totalGifts: 1 }),
  );
  const record = {
    type: 'land',
    land: { id: 1, icon: 'Soil' },
    occupant: { itemId: 0 },
    state: '',
    actions: {},
    details: {},
  };
  const offered = async (owner: string): Promise<number> => {
    stage();
    showGifts(preparePlot({}, owner, record, { s_crd: '2_4', plotType: 'sector' }));
    await vi.waitFor(() => expect(document.querySelector('.gift')).not.toBeNull());
    return document.querySelectorAll('.gift > .button').length;
  };
  expect(await offered(userId)).toBe(2);
  expect(await offered('somebody else')).toBe(0);
});
