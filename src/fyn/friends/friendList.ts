import { now } from '../../core/clock.ts';
import { retryOnFailure } from '../../core/connection.ts';
import { each_na } from '../../core/flow.ts';
import { inGroups } from '../../core/records.ts';
import { string } from '../../core/strings.ts';
import { make, partOf, partsOf, remove, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { GROUP } from '../../vod/requestInGroups.ts';
import { theUser } from '../../vod/users.ts';
import { shieldPlace } from '../../widgets/shield.ts';
import type { GamesId } from '../api/records.ts';
import { theFarmerProfile, theFarmStatus } from '../models/farmers.ts';
import { theFavoriteFarmers } from '../models/social.ts';
import { picture } from '../pictures.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { showFarmStatus } from '../ui/controls/farmStatus.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { getDisplay } from '../ui/players/names.ts';
import { addPlayerRows } from '../ui/players/playerRow.ts';
import { userProfilePicHandler } from '../ui/players/portrait.ts';
import { timeAgo } from '../ui/words/durations.ts';
import { type Friend, type FriendOrder, filterByName, inOrder, isOnline } from './friendOrder.ts';
import {
  applyFavorites,
  listFriends,
  nameFriends,
  PAGE,
  type ReportProgress,
  readFriends,
} from './readFriends.ts';
import './texts.ts';

interface FriendsOptions {
  sortBy: FriendOrder;
  /** Shows only friends whose name contains this text. */
  filter: string;
  includeMyself: boolean;
  /** A friend who is not listed. */
  except?: GamesId;
  /** Called when a row is tapped. Without it, a tap shows details of the friend. */
  chosen?: (userId: GamesId) => void;
}

const NAMES_DELAY = 500;
/** Milliseconds without scrolling until details are loaded. */
const SCROLL_PAUSE = 150;
/** Pixels. Rows within this distance of the visible area load their details, too. */
const PRELOAD_DISTANCE = 300;

/** A scrolling list of the player's friends. */
export class fyn_friends extends Widget<FriendsOptions> {
  static override defaults: FriendsOptions = { sortBy: 'online', filter: '', includeMyself: false };
  /** Raised with the number of friends whenever the list has restarted and its first rows are there. */
  readonly counted = new Signal<number>();
  /** All friends, once they have loaded. */
  private friends: Friend[] | undefined;
  private shown: Friend[] = [];
  /** While the player types a filter, all friends are searched, even in the list of favourites. */
  private searching = false;
  private readonly lists = latest();
  /** Wraps the callbacks for the current list. Responses for an earlier list are ignored. */
  private answered = this.lists();
  /** Rows whose details have not been loaded yet. */
  private rowsWithoutDetails: HTMLElement[] = [];
  private stopWaiting = (): void => {};
  private readonly pages = fyn_pages.on(this.element, {
    size: PAGE,
    load: (...page) => this.load(...page),
  });

  protected override create(): void {
    super.create();
    this.element.classList.add('friendList', 'playerList');
    this.listen('vod.friends', this.update, window);
    this.listen('fyn.favorites', () => this.markFavorites(), window);
    this.listenNative(this.element, 'scroll', () => this.completeSoon());
    // Starts before the first layout, but after the owner has added its listeners.
    queueMicrotask(this.whileAlive(() => this.pages.restart()));
  }

  override _setOption<K extends keyof FriendsOptions>(key: K, value: FriendsOptions[K]): void {
    super._setOption(key, value);
    this.searching = key === 'filter' && Boolean(value);
    // A new order needs current data. A filter uses the names that have already loaded.
    if (key !== 'filter') this.friends = undefined;
    this.pages.restart();
  }

  private load(offset: number, ended: PageEnded): void {
    if (offset) return this.draw(offset, ended);
    this.answered = this.lists();
    const { answered } = this;
    const begin = (friends: Friend[]): void => {
      this.friends = friends;
      // The filter needs the names of all friends.
      if (this.options.filter) nameFriends(friends, this.whileAlive(answered(start)));
      else start();
    };
    const start = (): void => {
      this.shown = this.choose(this.friends ?? []);
      this.draw(0, (...page) => {
        ended(...page);
        this.counted.publish(this.friends?.length ?? 0);
      });
    };
    if (this.friends) begin(this.friends);
    else this.read(this.whileAlive(answered(begin)), () => ended());
  }

  private read(success: (friends: Friend[]) => void, fail: () => void): void {
    setContent(this.pages.end, this.loadingSign);
    const ready = (friends: Friend[]): void => {
      success(friends);
      this.later(() => this.nameAll(friends), NAMES_DELAY);
    };
    this.list((userIds) => readFriends(userIds, this.options.sortBy, this.showProgress, ready, fail), fail);
  }

  /**
   * Loads the names in the background, so that neither scrolling nor searching waits for them. This happens in the
   * order of the list, in groups that are small enough not to delay a frame.
   */
  private nameAll(friends: readonly Friend[]): void {
    each_na(
      inGroups([...new Set([...this.shown, ...friends])], GROUP),
      2,
      (group, next) => nameFriends(group, this.whileAlive(next)),
      () => {},
    );
  }

  /** True if the list says that no friend was found. */
  get isEmpty(): boolean {
    return Boolean(this.element.querySelector('.emptyList'));
  }

  /** True if the list only contains favourites. */
  private get onlyFavorites(): boolean {
    return this.options.sortBy === 'fav' && !this.searching;
  }

  /** Applies the order and the filter. */
  private choose(friends: readonly Friend[]): Friend[] {
    const { sortBy, filter } = this.options;
    const order = sortBy === 'fav' && this.searching ? 'online' : sortBy;
    return filterByName(inOrder(friends, order), filter);
  }

  private list(success: (userIds: GamesId[]) => void, fail: (status: number) => void): void {
    const { includeMyself, except } = this.options;
    listFriends((friends) => {
      const userIds = friends.filter((userId) => userId !== except);
      success(includeMyself ? [theUser.userId, ...userIds] : userIds);
    }, fail);
  }

  /** Shows the progress while the list loads. */
  private readonly loadingSign = make(
    'div',
    'onTheWay',
    html`${picture('emo_RollOverEmote')}<progress class="bar" max="100" value="0"></progress><small class="words"></small>`,
  );

  private readonly showProgress: ReportProgress = (part, percent) => {
    partOf(this.loadingSign, 'bar', HTMLProgressElement).value = percent;
    partsOf(this.loadingSign, 'words').words.textContent = `${string(`progress${part}`)} ${percent}%`;
  };

  private draw(offset: number, ended: PageEnded): void {
    const friends = this.shown.slice(offset, offset + PAGE);
    if (!offset && !friends.length) return ended(false, [this.emptyRow()]);
    const draw = (): void => this.rows(friends, (rows) => ended(offset + PAGE < this.shown.length, rows));
    nameFriends(friends, this.whileAlive(this.answered(draw)));
  }

  private rows(friends: readonly Friend[], place: (rows: HTMLElement[]) => void): void {
    const { chosen } = this.options;
    const rows = addPlayerRows(
      friends.map((friend) => ({
        userId: friend.userId,
        name: getDisplay({}, friend.display),
        below: lastOnline(friend),
        end: html`<i class="star" role="img" aria-label="${string('labelFavorite5')}">★</i>${!chosen && html`<span class="farmStatus"></span>`}`,
        classes: friend.favorite ? 'fav' : '',
        chosen: chosen && (() => chosen(friend.userId)),
      })),
      (elements) => {
        for (const row of elements) {
          // The list below a dialog contains the same friends, and ids must be unique.
          row.id = `${chosen ? 'pick' : 'friend'}_${row.dataset.uid}`;
          if (!chosen) userProfilePicHandler(row, row.dataset.uid ?? '');
        }
        place(elements);
      },
    );
    this.rowsWithoutDetails.push(...rows);
    this.completeSoon();
  }

  /** Loads further details when the list stops scrolling. Rows that only pass by cause no requests. */
  private completeSoon(): void {
    this.stopWaiting();
    this.stopWaiting = this.later(() => this.complete(), SCROLL_PAUSE);
  }

  private complete(): void {
    const { top, bottom } = this.element.getBoundingClientRect();
    const near: HTMLElement[] = [];
    this.rowsWithoutDetails = this.rowsWithoutDetails.filter((row) => {
      const box = row.getBoundingClientRect();
      const isNear = box.bottom > top - PRELOAD_DISTANCE && box.top < bottom + PRELOAD_DISTANCE;
      if (isNear && row.isConnected) near.push(row);
      return !isNear && row.isConnected;
    });
    if (near.length) this.addDetails(near);
  }

  private addDetails(rows: readonly HTMLElement[]): void {
    const userIds = rows.map(({ dataset }) => dataset.uid ?? '');
    const each = (add: (row: HTMLElement, userId: GamesId) => void): void => {
      for (const row of rows) if (row.isConnected) add(row, row.dataset.uid ?? '');
    };
    theFarmerProfile.all(userIds, (farmers) =>
      each((row, userId) => {
        const { name } = partsOf(row, 'name');
        setContent(name, getDisplay(farmers[userId] ?? {}, name.textContent ?? ''));
      }),
    );
    // A list for choosing a friend does not show their farms.
    if (this.options.chosen) return;
    theFarmStatus.all(userIds, (farms) => each((row, userId) => showFarmStatus(row, farms[userId])));
  }

  private emptyRow(): HTMLElement {
    const { filter, chosen } = this.options;
    if (this.onlyFavorites) return emptyList(string('bodyNoFavorites'));
    if (!filter) return emptyList(string('labelEmptyFriend'));
    const found = string('bodyNoFriendNamed');
    // The dialog for choosing a friend has no search button.
    return emptyList(chosen ? found : `${found} ${string('hintSearchAll')}`);
  }

  /** Adds new friends and removes former ones. The others keep their place. */
  private readonly update = this.whileAlive((): void => {
    if (!this.friends) return;
    this.list(
      this.whileAlive((userIds) => {
        const now = new Set(userIds);
        const before = new Set(this.friends?.map(({ userId }) => userId));
        for (const userId of before) if (!now.has(userId)) this.drop(userId);
        const fresh = userIds.filter((userId) => !before.has(userId));
        if (fresh.length)
          readFriends(
            fresh,
            this.options.sortBy,
            () => {},
            (friends) =>
              nameFriends(
                friends,
                this.whileAlive(() => this.add(friends)),
              ),
            () => {},
          );
      }),
      retryOnFailure(this.update),
    );
  });

  private drop(userId: GamesId): void {
    const stays = (friend: Friend): boolean => friend.userId !== userId;
    this.friends = this.friends?.filter(stays);
    this.shown = this.shown.filter(stays);
    const row = this.rowOf(userId);
    if (row) {
      shieldPlace(this.element);
      remove(row);
      this.pages.onRowRemoved();
    }
    if (!this.shown.length) this.pages.restart();
  }

  /** New friends are added at the top until the list restarts. */
  private add(friends: readonly Friend[]): void {
    const fresh = friends.filter(({ userId }) => !this.friends?.some((known) => known.userId === userId));
    const shown = this.choose(fresh);
    this.friends?.push(...fresh);
    if (!shown.length) return;
    if (!this.shown.length) return this.pages.restart();
    this.shown.unshift(...shown);
    this.rows(shown, (rows) => {
      // Another friend is under the finger now, so taps are blocked for a moment.
      shieldPlace(this.element);
      this.element.prepend(...rows);
    });
  }

  private markFavorites(): void {
    theFavoriteFarmers.get(
      this.whileAlive((favorites) => {
        applyFavorites(this.friends ?? [], favorites);
        if (this.onlyFavorites) return this.pages.restart();
        for (const row of this.element.querySelectorAll<HTMLElement>('.playerRow'))
          row.classList.toggle('fav', favorites.includes(row.dataset.uid ?? ''));
      }),
      () => {},
    );
  }

  private rowOf(userId: GamesId): HTMLElement | null {
    return this.element.querySelector<HTMLElement>(`[data-uid="${CSS.escape(userId)}"]`);
  }
}

function lastOnline(friend: Friend): Html | undefined {
  if (isOnline(friend)) return html`<small class="here">${string('lableOnline')}</small>`;
  return Number.isFinite(friend.online) ? html`<small>${timeAgo(now() + friend.online)}</small>` : undefined;
}
