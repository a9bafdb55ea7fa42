import { now } from '../../../src/core/clock.ts';
import { DAY, HOUR } from '../../../src/core/dates.ts';
import { kp_leaders, type Leader } from '../../../src/kp/family/leaders/leaders.ts';
import { make } from '../../../src/platform/dom.ts';
import { theDisplays } from '../../../src/vod/caches/profiles.ts';
import { User } from '../../../src/vod/user/user.ts';
import { sampleFriends } from '../sampleFriends.ts';

/** Returns the rows of a leaderboard. The signed-in player is at the index `own`. */
function best(count: number, own: number): Leader[] {
  const people = sampleFriends(count);
  theDisplays.set('me', { display: 'Fern' });
  return people.map((userId, i) => ({
    userId: i === own ? 'me' : userId,
    me: i === own,
    score: Math.floor(1_234_567 / (i + 1)),
    created: now() - i ** 3 * HOUR,
  }));
}

export const exhibits = {
  leaders: () => {
    const leaders = { leadersD: best(5, 2), leadersW: best(50, 30), leaders: best(50, -1), friends: [] };
    User.instance.get = (_url, success) => {
      success({ now: now(), endDay: now() + 2 * HOUR, endWeek: now() + 3 * DAY } as never);
      return { abort() {}, header: () => null };
    };
    kp_leaders.on(make('div'), { show: Object.keys(leaders), leaders, rank: true, game: 'words' });
  },
  'leaders and the own score': () =>
    kp_leaders.on(make('div'), { leaders: { friends: best(3, -1) }, mine: 0 }),
};
