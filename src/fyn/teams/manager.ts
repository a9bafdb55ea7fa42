import { now } from '../../core/clock.ts';
import { type ApiError, type Fail, isUnanswered } from '../../core/http.ts';
import { isText, string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { names } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { busyInAnyCase, busyMeanwhile } from '../../widgets/busy.ts';
import type { GamesId } from '../api/records.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { opening } from '../ui/screen/opening.ts';
import './texts.ts';

/** What the lead of a team and its members decide. Each is asked before, where it cannot be undone. */

interface News {
  kind: 'info' | 'error' | 'usage';
  text: string;
  /** Whoever has it before the player's eyes says so. */
  seen: boolean;
}

/** What has come of it: a line in the team's chat, and one over the screen where the player is looking at something else. */
export const teamNews = new Signal<News>();

export function tellTeam(text: string, kind: News['kind'] = 'info'): void {
  const news: News = { kind, text, seen: false };
  teamNews.tell(news);
  if (!news.seen) smokeySimple(text);
}

/** Has the team's screen make room for what lies beneath it, or come back. */
export const teamAside = new Signal<boolean>();

/** The status of who is in no team. */
export const NO_TEAM = 405;

type Context = 'Guild' | 'GInvite' | 'GJoin' | 'GCreate' | 'Profile';

/** Why something cannot be done. What has no words of its own has those for teams in general. */
export const refusalText = (status: number, context: Context, failure?: ApiError): string =>
  failureText(isText(`error${context}${status}`) ? context : 'Guild', status, failure);

export const refuse = (status: number, context: Context = 'Guild', failure?: ApiError): void =>
  tellTeam(refusalText(status, context, failure), 'error');

/** What the service has answered to something about the team. That nothing had to be done is no failure. */
export const tellTeamError =
  (context: Context = 'Guild'): Fail =>
  (status, error) => {
    if (status === 304) return;
    // Without an answer it may have happened, and a refusal may mean that the team is not what it was.
    theGuilds.findOwn();
    if (isUnanswered(error)) tellTeam(string('bodyMayHaveWorked'), 'error');
    else refuse(status, context, error);
  };

type Ask = (success: () => void, fail: Fail) => void;

/** Has the service do something about the team for which no dialog waits. `isUnderWay` knows it by its name. */
export function decide(ask: Ask, done: () => void, refused = tellTeamError(), name?: string): void {
  const answered = busyMeanwhile(name);
  ask(answered(done), answered(refused));
}

const nothing = (): void => {};

/** The lead may go on; all others hear why not. */
function leads(context: Context = 'Guild'): boolean {
  if (theGuilds.admin()) return true;
  refuse(403, context);
  return false;
}

/** Goes on once it is known which team is the player's, or that there is none. Not known yet is not none. */
export function onceTeamIsKnown(then: () => void, unknown: Fail): void {
  if (theGuilds.guildId) return then();
  theGuilds.mine(then, (status, error) => (status === 404 ? then() : unknown(status, error)));
}

/** Nobody is invited at the turn of the week, in universal time. */
const CLOSED = [0, 1];

export function inviteToTeam(userId: GamesId, done: () => void = nothing, refused = nothing): void {
  if (!leads('GInvite')) return refused();
  if (!CLOSED.includes(new Date(now()).getUTCDay())) return inviteAnyDay(userId, done, refused);
  smokeySimple(string('bodyTemporarilyUnavailable'));
  refused();
}

/** Whoever types the command knows what they do. */
export function inviteAnyDay(userId: GamesId, done: () => void = nothing, refused = nothing): void {
  if (theGuilds.member(userId)) {
    refuse(409, 'GInvite');
    return refused();
  }
  const invited = (): void =>
    getFriendlyDisplay(userId, ({ display }) => {
      tellTeam(string('msgUserInvited', display));
      done();
    });
  const failed: Fail = (status, error) => {
    if (status === 304) return invited();
    tellTeamError('GInvite')(status, error);
    refused();
  };
  decide((...answer) => theGuilds.invite(userId, ...answer), invited, failed);
}

/** Finds a player by the name that everybody knows. */
export function findByName(name: string, found: (userId: GamesId) => void, unknown = nothing): void {
  names(User.instance, name, found, (status, error) => {
    refuse(status, status === 404 ? 'Profile' : 'Guild', error);
    unknown();
  });
}

export function uninviteFromTeam(userId: GamesId): void {
  if (!leads()) return;
  const withdrawn = (): void =>
    getFriendlyDisplay(userId, ({ display }) => tellTeam(string('msgUserUninvited', display)));
  decide((...answer) => theGuilds.uninvite(userId, ...answer), withdrawn);
}

/** Asks before something is done to a member, who is asked about by name. */
function askAbout(userId: GamesId, question: 'qGKick' | 'qGPromote', yes: (display: string) => void): void {
  const answered = opening();
  getFriendlyDisplay(
    userId,
    answered(({ display }) => void confirm({ body: string(question, display) }, () => yes(display))),
  );
}

export function kickFromTeam(userId: GamesId): void {
  if (!leads()) return;
  if (userId === theUser.userId) return refuse(406);
  askAbout(userId, 'qGKick', (display) => {
    const kicked = (): void => tellTeam(string('msgGKick', display));
    decide((...answer) => theGuilds.kick(userId, ...answer), kicked);
  });
}

export function promoteInTeam(userId: GamesId): void {
  if (!leads()) return;
  askAbout(userId, 'qGPromote', (display) => {
    const promoted = (): void => tellTeam(string('msgUserPromoted', display));
    decide((...answer) => theGuilds.promote(userId, ...answer), promoted);
  });
}

export function leaveTeam(): void {
  const { guild } = theGuilds;
  if (!guild) return;
  const left = (): void =>
    getFriendlyDisplay(theUser.userId, ({ display }) => tellTeam(string('msgGLeave', display)));
  confirm({ body: string('qGQuit', guild.name) }, () =>
    decide((...answer) => theGuilds.leave(...answer), left),
  );
}

export function disbandTeam(): void {
  const { guild } = theGuilds;
  if (!leads() || !guild) return;
  const disbanded = (): void => tellTeam(string('msgGDisband'));
  confirm({ body: string('qGDisband', guild.name) }, () =>
    decide((...answer) => theGuilds.disband(...answer), disbanded),
  );
}

/** Asks for the team's motto. It stays open until the service has taken one. */
export function editMotto(name = theGuilds.guild?.motd ?? ''): void {
  if (!leads()) return;
  const dialog = fyn_motd.on(make('div'), { name });
  dialog.accepted.hear((text) => {
    const answered = busyInAnyCase(dialog);
    // The service may have cut it.
    const saved = ({ motd = text }: Team): void => {
      dialog.close();
      tellTeam(string('msgMotd', motd));
    };
    theGuilds.motd(text, answered(saved), answered(tellTeamError()));
  });
}
