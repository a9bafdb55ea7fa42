/*
 * Shows a dialog with two panels side by side: a menu of bag types, and a list of what one type
 * can contain. Opening a type switches to the list, fills it with placeholders and asks the cache
 * for entries; these become prizes, which are drawn one page at a time. Opening a type and
 * returning to the menu share one request guard, so an answer that comes after the player has
 * moved on is not drawn. The back button and a long drag both return through the same method.
 */
import { HOUR } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { createImage } from '../../platform/images.ts';
import { latest } from '../../platform/latest.ts';
import { html } from '../../platform/markup.ts';
import { html2text } from '../../platform/sanitize.ts';
import { onClick } from '../../widgets/taps.ts';
import { events, type PayTableEntry } from '../api/endpoints/events.ts';
import { type Item, theItem } from '../models/items.ts';
import { ResponseCache } from '../models/responseCache.ts';
import { getImageUrl } from '../pictures.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { apiError } from '../ui/screen/failures.ts';
import { LOOT_TYPES, type LootType } from './spins.ts';
import './texts.ts';

/** The possible content of each type of bag. */
const theLoots = new ResponseCache('loots', HOUR, events.getLoots);

/**
 * Rows on a page of prizes. Also the number of placeholders while loading, and the limit for
 * entries without item ids.
 */
const ROWS = 4;
/** Fraction of the list's width. A longer drag returns to the menu. */
const FAR_ENOUGH = 0.3;

/**
 * Both fields may be absent: a row then shows the picture of the bag, or the label for an unknown
 * prize.
 */
interface Prize {
  picture?: string;
  name?: string;
}

/** Lists what the bags can contain: a menu of their types, and beside it the prizes of one type. */
class fyn_paytable extends fyn_dialog<DialogOptions> {
  private readonly latestRequest = latest();
  private readonly menu = make('ul', 'menu rows');
  private readonly prizes = make('ul', 'prizes rows');
  private readonly back = make('button', 'back');

  protected override create(): void {
    this.element.id = 'paytable';
    super.create();
    this.setTitle(string('titlePaytable'));
    this.back.ariaLabel = string('labelBackBtn');
    onClick(this.back, () => this.showMenu());
    this.$title.before(this.back);
    // The menu starts with this type; the others follow in the order of LOOT_TYPES.
    const others = LOOT_TYPES.filter((type) => type !== 'bbs');
    this.menu.append(this.menuRow('bbs'), ...others.map((type) => this.menuRow(type)));
    setContent(this.$body, make('div', 'panels', this.menu, this.prizes));
    this.followFinger();
    this.showMenu();
  }

  private menuRow(type: LootType): HTMLElement {
    // The position in LOOT_TYPES is the number of the picture, so a new order of that list changes
    // the pictures here.
    const bag = createImage('loots', '', LOOT_TYPES.indexOf(type));
    const name = make('b', 'said', string(`labelLoot_${type}`));
    // Barn bucks need no list of prizes.
    if (type === 'bbs') return make('li', '', make('div', 'listRow', bag, name));
    const row = make('button', 'listRow', bag, name, make('i', 'arrow'));
    onClick(row, () => this.open(type));
    return make('li', '', row);
  }

  private showMenu(): void {
    // Starts a request that nothing waits for, so that a pending answer or error of the last
    // opened type is ignored.
    this.latestRequest();
    this.turn(false);
    this.setTitle(string('titlePaytable'));
  }

  /**
   * Both panels stay in the document, so the one out of view is made inert to keep taps and focus
   * away from it.
   */
  private turn(toPrizes: boolean): void {
    this.element.classList.toggle('opened', toPrizes);
    this.menu.inert = toPrizes;
    this.prizes.inert = !toPrizes;
    this.back.hidden = !toPrizes;
  }

