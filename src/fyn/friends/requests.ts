import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theFRequests } from '../../vod/caches/messages.ts';
import { theFriends } from '../../vod/caches/people.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { theUser } from '../../vod/users.ts';
import { busy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { drawNames } from '../ui/players/names.ts';
import { addPlayerRows } from '../ui/players/playerRow.ts';
import { acceptFriendRequest } from './friends.ts';
import './texts.ts';

/** Who would like to be the player's friend, and is none yet. The latest comes first. */
export function checkFriendRequests(callback: (requests: TubeMessage[]) => void): void {
  const me = theUser.userId;
  theFRequests.get(me, (requests) => {
    const strangers = (friends: readonly string[]): void =>
      callback(requests.filter(({ userId = '' }) => !friends.includes(userId)).toReversed());
    theFriends.get(me, strangers, () => strangers([]));
  });
}

/** Lets the player say yes or no to each of them. It closes when nobody is left. */
class FriendRequests extends fyn_dialog {
  private readonly list = make('ul', 'playerList');
  private readonly question = latest();

  protected override create(): void {
    super.create();
    this.element.id = 'friendRequests';
    this.$body.append(this.list);
    this.listen('vod.friends', () => this.refresh(), window);
    this.listen('fyn.letter', ({ about }) => about === 'friend' && this.refresh(), window);
    this.refresh();
  }

  private refresh(): void {
    const answered = this.question();
    checkFriendRequests(
      this.whileHere(
        answered((requests) => {
          if (!requests.length) return this.close();
          drawNames(
            requests.map(({ userId = '' }) => userId),
            this.whileHere(answered((names) => this.draw(requests, names))),
          );
        }),
      ),
    );
  }

  private draw(requests: readonly TubeMessage[], names: Record<GamesId, Html>): void {
    const rows = requests.map(({ userId = '' }) => ({ userId, name: names[userId], below: answers() }));
    addPlayerRows(rows, (elements) => {
      for (const [i, row] of elements.entries()) {
        const { accept, ignore } = partsOf(row, 'accept', 'ignore');
        const rid = requests[i]?.system?.rid ?? '';
        onClick(accept, () =>
          acceptFriendRequest(
            rid,
            busy(this)(() => this.refresh()),
          ),
        );
        onClick(ignore, () => {
          theFRequests.pull(theUser.userId, ({ system }) => system?.rid === rid);
          this.refresh();
        });
      }
      setContent(this.list, ...elements);
    });
  }
}

const answers = (): Html => html`<div class="answers">
  <button class="button accept">${string('buttonAccept')}</button>
  <button class="button quiet ignore">${string('buttonIgnore')}</button>
</div>`;

/** Opens the list of them, and calls back when it has gone. */
export function renderFriendRequests(closed: () => void): void {
  const dialog = FriendRequests.on(make('div'), { title: string('titleFriendRequests') });
  dialog.closed.hear(closed);
}
