import { string } from '../../core/strings.ts';
import { make, partsOf, removeInPlace } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theFRequests } from '../../vod/caches/messages.ts';
import { theFriends } from '../../vod/caches/people.ts';
import type { TubeMessage } from '../../vod/records.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { drawNames } from '../ui/players/names.ts';
import { playerRow } from '../ui/players/playerRow.ts';
import { showPortraits } from '../ui/players/portrait.ts';
import { acceptFriendRequest } from './friends.ts';
import './texts.ts';

/** Returns open friend requests from players who are not friends yet, newest first. */
export function checkFriendRequests(callback: (requests: TubeMessage[]) => void): void {
  const me = theUser.userId;
  theFRequests.get(me, (requests) => {
    const strangers = (friends: readonly string[]): void =>
      callback(requests.filter(({ userId = '' }) => !friends.includes(userId)).toReversed());
    theFriends.get(me, strangers, () => strangers([]));
  });
}

/** Lets the player accept or ignore friend requests. Closes when none is left. */
class FriendRequests extends fyn_dialog {
  private readonly list = make('ul', 'playerList');
  private readonly latestRequest = latest();
  /** By the id of the request. */
  private readonly rows = new Map<string, HTMLElement>();

  protected override create(): void {
    super.create();
    this.element.id = 'friendRequests';
    this.$body.append(this.list);
    this.listen('vod.friends', () => this.refresh(), window);
    this.listen('fyn.letter', ({ about }) => about === 'friend' && this.refresh(), window);
    this.refresh();
  }

  private refresh(): void {
    const answered = this.latestRequest();
    checkFriendRequests(
      this.whileAlive(
        answered((requests) => {
          if (!requests.length) return this.close();
          drawNames(
            requests.map(({ userId = '' }) => userId),
            this.whileAlive(answered((names) => this.draw(requests, names))),
          );
        }),
      ),
    );
  }

  /** Answered requests keep their place, so that no other row moves under the player's finger. */
  private draw(requests: readonly TubeMessage[], names: Record<GamesId, Html>): void {
    const open = new Set(requests.map(idOf));
    for (const [id, row] of this.rows) {
      if (open.has(id) || row.inert) continue;
      this.rows.delete(id);
      removeInPlace(row);
    }
    const fresh = requests.filter((request) => !this.rows.has(idOf(request)));
    const rows = fresh.map((request) => this.row(request, names));
    showPortraits(...rows);
    this.list.append(...rows);
  }

  private row(request: TubeMessage, names: Record<GamesId, Html>): HTMLElement {
    const { userId = '' } = request;
    const id = idOf(request);
    const row = playerRow({ userId, name: names[userId], below: answers() });
    const { accept, ignore } = partsOf(row, 'accept', 'ignore');
    const isIt = (one: TubeMessage): boolean => idOf(one) === id;
    this.rows.set(id, row);
    onClick(accept, () => {
      row.inert = true;
      // If accepting has failed, the player can try again. A request that the server has refused for good disappears.
      const finish = (accepted: boolean): (() => void) =>
        this.whileAlive(() => {
          theFRequests.get(theUser.userId, (left) => {
            row.inert = accepted && !left.some(isIt);
          });
          this.refresh();
        });
      acceptFriendRequest(id, finish(true), finish(false));
    });
    onClick(ignore, () => {
      theFRequests.pull(theUser.userId, isIt);
      this.refresh();
    });
    return row;
  }
}

const idOf = ({ system }: TubeMessage): string => system?.rid ?? '';

const answers = (): Html => html`<div class="answers">
  <button class="button accept">${string('buttonAccept')}</button>
  <button class="button quiet ignore">${string('buttonIgnore')}</button>
</div>`;

/** Opens the list of friend requests, and calls back when it has closed. */
export function renderFriendRequests(closed: () => void): void {
  const dialog = FriendRequests.on(make('div'), { title: string('titleFriendRequests') });
  dialog.closed.addListener(closed);
}
