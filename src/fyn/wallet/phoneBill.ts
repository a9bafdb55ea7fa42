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
import type { Listing } from './listing.ts';

/** What the player's phone company sells, and where it cannot. */

interface Terms {
  lang: string;
  toc?: string;
}
const terms = listOf(record<Terms>({ lang: or(text, '') }, { toc: text }));

/** Companies whose way to pay some phones cannot open. */
const BLOCKED: Record<string, RegExp> = { 'Claro PE': /iPad|iPhone|Windows Phone|BlackBerry/i };

const isBlocked = ({ carrier = '' }: Partial<PricePoint> = {}): boolean =>
  Object.hasOwn(BLOCKED, carrier) && Boolean(BLOCKED[carrier]?.test(navigator.userAgent));

export function readPhonePacks(success: (packs: PricePoint[]) => void, none: () => void): void {
  thePricePoint.get(theUser.userId, (packs) => (isBlocked(packs[0]) ? none() : success(packs)), none);
}

export const readPhoneBill = (callback: (listing: Listing) => void): void =>
  readPhonePacks(
    (packs) => readTerms((terms) => callback({ packs, refills: [], items: [], terms })),
    () => callback({ packs: [], refills: [], items: [] }),
  );

/** The company's terms, in the player's language if there are any; nothing where they cannot be read. */
function readTerms(callback: (terms?: string) => void): void {
  const choose = (answer: { locales?: unknown } | null): void => {
    const locales = terms(answer?.locales) ?? [];
    const own = locales.find(({ lang }) => lang === Utils.languageId());
    callback(own?.toc || locales.find(({ toc }) => toc)?.toc || string('tocBilling'));
  };
  User.instance.get(path`/1/assets/${theUser.userId}`, choose, () => callback());
}

/** Without a company that takes part, the phone app is the way. */
export function offerApp(): void {
  confirm({ body: string('warnNoCarrier') }, () => openPage(string('downloadUrl')));
}
