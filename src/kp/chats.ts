import { decodeUrl } from '../core/url.ts';
import { readUrl, safeUrl } from '../platform/address.ts';
import { type Html, html } from '../platform/markup.ts';
import { type ActiveChat, theIMsgs } from '../vod/caches/messages.ts';
import { theHiddenChats } from '../vod/caches/own.ts';
import type { MessageContent } from '../vod/records.ts';

/** What the letters between two players have in common in every game of the family. */

/** Letters that nobody has read are counted up to here. */
const MANY = 9;

export const countOf = (unread: number): string => (unread > MANY ? `${MANY}+` : String(unread));

/** With whom there are letters, the latest first. */
export const activeChats = (): ActiveChat[] =>
  theIMsgs
    .actives()
    .filter(({ last }) => last.msg)
    .toSorted((a, b) => Number(b.last.created) - Number(a.last.created));

/** Takes a conversation out of the list, until one of the two writes again. */
export function hideChat(userId: string): void {
  theIMsgs.pull(userId, () => true);
  theHiddenChats.add(userId);
}

/** What signs the reader out, or in as somebody else. */
const SESSION = /[?&](?:signout|apiKey)\b|#\/logout/;

/**
 * An address from a letter, which anybody may have written, as far as it may stand in a link. Whatever is escaped counts,
 * too: the game reads it, or another page leads there.
 */
export function letterUrl(address: string | undefined): string | undefined {
  const safe = safeUrl(address);
  const meant = safe && readUrl(decodeUrl(safe))?.href;
  return meant && !SESSION.test(meant) ? safe : undefined;
}

/** A letter can lead to another page of the game's own host, and nowhere else. */
export function linkOf({ url }: MessageContent): Html | undefined {
  if (!url?.startsWith('/') || !letterUrl(url)) return undefined;
  return html` <a href="${url}">${url.replace(/\?.*/, '')}</a>`;
}
