import { make, setContent } from '../../../platform/dom.ts';
import { Signal } from '../../../platform/signal.ts';
import { Widget } from '../../../platform/widget.ts';
import type { GamesId } from '../../api/records.ts';
import { getPeople, type Person } from '../../models/people.ts';
import { getDisplay } from './names.ts';
import { addPlayerRows, type PlayerRow } from './playerRow.ts';

export interface UserlistOptions {
  /** Ids of the players, in the order of the rows. */
  userIds: readonly GamesId[];
  title?: string;
}

/**
 * A list of players with a title, such as the members of a team. Subclasses can add content to the rows, or change
 * their order.
 */
export class fyn_userlist<O extends UserlistOptions = UserlistOptions> extends Widget<O> {
  static override defaults: Partial<UserlistOptions> = { userIds: [] };
  /** Fires when all rows are in the list. */
  readonly done = new Signal();
  protected readonly list = make('ul', 'playerList');

  protected override create(): void {
    super.create();
    this.element.classList.add('panel2');
    const title = this.title();
    if (title) this.element.append(title);
    this.list.style.setProperty('--awaited', String(this.options.userIds.length));
    this.element.append(this.list);
    // The name of a player changes when they are blocked.
    this.listen('fyn.player', (userId) => this.options.userIds.includes(userId) && this.fill(), window);
    this.fill();
  }

  private fill(): void {
    this.getUsers(
      this.whileAlive((users) => {
        const rows = users.map((user, index) => ({
          userId: user.userId,
          name: getDisplay(user.farmer, user.display),
          ...this.row(user, index),
        }));
        addPlayerRows(rows, (elements) => setContent(this.list, ...elements));
        this.done.publish();
      }),
    );
  }

  protected title(): HTMLElement | undefined {
    return this.options.title ? make('h2', 'title', this.options.title) : undefined;
  }

  protected getUsers(callback: (users: Person[]) => void): void {
    getPeople(this.options.userIds, callback);
  }

  /** Returns additional content for the row of a player. */
  protected row(_user: Person, _index: number): Partial<PlayerRow> {
    return {};
  }
}
