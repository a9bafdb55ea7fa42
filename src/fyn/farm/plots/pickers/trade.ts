import { dict, string, type TextKey } from '../../../../core/strings.ts';
import { make, setContent } from '../../../../platform/dom.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import { Widget } from '../../../../platform/widget.ts';
import { theUser } from '../../../../vod/users.ts';
import { busy } from '../../../../widgets/busy.ts';
import { onClick } from '../../../../widgets/taps.ts';
import type { GameError, GamesId, PlantingTrade } from '../../../api/records.ts';
import { theAccount } from '../../../models/account.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { getAssetImage } from '../../../pictures.ts';
import { fyn_endsIn } from '../../../ui/controls/countdown.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { confirm } from '../../../ui/dialogs/confirm.ts';
import type { fyn_modal } from '../../../ui/dialogs/modal.ts';
import { drawNames } from '../../../ui/players/names.ts';
import { portraitOf, showPortraits } from '../../../ui/players/portrait.ts';
import { apiError } from '../../../ui/screen/failures.ts';
import { opening } from '../../../ui/screen/opening.ts';
import { acceptTrade, cancelTrade, type OnResult, offerTrade } from '../actions/operations.ts';
import { itemButton } from '../dialog/facts.ts';
import { openPlotPicker, plantingsLeft } from './pickers.ts';
import { plantableStacks, type Supply } from './supplies.ts';

/** Lets the player offer a plant from the barn: for a friend's plot, or in return for such an offer. */
export function tradePlant(plot: Plot, done: OnResult): void {
  const answered = opening();
  const open = answered((choices: Supply[]) =>
    openPlotPicker(
      {
        id: 'plantItem',
        title: 'labelTrade',
        empty: 'bodyNothingToPlant',
        hint: plantingsLeft(plot),
        isOver: () => !theAccount.plot(plot)?.actions.trade,
      },
      choices,
      ({ source }, send) => send((offered) => offerTrade(plot, source, offered)),
      done,
    ),
  );
  const again = answered((error: GameError) => apiError(error, () => tradePlant(plot, done)));
  plantableStacks(plot, open, again);
}

interface TradeOptions {
  plot: Plot;
  trade: PlantingTrade;
  /** The surrounding dialog. It closes when the trade is over. */
  layer: fyn_modal;
}

/** Shows what two players offer each other, with the buttons to accept or cancel. */
export class TradeDetail extends Widget<TradeOptions> {
  private readonly buttons = make('div', 'footer');

  protected override create(): void {
    super.create();
    const { user1, user2, items } = this.options.trade;
    drawNames(
      [user1, user2],
      this.whileAlive((names) =>
        theItem.all(
          Object.values(items).map(({ itemId }) => itemId),
          this.whileAlive(() => this.draw(names)),
        ),
      ),
    );
    // Reserves the space until names and items are loaded.
    if (!this.element.hasChildNodes()) this.draw();
  }

  private draw(names?: Record<GamesId, Html>): void {
    const { plot, trade } = this.options;
    const { user1, user2, items, expiry } = trade;
    const side = (userId: string, other: string): Html => {
      const { itemId = 0 } = items[userId] ?? {};
      const item = theItem.known(itemId);
      const nothing = names || !itemId ? string('bodyNoItem') : '';
      return html`
        <div class="side">
          ${portraitOf(userId)}
          <b>${names?.[userId]}</b>
          ${itemButton(item) ?? itemImage({ itemImgUrl: getAssetImage('gift_unknown') ?? '' })}
          <span>${item?.itemDisplayName ?? nothing}${Boolean(item && items[other]?.accepted) && ' ✓'}</span>
        </div>`;
    };
    const timer = make('b', 'timer');
    const left = make('p', '', dict('bodyBeforeCancelled', html`<span class="left"></span>`));
    left.querySelector('.left')?.replaceWith(timer);
    fyn_endsIn.on(timer, { endsIn: expiry * 1000 });
    const sides = html`<div class="sides">${side(user1, user2)}${side(user2, user1)}</div>`;
    setContent(this.element, sides, left, this.buttons);
    showPortraits(this.element);
    const own = theAccount.known(plot.gamesId)?.relationship === 'self';
    const mine = items[theUser.userId];
    setContent(this.buttons);
    // The player cannot accept an offer before names and items are loaded.
    this.buttons.classList.toggle('awaited', !names || !plot.tradeId);
    if (own && plot.actions.acceptTrade) this.addButton('buttonAccept', '', () => this.finish(acceptTrade));
    if (own ? !mine?.accepted : plot.actions.cancelTrade) {
      const friend = names?.[theUser.userId === user1 ? user2 : user1];
      this.addButton('buttonCancel', 'quiet', () =>
        confirm({ body: dict('bodyCancelTradeConfirm', friend) }, () => this.finish(cancelTrade)),
      );
    }
  }

  private addButton(key: TextKey, look: string, onTap: () => void): void {
    const button = make('button', `button ${look}`, string(key));
    onClick(button, onTap);
    this.buttons.append(button);
  }

  private finish(operation: typeof acceptTrade): void {
    const { plot, layer } = this.options;
    operation(
      plot,
      busy(layer)((result) => result !== 'refused' && layer.close()),
    );
  }
}
