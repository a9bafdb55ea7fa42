/*
 * Opens a card with a player's results and, for other players, adds links for a friend request and
 * a poke. The card is on screen before any data has come: one lookup chain fills in name, portrait
 * and counts, while a separate friend lookup decides on the links, so neither may rely on the
 * other having finished. The actions report through alerts or the lobby's chat, after the card has
 * closed.
 */
import type { Ok } from '../../../core/http.ts';
import { dict, string, type TextKey } from '../../../core/strings.ts';
import { make, partsOf } from '../../../platform/dom.ts';
import { image } from '../../../platform/images.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { theFriends } from '../../../vod/caches/people.ts';
import type { GameStatsRecord } from '../../../vod/records.ts';
import { addFriend } from '../../../vod/user/contacts.ts';
import { gameStats } from '../../../vod/user/messages.ts';
import { photo, profile } from '../../../vod/user/profile.ts';
import { Alert } from '../../../widgets/alert.ts';
import { busy } from '../../../widgets/busy.ts';
import { gc_popup } from '../../../widgets/popup.ts';
import { addLink } from '../../alertLink.ts';
import { NumberText } from '../../media/numberText.ts';
import { kp_portrait } from '../../portrait.ts';
import { showFailure } from './failure.ts';
import type { Lobby } from './lobby.ts';
import { poke } from './presence.ts';

const DIGITS = 4;
/** Pixels. */
const PORTRAIT_SIZE = 250;
/** Side length of the photo, as a multiple of the font size. */
const PHOTO_EMS = 8;

interface PlayerStat extends Pick<GameStatsRecord, 'played' | 'win' | 'tie' | 'loss'> {
  display: string;
  /** Address of a square picture. */
  photo: string;
}

/** Fetches a player's name, photo and results in this game. Never fails: missing data are replaced by defaults. */
export function getPlayerStat(
  { user, gameName, $main }: Lobby,
  userId: string,
  { size = PHOTO_EMS * Number.parseFloat(getComputedStyle($main).fontSize) }: { size?: number },
  next: Ok<PlayerStat>,
): void {
  // The lookups are nested, so `next` gets a complete record in a single call. Without a `size`, a
  // font size of 16px gives a photo of 8 * 16 = 128 pixels on each side.
  profile(userId, (player) =>
    gameStats(gameName, userId, ({ played, win, tie, loss }) =>
      next({
        display: player.display ?? string('unknown'),
        photo: photo(user, player, size, size),
        played,
        win,
        tie,
        loss,
      }),
    ),
  );
}

/** Shows a player's results in this game. */
export function playerStat(lobby: Lobby, userId: string): gc_popup {
  const card = make('div', 'playerStat waiting');
  const popup = gc_popup.on(card, {
    html: playerCard(),
    shade: 1,
    onPaintButton: (button, icon, text) => void lobby.paintButton(button, icon, text),
  });
  // The parts can be looked up only after the popup has been created, because its `html` option
  // brings them into the card.
  const { face, wins, ties } = partsOf(card, 'face', 'wins', 'ties');
  const answered = busy(popup, string('waitFetchStat'));
  getPlayerStat(
    lobby,
    userId,
    {},
    answered(({ display, win, tie }) => {
      // The title has to wait for the name, which arrives together with the results.
      popup.setOptions({ title: display });
      kp_portrait.on(face, { userId, size: PORTRAIT_SIZE });
      new NumberText(wins, DIGITS, '', '').reset(win);
      new NumberText(ties, DIGITS, '', '').reset(tie);
      card.classList.remove('waiting');
    }),
  );
  return popup;
}

/** Shows the same card, with buttons to send a friend request and to poke the player. */
export function playerMenu(lobby: Lobby, userId: string, { canPoke = true } = {}): gc_popup {
  const popup = playerStat(lobby, userId);
  const { user } = lobby;
  // Players get no links on their own card, since they can neither befriend nor poke themselves.
  if (userId === user.userId) return popup;
  const addAction = (text: TextKey, action: (lobby: Lobby, userId: string) => void): void =>
    void addLink(popup.element, string(text), () => {
      popup.close();
      action(lobby, userId);
    });
  theFriends.isFriend(
    user.userId,
    userId,
    popup.whileAlive((isFriend) => {
      // The friend link needs both conditions, and is left out for friends and whenever `zelv()`
      // is true. The poke link is decided separately, so a friend can still be poked.
      if (!isFriend && !lobby.zelv()) addAction('buttonAddFriend', askToBeFriends);
      if (canPoke && lobby.canPlayerMenu()) addAction('buttonAfkCheck', poke);
    }),
  );
  return popup;
}

/**
 * The profile is fetched before the request is sent, because the success message contains the
 * player's name.
 */
function askToBeFriends({ user }: Lobby, userId: string): void {
  profile(userId, ({ display }) =>
    addFriend(
      user,
      userId,
      () => Alert.start(string('titleSuccess'), string('msgFriendAdded', { name: display }), image('info')),
      (status, error) => showFailure(string('titleError'), 'Invite', status, error),
    ),
  );
}

/**
 * The class names must match those that `playerStat` passes to `partsOf`. Both counts stay empty
 * until the results arrive.
 */
const playerCard = (): Html => html`
  <canvas class="face"></canvas>
  <dl>
    <div><dt>${dict('labelWin')}</dt><dd class="wins"></dd></div>
    <div><dt>${dict('labelTie')}</dt><dd class="ties"></dd></div>
  </dl>`;
