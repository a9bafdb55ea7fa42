import { read } from '../../../core/flow.ts';
import { GC } from '../../../core/gc.ts';
import { path } from '../../../core/path.ts';
import { askOutside } from '../../../platform/outside/ask.ts';
import type { AddressEntry, PhonePlugin } from '../../../platform/outside/native.ts';
import { type NamedId, theCountries } from '../../../vod/caches/names.ts';
import { User } from '../../../vod/user/user.ts';

/** From this version on, the app's plug-in writes to the people in the address book by e-mail. */
export const WRITES_MAILS = 3;

/** The people in the phone's address book, and the countries from which their numbers were read. */
export interface Contacts {
  people: AddressEntry[];
  locale?: string;
  countryId?: string;
  phoneCountryId?: string;
}

/** In milliseconds: the phone may have to ask the player first, and some know thousands of people. */
const READING = 30_000;

/** What the plug-in says; nothing where it refuses. Where it is silent, there is no point in asking for more. */
const hear = <T>(ask: (found: (value: T) => void, refused: () => void) => void): Promise<T | undefined> =>
  new Promise((done, fail) => {
    const refused = (): void => done(undefined);
    askOutside((answered) => ask(answered(done), answered(refused)), fail, READING);
  });

/** Without anybody to write to, there is no list. An address book without e-mail addresses is an empty one. */
export async function readContacts(phone: PhonePlugin): Promise<Contacts | undefined> {
  if (phone.version >= WRITES_MAILS) {
    const people = await hear<AddressEntry[]>((...heard) => phone.emails(...heard));
    return people && { people };
  }
  const places = await readCountries(phone);
  const people = await readNumbers(phone, places);
  return people.length ? { ...places, people } : undefined;
}

/** Where the phone is at home, as its settings, its address in the net and its number say. */
async function readCountries(phone: PhonePlugin): Promise<Omit<Contacts, 'people'>> {
  const locale = await hear<string | undefined>((success, fail) =>
    GC.native.ready && phone.locale ? phone.locale(success, fail) : fail(),
  );
  if (!locale) return {};
  const place = await read<{ countryId?: string }>((success, fail) =>
    User.instance.get(path`/1/ipcountry`, success, fail),
  );
  const own = await hear<string | undefined>((...heard) => phone.me(...heard));
  return { locale, countryId: place?.countryId, phoneCountryId: await countryOf(own) };
}

export const dialled = (number: string): string => number.replace(/[^\d+]/g, '');

/** The country of a number that begins with a dialling code. Of several that share it, the first by name. */
async function countryOf(number = ''): Promise<string | undefined> {
  const digits = dialled(number);
  if (!digits.startsWith('+')) return undefined;
  const countries = await read<NamedId[]>((...heard) => theCountries.get(...heard));
  return countries?.find(({ code }) => code && digits.startsWith(String(code), 1))?.id;
}

/** Each country reads the numbers in its own way, and finds some that the others do not. */
async function readNumbers(
  phone: PhonePlugin,
  { locale, countryId, phoneCountryId }: Omit<Contacts, 'people'>,
): Promise<AddressEntry[]> {
  const people = (await hear<AddressEntry[] | undefined>((success) => phone.address(success))) ?? [];
  for (const country of new Set([countryId, phoneCountryId])) {
    if (!country || country === locale) continue;
    const known = new Set(people.map(({ number }) => number));
    const more = await hear<AddressEntry[] | undefined>((success) => phone.address(country, success));
    people.push(...(more ?? []).filter(({ number }) => !known.has(number)));
  }
  const { all } = phone;
  const found =
    people.length || !all
      ? people
      : await hear<AddressEntry[] | undefined>((success) => phone.all?.(success));
  return (found ?? []).toSorted((a, b) => Number(a.name > b.name) - Number(a.name < b.name));
}
