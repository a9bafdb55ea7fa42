import { now } from '../../core/clock.ts';
import { Core } from '../../core/core.ts';
import { MINUTE } from '../../core/dates.ts';
import { read } from '../../core/flow.ts';
import { GC } from '../../core/gc.ts';
import { error as errorText, string, type TextKey } from '../../core/strings.ts';
import { remove } from '../../platform/dom.ts';
import { type VideoStatus, videoAds } from '../../platform/outside/ads.ts';
import { askOutside, PLAYERS_TIME } from '../../platform/outside/ask.ts';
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

/** Videos of advertisers. Who watches one to its end gets crop coins, which the provider sees to. */

const NEXT = 'nextVideoAdTime';
const AFTER_VIDEO = 3 * MINUTE;
const AFTER_FAILURE = 5 * MINUTE;
const VERBOSE = 5;

interface Reaction {
  says?: TextKey;
  rests?: Milliseconds;
}

const none: Reaction = { says: 'bodyVideoTemporarilyUnavailable', rests: AFTER_FAILURE };
const REACTIONS: Partial<Record<VideoStatus, Reaction>> = {
  'ads-unavailable': none,
  'network-error': none,
  'ad-blocker': { says: 'bodyTurnOffAdBlocker' },
  'cors-error': { says: 'bodyErrorClearCookiesAndCache' },
  'ad-interrupted': { says: 'bodyAdVideoInterrupted' },
  'ad-watched': { rests: AFTER_VIDEO },
};

/** When the next video may start; nothing when it may now. */
export function videosRestUntil(): Milliseconds | undefined {
  const until = Number(localStorage.getItem(NEXT));
  return until > now() && until <= now() + AFTER_FAILURE ? until : undefined;
}

const tellNone = (): void => smokeySimple(string('bodyVideoTemporarilyUnavailable'));

/** Shows a video on the web. Who has come for it is here before the provider's script. */
function showRewardedVideo(): void {
  const { videoAdsUrl } = settings;
  if (GC.native.ready) return;
  if (videosRestUntil()) return tellNone();
  if (videoAds() || !videoAdsUrl) return playVideo();
  askOutside((answered) => Core.include(videoAdsUrl, answered(playVideo), answered(tellNone)), tellNone);
}

/** Plays it in place of the wallet. */
function playVideo(): void {
  const play = videoAds();
  if (!play) return tellNone();
  const wallet = document.getElementById('walletView');
  if (wallet) remove(wallet);
  play({
    zoneId: settings.videoZoneId,
    gameId: settings.videoGameId,
    developerId: settings.videoDeveloperId,
    custom1: theUser.userId,
    custom2: 0,
    verbosity: CONFIG.beta ? VERBOSE : undefined,
    status: react,
  });
}

function react(status: VideoStatus): void {
  const { says, rests } = (Object.hasOwn(REACTIONS, status) && REACTIONS[status]) || {};
  if (rests) localStorage.setItem(NEXT, now() + rests);
  if (says) smokeySimple(string(says));
}

/** Plays a video if the player has any left today. */
export function offerVideo(): void {
  fyn.api.getRemainingApplixirAds(
    theUser.userId,
    ({ remaining }) => (remaining > 0 ? showRewardedVideo() : smokeySimple(string('msgUnityAdsDailyLimit'))),
    () => {},
  );
}

/** How many videos the player can still watch today; nothing where nobody shows any. */
export async function videosLeft(): Promise<number | undefined> {
  const { api } = fyn;
  const ask = GC.native.ready
    ? inApp() && api.getRemainingUnityAds
    : videoAds() && api.getRemainingApplixirAds;
  if (!ask) return undefined;
  const left = await read<{ remaining: number }>((...heard) => ask(theUser.userId, ...heard));
  return left?.remaining;
}

/** The phone app's plug-in for videos, which only Android has. */
const inApp = (): typeof GC.UnityAds => (GC.android ? GC.UnityAds : undefined);

/** Plays a video by whatever the player's device has for it. */
export function watchVideo(wallet: WalletView): void {
  if (!GC.native.ready) return showRewardedVideo();
  const answered = busy(wallet);
  const done = answered(() => {});
  const failed = answered(() => void Alert.start(string('titleVideo'), errorText('Video', 404)));
  const call = nativeCall();
  if (!call) return failed();
  const video = ['showVideo', theUser.get().zelvId];
  askOutside((heard) => call(heard(done), heard(failed), 'Vod', 'ss', video), failed, PLAYERS_TIME);
}
