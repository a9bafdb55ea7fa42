import { string } from '../../core/strings.ts';
import { make, remove } from '../../platform/dom.ts';
import type { AuctionSearch } from '../api/endpoints/auctions.ts';
import { showWalletAnyway } from '../doors.ts';
import { access } from '../models/auctions.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { theItem } from '../models/items.ts';
import { setBackground, setPictureVariables } from '../pictures.ts';
import { fyn_btnGroup } from '../ui/controls/buttonGroup.ts';
import { fyn_searchBar } from '../ui/controls/searchBar.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { coin } from '../ui/money/price.ts';
import { stepBack } from '../ui/screen/pageHead.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { showAuction } from './auctionDetail.ts';
import { fyn_auctionList } from './auctionList.ts';
import { showNoAccess } from './noAccess.ts';
import './texts.ts';

/** Parameters of a link to the auction house. Only one of them is set. */
export interface AuctionQuery {
  userId?: string;
  itemId?: string;
  listingId?: string;
  search?: string;
}

const FILTERS = ['all', 'watchlist', 'user'] as const;

/** The auction house: all auctions, those that the player watches, and their own. */
class fyn_auction extends Screen<AuctionQuery> {
  private readonly bar = fyn_searchBar.on(make('div'));
  private readonly list = fyn_auctionList.on(make('div'), { more: (name) => this.searchAll(name) });
  private readonly tabs = fyn_tabs.on(make('div'), {
    tabs: [
      { tabId: 'all', tabName: string('tabAuction') },
      { tabId: 'watchlist', tabName: string('tabWatchList') },
      { tabId: 'user', tabName: string('tabMyListing') },
    ],
  });

  protected override create(): void {
    super.create();
    this.setTitle(string('titleAuction'));
    // If the player is refused, these elements are never added to the screen, so they have to be removed separately.
    for (const { element } of [this.bar, this.list, this.tabs]) this.addCleanup(() => remove(element));
    access(
      this.whileAlive((requiredTrophies) => {
        if (requiredTrophies) refuse(requiredTrophies);
        else this.find();
      }),
    );
  }

  /** Shows what the link asks for. The search field shows the name of a player or item, but the id of an auction. */
  private find(): void {
    const { userId, itemId, listingId, search } = this.options;
    const open = this.whileAlive((wanted?: string, name?: string) => this.open(wanted, name));
    if (userId) getFriendlyDisplay(userId, ({ display }) => open(userId, display));
    else if (itemId) {
      theItem.one(
        itemId,
        (item) => open(String(item.itemId), item.itemDisplayName),
        () => open(),
      );
    } else if (listingId) {
      this.open(listingId, listingId, 'all');
      // Tied to this screen only. Otherwise, a dialog at the start of the game would prevent the auction from opening.
      showAuction(
        listingId,
        (name) => this.searchAll(name),
        (callback) => this.whileAlive(callback),
      );
    } else open(search, search);
  }

  private open(search?: string, name = '', state: AuctionSearch['state'] = 'active'): void {
    const { element, tabs, bar, list } = this;
    element.classList.add('auctionHouse', 'wide');
    setBackground(element, 'retina_wood');
    setPictureVariables(element, 'auctioneer');
    bar.write(name);
    bar.searched.addListener((text) => this.searchAll(text));
    tabs.open.addListener(({ index }) => {
      bar.element.hidden = index > 0;
      list.show({ filter: FILTERS[index] });
    });
    list.setOptions({ search, state });
    this.draw(tabs.element, list.element, make('div', 'filters', bar.element, ...this.filters(state)));
    tabs.select(0);
  }

  private filters(state: AuctionSearch['state']): HTMLElement[] {
    const States = fyn_btnGroup<AuctionSearch['state']>;
    const states = States.on(make('div'), {
      value: state,
      btnList: [
        { btnData: 'all', label: string('buttonAll') },
        { btnData: 'active', label: string('buttonActive') },
        { btnData: 'expired', label: string('buttonExpired') },
      ],
    });
    const Types = fyn_btnGroup<AuctionSearch['type']>;
    const types = Types.on(make('div'), {
      value: 'all',
      btnList: [
        { btnData: 'all', label: string('buttonAll') },
        { btnData: 'bbs', label: coin('icon_barnbucks') },
        { btnData: 'vc', label: coin('icon_credits') },
      ],
    });
    states.element.ariaLabel = string('labelWhichAuctions');
    types.element.ariaLabel = string('labelWhichMoney');
    states.changed.addListener((wanted) => this.list.show({ state: wanted }));
    types.changed.addListener((wanted) => this.list.show({ type: wanted }));
    return [states.element, types.element];
  }

  /** Searches all auctions for a text. */
  private searchAll(search: string): void {
    this.bar.write(search);
    this.list.setOptions({ search });
    this.tabs.select(0);
  }
}

/** Returns to the previous screen, and shows the reason there. */
function refuse(requiredTrophies: number): void {
  addEventListener('hashchange', () => showNoAccess(requiredTrophies, showWalletAnyway), { once: true });
  stepBack();
}

export const openAuctions = (wanted: AuctionQuery = {}): void => void fyn_auction.on(mainArea(), wanted);
