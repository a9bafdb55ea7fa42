/*
 * Drives the connection module with fake timers and a mocked `fetch`, while the tests report lost
 * requests and responses themselves, as the HTTP client does. The module keeps its outage, timer
 * and pending retries in variables that outlive a test, so each test must end with the connection
 * up and nothing pending.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  cancelRetries,
  reportNoResponse,
  reportResponse,
  retryOnFailure,
  retryPicture,
  runWhenOnline,
  waitForConnection,
} from './connection.ts';
import type { ApiError } from './http.ts';

/** Whether the page's own connection checks succeed, and how many it has sent. */
let isUp: boolean;
let asked: number;

beforeEach(() => {
  vi.useFakeTimers();
  // The page has been open for a while.
  vi.advanceTimersByTime(60_000);
  [isUp, asked] = [false, 0];
  vi.spyOn(window, 'fetch').mockImplementation(async () => {
    asked++;
    if (isUp) return new Response();
    throw new TypeError('Failed to fetch');
  });
});
afterEach(() => {
  // The order matters. Ending the outage may run retries or start a timer, which `cancelRetries`
  // then clears, and that timer is a fake one, so the real timers come back last.
  reportResponse();
  cancelRetries();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** A request that fails the given number of times. */
function looking(times: number, failure: number | ApiError = { status: 503, unreachable: true }) {
  // The current call is already counted in `mock.calls`, so with `times` 1 the first call fails
  // and the second succeeds.
  const look = vi.fn(() => {
    if (look.mock.calls.length <= times) retryOnFailure(look)(failure);
  });
  look();
  return look;
}

test('a lost request is repeated once when the connection is back, however often it was registered', async () => {
  reportNoResponse();
  const look = looking(1);
  runWhenOnline(look);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(look).toHaveBeenCalledOnce();
  // The checks come after 0.5, 1.5, 3.5 and 7.5 seconds and then every 4 seconds, which makes 17
  // in a minute.
  expect(asked).toBeLessThan(20);
  reportResponse();
  expect(look).toHaveBeenCalledTimes(2);
});

test('a response that was on its way when the connection failed does not count as its return', () => {
  reportNoResponse();
  const look = vi.fn();
  runWhenOnline(look);
  // This request began one millisecond before the failure. The next report uses the present time,
  // which equals the time of the failure on the stopped clock and therefore counts.
  reportResponse(performance.now() - 1);
  expect(look).not.toHaveBeenCalled();
  reportResponse();
  expect(look).toHaveBeenCalledOnce();
});

test('an idle page notices the return of the connection, within the time that it was down', async () => {
  reportNoResponse();
  const look = looking(1);
  // The checks at 0.5, 1.5 and 3.5 seconds fail. The next one, at 7.5 seconds, finds the
  // connection up and runs the retry.
  await vi.advanceTimersByTimeAsync(4000);
  isUp = true;
  await vi.advanceTimersByTimeAsync(4000);
  expect(look).toHaveBeenCalledTimes(2);
});

// Statuses below 500 are dropped after the first call. For 500 the pauses are 3, 6, 12 and 24
// seconds, so the calls come at 0, 3, 9, 21 and 45 seconds, and the next would follow at 75.
test.each<[string, number | ApiError, number]>([
  ['status 404', 404, 1],
  ['an error record with status 403', { status: 403 }, 1],
  ['status 304', 304, 1],
  ['status 500', 500, 5],
])('after %s, the request is repeated the expected number of times per minute', (_, failure, times) => {
  const look = looking(Number.POSITIVE_INFINITY, failure);
  vi.advanceTimersByTime(60_000);
  expect(look).toHaveBeenCalledTimes(times);
});

test('a long retry interval after server errors does not delay the retry after a lost connection', async () => {
  const look = looking(Number.POSITIVE_INFINITY, 500);
  vi.advanceTimersByTime(60_000);
  look.mockClear();
  // The next retry was due 15 seconds from now. The failure replaces that timer with a check after
  // half a second.
  reportNoResponse();
  isUp = true;
  await vi.advanceTimersByTimeAsync(1000);
  expect(look).toHaveBeenCalledOnce();
});

test('a request that keeps failing while all others succeed is not repeated endlessly', () => {
  const look = vi.fn(() => {
    reportNoResponse();
    retryOnFailure(look)(503);
  });
  look();
  // Every call of `look` reports a new outage, which the next response ends. Without the pause of
  // three seconds between retries, each of the 600 responses would repeat the request.
  for (let i = 0; i < 600; i++) {
    reportResponse();
    vi.advanceTimersByTime(100);
  }
  expect(look.mock.calls.length).toBeLessThan(25);
});

test('a screen waits some seconds for the connection, and does not wait again for the next request', async () => {
  reportNoResponse();
  const goOn = vi.fn();
  void waitForConnection().then(goOn);
  await vi.advanceTimersByTimeAsync(7000);
  expect(goOn).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2000);
  expect(goOn).toHaveBeenCalledOnce();
  // The eight seconds count from the failure, not from this call. Nine have gone by, so the
  // timeout is over at once.
  void waitForConnection().then(goOn);
  await vi.advanceTimersByTimeAsync(1);
  expect(goOn.mock.calls).toEqual([[false], [false]]);
});

const pass = (ms: number): Promise<unknown> => vi.advanceTimersByTimeAsync(ms);
const see = (hidden: boolean): void => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  // The module restarts its waiting time in the listener for this event, so a changed `hidden`
  // alone is not enough.
  document.dispatchEvent(new Event('visibilitychange'));
};

test.each<[string, () => unknown]>([
  ['a stable connection', () => {}],
  [
    'an earlier short failure without any request since',
    async () => {
      // The check after half a second ends this outage, so the later failure gets its own full
      // eight seconds.
      reportNoResponse();
      isUp = true;
      await pass(2000);
      isUp = false;
    },
  ],
  [
    'a night in standby',
    async () => {
      see(false);
      reportNoResponse();
      see(true);
      const before = asked;
      await pass(10 * 3_600_000);
      expect(asked).toBe(before);
      // The return sets the start of the outage to now. Otherwise it would be ten hours old, and
      // the wait below would end at once.
      see(false);
    },
  ],
])('a connection failure of three seconds is bridged after %s', async (_, happen) => {
  await happen();
  reportNoResponse();
  const goOn = vi.fn();
  void waitForConnection().then(goOn);
  await pass(3000);
  expect(goOn).not.toHaveBeenCalled();
  isUp = true;
  // After the standby, the checks run at 0, 1, 3 and 7 seconds. The last one succeeds, one second
  // before the wait would give up.
  await pass(4000);
  expect(goOn.mock.calls).toEqual([[true]]);
});

test('a missing picture is requested twice, and a lost one again when the connection is back', async () => {
  const picture = {};
  const look = vi.fn(() => retryPicture(picture, look));
  look();
  vi.advanceTimersByTime(60_000);
  expect(look).toHaveBeenCalledTimes(2);
  reportNoResponse();
  // The picture already counts as missing, but that is ignored during an outage, so it is
  // registered for one more attempt.
  retryPicture(picture, look);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(look).toHaveBeenCalledTimes(2);
  reportResponse();
  expect(look).toHaveBeenCalledTimes(3);
});
