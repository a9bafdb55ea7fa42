import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { pressable } from '../../widgets/pressable.ts';
import { onClick } from '../../widgets/taps.ts';
import { showAuction, showOnlineUsers } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theFeeds } from '../models/feeds.ts';
import { picture } from '../pictures.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { clickableDisplay } from '../ui/players/tags.ts';
import { waitPanel } from '../ui/screen/screen.ts';
import { since } from '../ui/words/durations.ts';
import { type FeedRow, fetchFeeds, type Goal } from './feedRows.ts';
import { showSharedAuctions } from './sharedAuctions.ts';
import './texts.ts';

/** Drops the news down under the navigation bar. They are drawn as they were when it opened. */
export function showFeeds(panel: HTMLElement): void {
  const list = make('ul', 'feeds');
  list.ariaLabel = string('labelLatestNews');
  setContent(panel, waitPanel());
  panel.hidden = false;
  const base = document.querySelector<HTMLElement>('#nav .navBase');
  if (base) base.hidden = false;
  fetchFeeds(theFeeds.all(), (rows) => {
    if (panel.hidden) return;
    const drawn = rows.map((row) => draw(row, panel));
    list.append(...drawn);
    if (!rows.length) list.append(nothingNew(panel));
    showPortraits(list);
    setContent(panel, list);
    showSharedAuctions(rows, drawn);
  });
}

function draw({ feed, author, text, image, about, goal }: FeedRow, panel: HTMLElement): HTMLElement {
  const row = make(
    'li',
    `feedsBlock listRow ${about}`,
    html`${author ? portraitOf(author) : picture('wallet_50', 'sender')}
      <div class="said"><p class="message">${text}</p><small>${since(feed.created)}</small></div>
      <span class="thing">${image}</span>`,
  );
  if (goal) {
    pressable(row);
    onClick(row, (target) => clickableDisplay(target) || follow(goal, panel));
  }
  return row;
}

function follow(goal: Goal, panel: HTMLElement): void {
  const go = (hash: string): void => {
    close(panel);
    location.hash = hash;
  };
  // The news are still there when the auction has been looked at.
  if (goal.kind === 'auction') {
    showAuction(goal.listingId, (name) => go(`#/auctions/text/${encodeURIComponent(name)}`));
    return;
  }
  close(panel);
  if (goal.kind === 'address') location.hash = goal.hash;
  else if (fyn.currentFarm?.userId === goal.userId && isFarm()) fyn.currentFarm.refresh();
  else location.hash = `#/user/${encodeURIComponent(goal.userId)}`;
}

const isFarm = (): boolean => /^(#\/(user\/.*)?)?$/.test(location.hash);

function close(panel: HTMLElement): void {
  panel.hidden = true;
  const base = document.querySelector<HTMLElement>('#nav .navBase');
  if (base) base.hidden = true;
}

function nothingNew(panel: HTMLElement): HTMLElement {
  const button = make('button', 'button', string('labelFindNewFrd'));
  onClick(button, () => {
    close(panel);
    showOnlineUsers();
  });
  return make('li', 'emptyList', make('p', '', string('labelNoNotification')), button);
}
