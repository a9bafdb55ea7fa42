/** An address as the browser reads it, relative to the page; nothing when it cannot be read. */
export function readUrl(address: string): URL | undefined {
  return URL.canParse(address, document.baseURI) ? new URL(address, document.baseURI) : undefined;
}

/** Whether an address stays on the page's own server, however it is written. */
export const sameOrigin = (address: string): boolean => readUrl(address)?.origin === location.origin;

/** Leads the browser to another page. */
export const page = {
  go: (address: string): void => location.assign(address),
};

/** Addresses of pictures, fonts and sounds. The session replaces `staticUrl` when files lie on a host of their own. */
export const files = {
  staticUrl: (path: string): string => path,
};
