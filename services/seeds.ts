import { createHash } from 'node:crypto';
import type { Profile } from '../src/vod/records.ts';
import { avatar } from './avatars.ts';
import { EMAIL, hash, newPlayer } from './player.ts';
import { DAY } from './values.ts';
import type { World } from './world.ts';

/**
 * The players whom every world begins with. Their key is their name. By hand they sign in with fern@farm.example, or
 * just "fern" as an account of the maker's portal, and the password "farmfern"; the others alike.
 */
const PLAYERS: Record<string, Profile & { avatarId: string }> = {
  fern: { sex: 1, avatarId: 'f-nice-04', birthday: '1990-04-12', countryId: 'GB' },
  moss: { sex: 0, avatarId: 'm-happy-07', birthday: '1984-11-03', countryId: 'US', pic: 1, photoId: 'moss' },
  reed: {
    sex: 0,
    avatarId: 'm-cool-02',
    birthday: '1998-07-21',
    countryId: 'CA',
    pic: 1,
    photoId: 'reed/{crop}',
  },
};
const PASSWORDS = new Map(Object.keys(PLAYERS).map((name) => [name, hash(`farm${name}`)]));

/** The same in every world. */
const seededId = (name: string): string => createHash('md5').update(name).digest('hex');

/** The guide, whose farm everybody may visit. Nobody signs in as him. */
export const MASCOT = seededId('vorev');

export function seed(world: World): void {
  const names = Object.keys(PLAYERS);
  for (const [name, profile] of Object.entries(PLAYERS)) {
    const display = name.charAt(0).toUpperCase() + name.slice(1);
    const known = {
      userId: seededId(name),
      apiKey: name,
      userName: name,
      email: `${name}@farm.example`,
      password: PASSWORDS.get(name),
      verified: EMAIL,
      profile: { languageId: 'en', ...profile, display },
      friends: names.filter((other) => other !== name).map(seededId),
      points: 100,
    };
    const player = world.add(newPlayer(world.now() - 30 * DAY, known));
    if (!profile.pic) continue;
    world.photos.set(name, avatar(profile.avatarId));
    player.album = [{ pid: name, pending: 0 }];
  }
  const guide = { display: 'Vorev', avatarId: 'm-nice-09' };
  world.add(newPlayer(world.now() - 30 * DAY, { userId: MASCOT, profile: guide }));
}
