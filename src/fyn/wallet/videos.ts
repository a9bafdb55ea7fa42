import { now } from '../../core/clock.ts';
import { Core } from '../../core/core.ts';
import { MINUTE } from '../../core/dates.ts';
import { toPromise } from '../../core/flow.ts';
import { GC } from '../../core/gc.ts';
import { error as errorText, string, type TextKey } from '../../core/strings.ts';
import { remove } from '../../platform/dom.ts';
import { type VideoStatus, videoAds } from '../../platform/outside/ads.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../platform/outside/callExternal.ts';
import { nativeCall } from '../../platform/outside/native.ts';
import { settings } from '../../platform/settings.ts';
import { localStorage } from '../../vod/storage.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busy } from '../../widgets/busy.ts';
import type { Milliseconds } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import type { WalletView } from './walletView.ts';
import './texts.ts';

/** Video ads. Players who watch one to the end get crop coins, which the ad provider triggers. */

const NEXT = 'nextVideoAdTime';
const AFTER_VIDEO = 3 * MINUTE;
const AFTER_FAILURE = 5 * MINUTE;
const VERBOSE = 5;

interface Reaction {
  message?: TextKey;
  /** How long no further video is offered. */
  pause?: Milliseconds;
}

const unavailable: Reaction = { message: 'bodyVideoTemporarilyUnavailable', pause: AFTER_FAILURE };
const REACTIONS: Partial<Record<VideoStatus, Reaction>> = {
  'ads-unavailable': unavailable,
  'network-error': unavailable,
  'ad-blocker': { message: 'bodyTurnOffAdBlocker' },
  'cors-error': { message: 'bodyErrorClearCookiesAndCache' },
  'ad-interrupted': { message: 'bodyAdVideoInterrupted' },
  'ad-watched': { pause: AFTER_VIDEO },
};

/** Returns when the next video may start, or undefined if one may start now. */
export function nextVideoTime(): Milliseconds | undefined {
  const until = Number(localStorage.getItem(NEXT));
  return until > now() && until <= now() + AFTER_FAILURE ? until : undefined;
}

const showVideoUnavailable = (): void => smokeySimple(string('bodyVideoTemporarilyUnavailable'));

/** Shows a video on the web. Loads the provider's script first if it is still missing. */
function showRewardedVideo(): void {
  const { videoAdsUrl } = settings;
  if (GC.native.ready) return;
  if (nextVideoTime()) return showVideoUnavailable();
  if (videoAds() || !videoAdsUrl) return playVideo();
  callExternal(
    (answered) => Core.include(videoAdsUrl, answered(playVideo), answered(showVideoUnavailable)),
    showVideoUnavailable,
  );
}

/** Closes the wallet and plays a video. */
function playVideo(): void {
  const play = videoAds();
  if (!play) return showVideoUnavailable();
  const view = document.getElementById('walletView');
  if (view) remove(view);
  play({
    zoneId: settings.videoZoneId,
    gameId: settings.videoGameId,
    developerId: settings.videoDeveloperId,
    custom1: theUser.userId,
    custom2: 0,
    verbosity: CONFIG.beta ? VERBOSE : undefined,
    status: handleVideoStatus,
  });
}

function handleVideoStatus(status: VideoStatus): void {
  const { message, pause } = (Object.hasOwn(REACTIONS, status) && REACTIONS[status]) || {};
  if (pause) localStorage.setItem(NEXT, now() + pause);
  if (message) smokeySimple(string(message));
}

/** Plays a video if the player has any left today. */
export function offerVideo(): void {
  fyn.api.getRemainingApplixirAds(
    theUser.userId,
    ({ remaining }) => (remaining > 0 ? showRewardedVideo() : smokeySimple(string('msgUnityAdsDailyLimit'))),
    () => {},
  );
}

/** Returns how many videos the player can still watch today, or undefined if no videos are available. */
export async function videosLeft(): Promise<number | undefined> {
  const { api } = fyn;
  const ask = GC.native.ready
    ? videoPlugin() && api.getRemainingUnityAds
    : videoAds() && api.getRemainingApplixirAds;
  if (!ask) return undefined;
  const left = await toPromise<{ remaining: number }>((...callbacks) => ask(theUser.userId, ...callbacks));
  return left?.remaining;
}

/** The phone app's plug-in for videos. Only Android has it. */
const videoPlugin = (): typeof GC.UnityAds => (GC.android ? GC.UnityAds : undefined);

/** Plays a video, either in the phone app or on the web. */
export function watchVideo(view: WalletView): void {
  if (!GC.native.ready) return showRewardedVideo();
  const answered = busy(view);
  const done = answered(() => {});
  const failed = answered(() => void Alert.start(string('titleVideo'), errorText('Video', 404)));
  const call = nativeCall();
  if (!call) return failed();
  const video = ['showVideo', theUser.get().zelvId];
  callExternal(
    (answered) => call(answered(done), answered(failed), 'Vod', 'ss', video),
    failed,
    PLAYER_TIMEOUT,
  );
}
