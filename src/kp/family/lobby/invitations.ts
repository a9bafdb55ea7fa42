import type { ApiError } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { withQuery } from '../../../core/url.ts';
import { make } from '../../../platform/dom.ts';
import { image } from '../../../platform/images.ts';
import { createIcode, inviteUser } from '../../../vod/user/messages.ts';
import { profile } from '../../../vod/user/profile.ts';
import { Wait } from '../../../widgets/wait.ts';
import { type InviteOptions, kp_invite } from '../invite/invite.ts';
import { kp_zelv } from '../invite/zelv.ts';
import { showFailure } from './failure.ts';
import type { Lobby } from './lobby.ts';

/** Invitations to the player's current game. Without a game, these functions do nothing. */

/** Opens the screen on which the player chooses friends to invite. */
export function playerAdd(lobby: Lobby, options: Partial<InviteOptions> = {}): kp_invite | undefined {
  if (!lobby.game) return undefined;
  const fromPortal = lobby.zelv();
  return (fromPortal ? kp_zelv : kp_invite).on(make('div'), {
    ...options,
    $invite: image('invite'),
    onInvite: (_display, _id, invitation, done) => inviteFriend(lobby, invitation, done),
    onRandom: () => lobby.inviteRandom(),
    onAddressBook: fromPortal ? undefined : () => addressBook(lobby),
  });
}

/** Invites one player. If this fails, the player sees a message, and `done` gets the error. */
export function inviteFriend(
  lobby: Lobby,
  invitation: object,
  done: (error?: ApiError) => void = () => {},
): void {
  const { user, gameName, game } = lobby;
  if (!game) return;
  lobby.wait(string('waitInvite'));
  const sent = (): void => {
    Wait.stop();
    done();
  };
  inviteUser(user, gameName, game.gameId, invitation, sent, (status, error) => {
    Wait.stop();
    showFailure(string('titleInvite'), 'Invite', status, error);
    done({ ...error, status });
  });
}

/** Opens an email with an invitation, which the player can send to anyone. */
export function addressBook({ user, gameName, game }: Lobby): void {
  if (!game) return;
  const write = (pin: string): void =>
    profile(user.userId, ({ display: name }) => {
      const fills = { name, pin, host: location.host, game: string('titleGame') };
      const letter = { subject: string('subjectInvite', fills), body: string('emailInvite', fills) };
      window.open(withQuery('mailto:', letter), '_top');
    });
  createIcode(user, gameName, game.gameId, write, (status, error) =>
    showFailure(string('titleInvite'), 'Invite', status, error),
  );
}
