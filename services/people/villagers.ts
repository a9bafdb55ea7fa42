import { MOOD_NAMES } from '../../art/characters/villagers.ts';
import type { Profile, TeamRecord } from '../../src/vod/records.ts';
import { DAY, MINUTE, seededId } from '../server/values.ts';
import { avatarId } from './avatars.ts';

/**
 * The villagers: simulated players and their teams, so that every world has somebody to find, play with and compete
 * against. Nobody can sign in as a villager.
 */

type Beginning = Required<Pick<TeamRecord, 'pub' | 'minLevel' | 'casual' | 'focus' | 'points' | 'motd'>>;

interface Team extends Beginning {
  id: string;
  name: string;
  /** The number of villagers in the team. */
  size: number;
}

const team = (
  name: string,
  size: number,
  points: number,
  motd = '',
  more: Partial<Beginning> = {},
): Team => ({
  id: seededId(name),
  name,
  size,
  points,
  motd,
  pub: 1,
  minLevel: 0,
  casual: 1,
  focus: 1,
  ...more,
});

/** The team that Moss and Reed are in. */
export const EARLY_BIRDS = team('Early Birds', 0, 120);
/** The first team is full. */
export const TEAMS: readonly Team[] = [
  team('Harvest Moon', 10, 2450, 'Every field, every day.', { casual: 2, minLevel: 3 }),
  EARLY_BIRDS,
  team('Barn Owls', 4, 980, 'We farm at night.'),
  team('Green Thumbs', 3, 720, 'Beginners are welcome, questions too.'),
  team('Salty Hooks', 3, 1310, 'Fish first, farm later.', { casual: 2, focus: 2 }),
  team('Muddy Boots', 3, 415, 'No rush. Bring cake.'),
  team('Old Mill Road', 2, 260, '', { pub: 0 }),
  team('The Radish Rebels', 2, 1105, 'Down with turnips!', { casual: 2, focus: 3 }),
  team('Quiet Pond', 2, 90, 'Fishing without talking.', { focus: 2 }),
  team('Sunflower Society', 2, 640, '', { minLevel: 2 }),
  team("Nettle's Nest", 2, 35),
  team('Wheelbarrow Racers', 1, 505, 'Faster!', { casual: 2, minLevel: 5, focus: 3 }),
  team('Honey and Hay', 1, 150),
  team('Last Light', 1, 20, '', { pub: 0, minLevel: 1 }),
  team('Cloudberry Club', 1, 8, 'Just founded. Come in!'),
  team('Low Tide', 1, 330, 'Tuesday is weighing day.', { casual: 2, focus: 2 }),
  team('Seven Hens', 1, 70),
  team('Blue Wagon', 1, 205, 'We sell what we grow.'),
  team('Frost and Fern', 1, 55, '', { minLevel: 4 }),
  team('Millstone', 1, 12, 'Slow and steady.'),
];

const NAMES =
  `Alder, Aster, Basil, Birch, Bramble, Briar, Clover, Cosmo, Daisy, Dill, Elder, Fennel, Finch, Flax, Ginger,
  Hazel, Heath, Holly, Ivy, Jasper, Juniper, Lark, Laurel, Linden, Mallow, Maple, Marigold, Mint, Myrtle, Oakley, Olive,
  Pepper, Pip, Poppy, Robin, Rowan, Rue, Sage, Sorrel, Tansy, Teasel, Thyme, Willow, Bartholomew Thistlewood,
  Wilhelmina Honeysuckle-Rose`.split(/,\s+/);
const COUNTRIES = ['GB', 'US', 'ES', 'JP', 'CA', 'AE', 'MX'];
const NOTES = ['', 'Please water my tomatoes!', '', 'Back on Sunday', 'Gifts for gifts', ''];

interface Villager {
  userId: string;
  /** The index of the villager. Most other values are derived from it. */
  number: number;
  level: number;
  isVip: boolean;
  note: string;
  profile: Profile;
}

/** Fills the teams one after another. The remaining villagers have no team. */
const memberships = TEAMS.flatMap(({ id, size }) => Array<string>(size).fill(id));

export const VILLAGERS: readonly Villager[] = NAMES.map((display, number) => {
  const sex = number % 2 ? 0 : 1;
  const face = MOOD_NAMES[number % MOOD_NAMES.length] ?? '';
  return {
    userId: seededId(display),
    number,
    level: 1 + ((number * 5) % 7),
    isVip: number % 4 === 1,
    note: NOTES[number % NOTES.length] ?? '',
    profile: {
      display,
      sex,
      avatarId: avatarId(sex, face, Math.floor(number / 2)),
      birthday: `${1970 + ((number * 7) % 35)}-0${(number % 9) + 1}-15`,
      countryId: COUNTRIES[number % COUNTRIES.length],
      languageId: 'en',
      guildId: memberships[number],
    },
  };
});

const byId = new Map(VILLAGERS.map((villager) => [villager.userId, villager]));
export const villager = (userId: string): Villager | undefined => byId.get(userId);

const VISIT_TIME = 40 * MINUTE;

/**
 * Returns when a villager was last online. Some come every two hours, others only every few days, and each stays for a
 * while.
 */
export function lastOnline({ number }: Villager, now: number): number {
  const pause = number % 5 === 4 ? 3 * DAY : (2 + (number % 5) * 3) * 60 * MINUTE;
  const since = (now + number * 17 * MINUTE) % pause;
  return since < VISIT_TIME ? now : now - (since - VISIT_TIME);
}
