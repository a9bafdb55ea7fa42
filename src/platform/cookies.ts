import { escapeUrl } from './address.ts';

const DAY = 86_400;

export function readCookie(name: string): string | undefined {
  const start = `${escapeUrl(name)}=`;
  const cookie = all()
    .split('; ')
    .find((one) => one.startsWith(start));
  return cookie === undefined ? undefined : decode(cookie.slice(start.length));
}

/** Sets a cookie for the whole site. With 0 days, removes it. */
export function writeCookie(name: string, value: string, days: number, domain?: string): void {
  const secure = location.protocol === 'https:' ? '; Secure' : '';
  const host = domain ? `; Domain=${domain}` : '';
  const pair = `${escapeUrl(name)}=${escapeUrl(value)}`;
  try {
    // biome-ignore lint/suspicious/noDocumentCookie: callers need a synchronous result, and the Cookie Store API is asynchronous
    document.cookie = `${pair}; Path=/; Max-Age=${days * DAY}; SameSite=Lax${secure}${host}`;
  } catch {}
}

export const removeCookie = (name: string, domain?: string): void => writeCookie(name, '', 0, domain);

/** Reading throws if the game is in an iframe without access to cookies. */
function all(): string {
  try {
    return document.cookie;
  } catch {
    return '';
  }
}

function decode(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}
