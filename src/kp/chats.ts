import { letterUrl } from '../core/url.ts';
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

/** A letter can lead to another page of the game's own host, and nowhere else. */
export function linkOf({ url }: MessageContent): Html | undefined {
  if (!url?.startsWith('/') || !letterUrl(url)) return undefined;
  return html` <a href="${url}">${url.replace(/\?.*/, '')}</a>`;
}
