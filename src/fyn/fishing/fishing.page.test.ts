/*
 * Drives the pond through its DOM: each test starts on a fresh stage whose button reads Fish (3)
 * and checks what the player would see. Two tests wrap an API method around the real one, so that
 * the request still runs while the test decides when, or whether, the screen gets the answer. The
 * third changes the rules and the money instead.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ask, newWorld } from '../../vod/testing.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { press } from '../../widgets/pressable.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { theFishingRules } from '../models/fishing.ts';
import { theWallet } from '../models/wallet.ts';
import { showFish } from './fishView.ts';
import '../texts.ts';

async function tap(selector: string): Promise<void> {
  const button = await vi.waitUntil(() => document.querySelector<HTMLElement>(selector));
  press(button);
}

const says = (text: string): Promise<void> =>
  vi.waitFor(() => expect(document.querySelector('#buttonFish')?.textContent).toBe(text));

beforeEach(async () => {
  await newWorld('fishing');
  stage();
  CONFIG.fish = 1;
  fyn.api = createApi();
  const me = new User();
  me.initUser(await new Promise((done, fail) => theUser.me('moss', done, fail)));
  showFish();
  await says('Fish (3)');
});

test('leaving during a cast and returning before the response shows one cast less', async () => {
  await tap('#buttonFish');
  await tap('#itemPicker .storeButton');
  await vi.waitFor(() => expect(document.querySelector('.float')).not.toBeNull());
  // Taken before the spy is set, because the wrapper would otherwise call itself.
  const { castLine } = fyn.api;
  const answered = vi.fn();
  // The answer goes to a mock, so the screen that is left never hears of the cast, and the 2 shown
  // later cannot come from its callback.
  vi.spyOn(fyn.api, 'castLine').mockImplementation((userId, cast, _, fail) =>
    castLine(userId, cast, answered, fail),
  );
  await tap('#pond');
  await vi.waitFor(() => expect(answered).toHaveBeenCalledOnce());
  stage();
  showFish();
  await says('Fish (2)');
});

test('a second tap on the button does not open the bait picker again once the line is out', async () => {
  const { getInventory } = fyn.api;
  // Both taps come before any answer, so two requests are pending. The second is released only
  // when the float is out.
  const answers: (() => void)[] = [];
  vi.spyOn(fyn.api, 'getInventory').mockImplementation((userId, success, fail) =>
    getInventory(userId, (barn) => answers.push(() => success(barn)), fail),
  );
  await tap('#buttonFish');
  await tap('#buttonFish');
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[0]?.();
  await tap('#itemPicker .storeButton');
  await vi.waitFor(() => expect(document.querySelector('.float')).not.toBeNull());
  answers[1]?.();
  expect(document.querySelector('#itemPicker')).toBeNull();
});

test('the button shows the currency that a paid cast takes, even if the money changes later', async () => {
  const currency = (): string | null | undefined =>
    document.querySelector('#buttonFish .icon')?.getAttribute('alt');
  await ask('POST', '/local/fail', {
    path: 'fishconfigs',
    status: 200,
    body: { dailyMax: 0, payMax: 5, fishCost: 1 },
  });
  theWallet.update({ cropCoins: 1 });
  // Has the rules read again, so that those set above replace the ones kept from the setup.
  theFishingRules.expireAll();
  stage();
  showFish();
  await vi.waitFor(() => expect(currency()).toBe('Crop coins'));
  theWallet.update({ cropCoins: 0 });
  expect(currency()).toBe('Credits');
});
