/*
 * Presses the upload button and then the camera choice, with a fake native camera, and counts the
 * alerts that follow.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { GC } from '../../../core/gc.ts';
import { make } from '../../../platform/dom.ts';
import type { NativeShell } from '../../../platform/outside/native.ts';
import { Alert } from '../../../widgets/alert.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import { fyn_uploader } from './uploader.ts';
import '../../texts.ts';

const { native } = GC;

afterEach(() => {
  GC.native = native;
  stage();
  vi.restoreAllMocks();
});

test.each([
  ['the player cancelled', 0],
  ['Cancelled by the system', 1],
  [undefined, 1],
])('the camera error "%s" shows %i alerts', (reason, alerts) => {
  // Without a reason the camera succeeds but delivers no picture, which the uploader treats as a
  // failure, hence one alert. The match for "cancel" is case-sensitive, so "Cancelled by the
  // system" is reported too.
  const camera: NativeShell['camera'] = (_, success, fail) => (reason ? fail(reason) : success());
  GC.native = { ...native, ready: 1, camera };
  const start = vi.spyOn(Alert, 'start').mockReturnValue(undefined);
  const button = make('button');
  stage(300, 200, button);
  fyn_uploader.on(button);
  press(button);
  press(document.querySelector<HTMLElement>('#pickCam #camera') as HTMLElement);
  expect(start).toHaveBeenCalledTimes(alerts);
});
