/*
 * Themes a loading screen with a theme whose logo loads and whose background does not, to check
 * that each picture is replaced independently of the other.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { files } from '../../platform/address.ts';
import { imageAt } from '../../platform/images.ts';
import { picture, stage } from '../../widgets/testing.ts';
import { CONFIG } from '../config.ts';
import { themeLoadingScreen } from './loadingScreen.ts';

afterEach(() => {
  // CONFIG is shared module state, so a theme left here would carry over into a later test.
  CONFIG.theme = undefined;
  vi.restoreAllMocks();
});

test('the loading screen uses the pictures that a theme has, and keeps the default for the others', async () => {
  const { src } = await picture(4, 2);
  // Paths containing "logo" get a real picture; the rest get data that cannot be decoded as an
  // image, which stands for a missing file.
  const asked = vi
    .spyOn(files, 'staticUrl')
    .mockImplementation((path) => (path.includes('logo') ? src : 'data:image/png,none'));
  const screen = stage();
  screen.id = 'loading';
  screen.style.backgroundImage = 'url("/plain.png")';
  const logo = imageAt('/plain.png', 'logo');
  screen.append(logo);
  CONFIG.theme = 'winter';
  themeLoadingScreen();
  await vi.waitFor(() => expect(logo.src).toBe(src));
  expect(screen.style.backgroundImage).toBe('url("/plain.png")');
  expect(asked.mock.calls).toEqual([['/fyn5/land/loading_winter.png'], ['/fyn5/img/fyn_logo_winter.png']]);
});
