import { expect, test, vi } from 'vitest';
import { savePrivateRecord } from '../../vod/deviceOwner.ts';
import { newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { showMarathon } from './marathon.ts';
import '../texts.ts';

test('a prize cannot be claimed twice if the player leaves and returns before the response', async () => {
  await newWorld('marathon');
  stage();
  new User().initUser(await new Promise((success, fail) => theUser.me('fern', success, fail)));
  savePrivateRecord('mhuser', { ak: 'cats', userId: 'cats' });
  fyn.api = createApi();
  const findClaimButton = (): Promise<HTMLButtonElement> =>
    vi.waitFor(() => {
      const found = document.querySelector<HTMLButtonElement>('.claim:enabled');
      if (!found) throw new Error('There is no prize.');
      return found;
    });
  const { postMhClaimEvent } = fyn.api;
  let sendClaim = (): void => {};
  vi.spyOn(fyn.api, 'postMhClaimEvent').mockImplementation((...claim) => {
    sendClaim = () => postMhClaimEvent(...claim);
  });
  showMarathon();
  press(await findClaimButton());
  stage();
  showMarathon();
  await findClaimButton();
  sendClaim();
  await vi.waitFor(() => expect(document.querySelector('.claim')).toHaveProperty('disabled', true));
});
