import { escapeUrl, readUrl, safeUrl } from '../platform/address.ts';
import type { Path } from './path.ts';

/** Decoded query parameters. A parameter without "=" is true. */
export type Query = Record<string, string | true>;

export interface Address {
  scheme?: string;
  host?: string;
  /** The default port of the scheme as a number, or the port in the address as a string. */
  port?: number | string;
  path?: string;
  filename?: string;
  query: Query;
  fragment?: string;
}

const WHOLE = /^([a-z][a-z\d+.-]*):\/\/\/?([^/:?#]+)(?::(\d+))?(.*)$/is;
const TAIL = /^(\/[^?#]*)?(?:\?([^#]*))?(?:#(.*))?$/s;
/** One UTF-8 character: a byte and its continuation bytes. */
const ESCAPES = /%[\da-f]{2}(?:%[89ab][\da-f])*/gi;

export function parseUrl(text: string): Address {
  const address: Address = { query: Object.create(null) };
  const [, scheme, host, port, rest] = WHOLE.exec(text) ?? [];
  if (!scheme) return parseQueries(address, text);
  Object.assign(address, { scheme, host, port: port ?? _defaultPort(scheme) });
  return parseQueries(address, rest);
}

/** Parses everything after the host. */
export function parseQueries(address: Address, text: string | undefined): Address {
  const tail = text === undefined ? null : TAIL.exec(text);
  if (!tail) {
    address.query = Object.create(null);
    return address;
  }
  const [, path = '', query, fragment] = tail;
  Object.assign(address, { path, fragment, query: parseQuery(query) });
  if (path) address.filename = path.slice(path.lastIndexOf('/') + 1);
  return address;
}

export function parseQuery(text: string | undefined): Query {
  const query: Query = Object.create(null);
  for (const piece of (text ?? '').split('&').filter(Boolean)) {
    const equals = piece.indexOf('=');
    if (equals > 0) query[decodeUrl(piece.slice(0, equals))] = decodeUrl(piece.slice(equals + 1));
    else query[piece] = true;
  }
  return query;
}

export const queryToString = (query: Query): string =>
  Object.entries(query)
    .map(([key, value]) => `${escapeUrl(key)}=${escapeUrl(String(value))}`)
    .join('&');

export type QueryValues = Record<string, string | number | false | null | undefined>;

/**
 * Adds query parameters to an address, which may have some already. Parameters without a value are left out; 0 is a
 * value.
 */
export function withQuery(address: Path, values: QueryValues): Path;
export function withQuery(address: string, values: QueryValues): string;
export function withQuery(address: string, values: QueryValues): string {
  const given = Object.entries(values).flatMap(([name, value]) =>
    value || value === 0 ? [[name, String(value)]] : [],
  );
  const query = queryToString(Object.fromEntries(given));
  return query ? `${address}${address.includes('?') ? '&' : '?'}${query}` : address;
}

export function urlToString(address: Address): string {
  const { scheme, host, port, path = '', fragment } = address;
  const shown = scheme && port && Number(port) !== _defaultPort(scheme) ? `:${port}` : '';
  const query = queryToString(address.query);
  const start = scheme ? `${scheme}://${host}${shown}` : '';
  return `${start}${path}${query && `?${query}`}${fragment ? `#${fragment}` : ''}`;
}

/** Decodes percent escapes until none is left. "+" stays. */
export function decodeUrl(text: string): string {
  let [escaped, decoded] = ['', text];
  while (decoded !== escaped) {
    escaped = decoded;
    decoded = escaped.replace(ESCAPES, readEscape);
  }
  return decoded;
}

/** Characters. Decoding a longer address from a letter could block the page. */
const LETTER_URL_LIMIT = 8000;
/** Addresses that would sign the reader out, or in as another player. */
const SESSION = /[?&](?:signout|apiKey)\b|#\/logout/;
/** Parameters that sign in by a pin, or change the language or the account in the sister game. Harmless on other sites. */
const SETTINGS = /[?&](?:pin|ak|uid|rdr_token|lang)\b/;

/**
 * Returns an address from a letter if it is safe in a link. Anybody can write letters. Escaped parts are checked too,
 * since the game or another page may decode them, and pass them on.
 */
export function letterUrl(address: string | undefined): string | undefined {
  const safe = safeUrl(address);
  const href = safe && readUrl(safe)?.href;
  if (!href || href.length > LETTER_URL_LIMIT) return undefined;
  const meant = decodeRepeatedly(href);
  // Compares only the host: the game also accepts HTTP addresses, and other sites can redirect back to it.
  const leadsHere = meant.toLowerCase().includes(location.hostname);
  return SESSION.test(meant) || (leadsHere && SETTINGS.test(meant)) ? undefined : safe;
}

/** Decodes an address as if several pages passed it on. Browsers remove tabs and line breaks each time. */
function decodeRepeatedly(text: string): string {
  let [before, decoded] = ['', text];
  while (decoded !== before) {
    before = decoded;
    decoded = decodeUrl(before).replace(/[\t\n\r]/g, '');
  }
  return decoded;
}

export function _defaultPort(scheme: string): number {
  return { https: 443, http: 80 }[scheme.toLowerCase()] ?? 0;
}

function readEscape(bytes: string): string {
  try {
    return decodeURIComponent(bytes);
  } catch {
    // Not UTF-8: each byte is one character.
    return bytes.replace(/%(..)/g, (_, byte: string) => String.fromCharCode(Number.parseInt(byte, 16)));
  }
}
