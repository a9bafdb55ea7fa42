import { expect, test, vi } from 'vitest';
import { make } from '../../../platform/dom.ts';
import { raise } from '../../../platform/events.ts';
import { liveWidgets } from '../../../platform/widget.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { User } from '../../../vod/user/user.ts';
import { stage } from '../../../widgets/testing.ts';
import type { FarmerProfile } from '../../api/records.ts';
import { theBlocks } from '../../models/blocks.ts';
import { theFarmerProfile } from '../../models/farmers.ts';
import { fyn_userlist } from './userList.ts';
import '../../texts.ts';

test('a list updates the name of a changed player, and leaves no widgets of the old row behind', () => {
  new User();
  vi.spyOn(theBlocks, 'get').mockImplementation((success) => success({}));
  vi.spyOn(theFarmerProfile, 'all').mockImplementation((_, found) => found({ odd: {} as FarmerProfile }));
  theDisplays.set('odd', { display: 'Moss' });
  const list = fyn_userlist.on(make('div'), { userIds: ['odd'] });
  stage(300, 300, list.element);
  const before = liveWidgets();
  theDisplays.set('odd', { display: 'Fern' });
  raise(window, 'fyn.player', 'odd');
  expect([list.element.textContent.trim(), liveWidgets()]).toEqual(['Fern', before]);
});
