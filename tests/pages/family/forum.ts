import { kp_forums } from '../../../src/kp/family/forum/forums.ts';
import { make } from '../../../src/platform/dom.ts';
import { theCategories } from '../../../src/vod/caches/forums.ts';
import { theDisplays } from '../../../src/vod/caches/profiles.ts';
import { forumCreateThread, forumTopics } from '../../../src/vod/user/forums.ts';
import { User } from '../../../src/vod/user/user.ts';
import { theUser } from '../../../src/vod/users.ts';
import { gc_fullscreen } from '../../../src/widgets/layer.ts';

const HOSTILE = '<img src=x onerror=alert(1)>';
let hasThread = false;

/** Opens the forums of the local services as one of their players. */
function visit(apiKey: string, options: { search?: string } = {}): void {
  const me = new User();
  const open = (): void => {
    const place = make('div');
    const layer = make('div', '', place);
    layer.style.cssText = 'overflow-y: auto; background: var(--paper-shade)';
    gc_fullscreen.on(layer, { scroll: true });
    kp_forums.on(place, options);
  };
  theUser.me(
    apiKey,
    (user) => {
      me.initUser(user);
      theDisplays.set(me.userId, { display: `${HOSTILE} of the Long Valley` });
      if (hasThread) return open();
      hasThread = true;
      createHostileThread(me, open);
    },
    console.error,
  );
}

/** Creates a thread that tries to inject markup into the first topic. */
function createHostileThread(me: User, done: () => void): void {
  theCategories.get(
    ([category]) =>
      forumTopics(
        me,
        category?._id ?? '',
        ([topic]) => forumCreateThread(me, topic?._id ?? '', HOSTILE, `${HOSTILE} :)`, done, done),
        console.error,
      ),
    console.error,
  );
}

export const exhibits = {
  forums: () => visit('fern', { search: 'EN' }),
  'forums of a moderator': () => visit('reed'),
  'no forums': () => visit('fern', { search: 'nowhere' }),
};
