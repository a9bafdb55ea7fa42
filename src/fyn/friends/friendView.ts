import { GC } from '../../core/gc.ts';
import { numeral } from '../../core/language.ts';
import { string, type TextKey } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { latest } from '../../platform/latest.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { inviteContacts, showOnlineUsers, showTutorial } from '../doors.ts';
import { picture } from '../pictures.ts';
import { fyn_btnGroup } from '../ui/controls/buttonGroup.ts';
import { fyn_searchBar } from '../ui/controls/searchBar.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { shoutOut } from '../ui/players/shoutOut.ts';
import { findPlayer, renderEmptyProfile } from '../ui/players/tags.ts';
import { insertScrollerTag } from '../ui/screen/ads.ts';
import { getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { smokeyError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { fyn_friends } from './friendList.ts';
import { type FriendOrder, ORDERS } from './friendOrder.ts';
import { chooseFavorites } from './picker.ts';
import { checkFriendRequests, renderFriendRequests } from './requests.ts';
import './texts.ts';

/** Players with fewer friends are offered ways to find more. */
const FEW = 25;
const AFTER_SHOW = 500;

const ORDER_NAMES = {
  online: 'lableOnline',
  status: 'labelStatus',
  help: 'labelHelpful',
  fav: 'labelFavorite5',
} as const;

/** The player's friends, and open friend requests. */
class FriendView extends Screen {
  private order: FriendOrder = 'online';
  private readonly list = make('ul', 'scrollBox');
  private readonly requests = make('button', 'requests');
  private readonly latestRequest = latest();
  private readonly footer = make('li', 'more');

  protected override create(): void {
    super.create();
    this.setTitle(string('labelMyFriends'));
    getStaticVars(({ sortBy }) => {
      this.order = ORDERS.find((order) => order === sortBy) ?? 'online';
    });
    this.element.classList.add('friendView', 'screenColumn', 'paired');
    const [head, orders] = [make('div', 'head'), make('div')];
    this.draw(head, orders, this.list, this.requests);
    const friends = fyn_friends.on(this.list, { sortBy: this.order });
    friends.counted.addListener((count) => this.begin(count));
    this.fillHead(head, friends);
    this.addOrders(orders, friends);
    this.watchRequests();
  }

  private fillHead(head: HTMLElement, friends: fyn_friends): void {
    const shout = make('button', 'plate', picture('megaphoneBrown'));
    shout.ariaLabel = string('labelShoutOut');
    onClick(shout, () => shoutOut((error) => smokeyError('', error)));
    const bar = fyn_searchBar.on(make('div'), { hint: 'bodySearchFriends' });
    bar.typed.addListener((filter) => friends.setOptions({ filter }));
    bar.searched.addListener((name) => name && findPlayer(name, () => showNoMatch(friends)));
    head.append(shout, bar.element);
  }

  private addOrders(place: HTMLElement, friends: fyn_friends): void {
    const btnList = ORDERS.map((order) => ({ label: string(ORDER_NAMES[order]), btnData: order }));
    const Orders = fyn_btnGroup<FriendOrder>;
    Orders.on(place, { btnList, value: this.order }).changed.addListener((order) => {
      this.order = order;
      setStaticVar('sortBy', order);
      friends.setOptions({ sortBy: order });
    });
  }

  private begin(count: number): void {
    this.fillFooter(count);
    insertScrollerTag('friends', this.list, 'playerRow');
    showTutorial(AFTER_SHOW);
  }

  /** Adds buttons below the first rows: ways to find more friends, or to choose favourites. */
  private fillFooter(count: number): void {
    setContent(this.footer);
    if (this.order === 'fav') this.offer('labelChooseFavorite', chooseFavorites);
    else {
      if (CONFIG.me || count < FEW) this.offer('labelFindNewFrd', () => showOnlineUsers(Boolean(CONFIG.me)));
      if (GC.native.phone) this.offer('buttonInvite', inviteContacts);
    }
    partsOf(this.list, 'last').last.before(this.footer);
  }

  private offer(label: TextKey, open: () => void): void {
    const button = make('button', 'button quiet', string(label));
    button.dataset.id = label;
    onClick(button, open);
    this.footer.append(button);
  }

  private watchRequests(): void {
    this.requests.hidden = true;
    onClick(this.requests, () => renderFriendRequests(() => this.drawRequests()));
    this.listen('vod.friends', () => this.drawRequests(), window);
    this.listen('fyn.letter', ({ about }) => about === 'friend' && this.drawRequests(), window);
    this.drawRequests();
  }

  private drawRequests(): void {
    const answered = this.latestRequest();
    checkFriendRequests(
      this.whileAlive(
        answered(({ length }) => {
          this.requests.hidden = !length;
          setContent(this.requests, numeral(length, 'msgFReq'));
        }),
      ),
    );
  }
}

/**
 * Reports that no player has exactly this name. If some friends match the typed text, they stay visible and only a
 * toast appears.
 */
function showNoMatch({ isEmpty }: fyn_friends): void {
  if (isEmpty) renderEmptyProfile();
  else smokeySimple(string('bodyNobodyCalledSo'));
}

export const showFriends = (): void => void FriendView.on(mainArea());
