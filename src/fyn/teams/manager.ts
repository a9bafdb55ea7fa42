import { now } from '../../core/clock.ts';
import type { Fail } from '../../core/http.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { Signal } from '../../platform/signal.ts';
import { theDisplays, theProfiles } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { theGuilds } from '../models/guilds.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { fyn_motd } from '../ui/dialogs/motd.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import './texts.ts';

/** What the lead of a team and its members decide. Each is asked before, where it cannot be undone. */

interface News {
  kind: 'info' | 'error' | 'usage';
  text: string;
}

/** What has come of it. The team's chat tells it, else a line over the screen. */
export const teamNews = new Signal<News>();
let heard = 0;

/** The chat hears the news for as long as it is open. */
export function hearTeamNews(listener: (news: News) => void): () => void {
  heard++;
  const stop = teamNews.hear(listener);
  return () => {
    heard--;
    stop();
  };
}

export function tellTeam(text: string, kind: News['kind'] = 'info'): void {
  if (heard) teamNews.tell({ kind, text });
  else smokeySimple(text);
}

type Context = 'Guild' | 'GInvite' | 'GCreate' | 'Profile';

/** A refusal that says that nothing had to be done is none. */
export const tellTeamError =
  (context: Context = 'Guild'): Fail =>
  (status) => {
    if (status !== 304) tellTeam(errorText(context, status), 'error');
  };

const nothing = (): void => {};

/** Finds out anew which team is the player's: another device, or an answer that was lost, may have changed it. */
export function readTeamAnew(fail: Fail = nothing): void {
  for (const cache of [theProfiles, theDisplays]) cache.del(theUser.userId).save();
  theGuilds.reset();
  theGuilds.mine(nothing, fail);
}

/** The lead may go on; all others hear why not. */
function leads(context: Context = 'Guild'): boolean {
  if (theGuilds.admin()) return true;
  tellTeamError(context)(403, {});
  return false;
}

/** Nobody is invited at the turn of the week, in universal time. */
const CLOSED = [0, 1];

export function inviteToTeam(userId: GamesId, done: () => void = nothing): void {
  if (!leads('GInvite')) return;
  if (!CLOSED.includes(new Date(now()).getUTCDay())) return inviteAnyDay(userId, done);
  smokeySimple(string('bodyTemporarilyUnavailable'));
}

/** Whoever types the command knows what they do. */
export function inviteAnyDay(userId: GamesId, done: () => void = nothing): void {
  const invited = (): void =>
    getFriendlyDisplay(userId, ({ display }) => {
      tellTeam(string('msgUserInvited', display));
      done();
    });
  theGuilds.invite(userId, invited, (status, error) =>
    status === 304 ? invited() : tellTeamError('GInvite')(status, error),
  );
}

export function uninviteFromTeam(userId: GamesId, done: () => void = nothing): void {
  if (!leads()) return;
  const withdrawn = (): void =>
    getFriendlyDisplay(userId, ({ display }) => {
      tellTeam(string('msgUserUninvited', display));
      done();
    });
  theGuilds.uninvite(userId, withdrawn, tellTeamError());
}

export function kickFromTeam(userId: GamesId, done: () => void = nothing): void {
  if (!leads()) return;
  if (userId === theUser.userId) return tellTeamError()(406, {});
  getFriendlyDisplay(userId, ({ display }) => {
    const kicked = (): void => {
      tellTeam(string('msgGKick', display));
      done();
    };
    confirm({ body: string('qGKick', display) }, () => theGuilds.kick(userId, kicked, tellTeamError()));
  });
}

export function promoteInTeam(userId: GamesId, done: () => void = nothing): void {
  if (!leads()) return;
  getFriendlyDisplay(userId, ({ display }) => {
    const promoted = (): void => {
      tellTeam(string('msgUserPromoted', display));
      done();
    };
    confirm({ body: string('qGPromote', display) }, () =>
      theGuilds.promote(userId, promoted, tellTeamError()),
    );
  });
}

export function leaveTeam(done: () => void = nothing): void {
  const { guild } = theGuilds;
  if (!guild) return;
  getFriendlyDisplay(theUser.userId, ({ display }) => {
    const left = (): void => {
      tellTeam(string('msgGLeave', display));
      done();
    };
    confirm({ body: string('qGQuit', guild.name) }, () => theGuilds.leave(left, tellTeamError()));
  });
}

export function disbandTeam(done: () => void = nothing): void {
  const { guild } = theGuilds;
  if (!leads() || !guild) return;
  const disbanded = (): void => {
    tellTeam(string('msgGDisband'));
    done();
  };
  confirm({ body: string('qGDisband', guild.name) }, () => theGuilds.disband(disbanded, tellTeamError()));
}

/** Asks for the team's motto. It stays open until the service has taken one. */
export function editMotto(name = theGuilds.guild?.motd ?? ''): void {
  if (!leads()) return;
  const dialog = fyn_motd.on(make('div'), { name });
  dialog.accepted.hear((text) => {
    const saved = (): void => {
      dialog.close();
      tellTeam(string('msgMotd', text));
    };
    theGuilds.motd(text, saved, tellTeamError());
  });
}
