import { retryWhenOnline } from '../../core/connection.ts';
import { Utils } from '../../core/language.ts';
import { path } from '../../core/path.ts';
import { string } from '../../core/strings.ts';
import { listOf, or, record, text } from '../../vod/shapes.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import type { PricePoint } from '../api/endpoints/store.ts';
import { thePricePoint } from '../models/prices.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { openPage } from '../ui/money/payElsewhere.ts';
import type { WalletOffers } from './listing.ts';

/** Credit packs that the player's phone company sells, except on devices that cannot pay this way. */

interface Terms {
  lang: string;
  toc?: string;
}
const terms = listOf(record<Terms>({ lang: or(text, '') }, { toc: text }));

/** Phone companies whose payment page does not open on some devices. */
const BLOCKED: Record<string, RegExp> = { 'Claro PE': /iPad|iPhone|Windows Phone|BlackBerry/i };

const isBlocked = ({ carrier = '' }: Partial<PricePoint> = {}): boolean =>
  Object.hasOwn(BLOCKED, carrier) && Boolean(BLOCKED[carrier]?.test(navigator.userAgent));

/** Loads the packs. If the connection is down, waits until it is back. */
export function readPhonePacks(success: (packs: PricePoint[]) => void, none: () => void): void {
  thePricePoint.get(
    theUser.userId,
    (packs) => (isBlocked(packs[0]) ? none() : success(packs)),
    ({ unreachable }) => (unreachable ? retryWhenOnline(() => readPhonePacks(success, none)) : none()),
  );
}

export const readPhoneBill = (callback: (listing: WalletOffers) => void): void =>
  readPhonePacks(
    (packs) => readTerms((terms) => callback({ packs, refills: [], items: [], terms })),
    () => callback({ packs: [], refills: [], items: [] }),
  );

/** Loads the phone company's terms, in the player's language if available. Passes nothing if they fail to load. */
function readTerms(callback: (terms?: string) => void): void {
  const choose = (answer: { locales?: unknown } | null): void => {
    const locales = terms(answer?.locales) ?? [];
    const own = locales.find(({ lang }) => lang === Utils.languageId());
    callback(own?.toc || locales.find(({ toc }) => toc)?.toc || string('tocBilling'));
  };
  User.instance.get(path`/1/assets/${theUser.userId}`, choose, () => callback());
}

/** If no phone company takes part, suggests the phone app instead. */
export function offerApp(): void {
  confirm({ body: string('warnNoCarrier') }, () => openPage(string('downloadUrl')));
}
