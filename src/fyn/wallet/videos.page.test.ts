import { afterEach, expect, test, vi } from 'vitest';
import { settings } from '../../platform/settings.ts';
import { fyn } from '../fyn.ts';
import { offerVideo } from './videos.ts';

const { videoAdsUrl } = settings;
afterEach(() => {
  settings.videoAdsUrl = videoAdsUrl;
  window.playVideoAd = undefined;
});

test('a requested video plays even if the provider’s script loads after the game', async () => {
  vi.spyOn(fyn.api, 'getRemainingApplixirAds').mockImplementation((_, found) => found({ remaining: 1 }));
  const script = 'window.playVideoAd = ({ zoneId }) => { window.played = [zoneId]; }';
  settings.videoAdsUrl = `data:text/javascript,${encodeURIComponent(script)}`;
  offerVideo();
  await vi.waitFor(() => expect(Reflect.get(window, 'played')).toEqual([settings.videoZoneId]));
});
