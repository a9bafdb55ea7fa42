import { kp_invite } from '../../../src/kp/family/invite/invite.ts';
import { kp_zelv } from '../../../src/kp/family/invite/zelv.ts';
import { make } from '../../../src/platform/dom.ts';
import { theZelv } from '../../../src/vod/caches/people.ts';
import { theDisplays } from '../../../src/vod/caches/profiles.ts';
import { sampleFriends } from '../sampleFriends.ts';

/** Half of the invitations succeed. */
const onInvite: kp_invite['options']['onInvite'] = (display, _id, _invitation, done) =>
  void setTimeout(() => done(display.length % 2 ? undefined : { status: 404 }), 800);

export const exhibits = {
  'invite friends': () => {
    sampleFriends();
    kp_invite.on(make('div'), { onInvite, onAddressBook: () => {} });
  },
  'invite nobody': () => {
    sampleFriends(0);
    kp_invite.on(make('div'), { onInvite });
  },
  'invite from the portal': () => {
    const ids = sampleFriends();
    theDisplays.get(ids, (people) => {
      const friends = ids.map((id, i) => ({
        ...people[id],
        display: people[id]?.display ?? '',
        ...(i % 2 ? { zelvId: id } : { userId: id }),
      }));
      theZelv.set('me', { friends, _expire: Date.now() + 60_000 });
      kp_zelv.on(make('div'), { onInvite });
    });
  },
};
