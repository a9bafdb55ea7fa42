import { string } from '../../core/strings.ts';
import { entryOf } from '../../vod/merge.ts';
import type { GamesId } from '../api/records.ts';
import { getFriendlyDisplays } from '../models/blocks.ts';
import { theGuilds } from '../models/guilds.ts';
import { showNewTeam } from './newTeam.ts';
import {
  disbandTeam,
  editMotto,
  findByName,
  inviteAnyDay,
  kickFromTeam,
  leaveTeam,
  NO_TEAM,
  onceTeamIsKnown,
  promoteInTeam,
  showTeamNotice,
  showTeamRefusal,
  uninviteFromTeam,
} from './teamActions.ts';

/** Commands that members can type into the chat instead of using buttons. */

const HELP = `/create team_name
/disband
/invite nickname
/uninvite nickname
/pending
/leave
/kick nickname
/members
/promote nickname
/motd <message of the day>
/refresh`;

type Command = (argument: string | undefined) => void;

/** Creates a command about a player, who is given by their public name. */
const about =
  (command: string, perform: (userId: GamesId) => void, { member = false } = {}): Command =>
  (nickname) => {
    if (!nickname) return showTeamNotice(`${command} nickname`, 'usage');
    const found = (userId: GamesId): void => {
      if (member && theGuilds.admin() && !theGuilds.member(userId)) showTeamRefusal(404);
      else perform(userId);
    };
    findByName(nickname, found);
  };

function list(title: string, userIds: GamesId[], mark: (userId: GamesId) => boolean = () => false): void {
  if (!theGuilds.member()) return showTeamRefusal(NO_TEAM);
  getFriendlyDisplays(userIds, (people) => {
    const lines = userIds.map((userId) => `${people[userId]?.display ?? ''}${mark(userId) ? ' *' : ''}`);
    showTeamNotice([title, '', ...lines].join('\n'), 'usage');
  });
}

const COMMANDS: Record<string, Command> = {
  '/create': (name) => (theGuilds.guildId ? showTeamRefusal(409) : showNewTeam(name)),
  '/disband': disbandTeam,
  '/invite': (nickname) =>
    theGuilds.admin() ? about('/invite', inviteAnyDay)(nickname) : showTeamRefusal(403),
  '/uninvite': about('/uninvite', uninviteFromTeam),
  '/kick': about('/kick', kickFromTeam, { member: true }),
  '/promote': about('/promote', promoteInTeam, { member: true }),
  '/leave': leaveTeam,
  '/members': () => {
    const { members = {} } = theGuilds.guild ?? {};
    const title = `${string('tabMembers')} ${Object.keys(members).length}`;
    list(title, Object.keys(members), (userId) => Boolean(members[userId]?.admin));
  },
  '/pending': () => list(string('labelPending'), Object.keys(theGuilds.guild?.invites ?? {})),
  '/motd': editMotto,
};

/** Commands that do not depend on the player's team. */
const AT_ANY_TIME: Record<string, Command> = {
  '/refresh': theGuilds.findOwn,
  '/help': () => showTeamNotice(HELP, 'usage'),
};

/** Runs a command. Returns false for any other text, which is a message to the team. */
export function command(text: string): boolean {
  const [, name = '', argument] = /^(\/\w+)(?: (.*)|.*)$/s.exec(text) ?? [];
  const atOnce = entryOf(AT_ANY_TIME, name);
  const later = entryOf(COMMANDS, name);
  atOnce?.(argument);
  if (later)
    onceTeamIsKnown(
      () => later(argument),
      (status, error) => showTeamRefusal(status, 'Guild', error),
    );
  return Boolean(atOnce || later);
}
