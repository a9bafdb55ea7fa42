import { string } from '../../../core/strings.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { tableFrom } from '../../../vod/merge.ts';
import type { FarmerProfile, GamesId } from '../../api/records.ts';
import { isFYNDay, isVIP, type Membership } from '../../models/membership.ts';
import { getPeople, type Person } from '../../models/people.ts';
import { picture } from '../../pictures.ts';
import { getStaticVars } from '../screen/deviceSettings.ts';
import { getLevelColor } from '../words/formats.ts';

/** How players are named: members in gold, with a cake on the day on which they once came to the game. */

export const userDisplay = (c: { display: string; isVIP: boolean; isFYNDay: boolean }): Html =>
  html`${nameMarkup(c.display, c.isVIP)}${c.isFYNDay && picture('icon_fynDay', 'cakeBadge')}`;

/** The name of a player, or of a team. */
export const nameMarkup = (name: string, isVIP: boolean): Html =>
  html`<span class="display ${isVIP && 'vipName'}" data-text="${name}">${name}</span>`;

export const getDisplay = (farmer: Membership, display: string): Html =>
  userDisplay({ display, isVIP: isVIP(farmer), isFYNDay: isFYNDay(farmer) });

/** The names of players by their ids. */
export function drawNames(
  userIds: readonly GamesId[],
  callback: (names: Record<GamesId, Html>) => void,
): void {
  getPeople(userIds, (people) => {
    callback(tableFrom(people.map(({ userId, farmer, display }) => [userId, getDisplay(farmer, display)])));
  });
}

/** How many trophies a farmer has, or how many heirlooms. */
export type TrophyLevel = number | { heirloom: true; level: number };

type LevelOf = (farmer: FarmerProfile) => TrophyLevel;

/** Gives what tells the levels of farmers as this player likes to see them. */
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

/** What a row says of a player, who may be unknown: the name, and the level below it. */
export const nameWithLevel = (
  person: Person | undefined,
  levelOf: LevelOf,
): { name: Html | string; below?: Html } =>
  person
    ? { name: getDisplay(person.farmer, person.display), below: userLevelBadge(levelOf(person.farmer)) }
    : { name: string('unknown') };

/** Points of experience. */
export const xp = (points: number): Html =>
  html`<span class="xp inline">${picture('iconTP')} ${points}</span>`;
