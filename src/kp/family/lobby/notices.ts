import { string, type TextKey } from '../../../core/strings.ts';
import { parseUrl } from '../../../core/url.ts';
import { theFRequests } from '../../../vod/caches/messages.ts';
import type { Profile, TubeMessage } from '../../../vod/records.ts';
import { accept } from '../../../vod/user/contacts.ts';
import { gotoUrl } from '../../../vod/user/portal.ts';
import { profile } from '../../../vod/user/profile.ts';
import { Alert } from '../../../widgets/alert.ts';
import { showBusy } from '../../../widgets/busy.ts';
import { gc_popup, type PopupOptions } from '../../../widgets/popup.ts';
import { failureText } from '../../errors.ts';
import { icode } from './finding.ts';
import type { Lobby } from './lobby.ts';

/** Questions to the player after a message from another player. */

export type Question = Partial<PopupOptions>;

const QUESTIONS = {
  turn: ['titleTurn', 'bodyTurn', 'buttonJoin'],
  invitation: ['titleInvite', 'bodyInvite', 'buttonJoin'],
  friend: ['titleFriend', 'msgFriendRequest', 'buttonAccept', 'buttonIgnore'],
} as const satisfies Record<string, readonly TextKey[]>;

/** Prepares a question with the sender's name. Only one question is shown at a time. */
export function ask(
  kind: keyof typeof QUESTIONS,
  { userId = '' }: TubeMessage,
  game: string,
  open: (sender: Profile, question: Question) => void,
): void {
  const [title, text, ...buttons] = QUESTIONS[kind];
  profile(userId, (sender) =>
    open(sender, {
      uniqueId: 'inviteDlg',
      title: string(title),
      text: string(text, { name: sender.display, game }),
      ok: buttons.map((button) => string(button)),
    }),
  );
}

/** Reports which button of a dialog is tapped; `first` is true for the first one. */
export function onAnswer(
  dialog: HTMLElement,
  callback: (first: boolean, popup: gc_popup) => void,
): HTMLElement {
  const popup = gc_popup.of(dialog);
  popup?.chosen.addListener(({ index }) => callback(index === 0, popup));
  return dialog;
}

/** Follows an invitation: joins a game of the same kind at once, and opens the URL of any other. */
export function follow(lobby: Lobby, { game }: TubeMessage, gameName: string, url: string): void {
  if (gameName !== lobby.gameName) return gotoUrl(url);
  // A player who has waited for an opponent is already part of the game, so there is no invitation code.
  if (game) return void lobby.joinGame(game);
  lobby.leaveGame();
  const code = parseUrl(url).query.icode;
  icode(lobby, typeof code === 'string' ? code : undefined, () => {});
}

export function acceptFriend(
  lobby: Lobby,
  message: TubeMessage,
  name: string | undefined,
  popup: gc_popup,
): void {
  const { userId } = lobby.user;
  const done = showBusy(popup);
  const showResult = (text: string): void => {
    done();
    popup.close();
    Alert.start(string('titleFriend'), text);
  };
  accept(
    lobby.user,
    message.system?.rid ?? '',
    () => {
      theFRequests.pull(userId, message);
      showResult(string('msgFriendRequestSuccess', { name }));
    },
    (status, error) => showResult(failureText('Accept', status, error)),
  );
}
