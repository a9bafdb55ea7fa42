import { dateText } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { fyn } from '../fyn.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { drawNames } from '../ui/players/names.ts';
import { addPlayerRows } from '../ui/players/playerRow.ts';
import { type AuctionOptions, amountOf, fyn_auctionDialog } from './auctionDialog.ts';

const PAGE = 25;
const DATE_FORMAT = 'yyyy/MM/dd HH:mm:ss';

/** All bids in an auction, newest first. */
class fyn_bidList extends fyn_auctionDialog {
  private readonly list = make('ol', 'bidRows playerList');

  protected override create(): void {
    super.create();
    this.element.id = 'bids';
    this.setTitle(this.options.item.itemDisplayName);
    this.$body.append(this.list);
    fyn_pages.on(this.list, { size: PAGE, load: (...page) => this.load(...page) });
  }

  private load(offset: number, ended: PageEnded): void {
    const { listing } = this.options;
    fyn.api.getBids(
      listing.id,
      { offset, size: PAGE },
      this.whileAlive((bids) => {
        if (!offset && !bids.length) return ended(false, [make('li', 'emptyList', string('bodyNoBids'))]);
        drawNames(
          bids.map(({ gamesId }) => gamesId),
          this.whileAlive((names) => {
            const rows = bids.map(({ gamesId, bidAmount, createdAt }) => ({
              userId: gamesId,
              name: names[gamesId],
              below: html`<small>${dateText(DATE_FORMAT, createdAt)}</small>`,
              end: amountOf(listing, bidAmount),
            }));
            addPlayerRows(rows, (drawn) => ended(bids.length === PAGE, drawn));
          }),
        );
      }),
      () => ended(),
    );
  }
}

export const showBids = ({ listing, item }: Pick<AuctionOptions, 'listing' | 'item'>): void =>
  void fyn_bidList.on(make('div'), { listing, item });
