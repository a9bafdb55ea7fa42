import { retryWhenOnline } from '../../core/connection.ts';
import { path } from '../../core/path.ts';
import { string } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { User } from '../../vod/user/user.ts';
import { onClick } from '../../widgets/taps.ts';
import { theGuilds } from '../models/guilds.ts';
import { TeamChat } from './chat.ts';
import { GiftBubble } from './giftBubble.ts';
import { showTeamSettings } from './settings.ts';
import './texts.ts';

/** Draws the team's chat, with the gift boxes from the team above it. */
export function drawChat(place: HTMLElement): TeamChat {
  const chat = TeamChat.on(make('div'));
  place.append(GiftBubble.on(make('div')).element, chat.element);
  return chat;
}

/** The team's motto or name. Empty without a team, because the chat explains that. */
function headline(): string {
  const { guild, isKnown } = theGuilds;
  if (!guild) return isKnown ? '' : string('labelLoading');
  return guild.motd ? string('msgMotd', guild.motd) : string('msgGuild', guild.name);
}

export function drawChatHead(head: HTMLElement): void {
  const { guild } = theGuilds;
  const line = headline();
  setContent(
    head,
    html`${line && html`<p class="motto">${line}</p>`}${
      theGuilds.admin() &&
      html`<button class="button quiet teamSettings" aria-label="${string('labelTeamSettings')}">
        ${string(guild?.pub ? 'bodyTeamIsPublic' : 'bodyTeamIsPrivate')} ✎</button>`
    }`,
  );
  const settings = head.querySelector('.teamSettings');
  if (settings) onClick(settings, showTeamSettings);
  showPastWinners(head);
}

/** Adds a link to the leaderboard of the last finished contest. */
function showPastWinners(head: HTMLElement): void {
  // Placeholder with the same width as a real date.
  const button = make('button', 'link pastWinner awaited', string('msgPastWinner', '0000', '00', '00'));
  const link = (ids: unknown): void => {
    const boards = Array.isArray(ids) ? ids : [];
    const past = boards.map((id) => /^22_(\d{4})(\d\d)(\d\d)$/.exec(String(id))).find(Boolean);
    if (!past || !button.isConnected) return remove(button);
    const [boardId, ...day] = past;
    button.textContent = string('msgPastWinner', ...day);
    button.classList.remove('awaited');
    onClick(button, () => {
      location.hash = `#/leaderboard/${boardId}`;
    });
  };
  head.append(button);
  const read = (): void =>
    void User.instance.get<{ ids?: unknown }>(
      path`/gc/kp/1/configs/boards`,
      ({ ids }) => link(ids),
      (_, { unreachable }) => (unreachable ? retryWhenOnline(read) : remove(button)),
    );
  read();
}
