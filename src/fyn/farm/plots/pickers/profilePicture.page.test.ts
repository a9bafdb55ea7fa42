import { expect, test, vi } from 'vitest';
import { make } from '../../../../platform/dom.ts';
import { Widget } from '../../../../platform/widget.ts';
import { requests } from '../../../../vod/testing.ts';
import { User } from '../../../../vod/user/user.ts';
import { isBusy } from '../../../../widgets/busy.ts';
import { press } from '../../../../widgets/pressable.ts';
import { stage } from '../../../../widgets/testing.ts';
import { plotOf } from '../../testing.ts';
import { setProfilePicture } from './profilePicture.ts';
import '../../../texts.ts';

test("the dialog is busy until the server has saved the plot as the player's photo", async () => {
  stage();
  new User();
  const asked = requests();
  const done = vi.fn();
  const layer = Widget.on(make('div'));
  setProfilePicture(plotOf('fern', { occupant: { itemId: 1, icon: 'Corn' } }), done, layer);
  press(await vi.waitUntil(() => document.querySelector<HTMLElement>('#yesConfirm')));
  expect(asked).toHaveLength(1);
  expect(isBusy(layer)).toBe(true);
  asked[0]?.answer({});
  expect(done).toHaveBeenCalledWith('succeeded');
  expect(isBusy(layer)).toBe(false);
});
