import type { Profile } from '../../src/vod/records.ts';
import { DAY, seededId } from '../server/values.ts';
import type { World } from '../server/world.ts';
import { FOX } from './avatars.ts';
import { EMAIL, hash, type Password } from './credentials.ts';
import type { Player } from './player.ts';
import { EARLY_BIRDS, VILLAGERS } from './villagers.ts';

/**
 * The players that exist in every new world. Their API key is their name. To sign in manually as Fern, use
 * fern@farm.example, or just "fern" as a portal account, with the password "farmfern". The others work the same way.
 */
const PLAYERS: Record<string, Profile & { avatarId: string }> = {
  fern: { sex: 1, avatarId: 'f-nice-04', birthday: '1990-04-12', countryId: 'GB' },
  moss: {
    sex: 0,
    avatarId: 'm-happy-07',
    birthday: '1984-11-03',
    countryId: 'US',
    pic: 1,
    photoId: 'moss',
    guildId: EARLY_BIRDS.id,
  },
  reed: {
    guildId: EARLY_BIRDS.id,
    sex: 0,
    avatarId: 'm-cool-02',
    birthday: '1998-07-21',
    countryId: 'CA',
    pic: 1,
    photoId: 'reed/{crop}',
  },
};
const passwords = new Map<string, Promise<Password>>();

/**
 * The guide, whose farm is open to everyone. Nobody can sign in as him. The zeros in his ID mark a system account,
 * which reads no messages.
 */
export const MASCOT = seededId('vorev').padStart(44, '0').slice(0, 32);
/** The user IDs of these players, by API key. Their keys never expire. */
export const SEEDED_IDS: ReadonlyMap<string, string> = new Map(
  Object.keys(PLAYERS).map((name) => [name, seededId(name)]),
);
/** The avatars shown in the initial photos, by photo ID. */
export const PHOTOS: ReadonlyMap<string, string> = new Map(
  Object.entries(PLAYERS).flatMap(([name, { pic, avatarId }]) => (pic ? [[name, avatarId]] : [])),
);

/** True for these players, who start with credits and friends. All other accounts start without them. */
export const isSeeded = (userId: string): boolean => [...SEEDED_IDS.values()].includes(userId);
export const seededFriends = (userId: string): string[] =>
  isSeeded(userId) ? [...SEEDED_IDS.values()].filter((other) => other !== userId) : [];

export function seeded(world: World): Player[] {
  const created = world.now() - 30 * DAY;
  const people = Object.entries(PLAYERS).map(([name, profile]): Player => {
    const password = passwords.get(name) ?? hash(`farm${name}`);
    passwords.set(name, password);
    const display = name.charAt(0).toUpperCase() + name.slice(1);
    return {
      world,
      userId: seededId(name),
      userName: name,
      email: `${name}@farm.example`,
      password,
      verified: EMAIL,
      created,
      profile: { languageId: 'en', ...profile, display },
    };
  });
  const guide = { display: 'Vorev', avatarId: FOX };
  const others = [{ userId: MASCOT, profile: guide }, ...VILLAGERS].map(
    ({ userId, profile }): Player => ({ world, userId, verified: 0, created, profile: { ...profile } }),
  );
  return [...people, ...others];
}
