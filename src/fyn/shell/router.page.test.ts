import { afterEach, expect, test, vi } from 'vitest';
import { pause } from '../../widgets/testing.ts';
import { match, Router } from './router.ts';

const router = new Router();
afterEach(() => {
  router.stop();
  history.replaceState(null, '', '#');
});

test.each([
  ['#/user/:userId', '#/user/123', { userId: '123' }],
  ['#/user/:userId', '#/user/123/0_3', undefined],
  ['#/user/:userId/:crd', '#/user/123/0_3', { userId: '123', crd: '0_3' }],
  ['#/auctions/:key/:val', '#/auctions/text/red%20hen', { key: 'text', val: 'red%20hen' }],
  ['#/', '#/', {}],
  ['#/', '#/store', undefined],
])('the pattern %s matches %s with the parameters %o', (pattern, hash, parameters) => {
  expect(match(pattern, hash)).toEqual(parameters);
});

test('an address opens its screen once, and an unknown address opens the root only if there is no screen yet', async () => {
  const home = vi.fn();
  const user = vi.fn();
  router.map('#/', home).map('#/user/:userId', user);
  for (const hash of ['#/login', '#']) {
    router.stop();
    history.replaceState(null, '', hash);
    router.start('#/');
    expect(location.hash).toBe('#/');
    expect(home).toHaveBeenCalledOnce();
    home.mockClear();
  }
  for (const hash of ['#/user/7', '#/nowhere', '#/user/7', '#/']) {
    location.hash = hash;
    await pause(10);
  }
  router.start('#/');
  await pause(10);
  expect(user.mock.calls).toEqual([[{ userId: '7' }], [{ userId: '7' }]]);
  expect(home).toHaveBeenCalledOnce();
});
