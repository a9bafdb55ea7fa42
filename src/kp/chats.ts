import { letterUrl } from '../core/url.ts';
import { type Html, html } from '../platform/markup.ts';
import { type ActiveChat, theIMsgs } from '../vod/caches/messages.ts';
import { theHiddenChats } from '../vod/caches/playerData.ts';
import type { MessageContent } from '../vod/records.ts';

/** Letters between two players, as shared by all games. */

/** Up to this number, unread letters are counted exactly. */
const MAX_EXACT_COUNT = 9;

export const countOf = (unread: number): string =>
  unread > MAX_EXACT_COUNT ? `${MAX_EXACT_COUNT}+` : String(unread);

/** Returns all conversations, the latest first. */
export const activeChats = (): ActiveChat[] =>
  theIMsgs
    .actives()
    .filter(({ last }) => last.msg)
    .toSorted((a, b) => Number(b.last.created) - Number(a.last.created));

/** Removes a conversation from the list until one of the two players writes again. */
export function hideChat(userId: string): void {
  theIMsgs.pull(userId, () => true);
  theHiddenChats.add(userId);
}

/** Returns the link in a letter. It can only lead to a page on the game's own host. */
export function linkOf({ url }: MessageContent): Html | undefined {
  if (!url?.startsWith('/') || !letterUrl(url)) return undefined;
  return html` <a href="${url}">${url.replace(/\?.*/, '')}</a>`;
}
