import { retryWhenOnline } from '../../core/connection.ts';
import { dateText } from '../../core/dates.ts';
import { path } from '../../core/path.ts';
import { isText, serverText, string, type TextKey } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { entryOf } from '../../vod/merge.ts';
import { listed } from '../../vod/shapes.ts';
import { type Transaction, transactions } from '../../vod/user/payments.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { gc_scrollex } from '../../widgets/scrollex.ts';
import { onClick } from '../../widgets/taps.ts';
import type { CropCoinEntry } from '../api/endpoints/store.ts';
import type { ItemId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theItem } from '../models/items.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { fyn_tabs } from '../ui/controls/tabs.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import type { FailureCallback } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { followPayment, hasPhone, NEEDS_PIN } from './payByPhone.ts';
import './texts.ts';

/** History of the player's credits, payments and crop coins. */

interface Dated {
  created?: number | string;
  updated?: number | string;
}

interface CreditEntry extends Dated {
  points: number;
  /** May contain a JSON object with details. */
  memo?: string;
  app: string;
}

interface CreditMemo {
  type?: string;
  itemId?: ItemId;
  quantity?: number;
  stringKey?: string;
}

/** Memo types that refer to an item of this game. */
const WITH_ITEMS = ['fyn', 'auction'];

/** Item names by item id. The keys are strings, because memos contain ids as numbers or strings. */
type Names = Map<string, string>;
type ShowRows = (rows: Html[]) => void;
type Source = (offset: number, size: number, show: ShowRows, failed: FailureCallback) => void;

const SOURCES: Record<string, Source> = {
  wallet(offset, size, show, failed) {
    const draw = (entries: CreditEntry[]): void => {
      const memos = entries.map(({ memo }) => readMemo(memo));
      const ids = memos.flatMap(({ type = '', itemId }) =>
        WITH_ITEMS.includes(type) && itemId ? [itemId] : [],
      );
      itemNames(ids, (names) =>
        show(
          entries.map((entry, i) =>
            moneyChange(entry, entry.points, creditText(entry.app, memos[i] ?? {}, names)),
          ),
        ),
      );
    };
    User.instance.get(path`/1/history/me?offset=${offset}&size=${size}`, listed(draw), failed);
  },
  trans(offset, size, show, failed) {
    const draw = (payments: Transaction[]): void => show(payments.map(payment));
    transactions(User.instance, { active: 1, offset, size }, draw, failed);
  },
  cropCoins(offset, size, show, failed) {
    const draw = (entries: CropCoinEntry[]): void =>
      itemNames(
        entries.flatMap(({ memo }) => memo?.itemId || memo?.targetItemId || []),
        (names) => show(entries.map((entry) => moneyChange(entry, entry.amount, coinText(entry, names)))),
      );
    fyn.api.getCCHistory(theUser.userId, { offset, size }, draw, failed);
  },
};

const MoneyList = gc_scrollex<Html | HTMLElement, undefined>;

class Transactions extends Screen {
  private readonly area = make('div', 'flex1');

  protected override create(): void {
    super.create();
    this.setTitle(string('titleTrans'));
    const strip = make('div');
    this.element.classList.add('transactions', 'screenColumn');
    this.draw(strip, this.area);
    const tabs = fyn_tabs.on(strip, {
      tabs: [
        { tabId: 'wallet', tabName: string('labelWallet') },
        { tabId: 'trans', tabName: string('titlePayments') },
        { tabId: 'cropCoins', tabName: string('titleCropCoins') },
      ],
    });
    tabs.open.addListener(({ tab }) => this.list(SOURCES[tab.tabId]));
    tabs.select(0);
  }

