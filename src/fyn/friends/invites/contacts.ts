import { toPromise } from '../../../core/flow.ts';
import { GC } from '../../../core/gc.ts';
import { path } from '../../../core/path.ts';
import { callExternal } from '../../../platform/outside/callExternal.ts';
import type { AddressEntry, PhonePlugin } from '../../../platform/outside/native.ts';
import { type NamedId, theCountries } from '../../../vod/caches/names.ts';
import { User } from '../../../vod/user/user.ts';

/** Version of the phone's plug-in from which on people are invited by email. */
export const EMAIL_VERSION = 3;

/** The people in the phone's address book, and the countries that were used to read their numbers. */
export interface Contacts {
  people: AddressEntry[];
  locale?: string;
  countryId?: string;
  phoneCountryId?: string;
}

/** Milliseconds. The phone may have to ask for permission first, and some address books are large. */
const READ_TIMEOUT = 30_000;

/**
 * Asks the plug-in for data. The result is undefined if it refuses. If it does not respond in time, the promise is
 * rejected, so that no further requests follow.
 */
const askPlugin = <T>(
  ask: (found: (value: T) => void, refused: () => void) => void,
): Promise<T | undefined> =>
  new Promise((done, fail) => {
    const refused = (): void => done(undefined);
    callExternal((answered) => ask(answered(done), answered(refused)), fail, READ_TIMEOUT);
  });

/**
 * Reads the address book. Without phone numbers, the result is undefined. Without email addresses, the list is empty.
 */
export async function readContacts(phone: PhonePlugin): Promise<Contacts | undefined> {
  if (phone.version >= EMAIL_VERSION) {
    const people = await askPlugin<AddressEntry[]>((...callbacks) => phone.emails(...callbacks));
    return people && { people };
  }
  const places = await readCountries(phone);
  const people = await readNumbers(phone, places);
  return people.length ? { ...places, people } : undefined;
}

/** Finds the phone's country by its settings, its IP address and its number. */
async function readCountries(phone: PhonePlugin): Promise<Omit<Contacts, 'people'>> {
  const locale = await askPlugin<string | undefined>((success, fail) =>
    GC.native.ready && phone.locale ? phone.locale(success, fail) : fail(),
  );
  if (!locale) return {};
  const place = await toPromise<{ countryId?: string }>((success, fail) =>
    User.instance.get(path`/1/ipcountry`, success, fail),
  );
  const own = await askPlugin<string | undefined>((...callbacks) => phone.me(...callbacks));
  return { locale, countryId: place?.countryId, phoneCountryId: await countryOf(own) };
}

export const dialled = (number: string): string => number.replace(/[^\d+]/g, '');

/**
 * Returns the country of a number that begins with a calling code. If several countries share the code, the first one
 * counts.
 */
async function countryOf(number = ''): Promise<string | undefined> {
  const digits = dialled(number);
  if (!digits.startsWith('+')) return undefined;
  const countries = await toPromise<NamedId[]>((...callbacks) => theCountries.get(...callbacks));
  return countries?.find(({ code }) => code && digits.startsWith(String(code), 1))?.id;
}

/** Reads the phone numbers once for each country, because each finds some that the others miss. */
async function readNumbers(
  phone: PhonePlugin,
  { locale, countryId, phoneCountryId }: Omit<Contacts, 'people'>,
): Promise<AddressEntry[]> {
  const people = (await askPlugin<AddressEntry[] | undefined>((success) => phone.address(success))) ?? [];
  for (const country of new Set([countryId, phoneCountryId])) {
    if (!country || country === locale) continue;
    const known = new Set(people.map(({ number }) => number));
    const more = await askPlugin<AddressEntry[] | undefined>((success) => phone.address(country, success));
    people.push(...(more ?? []).filter(({ number }) => !known.has(number)));
  }
  const { all } = phone;
  const found =
    people.length || !all
      ? people
      : await askPlugin<AddressEntry[] | undefined>((success) => phone.all?.(success));
  // Phones also return people without a name.
  const nameOf = ({ name }: Partial<AddressEntry>): string => name ?? '';
  return (found ?? []).toSorted((a, b) => nameOf(a).localeCompare(nameOf(b)));
}
