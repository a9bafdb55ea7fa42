import { expect, test, vi } from 'vitest';
import { requests } from '../../../../vod/testing.ts';
import { User } from '../../../../vod/user/user.ts';
import { press } from '../../../../widgets/pressable.ts';
import { stage } from '../../../../widgets/testing.ts';
import { Wait } from '../../../../widgets/wait.ts';
import { plotOf } from '../../testing.ts';
import { setProfilePicture } from './profilePicture.ts';
import '../../../texts.ts';

test('whoever makes a plot their photo sees that it is under way until the service has it', async () => {
  stage();
  new User();
  const asked = requests();
  const done = vi.fn();
  setProfilePicture(plotOf('fern', { occupant: { itemId: 1, icon: 'Corn' } }), done);
  press(await vi.waitUntil(() => document.querySelector<HTMLElement>('#yesConfirm')));
  expect(asked).toHaveLength(1);
  expect(Wait.busy()).toBe(true);
  asked[0]?.answer({});
  expect(done).toHaveBeenCalledWith(true);
  expect(Wait.busy()).toBe(false);
});
