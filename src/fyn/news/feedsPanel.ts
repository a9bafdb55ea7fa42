import { string } from '../../core/strings.ts';
import { escapeUrl } from '../../platform/address.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { registerLayer } from '../../widgets/layerStack.ts';
import { onClick } from '../../widgets/taps.ts';
import { showAuction, showOnlineUsers } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { LANDMARKS } from '../landmarks.ts';
import { theFeeds } from '../models/feeds.ts';
import { picture } from '../pictures.ts';
import { emptyList } from '../ui/controls/emptyList.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { waitPanel } from '../ui/screen/screen.ts';
import { timeAgo } from '../ui/words/durations.ts';
import { type FeedRow, fetchFeeds, type Goal } from './feedRows.ts';
import { showSharedAuctions } from './sharedAuctions.ts';
import './texts.ts';

type Close = () => void;

/** The news at the time of opening. They drop down below the navigation bar, and both bars remain usable. */
class Feeds extends Widget {
  private readonly panel = make('div', 'feedsWrapper', waitPanel());

  protected override create(): void {
    super.create();
    const { element, panel } = this;
    const close = (): void => remove(element);
    const base = make('div', 'navBase');
    onClick(base, close);
    element.append(base, panel);
    panel.role = 'dialog';
    panel.ariaLabel = string('labelLatestNews');
    const covered = [...document.querySelectorAll(`#${LANDMARKS.main}`)];
    registerLayer(this, { dismiss: close, dialog: panel, covered });
    theFeeds.markSeen();
    fetchFeeds(
      theFeeds.all(),
      this.whileAlive((rows) => this.draw(rows, close)),
    );
  }

  private draw(rows: FeedRow[], close: Close): void {
    const drawn = rows.map((row) => draw(row, close));
    const list = make('ul', 'feeds', ...drawn);
    if (!rows.length) list.append(nothingNew(close));
    showPortraits(list);
    setContent(this.panel, list);
    showSharedAuctions(rows, drawn);
  }
}

export function showFeeds(place: HTMLElement): void {
  const element = make('div');
  setContent(place, element);
  Feeds.on(element);
}

function draw({ feed, author, text, image, about, goal }: FeedRow, close: Close): HTMLElement {
  // The author's picture is a button, too, so the message needs its own.
  const message = goal
    ? html`<button class="message">${text}</button>`
    : html`<p class="message">${text}</p>`;
  const row = make(
    'li',
    `feedsBlock listRow ${about}`,
    html`${author ? portraitOf(author) : picture('wallet_50', 'sender')}
      <div class="said">${message}<small>${timeAgo(feed.created)}</small></div>
      <span class="thing">${image}</span>`,
  );
  if (goal) onClick(row, () => follow(goal, close));
  return row;
}

function follow(goal: Goal, close: Close): void {
  const go = (hash: string): void => {
    close();
    location.hash = hash;
  };
  // The news stay open below the auction.
  if (goal.kind === 'auction') {
    showAuction(goal.listingId, (name) => go(`#/auctions/text/${escapeUrl(name)}`));
    return;
  }
  close();
  if (goal.kind === 'address') location.hash = goal.hash;
  else if (fyn.currentFarm?.userId === goal.userId && isFarm()) fyn.currentFarm.refresh();
  else location.hash = `#/user/${escapeUrl(goal.userId)}`;
}

const isFarm = (): boolean => /^(#\/(user\/.*)?)?$/.test(location.hash);

function nothingNew(close: Close): HTMLElement {
  const button = make('button', 'button', string('labelFindNewFrd'));
  onClick(button, () => {
    close();
    showOnlineUsers();
  });
  const row = emptyList(string('labelNoNotification'));
  row.append(button);
  return row;
}
