import { theCrons } from '../../core/cron.ts';
import { GC } from '../../core/gc.ts';
import { path } from '../../core/path.ts';
import { serverText, string } from '../../core/strings.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../platform/outside/callExternal.ts';
import { theFriends } from '../../vod/caches/people.ts';
import { number, record, text } from '../../vod/shapes.ts';
import { Tuber } from '../../vod/tuber.ts';
import { offline } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { ask } from '../ui/dialogs/ask.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { setStaticVar } from '../ui/screen/deviceSettings.ts';

/** Connects the game with the phone app around it: events, referrers, and pause and resume. */

const VIDEO_PAUSE = 180_000;
const LONG_PAUSE = 3_600_000;
const ignore = (): void => {};

interface VideoEvent {
  status?: number;
  action?: string;
  error?: string;
}
const readVideoEvent = record<VideoEvent>({}, { status: number, action: text, error: text });

const EVENT_HANDLERS: Record<string, (value: unknown) => void> = {
  amazonPushRegister: () => {
    // If nobody is signed in, the registration follows after the sign-in.
    const isPlaying = theUser.userId && fyn.user.userId === theUser.userId;
    if (isPlaying && GC.amazon && GC.amazonPushRegId)
      fyn.api.setAmazonPushRegId(GC.amazonPushRegId, ignore, ignore);
  },
  referrer: () => {
    if (GC.Referrer) redeem(GC.Referrer);
  },
  event: (value) => {
    const { userId } = theUser;
    if (userId) User.instance.post(path`/1/debug/${userId}`, value, ignore, ignore);
  },
  unityAds: (value) => {
    const { status, action, error = '' } = readVideoEvent(value) ?? {};
    if (!GC.UnityAds || !status) return;
    if (status !== 200) return void smokeySimple(serverText(error));
    if (action !== 'initialized') return;
    const failed = (): void => smokeySimple(string('bodyUnityAdsFailed'));
    callExternal(
      (answered) => GC.UnityAds?.showAds(theUser.userId, answered(ignore), answered(failed)),
      ignore,
      PLAYER_TIMEOUT,
    );
  },
};

export function registerCallbacks(): void {
  window.addEventListener('gc.vod', ({ detail: { key, value } }) => {
    if (Object.hasOwn(EVENT_HANDLERS, key)) EVENT_HANDLERS[key]?.(value);
  });
}

/** Stores the campaign that has brought the player, or redeems a friend's invitation. */
export function redeem(referrer: string, callback: () => void = ignore): void {
  const last = (kind: RegExp): string | undefined =>
    referrer
      .split('&')
      .filter((part) => kind.test(part))
      .at(-1)
      ?.replace(kind, '');
  const token = last(/^token=/);
  const campaign = last(/^(utm_campaign|c)=/);
  if (!token && campaign) {
    GC.native.referrer = campaign;
    setStaticVar('referrer', campaign);
    GC.Settings?.del('referrer');
    return;
  }
  const me = User.instance;
  if (!token || !me.loggedIn()) return;
  const done = (): void => {
    GC.Settings?.del('referrer');
    // Fetches the friends again, as the sender of the invitation is now one of them.
    theFriends.del(me.userId);
    callback();
  };
  me.get(path`/sa/api/ClodDale/redeem/${token}`, done, done);
}

/**
 * Stops messages and timers while the app is in the background. If there are rewarded videos, waits a few minutes, as a
 * video also pauses the game.
 */
export function followPauses(): void {
  let pausedAt = Date.now();
  let question: HTMLElement | undefined;
  if (GC.reload) document.removeEventListener('resume', GC.reload);
  document.addEventListener('pause', () => {
    pausedAt = Date.now();
    theCrons.once('pause', pauseGame, CONFIG.video ? VIDEO_PAUSE : 1);
  });
  document.addEventListener('resume', () => {
    if (theCrons.stop('pause')) return;
    if (Date.now() - pausedAt <= LONG_PAUSE) return resumeGame();
    if (question?.isConnected) return;
    question = ask({ text: string('msgReload') }, () => location.reload(), resumeGame);
  });
}

let wasConnected = false;

function pauseGame(): void {
  // Keeps its value if the player leaves again while the question is still open: the messages are already stopped then.
  wasConnected ||= Tuber._started;
  Tuber.stop();
  offline(User.instance);
  theCrons.pauseAll();
}

function resumeGame(): void {
  if (wasConnected) Tuber.start();
  wasConnected = false;
  theCrons.resumeAll();
}