  private open(type: LootType): void {
    const answered = this.latestRequest();
    this.turn(true);
    this.setTitle(string(`labelLoot_${type}`));
    const waiting = Array.from({ length: ROWS }, () =>
      make('li', 'listRow loading', createImage('ajaxLoader')),
    );
    setContent(this.prizes, ...waiting);
    // The guard wraps the last callback, not the cache's answer, because reading the entries may
    // need a second wait for the items. It drops the prizes if another request has started or the
    // dialog has ended by then.
    const show = this.whileAlive(answered((prizes: Prize[]) => this.page(type, prizes, 0)));
    theLoots.get(
      type,
      (entries) => read(entries, show),
      this.whileAlive(answered((error) => apiError(error, () => this.open(type)))),
    );
  }

  /**
   * Draws ROWS rows from the given index. With 6 prizes, the first page has 0 to 3 and each row
   * leads on to index 4; the second has 4 and 5, then two unknown rows, and no row leads further
   * because 8 is past the end. An empty list gives one page of unknown rows.
   */
  private page(type: LootType, prizes: Prize[], first: number): void {
    const next = first + ROWS;
    const rows = Array.from({ length: ROWS }, (_, i) => {
      const { picture, name } = prizes[first + i] ?? {};
      const shown = picture
        ? html`<img src="${picture}" alt="">`
        : createImage('loots', '', LOOT_TYPES.indexOf(type));
      const said = make('b', 'said', name || string('labelUnknown'));
      if (next >= prizes.length) return make('li', 'listRow', shown, said);
      const row = make('button', 'listRow', shown, said, make('i', 'arrow'));
      onClick(row, () => this.page(type, prizes, next));
      return make('li', '', row);
    });
    setContent(this.prizes, ...rows);
  }

  /** Lets the player return to the menu by dragging the list aside. */
  private followFinger(): void {
    // The parent exists only after create has put both lists into the panels, so this runs after
    // that step.
    const panels = this.menu.parentElement ?? this.$body;
    let start: number | undefined;
    // Share of the width dragged in reading direction, from 0 to 1. From 100 to 240 in a width of
    // 400 gives 0.35, enough to return. A drag the other way gives 0, and so does a move without a
    // start.
    const draggedShare = (x: number): number => {
      const onward = getComputedStyle(panels).direction === 'rtl' ? -1 : 1;
      return start === undefined ? 0 : Math.min(Math.max(((x - start) * onward) / panels.offsetWidth, 0), 1);
    };
    const place = (share: number): void => panels.style.setProperty('--aside', String(share));
    this.listen(
      'gc.drag.start',
      (press) => {
        press.handled = true;
        start = press.x;
        panels.classList.add('held');
      },
      this.prizes,
    );
    this.listen('gc.drag.move', ({ x }) => place(draggedShare(x)), this.prizes);
    this.listen(
      'gc.drag.end',
      ({ x }) => {
        // Measured before the start is cleared, since the share is 0 without one.
        const isBack = draggedShare(x) > FAR_ENOUGH;
        start = undefined;
        panels.classList.remove('held');
        place(0);
        if (isBack) this.showMenu();
      },
      this.prizes,
    );
  }
}

/** Converts the server's entries to prizes. Older lists contain names instead of item ids, and have a single page. */
function read(entries: readonly PayTableEntry[], callback: (prizes: Prize[]) => void): void {
  const ids = entries.flatMap(({ id }) => id ?? []);
  const named = entries.slice(0, ROWS).map(({ url, itemId, name }) => ({
    picture: url && itemId ? getImageUrl({ stringKey: itemId }) : undefined,
    name: name && html2text(name),
  }));
  // One id is enough to choose the lookup by item, and entries without an id are then left out. An
  // empty list goes back as it is, without a lookup.
  if (!ids.length) return callback(named);
  theItem.all(ids, (items: Item[]) =>
    callback(
      items.map(({ itemImgUrl, itemDisplayName }) => ({ picture: itemImgUrl, name: itemDisplayName })),
    ),
  );
}

export const showPayTable = (): void => void fyn_paytable.on(make('div'));
