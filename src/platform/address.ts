/** An address as the browser reads it, relative to the page; nothing when it cannot be read. */
export function readUrl(address: string): URL | undefined {
  try {
    return new URL(address, document.baseURI);
  } catch {
    return undefined;
  }
}

/**
 * Text as one piece of an address. Half a character, such as the rest of an emoji that was cut, becomes the sign for one that
 * is unknown.
 */
export const escapeUrl = (text: string | number): string =>
  encodeURIComponent(String(text).replace(/\p{Surrogate}/gu, '\ufffd'));

/** Whether an address stays on the page's own server, however it is written. */
export const sameOrigin = (address: string): boolean => readUrl(address)?.origin === location.origin;

/**
 * An address from outside that may stand in a link: a web page, or a place of our own ("/...", "#/..."). Nothing for any
 * other, such as a script.
 */
export function safeUrl(address: string | undefined): string | undefined {
  if (!address) return undefined;
  if (/^https?:\/\//i.test(address)) return readUrl(address) && address;
  return /^#?\//.test(address) && sameOrigin(address) ? address : undefined;
}

/** The address of an app in its phone's store, which has a scheme of its own, or on the web. */
export const storeUrl = (address: string | undefined): string | undefined =>
  address && /^(?:market|amzn|itms|itms-apps):\/\//i.test(address) ? address : safeUrl(address);

/**
 * Opens a page of an outside party beside the game, of which it gets no hold. "_system" is the phone's own browser, which
 * knows the phone's store. Nothing where the address is none to follow, or the browser does not allow it.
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

/** Leads the browser to another page. */
export const page = {
  go: (address: string): void => location.assign(address),
};

/** Addresses of pictures, fonts and sounds. The session replaces `staticUrl` when files lie on a host of their own. */
export const files = {
  staticUrl: (path: string): string => path,
};
