/*
 * Sends notices to a farm page backed by a simulated server and counts the requests and screen
 * changes they cause. The first test signs the player in and shows the farm; the second continues
 * with that player, farm and API object, so the order matters.
 */
import { expect, test, vi } from 'vitest';
import { listen } from '../../../platform/events.ts';
import type { SystemNotice } from '../../../vod/records.ts';
import { ask, newWorld } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { stage } from '../../../widgets/testing.ts';
import { createApi } from '../../api/fynAPI.ts';
import { showFarm } from '../../farm/farmView.ts';
import { fyn } from '../../fyn.ts';
import '../../texts.ts';
import { receiveNotice } from './notices.ts';

test('a farm loads over a slow connection even while friends are working on it', async () => {
  await newWorld('notices');
  stage();
  fyn.api = createApi();
  new User().initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  const { userId } = theUser;
  const read = vi.spyOn(fyn.api, 'getSelfFarm');
  const looked = vi.spyOn(fyn.api, 'getPlot');
  // Delays the farm's response, so that the notice below arrives before the farm is drawn.
  await ask('POST', '/local/fail', { path: '/fynapi/user', status: 200, late: 700 });
  showFarm(userId);
  const system = { fynUpdate: 'plot', data: { userId, crd: '0_1', action: 'water' } };
  receiveNotice({ msgId: '1', created: '', system });
  await vi.waitFor(() => expect(document.querySelector('#s_0_1')).not.toBeNull());
  // A plot refreshed too early would have restarted this request; a single call shows that the
  // notice waited.
  expect(read).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(looked.mock.calls[0]?.slice(0, 2)).toEqual([userId, '0_1']));
});

test('hundreds of notices at once cause one update of each plot and of the money, but no reward is lost', async () => {
  const { userId } = theUser;
  // The spy may still hold calls from the first test, which would spoil the list of plots.
  const looked = vi.spyOn(fyn.api, 'getPlot').mockClear();
  const amounts: unknown[] = [];
  const stop = listen(window, 'fyn.money', ({ bb }) => amounts.push(bb));
  const receive = (fynUpdate: string, data: SystemNotice['data']): void =>
    receiveNotice({ msgId: '', created: '', system: { fynUpdate, data } });
  for (let i = 1; i <= 300; i++) {
    // The remainders run 1, 2, 0, which gives the order of the plots expected below: a later
    // notice replaces the work for its plot but keeps its place.
    receive('plot', { userId, crd: `0_${i % 3}`, action: i > 150 ? 'water' : 'expedites' });
    receive('bbs', { balance: i });
  }
  const plots = (): unknown[] =>
    looked.mock.calls.filter(([, , type]) => type === 'sector').map(([, crd]) => crd);
  await vi.waitFor(() => expect(plots()).toEqual(['0_1', '0_2', '0_0']));
  // Only the last of the 300 balances reaches the listeners.
  expect(amounts).toEqual([300]);
  stop();
  const cheers = [...document.querySelectorAll('.said')].map(({ textContent }) => textContent);
  // The first 150 notices ask for a cheer and the later ones do not. Cheers are queued apart from
  // plot updates, so one for each of the three plots survives.
  expect(cheers).toEqual(Array(3).fill('Om nom nom!'));
  // Coins are added up rather than replaced: 5 + 20 + 100 appear as 125 in one message.
  for (const quantity of [5, 20, 100]) receive('cropCoin', { quantity });
  await vi.waitFor(() => expect(document.querySelector('#smokey')?.textContent).toContain('125'));
});
