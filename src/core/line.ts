import { safely } from '../platform/errors.ts';
import { settle } from '../platform/promises.ts';
import type { ApiError } from './http.ts';

/**
 * Offline and back: when to retry, and with what backoff. The line to the services may be down for some seconds, as in a
 * lift. All answers, and all requests that get none, tell here how it is. A look at what must be known gives itself as its
 * own failure callback. So it is made again as soon as the line is back, once, however many have asked for it:
 *
 *     function readPurchases(): void {
 *       fyn.api.listPurchases(show, orWhenBack(readPurchases));
 *     }
 */

/** In milliseconds: while nobody else asks anything, this page asks whether the line is back, ever less often. */
const FIRST = 500;
const LONGEST = 4000;
/** What a service cannot answer, though the line is up, is not asked for more often, and ever less often. */
const REST = 3000;
const LONGEST_REST = 30_000;
/** So long a screen waits for the line. */
const PATIENCE = 8000;
/** The least status of who has not been heard, or not been served. */
const TROUBLE = 500;

type Look = () => void;
const looks = new Set<Look>();
const missing = new WeakSet<WeakKey>();
let downSince: number | undefined;
let pause = FIRST;
let latest = -REST;
let rest = REST;
let timer: ReturnType<typeof setTimeout> | undefined;

/** The failure callback of a look. What a service refuses, it would refuse again. */
export const orWhenBack =
  (look: Look) =>
  (failure: number | ApiError): void => {
    const status = typeof failure === 'number' ? failure : (failure.status ?? 0);
    if (status >= TROUBLE) whenBack(look);
  };

/** Looks at once or, while the line is down, as soon as it is back. */
export function whenUp(look: Look): void {
  if (downSince === undefined) look();
  else whenBack(look);
}

/** Looks once the line is back. Where it is up, the service may need a moment. */
export function whenBack(look: Look): void {
  // The last trouble is over.
  if (performance.now() - latest > 2 * rest) rest = REST;
  looks.add(look);
  wait();
  follow();
}

/** The same listener is added once. */
function follow(): void {
  addEventListener('online', next);
  document.addEventListener('visibilitychange', lookAtPage);
}

/** While nobody saw the page, nobody has waited. A phone that wakes up takes some seconds to find its network. */
function lookAtPage(): void {
  if (downSince !== undefined) downSince = performance.now();
  pause = FIRST;
  next();
}

/** Whether the line may be to blame. */
export const isDown = (): boolean => downSince !== undefined;

/**
 * For what a screen has not got. Tells that the line was down and is back: then it is worth another try. It does not wait
 * where the line is up, and never longer than some seconds.
 */
export async function backSoon(): Promise<boolean> {
  if (downSince === undefined && (await isUp())) return false;
  const left = (downSince ?? 0) + PATIENCE - performance.now();
  return new Promise((done) => {
    setTimeout(done, left, false);
    whenBack(() => done(true));
  });
}

/** Tries once more what got no answer because the line was down, and else gives up. */
export function tryAgainSoon(again: () => void, giveUp: () => void): void {
  settle(backSoon(), (isBack) => (isBack ? again() : giveUp()), giveUp);
}

/** From now on, pictures of the page that do not come are asked for again. */
export function followPictures(): void {
  const lost = ({ target }: Event): void => {
    if (!(target instanceof HTMLImageElement)) return;
    const { src } = target;
    pictureLost(target, () => {
      if (target.isConnected && target.src === src && !target.naturalWidth) target.src = src;
    });
  };
  document.addEventListener('error', lost, true);
}

/** Nobody says why a picture has not come. While the line is up, it is asked for once more, and then counts as missing. */
export function pictureLost(picture: WeakKey, look: Look): void {
  if (downSince === undefined && missing.has(picture)) return;
  missing.add(picture);
  whenBack(look);
}

/** Asks whether the line is up. */
async function isUp(): Promise<boolean> {
  await fetch(location.pathname, { method: 'HEAD', cache: 'no-store' }).then(() => heard(), unheard);
  return downSince === undefined;
}

/** A service has answered, whatever it has said. What was asked before the line went down may have been on its way then. */
export function heard(asked = performance.now()): void {
  if (downSince === undefined || asked < downSince) return;
  downSince = undefined;
  pause = FIRST;
  stopWaiting();
  // One request may be lost again and again while all others are answered.
  const left = latest + REST - performance.now();
  if (left > 0) wait(left);
  else lookAgain();
}

/** A request has come back without an answer. From now on, this page asks until there is one. */
export function unheard(): void {
  if (downSince !== undefined) return;
  downSince = performance.now();
  // The rest that a service in trouble needs is too long for a line.
  stopWaiting();
  wait();
  follow();
}

/** The next player has nothing to look for. */
export function forgetLooks(): void {
  looks.clear();
  latest = -REST;
  rest = REST;
  stopWaiting();
}

function wait(span = downSince === undefined ? rest : pause): void {
  timer ??= setTimeout(next, span);
}

function stopWaiting(): void {
  clearTimeout(timer);
  timer = undefined;
}

function next(): void {
  stopWaiting();
  // Nobody sees it: there is time until they do.
  if (document.hidden) return;
  if (downSince === undefined) return looks.size ? lookAgain() : undefined;
  pause = Math.min(2 * pause, LONGEST);
  wait();
  void isUp();
}

function lookAgain(): void {
  latest = performance.now();
  rest = Math.min(2 * rest, LONGEST_REST);
  const due = [...looks];
  looks.clear();
  for (const look of due) safely(look);
}
