/*
 * Founds, fills, runs and disbands teams, and passes news among their members. Membership is
 * stored twice, in the members of the team and in the guildId of the player's profile, so code
 * that changes one must change the other, as join and leave do. Routes find their team with named,
 * or with requireLedTeam where only the lead may act, then change the record in place and return
 * it through shown. News for the members goes through notifyMembers.
 */
import type { TeamRecord, TubeMessage } from '../../src/vod/records.ts';
import { BOARD, score } from '../boards/boards.ts';
import { levelOf } from '../goals/trophies.ts';
import { itemNamed } from '../items/catalogue.ts';
import { sellTo } from '../money/purse.ts';
import { ignores } from '../people/friends.ts';
import { type Player, players } from '../people/player.ts';
import { announce } from '../people/profiles.ts';
import { type Session, send } from '../people/sessions.ts';
import { TEAMS } from '../people/villagers.ts';
import {
  bodyFields,
  type Call,
  currentPlayer,
  currentSession,
  found,
  HttpError,
  ids,
  network,
  page,
  text,
} from '../server/router.ts';
import { DAY, newId } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';

/** Teams of up to ten players, one of whom leads. */

const MAX_MEMBERS = 10;
/**
 * Allows 3 to 30 letters of any script, digits, apostrophes, spaces and hyphens. The letter class
 * needs the u flag.
 */
