import { string } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { tableFrom } from '../../../vod/merge.ts';
import type { FarmerProfile, GamesId } from '../../api/records.ts';
import { isFYNDay, isVIP, type Membership } from '../../models/membership.ts';
import { getPeople, type Person } from '../../models/people.ts';
import { picture } from '../../pictures.ts';
import { getStaticVars } from '../screen/deviceSettings.ts';
import { getLevelColor } from '../words/formats.ts';

/** Names of players. VIP players have golden names, and there is a cake on the anniversary of a player's first day. */

export const userDisplay = (c: { display: string; isVIP: boolean; isFYNDay: boolean }): Html =>
  html`${nameMarkup(c.display, c.isVIP)}${c.isFYNDay && picture('icon_fynDay', 'cakeBadge')}`;

/** Returns the markup of a player's or a team's name. */
export const nameMarkup = (name: string, isVIP: boolean): Html =>
  html`<span class="display ${isVIP && 'vipName'}" data-text="${name}">${name}</span>`;

export const getDisplay = (farmer: Membership, display: string): Html =>
  userDisplay({ display, isVIP: isVIP(farmer), isFYNDay: isFYNDay(farmer) });

/** Passes the names of players to the callback, by their ids. */
export function drawNames(
  userIds: readonly GamesId[],
  callback: (names: Record<GamesId, Html>) => void,
): void {
  getPeople(userIds, (people) => {
    callback(tableFrom(people.map(({ userId, farmer, display }) => [userId, getDisplay(farmer, display)])));
  });
}

/** The number of a farmer's trophies, or of their heirlooms. */
export type TrophyLevel = number | { heirloom: true; level: number };

type LevelOf = (farmer: FarmerProfile) => TrophyLevel;

/** Passes a function to the callback that returns the level of a farmer, according to the player's settings. */
export const withLevels = (callback: (levelOf: LevelOf) => void): void =>
  getStaticVars(({ heirloom }) =>
    callback(({ numCompletedTrophies, numHBlings }) =>
      heirloom === 1 && numHBlings > 0 ? { heirloom: true, level: numHBlings } : numCompletedTrophies,
    ),
  );

export const getTrophyLevel = (farmer: FarmerProfile, callback: (level: TrophyLevel) => void): void =>
  withLevels((levelOf) => callback(levelOf(farmer)));

export const userLevelBadge = (level: TrophyLevel): Html =>
  typeof level === 'number'
    ? html`<span class="levelTube inline" style="background-color: ${getLevelColor(level)}">★ <b class="levelNum">${level}</b></span>`
    : html`<span class="levelTube inline heirloomTrophy">${picture('star')} <b class="levelNum">${level.level}</b></span>`;

/** Returns the name of a player for a row, with their level below it. An unknown player has no level. */
export const nameWithLevel = (
  person: Person | undefined,
  levelOf: LevelOf,
): { name: Html | string; below?: Html } =>
  person
    ? { name: getDisplay(person.farmer, person.display), below: userLevelBadge(levelOf(person.farmer)) }
    : { name: string('unknown') };

/** Returns experience points with their icon. */
export const xp = (points: number): Html =>
  html`<span class="xp inline">${picture('iconTP')} ${points}</span>`;
