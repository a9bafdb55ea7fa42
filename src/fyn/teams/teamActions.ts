import { now } from '../../core/clock.ts';
import { type ApiError, type Fail, isResponseLost } from '../../core/http.ts';
import { isText, string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { names } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { busyEvenIfClosed, busyInBackground } from '../../widgets/busy.ts';
import type { GamesId } from '../api/records.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { opening } from '../ui/screen/opening.ts';
import './texts.ts';

/** Actions of a team's leader and members. Those that cannot be undone ask for confirmation. */

interface TeamNotice {
  kind: 'info' | 'error' | 'usage';
  text: string;
  /** Set by a listener that shows the text where the player can see it. */
  seen: boolean;
}

/**
 * Results of team actions. They appear in the team's chat, and as a toast if the player is looking at something else.
 */
export const teamNotices = new Signal<TeamNotice>();

export function showTeamNotice(text: string, kind: TeamNotice['kind'] = 'info'): void {
  const news: TeamNotice = { kind, text, seen: false };
  teamNotices.publish(news);
  if (!news.seen) smokeySimple(text);
}

/** Moves the team's screen aside to uncover what is below it, or back. */
export const teamAside = new Signal<boolean>();

/** Status code for a player without a team. */
export const NO_TEAM = 405;

type Context = 'Guild' | 'GInvite' | 'GJoin' | 'GCreate' | 'Profile';

/** Returns why an action was refused. Contexts without a text of their own use the one for teams in general. */
export const refusalText = (status: number, context: Context, failure?: ApiError): string =>
  failureText(isText(`error${context}${status}`) ? context : 'Guild', status, failure);

export const showTeamRefusal = (status: number, context: Context = 'Guild', failure?: ApiError): void =>
  showTeamNotice(refusalText(status, context, failure), 'error');

/**
 * Returns the error handler of a team request. Status 304 means that there was nothing to change, which is no failure.
 */
export const teamErrorHandler =
  (context: Context = 'Guild'): Fail =>
  (status, error) => {
    if (status === 304) return;
    // Without a response, the change may have happened. A refusal may mean that the cached team is outdated.
    theGuilds.findOwn();
    if (isResponseLost(error)) showTeamNotice(string('bodyMayHaveWorked'), 'error');
    else showTeamRefusal(status, context, error);
  };

type Ask = (success: () => void, fail: Fail) => void;

/** Sends a team request that no dialog waits for. `isInProgress` finds it by its name. */
export function sendTeamRequest(
  ask: Ask,
  done: () => void,
  refused = teamErrorHandler(),
  name?: string,
): void {
  const answered = busyInBackground(name);
  ask(answered(done), answered(refused));
}

const nothing = (): void => {};

/** Returns whether the player leads the team, and otherwise shows why they cannot continue. */
function requireTeamLeader(context: Context = 'Guild'): boolean {
  if (theGuilds.admin()) return true;
  showTeamRefusal(403, context);
  return false;
}

/** Continues once it is known which team the player is in, if any. Calls `unknown` if that cannot be determined. */
export function onceTeamIsKnown(then: () => void, unknown: Fail): void {
  if (theGuilds.guildId) return then();
  theGuilds.mine(then, (status, error) => (status === 404 ? then() : unknown(status, error)));
}

/** Weekdays without invitations (Sunday and Monday, UTC). */
const DAYS_WITHOUT_INVITATIONS = [0, 1];

export function inviteToTeam(userId: GamesId, done: () => void = nothing, refused = nothing): void {
  if (!requireTeamLeader('GInvite')) return refused();
  if (!DAYS_WITHOUT_INVITATIONS.includes(new Date(now()).getUTCDay()))
    return inviteAnyDay(userId, done, refused);
  smokeySimple(string('bodyTemporarilyUnavailable'));
  refused();
}

/** Invites a player on any day of the week. For the chat command. */
export function inviteAnyDay(userId: GamesId, done: () => void = nothing, refused = nothing): void {
  if (theGuilds.member(userId)) {
    showTeamRefusal(409, 'GInvite');
    return refused();
  }
  const invited = (): void =>
    getFriendlyDisplay(userId, ({ display }) => {
      showTeamNotice(string('msgUserInvited', display));
      done();
    });
  const failed: Fail = (status, error) => {
    if (status === 304) return invited();
    teamErrorHandler('GInvite')(status, error);
    refused();
  };
  sendTeamRequest((...callbacks) => theGuilds.invite(userId, ...callbacks), invited, failed);
}

/** Finds a player by their public name. */
export function findByName(name: string, found: (userId: GamesId) => void, unknown = nothing): void {
  names(User.instance, name, found, (status, error) => {
    showTeamRefusal(status, status === 404 ? 'Profile' : 'Guild', error);
    unknown();
  });
}

export function uninviteFromTeam(userId: GamesId): void {
  if (!requireTeamLeader()) return;
  const withdrawn = (): void =>
    getFriendlyDisplay(userId, ({ display }) => showTeamNotice(string('msgUserUninvited', display)));
  sendTeamRequest((...callbacks) => theGuilds.uninvite(userId, ...callbacks), withdrawn);
}

/** Asks for confirmation with the name of the member. */
function askAbout(userId: GamesId, question: 'qGKick' | 'qGPromote', yes: (display: string) => void): void {
  const answered = opening();
  getFriendlyDisplay(
    userId,
    answered(({ display }) => void confirm({ body: string(question, display) }, () => yes(display))),
  );
}

export function kickFromTeam(userId: GamesId): void {
  if (!requireTeamLeader()) return;
  if (userId === theUser.userId) return showTeamRefusal(406);
  askAbout(userId, 'qGKick', (display) => {
    const kicked = (): void => showTeamNotice(string('msgGKick', display));
    sendTeamRequest((...callbacks) => theGuilds.kick(userId, ...callbacks), kicked);
  });
}

export function promoteInTeam(userId: GamesId): void {
  if (!requireTeamLeader()) return;
  askAbout(userId, 'qGPromote', (display) => {
    const promoted = (): void => showTeamNotice(string('msgUserPromoted', display));
    sendTeamRequest((...callbacks) => theGuilds.promote(userId, ...callbacks), promoted);
  });
}

export function leaveTeam(): void {
  const { guild } = theGuilds;
  if (!guild) return;
  const left = (): void =>
    getFriendlyDisplay(theUser.userId, ({ display }) => showTeamNotice(string('msgGLeave', display)));
  const failed: Fail = (status, error) => {
    if (status !== 404) return teamErrorHandler()(status, error);
    // The player has just been removed, or has left on another device.
    theGuilds.findOwn();
    getFriendlyDisplay(theUser.userId, ({ display }) => smokeySimple(string('msgGKick', display)));
  };
  confirm({ body: string('qGQuit', guild.name) }, () =>
    sendTeamRequest((...callbacks) => theGuilds.leave(...callbacks), left, failed),
  );
}

export function disbandTeam(): void {
  const { guild } = theGuilds;
  if (!requireTeamLeader() || !guild) return;
  const disbanded = (): void => showTeamNotice(string('msgGDisband'));
  confirm({ body: string('qGDisband', guild.name) }, () =>
    sendTeamRequest((...callbacks) => theGuilds.disband(...callbacks), disbanded),
  );
}

/** Asks for the team's motto. The dialog stays open until the server has accepted one. */
export function editMotto(name = theGuilds.guild?.motd ?? ''): void {
  if (!requireTeamLeader()) return;
  const dialog = fyn_motd.on(make('div'), { name });
  dialog.accepted.addListener((text) => {
    const answered = busyEvenIfClosed(dialog);
    // The server may have shortened it.
    const saved = ({ motd = text }: Team): void => {
      dialog.close();
      showTeamNotice(string('msgMotd', motd));
    };
    theGuilds.motd(text, answered(saved), answered(teamErrorHandler()));
  });
}
