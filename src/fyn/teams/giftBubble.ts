import { string } from '../../core/strings.ts';
import { empty, make, partsOf, setContent } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GiftBox, ItemCount, OpenedBox } from '../api/endpoints/events.ts';
import type { TeamProfile } from '../api/endpoints/teams.ts';
import type { ItemId } from '../api/records.ts';
import { showRewards } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theGuilds } from '../models/guilds.ts';
import { expireBarnUnlessIncluded } from '../models/resync.ts';
import { theCharity, theTeamProfile } from '../models/social.ts';
import { picture } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { rise } from '../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import './texts.ts';

const KIND = 'walletGift';
const TEAM_POINTS = 8510;

/** Milliseconds. A player who opens several boxes taps the next one within this time. */
const NEXT_TAP_TIME = 600;

/**
 * Ids of the boxes that the player has opened, including those whose response is pending. The values are the API
 * objects that sent the requests: each player who signs in has a new one.
 */
const opened = new Map<string, object>();

/** Gift boxes from the team, shown above its chat, and the team's progress towards better ones. */
export class GiftBubble extends Widget {
  private readonly list = make('ul', 'allGifts');
  private readonly rows = new Map<string, HTMLElement>();
  /** Received items that have not been shown yet, by item id. */
  private readonly received = new Map<ItemId, number>();
  private tapped = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  protected override create(): void {
    super.create();
    this.element.id = 'guildGifts';
    this.element.classList.add('awaited');
    this.list.hidden = true;
    setContent(
      this.element,
      html`<div class="giftLevel">${level()}</div><p>${string('teamGiftLvlInfo')}</p>`,
      this.list,
    );
    this.listen('fyn.letter', ({ about }) => about === 'teamGift' && this.refresh(), window);
    this.listen('fyn.paid', () => this.refresh(), window);
    this.listen('fyn.team', () => this.load(), window);
    this.load();
    // The cached progress may be outdated, because other members open boxes, too.
    if (!this.element.classList.contains('awaited')) this.refresh();
  }

  private refresh(): void {
    theCharity.invalidate(KIND);
    theTeamProfile.invalidate();
    this.load();
  }

  private load(): void {
    this.element.hidden = !theGuilds.guildId;
    if (!theGuilds.guildId) return raise(window, 'fyn.boxes', false);
    const failed = this.whileAlive(() => {
      this.element.hidden = this.element.classList.contains('awaited');
    });
    theCharity.get(
      KIND,
      this.whileAlive((boxes) =>
        theTeamProfile.get(
          this.whileAlive((profile) => this.draw(boxes, profile)),
          failed,
        ),
      ),
      failed,
    );
  }

  /** An opened box keeps its place while others remain, so that no box moves under the player's finger. */
  private draw(all: GiftBox[], { gift }: TeamProfile): void {
    const { element, list, rows } = this;
    const boxes = all.filter(({ id }) => rows.has(id) || opened.get(id) !== fyn.api);
    raise(window, 'fyn.boxes', boxes.length > 0);
    element.classList.remove('awaited');
    setContent(partsOf(element, 'giftLevel').giftLevel, level(gift));
    list.hidden = !boxes.length;
    if (!boxes.length) {
      empty(list);
      rows.clear();
    }
    const closed = new Set(boxes.map(({ id }) => id));
    for (const [id, row] of rows) row.inert = !closed.has(id);
    list.append(...boxes.filter(({ id }) => !rows.has(id)).map((box) => this.box(box)));
    showPortraits(list);
  }

  private box(box: GiftBox): HTMLElement {
    const row = make(
      'li',
      '',
      html`<button class="open" aria-label="${string('labelOpenBox')}">${picture('lootbox_1')}</button>${portraitOf(box.userId ?? '')}`,
    );
    const timer = make('small');
    if (box.et) fyn_endsIn.on(timer, { endsIn: box.et, short: true }).done.addListener(() => this.refresh());
    row.append(timer);
    onClick(partsOf(row, 'open').open, () => this.open(box.id, row));
    this.rows.set(box.id, row);
    return row;
  }

  private open(boxId: string, row: HTMLElement): void {
    const again = this.whileAlive(() => this.refresh());
    const failed = (): void => {
      opened.delete(boxId);
      again();
    };
    opened.set(boxId, fyn.api);
    this.tapped = Date.now();
    if (this.received.size) this.showReceivedSoon();
    sendChange<OpenedBox>(
      Widget.on(row),
      (...callbacks) => fyn.api.openGift(boxId, undefined, ...callbacks),
      {
        context: 'Charity',
        onSuccess: (reply) => {
          row.inert = true;
          expireBarnUnlessIncluded(reply);
          this.receive(reply.data?.items ?? []);
          again();
        },
        onRefused: failed,
        onLostResponse: failed,
      },
    );
  }

  private receive(items: ItemCount[]): void {
    const { received } = this;
    for (const { itemId, count } of items) received.set(itemId, (received.get(itemId) ?? 0) + count);
    this.showReceivedSoon();
  }

  /** Shows the contents of several boxes together. A dialog for each box would catch the tap on the next one. */
  private showReceivedSoon(): void {
    const isLast = [...this.rows.values()].every(({ inert }) => inert);
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.showReceived(), isLast ? 0 : this.tapped + NEXT_TAP_TIME - Date.now());
  }

  private showReceived(): void {
    const points = this.received.get(TEAM_POINTS) ?? 0;
    this.received.delete(TEAM_POINTS);
    const items = [...this.received].map(([itemId, count]) => ({ itemId, count }));
    this.received.clear();
    const closed = this.whileAlive(() => this.showPoints(points));
    const title = string('labelLBMostGiftReceived');
    if (items.length) return void showRewards(items, title, 'guildGiftsReceived', { closed });
    smokeySimple(title);
    closed();
  }

  /** Shows how many points the boxes have added to the team. */
  private showPoints(points: number): void {
    const bar = this.element.querySelector('progress');
    if (bar && points) rise(`+${points}`, bar);
  }
}

const level = ({ level: number = 0, lvlUp, points, ptsReq }: Partial<TeamProfile['gift']> = {}): Html => html`
  <b>${string('teamGiftLvl', number)}</b>
  ${Boolean(lvlUp && ptsReq) && html`<progress value="${points}" max="${ptsReq}"></progress><small>${string('bodyFraction', points ?? 0, ptsReq ?? 0)}</small>`}`;
