import { now } from '../../src/core/clock.ts';
import { DAY } from '../../src/core/dates.ts';
import { User } from '../../src/kp/user.ts';
import { theFriends, theRecents } from '../../src/vod/caches/people.ts';
import { theDisplays, thePresence } from '../../src/vod/caches/profiles.ts';

const NAMES = [
  'Moss',
  'Reed',
  'Old Barnaby of the Long Field',
  '<img src=x onerror=alert(1)>',
  'Wilhelminaelisabethofthewindmills',
  'فاطمة',
  '\u202Eesrever',
  'さくら',
  'Clover & "Sons"',
  'Fern',
  'Poppy',
  'Hazel',
];

const FACES = ['m-happy-07', 'm-cool-02', 'f-nice-04', 'm-nice-09', 'f-happy-02', ''];

/**
 * Returns the IDs of realistic players, all of them friends of the signed-in player. Their profiles are in the caches,
 * so no requests are needed.
 */
export function sampleFriends(count = NAMES.length): string[] {
  const me = new User();
  me.userId = 'me';
  const _expire = now() + DAY;
  const friends = Array.from({ length: count }, (_, i) => `player${i}`);
  for (const [i, id] of friends.entries()) {
    const display = `${NAMES[i % NAMES.length]}${i < NAMES.length ? '' : ` ${i}`}`;
    theDisplays.set(id, { display, avatarId: FACES[i % FACES.length], _expire });
    thePresence.set(id, { online: i % 3 ? -1 : 1, _expire });
  }
  theFriends.set(me.userId, { _expire, friends });
  theRecents.set(me.userId, []);
  return friends;
}
