import { expect, test } from 'vitest';
import { http } from '../../../vod/http.ts';
import { ask, newWorld } from '../../../vod/testing.ts';
import { apiHooks, createApi } from '../../api/fynAPI.ts';
import { CONFIG } from '../../config.ts';
import { showCall } from './sysInfo.ts';

test('with the debug setting, each request and its result are shown', async () => {
  await newWorld('calls');
  http.apiKey = 'fern';
  apiHooks.trace = showCall;
  const api = createApi();
  const call = (): Promise<void> =>
    new Promise((done) =>
      api.getOnlineNow(
        () => done(),
        () => done(),
      ),
    );
  await call();
  expect(document.querySelector('.sysInfo')).toBeNull();

  CONFIG.debug = 1;
  await call();
  await ask('POST', '/local/fail', { path: 'onlinenow', status: 500, body: {} });
  await call();
  const lines = (): string[] =>
    [...document.querySelectorAll('.sysInfo > *')].map((line) => line.textContent);
  const address = '/fynapi/1/onlinenow\\?lang=en';
  expect(lines()).toEqual([
    expect.stringMatching(`^\\(\\d+-\\d+\\) ${address} \\[\\d+ms\\] 200 $`),
    expect.stringMatching(`^\\(\\d+-\\d+\\) ${address} \\[.+\\] 500 object$`),
  ]);
});