const NAME = /^[\p{L}\d' -]{3,30}$/u;

/**
 * Starts a world with the teams from TEAMS, made 30 days ago. Their members are the players whose
 * profile names the team. The ID from TEAMS replaces the one that createTeam makes, so that
 * guildId finds the team.
 */
export const teams = stateOf((world: World) => {
  const all = [...players(world).values()];
  return new Map(
    TEAMS.map(({ id, size: _, ...team }): [string, TeamRecord] => {
      const members = all.filter(({ profile }) => profile.guildId === id);
      // The first player found, at index 0, becomes the lead; for the others the spread adds
      // nothing.
      const entries = members.map(({ userId, created }, i) => [userId, { created, ...(!i && { admin: 1 }) }]);
      const created = world.now() - 30 * DAY;
      return [
        id,
        { ...createTeam(team.name, created), ...team, _id: id, members: Object.fromEntries(entries) },
      ];
    }),
  );
});

function createTeam(name: string, created: number): TeamRecord {
  const open = { pub: 1, minLevel: 0, casual: 1, focus: 1 } as const;
  return { _id: newId(), name, members: {}, invites: {}, c: 0, points: 0, motd: '', created, ...open };
}

/**
 * Returns a copy in which c holds the number of members. The stored c is not kept up to date, so
 * code that needs the number must go through here.
 */
const shown = (team: TeamRecord): TeamRecord => ({ ...team, c: Object.keys(team.members).length });

export const teamOf = (player: Player): TeamRecord | undefined =>
  teams(player.world).get(player.profile.guildId ?? '');

/**
 * Member IDs without a player in the world are left out.
 */
export const membersOf = (world: World, team: TeamRecord): Player[] =>
  Object.keys(team.members).flatMap((id) => players(world).get(id) ?? []);

/** Returns the team that a path names, either by ID or as "me" for the player's own team. */
function named(call: Call<{ team: string }>): TeamRecord {
  const { team } = call.params;
  return found(team === 'me' ? teamOf(currentPlayer(call)) : teams(call.world).get(team));
}

/** Returns the team that a path names. Refuses players who do not lead it. */
function requireLedTeam(call: Call<{ team: string }>): TeamRecord {
  const team = named(call);
  if (!team.members[currentPlayer(call).userId]?.admin)
    throw new HttpError(403, 'Only the lead can do this.');
  return team;
}

/**
 * Notifies all members, and the other devices of the player who acts. Chat messages do not reach members who ignore
 * their author.
 */
function notifyMembers(from: Session, team: TeamRecord, guild: NonNullable<TubeMessage['guild']>): void {
  const { userId, world } = from.player;
  for (const member of membersOf(world, team)) {
    // Only chat has a text. Other news also reaches members who ignore the player.
    if (guild.text && ignores(member, from.player)) continue;
    send(member, { userId, targetId: member.userId, guild }, undefined, from);
  }
}

function join(team: TeamRecord, from: Session): TeamRecord {
  const { player } = from;
  // Both checks come before the first change, so a refusal leaves team and profile untouched.
  // Whether the player may join at all must be checked by the caller.
  if (Object.keys(team.members).length >= MAX_MEMBERS) throw new HttpError(406, 'This team is full.');
  if (teamOf(player)) throw new HttpError(409, 'You are in a team already.');
  team.members[player.userId] = { created: player.world.now() };
  delete team.invites[player.userId];
  player.profile.guildId = team._id;
  announce(player);
  notifyMembers(from, team, { join: 1 });
  return shown(team);
}

function leave(team: TeamRecord, player: Player, from: Session): void {
  // Sent while the leaver is still a member, so that the leaver's other devices hear of it too.
  notifyMembers(from, team, { leave: player.userId });
  const wasLead = team.members[player.userId]?.admin;
  delete team.members[player.userId];
  player.profile.guildId = null;
  announce(player);
  // Takes the first member left, who becomes the lead only if the leaver led. If nobody is left,
  // the team is removed.
  const [next] = Object.values(team.members);
  if (!next) teams(player.world).delete(team._id);
  else if (wasLead) next.admin = 1;
}

export function invite(team: TeamRecord, userId: string, guest: Player): void {
  team.invites[guest.userId] = guest.world.now();
  send(guest, { userId, targetId: guest.userId, system: { guildId: team._id, guildName: team.name } });
}

network.on('POST', '/1/guilds', (call) => {
  const player = currentPlayer(call);
  const name = text(bodyFields(call).name).trim();
  if (!NAME.test(name)) throw new HttpError(400, 'This name cannot be used.');
  if ([...teams(call.world).values()].some((team) => team.name.toLowerCase() === name.toLowerCase())) {
    throw new HttpError(409, 'There is a team of this name already.');
  }
  // join checks this as well, but only once the sale is under way.
  if (teamOf(player)) throw new HttpError(409, 'You are in a team already.');
  const { vcPrice = 0 } = itemNamed('TeamCharter');
  try {
    return sellTo(player, 'vc', vcPrice, () => {
      const team = createTeam(name, call.world.now());
      teams(call.world).set(team._id, team);
      join(team, currentSession(call));
      // join adds the founder as a plain member, so the entry is replaced by one that leads.
      team.members[player.userId] = { created: team.created, admin: 1 };
      return shown(team);
    });
  } catch (error) {
    // The client expects this status if the player cannot afford the price.
    throw error instanceof HttpError && error.status === 436 ? new HttpError(437, error.message) : error;
  }
});

network.on('GET', '/1/guilds/:team', (call) => shown(named(call)));
network.on('DELETE', '/1/guilds/:team', (call) => {
  const team = requireLedTeam(call);
  notifyMembers(currentSession(call), team, { disband: 1 });
  for (const { profile } of membersOf(call.world, team)) profile.guildId = null;
  teams(call.world).delete(team._id);
  return {};
});
// Keeps the order of the IDs, with an empty name for an unknown team, so names match IDs by
// position.
network.on('GET', '/1/guilds/:teams/name', ({ world, params }) =>
  ids(params.teams).map((id) => teams(world).get(id)?.name ?? ''),
);

/** Players can join a team that has invited them, or a public team if their level is high enough. */
network.on('POST', '/1/guilds/:team/members', (call) => {
  const team = named(call);
  const player = currentPlayer(call);
  // With a minLevel of 12, a player of level 12 can join a public team, while one of level 11
  // needs an invitation.
  const open = team.pub && levelOf(player) >= (team.minLevel ?? 0);
  if (!open && !(player.userId in team.invites))
    throw new HttpError(403, 'You can join this team only by invitation.');
  return join(team, currentSession(call));
});
network.on('DELETE', '/1/guilds/:team/members/:member', (call) => {
  const player = currentPlayer(call);
  const { member } = call.params;
  const team = member === player.userId ? named(call) : requireLedTeam(call);
  if (!Object.hasOwn(team.members, member)) throw new HttpError(404, 'Not found');
  leave(team, found(players(call.world).get(member)), currentSession(call));
  return shown(team);
});
network.on('PUT', '/1/guilds/:team/members/:member/admin', (call) => {
  const team = requireLedTeam(call);
  // The new lead is looked up before the old one steps down, so an unknown ID does not leave the
  // team without a lead. hasOwn keeps inherited names such as constructor from passing as members.
  const next = found(
    Object.hasOwn(team.members, call.params.member) ? team.members[call.params.member] : undefined,
  );
  for (const member of Object.values(team.members)) delete member.admin;
  next.admin = 1;
  notifyMembers(currentSession(call), team, { promote: call.params.member });
  return shown(team);
});

network.on('POST', '/1/guilds/:team/invites', (call) => {
  const team = named(call);
  const { userId } = currentPlayer(call);
  const guest = found(players(call.world).get(text(call.body)));
  // The entry lasts until the guest joins or it is deleted. Meanwhile, a second request sends no
  // new message.
  if (Object.hasOwn(team.invites, guest.userId))
    throw new HttpError(304, 'This player has already been invited.');
  invite(team, userId, guest);
  return shown(team);
});
network.on('DELETE', '/1/guilds/:team/invites/:guests', (call) => {
  const team = named(call);
  for (const id of ids(call.params.guests)) {
    // Guests can decline their own invitation, and members can withdraw those of others. Other IDs
    // are skipped without an error.
    if (id === currentPlayer(call).userId || team.members[currentPlayer(call).userId])
      delete team.invites[id];
  }
  return shown(team);
});

network.on('PUT', '/1/guilds/:team/motd', (call) => {
  const team = requireLedTeam(call);
  team.motd = text(call.body).slice(0, 200);
  notifyMembers(currentSession(call), team, { motd: team.motd });
  return shown(team);
});
network.on('POST', '/1/guilds/:team/privacy', (call) => {
  const team = requireLedTeam(call);
  const { pub, minLevel, casual, focus } = bodyFields(call);
  team.pub = Number(pub) ? 1 : 0;
  team.minLevel = Number(minLevel ?? 0);
  // Unknown values of casual and focus fall back to 1: a focus of 7 is stored as 1.
  team.casual = Number(casual) === 2 ? 2 : 1;
  team.focus = Number(focus) === 3 ? 3 : Number(focus) === 2 ? 2 : 1;
  return shown(team);
});
network.on('POST', '/1/guilds/:team/msgs', (call) => {
  const team = named(call);
  const { userId } = currentPlayer(call);
  const message = text(bodyFields(call).text).trim();
  if (!team.members[userId]) throw new HttpError(403, 'You are not a member of this team.');
  if (!message) throw new HttpError(400, 'The message is empty.');
  notifyMembers(currentSession(call), team, { text: message });
  return {};
});

network.on('GET', '/1/guilds/search/:name', (call) => {
  const { query, params, world } = call;
  // Every name includes the empty text, so * finds teams of all names.
  const name = params.name === '*' ? '' : params.name.toLowerCase();
  // 0 and "null" match any value.
  const wanted = (field: string): number => Number(query.get(field)) || 0;
  const fits = (field: 'casual' | 'focus', team: TeamRecord): boolean =>
    !wanted(field) || team[field] === wanted(field);
  // shown must come before the filter, because the number of members is compared through c.
  const fitting = [...teams(world).values()]
    .map(shown)
    .filter(
      (team) =>
        fits('casual', team) &&
        fits('focus', team) &&
        (!wanted('pub') || team.pub === 1) &&
        (team.minLevel ?? 0) <= (wanted('maxLevel') || Number.POSITIVE_INFINITY) &&
        team.c <= (wanted('members') || MAX_MEMBERS) &&
        team.name.toLowerCase().includes(name),
    );
  return page(call, fitting);
});

/** Counts a member's profit on the leaderboards of the team, and gives the team a point. */
export function earnForTeam(player: Player, profit: number): void {
  // The team gets one point per call, however large the profit: a profit of 500 is scored as 500
  // on both leaderboards but adds 1 to the points. These points also set the level that limits the
  // perks.
  const team = teamOf(player);
  if (!team) return;
  team.points = (team.points ?? 0) + 1;
  score(player.world, BOARD.team, team._id, profit);
  score(player.world, BOARD.teamMember, player.userId, profit);
}