  private list(source: Source | undefined): void {
    if (!source) return;
    const place = make('div', 'moneyList');
    setContent(this.area, place);
    const list = MoneyList.on(place, {
      getter: (offset, size, callback, failed) =>
        source(
          offset,
          size,
          (rows) => callback(offset || rows.length ? rows : [emptyList(string('labelEmptyList'), 'div')]),
          // The "More" button tries again.
          (first, error = {}) => {
            failed();
            const { unreachable } = typeof first === 'object' ? first : error;
            if (unreachable) retryWhenOnline(more);
            else if (place.isConnected) smokeySimple(string('errorServerTrouble'));
          },
        ),
      render: (row, entry) => setContent(row, entry),
      strings: () => string('labelMore'),
      pulldown: 1,
    });
    const more = list.whileAlive(() => void list.next());
    const reload = list.whileAlive(() => void list.clear().next());
    list.pulled.addListener(reload);
    list.next();
    onClick(place, (target) => {
      const guid = target.closest<HTMLElement>('[data-guid]')?.dataset.guid;
      if (guid) followPayment(guid).closed.addListener(reload);
    });
  }
}

function itemNames(ids: ItemId[], callback: (names: Names) => void): void {
  theItem.all(
    [...new Set(ids)],
    (items) =>
      callback(new Map(items.map(({ itemId, itemDisplayName }) => [String(itemId), itemDisplayName]))),
    () => callback(new Map()),
  );
}

const timeOf = ({ updated, created }: Dated): Html =>
  html`<time>${dateText('yyyy-MM-dd HH:mm:ss', updated ?? created)}</time>`;

const moneyChange = (entry: Dated, amount: number, text: string): Html =>
  html`${timeOf(entry)}<b class="${amount < 0 ? 'red' : 'green'}"><bdi dir="ltr">${amount}</bdi></b><span>${text}</span>`;

function readMemo(memo = ''): CreditMemo {
  if (!/^\{.*\}$/.test(memo)) return {};
  try {
    return JSON.parse(memo);
  } catch {
    return {};
  }
}

function creditText(app: string, memo: CreditMemo, names: Names): string {
  const { type, itemId = 0, quantity, stringKey } = memo;
  const name = names.get(String(itemId));
  if (type === 'auction')
    return name && stringKey ? serverText(stringKey, name) : string('labelAuctionHouse');
  if (type === 'fyn' && name) return string('labelItemCount', name, quantity || 1);
  const key = stringKey || app;
  return isText(key) ? serverText(key) : string('labelOther');
}

const CONTEXTS: Record<string, TextKey> = {
  'Level Rewards': 'labelCCHistoryLevelRewards',
  FYNTeamFishing: 'labelCCHistoryTeamFishing',
  FYNTeamFarming: 'labelCCHistoryTeamFarming',
  UnityAds: 'labelCCHistoryWatchedAds',
  Workshop: 'labelCCHistorySpin',
  fishQuest: 'labelCCHistoryFishingQuest',
};

function coinText({ context, memo = {} }: Pick<CropCoinEntry, 'context' | 'memo'>, names: Names): string {
  const { itemId = 0, targetItemId = 0, quantity, qty } = memo;
  const name = names.get(String(itemId)) ?? names.get(String(targetItemId));
  if (name) return string('labelItemCount', name, quantity ?? qty ?? 1);
  return string(entryOf(CONTEXTS, context) ?? 'labelOther');
}

const KINDS: Record<string, TextKey> = {
  PPNP: 'labelGiftVip',
  PPAP: 'labelAutoLoad',
  PP: 'titleCreditPurchase',
};

/** Renders one payment. If it waits for a PIN, the player can open it again. */
function payment(entry: Transaction): Html {
  const { response, action, guid } = entry;
  const itemRef = entry.itemRef ?? '';
  const price = /\d+_\d+/.exec(itemRef)?.[0].replace('_', '.') ?? '???';
  const kind = entryOf(KINDS, itemRef.split('_', 1)[0] ?? '');
  const status = statusText(response);
  const needsPin = response === 202 && action === NEEDS_PIN && hasPhone();
  const state = needsPin ? html`<button class="link" data-guid="${guid}">${status}</button>` : status;
  return html`${timeOf(entry)}<b>${price}</b><span>${kind && string(kind)}<small>${state}</small></span>`;
}

function statusText(response: number): string {
  if (response === 200) return string('walletStatus200');
  const key = `walletStatus${response}`;
  return string('labelItemCount', isText(key) ? serverText(key) : string('walletStatus505'), response);
}

export const showTransactions = (): void => void Transactions.on(mainArea());
