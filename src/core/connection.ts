import { safely } from '../platform/errors.ts';
import { settle } from '../platform/promises.ts';
import type { ApiError } from './http.ts';

/**
 * Tracks whether the connection to the server is up, and retries failed requests with a backoff. The connection may
 * fail for some seconds, as in a lift. The HTTP client reports every response and every request without one. A function
 * that loads required data passes itself as its own failure callback. It then runs again as soon as the connection is
 * back, and only once, however often it was registered:
 *
 *     function readPurchases(): void {
 *       fyn.api.listPurchases(show, retryOnFailure(readPurchases));
 *     }
 */

/** Milliseconds until the page first checks whether the connection is back. The interval doubles up to the maximum. */
const FIRST_CHECK_DELAY = 500;
const MAX_CHECK_DELAY = 4000;
/**
 * Milliseconds until a request is repeated that failed although the connection is up. The interval doubles up to the
 * maximum.
 */
const FIRST_RETRY_DELAY = 3000;
const MAX_RETRY_DELAY = 30_000;
/** Milliseconds that a screen waits for the connection. */
const CONNECTION_TIMEOUT = 8000;
/** The lowest HTTP status which means that the server has failed or not responded. */
const SERVER_ERROR = 500;

type RetryCallback = () => void;
const pendingRetries = new Set<RetryCallback>();
const missing = new WeakSet<WeakKey>();
let downSince: number | undefined;
let checkDelay = FIRST_CHECK_DELAY;
let lastRetryTime = -FIRST_RETRY_DELAY;
let retryDelay = FIRST_RETRY_DELAY;
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Returns a failure callback that runs the function again once the connection is back. A request that the server has
 * refused is not repeated: it would be refused again.
 */
export const retryOnFailure =
  (retry: RetryCallback) =>
  (failure: number | ApiError): void => {
    const status = typeof failure === 'number' ? failure : (failure.status ?? 0);
    if (status >= SERVER_ERROR) retryWhenOnline(retry);
  };

/** Runs the function now or, while the connection is down, as soon as it is back. */
export function runWhenOnline(callback: RetryCallback): void {
  if (downSince === undefined) callback();
  else retryWhenOnline(callback);
}

/**
 * Runs the function once the connection is back. If the connection is up, waits a moment, since the server may be
 * overloaded.
 */
export function retryWhenOnline(retry: RetryCallback): void {
  // The last failures are long over: start with the short interval again.
  if (performance.now() - lastRetryTime > 2 * retryDelay) retryDelay = FIRST_RETRY_DELAY;
  pendingRetries.add(retry);
  startTimer();
  listenForReturn();
}

/** Adding the same listeners again has no effect. */
function listenForReturn(): void {
  addEventListener('online', checkOrRetry);
  document.addEventListener('visibilitychange', onVisibilityChange);
}

/**
 * Restarts the waiting time when the player returns to the page. A phone that wakes up takes some seconds to find its
 * network.
 */
function onVisibilityChange(): void {
  if (downSince !== undefined) downSince = performance.now();
  checkDelay = FIRST_CHECK_DELAY;
  checkOrRetry();
}

/** Whether the connection seems to be down: a request got no response, and none has arrived since. */
export const isConnectionDown = (): boolean => downSince !== undefined;

/**
 * Waits some seconds for the connection. Resolves to true if the connection was down and is back, so that a retry makes
 * sense. Resolves to false if it is up already, or if it does not return in time.
 */
export async function waitForConnection(): Promise<boolean> {
  if (downSince === undefined && (await checkConnection())) return false;
  const left = (downSince ?? 0) + CONNECTION_TIMEOUT - performance.now();
  return new Promise((done) => {
    setTimeout(done, left, false);
    retryWhenOnline(() => done(true));
  });
}

/** Runs `retry` if the connection was down and is back within seconds, and `giveUp` in all other cases. */
export function retryAfterOutage(retry: () => void, giveUp: () => void): void {
  settle(waitForConnection(), (isBack) => (isBack ? retry() : giveUp()), giveUp);
}

/** From now on, requests pictures of the page again if they fail to load. */
export function retryLostPictures(): void {
  const lost = ({ target }: Event): void => {
    if (!(target instanceof HTMLImageElement)) return;
    const { src } = target;
    retryPicture(target, () => {
      if (target.isConnected && target.src === src && !target.naturalWidth) target.src = src;
    });
  };
  document.addEventListener('error', lost, true);
}

/**
 * Handles a picture that failed to load. Browsers do not report the cause. While the connection is up, the picture is
 * requested once more; after that it counts as missing.
 */
export function retryPicture(picture: WeakKey, retry: RetryCallback): void {
  if (downSince === undefined && missing.has(picture)) return;
  missing.add(picture);
  retryWhenOnline(retry);
}

/** Sends a request to check the connection. */
async function checkConnection(): Promise<boolean> {
  await fetch(location.pathname, { method: 'HEAD', cache: 'no-store' }).then(
    () => reportResponse(),
    reportNoResponse,
  );
  return downSince === undefined;
}

/**
 * Reports that a response has arrived, whatever its content. Responses to requests from before the connection failed
 * are ignored: they may have been on their way already.
 */
export function reportResponse(requestTime = performance.now()): void {
  if (downSince === undefined || requestTime < downSince) return;
  downSince = undefined;
  checkDelay = FIRST_CHECK_DELAY;
  stopTimer();
  // One request may fail again and again while all others succeed, so it is not repeated at once.
  const left = lastRetryTime + FIRST_RETRY_DELAY - performance.now();
  if (left > 0) startTimer(left);
  else runPendingRetries();
}

/** Reports that a request got no response. From now on, the page checks the connection until it is back. */
export function reportNoResponse(): void {
  if (downSince !== undefined) return;
  downSince = performance.now();
  // The retry interval for an overloaded server is too long for a lost connection.
  stopTimer();
  startTimer();
  listenForReturn();
}

/** Cancels all pending retries. They belong to the previous player. */
export function cancelRetries(): void {
  pendingRetries.clear();
  lastRetryTime = -FIRST_RETRY_DELAY;
  retryDelay = FIRST_RETRY_DELAY;
  stopTimer();
}

function startTimer(delay = downSince === undefined ? retryDelay : checkDelay): void {
  timer ??= setTimeout(checkOrRetry, delay);
}

function stopTimer(): void {
  clearTimeout(timer);
  timer = undefined;
}

function checkOrRetry(): void {
  stopTimer();
  // The check runs when the player returns to the page.
  if (document.hidden) return;
  if (downSince === undefined) return pendingRetries.size ? runPendingRetries() : undefined;
  checkDelay = Math.min(2 * checkDelay, MAX_CHECK_DELAY);
  startTimer();
  void checkConnection();
}

function runPendingRetries(): void {
  lastRetryTime = performance.now();
  retryDelay = Math.min(2 * retryDelay, MAX_RETRY_DELAY);
  const due = [...pendingRetries];
  pendingRetries.clear();
  for (const retry of due) safely(retry);
}
