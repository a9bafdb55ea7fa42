/** Parses an address relative to the page. Returns undefined if it is invalid. */
export function readUrl(address: string): URL | undefined {
  try {
    return new URL(address, document.baseURI);
  } catch {
    return undefined;
  }
}

/**
 * Escapes text for one part of a URL. Half a character, such as the rest of an emoji that was cut, is replaced:
 * `encodeURIComponent` would throw.
 */
export const escapeUrl = (text: string | number): string =>
  encodeURIComponent(String(text).replace(/\p{Surrogate}/gu, '\ufffd'));

/** Whether an address, absolute or relative, leads to the page's own server. */
export const sameOrigin = (address: string): boolean => readUrl(address)?.origin === location.origin;

/**
 * Returns an address from outside if it is safe in a link: a web page, or a page of this site ("/...", "#/...").
 * Returns undefined for any other, such as a script.
 */
export function safeUrl(address: string | undefined): string | undefined {
  if (!address) return undefined;
  if (/^https?:\/\//i.test(address)) return readUrl(address) && address;
  return /^#?\//.test(address) && sameOrigin(address) ? address : undefined;
}

/** Returns the address of an app in the phone's store, which may have its own scheme, or on the web. */
export const storeUrl = (address: string | undefined): string | undefined =>
  address && /^(?:market|amzn|itms|itms-apps):\/\//i.test(address) ? address : safeUrl(address);

/**
 * Opens an external page in a new window, which gets no access to the game. "_system" is the phone's own browser, which
 * can open the phone's store. Returns null if the address is unsafe or the browser blocks the window.
 */
export function openOutside(
  address: string | undefined,
  target: '_blank' | '_system' = '_blank',
): Window | null {
  const safe = target === '_system' ? storeUrl(address) : safeUrl(address);
  const opened = safe ? window.open(safe, target) : null;
  if (opened) opened.opener = null;
  return opened;
}

/** Navigates to another page. A method of an object, so that tests can mock it. */
export const page = {
  go: (address: string): void => location.assign(address),
};

/**
 * Returns the addresses of pictures, fonts and sounds. The session replaces `staticUrl` if these files are on a
 * separate host.
 */
export const files = {
  staticUrl: (path: string): string => path,
};
