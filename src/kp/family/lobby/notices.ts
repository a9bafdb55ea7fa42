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

/** What the player is asked when a message of another one has come. */

export type Question = Partial<PopupOptions>;

const QUESTIONS = {
  turn: ['titleTurn', 'bodyTurn', 'buttonJoin'],
  invitation: ['titleInvite', 'bodyInvite', 'buttonJoin'],
  friend: ['titleFriend', 'msgFriendRequest', 'buttonAccept', 'buttonIgnore'],
} as const satisfies Record<string, readonly TextKey[]>;

/** Words a question in the sender's name. While one is up, no other is shown. */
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

/** Hears which button of a dialog is tapped, the first one as true. */
export function onAnswer(
  dialog: HTMLElement,
  answered: (first: boolean, popup: gc_popup) => void,
): HTMLElement {
  const popup = gc_popup.of(dialog);
  popup?.chosen.hear(({ index }) => answered(index === 0, popup));
  return dialog;
}

/** Follows an invitation: into this game at once, to another one by its address. */
export function follow(lobby: Lobby, { game }: TubeMessage, gameName: string, url: string): void {
  if (gameName !== lobby.gameName) return gotoUrl(url);
  // Whoever has waited for others is in the game already, and has no code.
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
  const tell = (text: string): void => {
    done();
    popup.close();
    Alert.start(string('titleFriend'), text);
  };
  accept(
    lobby.user,
    message.system?.rid ?? '',
    () => {
      theFRequests.pull(userId, message);
      tell(string('msgFriendRequestSuccess', { name }));
    },
    (status, error) => tell(failureText('Accept', status, error)),
  );
}
