import { dict, string, type TextKey } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import type { Profile } from '../../../vod/records.ts';
import { photo } from '../../../vod/user/profile.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { busy, isBusy } from '../../../widgets/busy.ts';
import type { PlantingTrade } from '../../api/records.ts';
import { theAccount } from '../../models/account.ts';
import { type Item, theItem } from '../../models/items.ts';
import type { Plot } from '../../models/plots.ts';
import { chooseItem } from '../../ui/chooseItem.ts';
import { confirm } from '../../ui/confirm.ts';
import { fyn_endsIn } from '../../ui/countdown.ts';
import { itemImage } from '../../ui/itemImage.ts';
import { getAssetImage } from '../../ui/pictures.ts';
import { plantableStacks } from './choices.ts';
import { acceptTrade, cancelTrade, type Done, offerTrade } from './operations.ts';

const PICTURE = 120;

/** Lets the player offer a plant of the barn for a friend's plot, or in return. */
export function tradePlant(plot: Plot, done: Done): void {
  plantableStacks(plot, (choices) => {
    const options = {
      id: 'plantItem',
      title: string('labelTrade'),
      choices,
      empty: string('bodyNothingToPlant'),
    };
    chooseItem(options, ({ source }, layer) => {
      if (isBusy(layer)) return;
      const answered = busy(layer);
      const offered = (fine: boolean): void => {
        if (fine) layer.close();
        done(fine);
      };
      offerTrade(plot, source, answered(offered));
    });
  });
}

interface TradeOptions {
  plot: Plot;
  trade: PlantingTrade;
  done: () => void;
}

/** What two players offer each other, and what the player can do about it. */
export class TradeDetail extends Widget<TradeOptions> {
  protected override create(): void {
    super.create();
    const { user1, user2, items } = this.options.trade;
    theDisplays.get(
      [user1, user2],
      this.whileHere((people) =>
        theItem.all(
          Object.values(items).map(({ itemId }) => itemId),
          this.whileHere((offered) => this.draw(people, offered)),
        ),
      ),
    );
  }

  private draw(people: Record<string, Profile>, offered: Item[]): void {
    const { plot, trade } = this.options;
    const { user1, user2, items, expiry } = trade;
    const side = (userId: string, other: string): Html => {
      const profile = people[userId] ?? {};
      const item = offered.find(({ itemId }) => itemId === items[userId]?.itemId);
      const { display = '' } = profile;
      return html`
        <div class="side">
          <a class="helperBox" href="#/user/${userId}"><img src="${photo(User.instance, profile, PICTURE, PICTURE)}" alt=""></a>
          <b>${display}</b>
          ${itemImage(item ?? { itemImgUrl: getAssetImage('gift_unknown') ?? '' })}
          <span>${item?.itemDisplayName ?? string('bodyNoItem')}${Boolean(items[other]?.accepted) && ' ✓'}</span>
        </div>`;
    };
    const timer = make('b', 'timer');
    const left = make('p', '', dict('bodyBeforeCancelled', html`<span class="left"></span>`));
    left.querySelector('.left')?.replaceWith(timer);
    fyn_endsIn.on(timer, { endsIn: expiry * 1000 });
    setContent(this.element, html`<div class="sides">${side(user1, user2)}${side(user2, user1)}</div>`, left);
    const own = theAccount.known(plot.gamesId)?.relationship === 'self';
    const mine = items[theUser.userId];
    if (own && plot.actions.acceptTrade) this.addButton('buttonAccept', () => this.finish(acceptTrade));
    if (own ? !mine?.accepted : plot.actions.cancelTrade) {
      const friend = people[theUser.userId === user1 ? user2 : user1]?.display ?? '';
      this.addButton('buttonCancel', () =>
        confirm({ body: string('bodyCancelTradeConfirm', friend) }, () => this.finish(cancelTrade)),
      );
    }
  }

  private addButton(key: TextKey, act: () => void): void {
    const button = make('button', 'button', string(key));
    this.listen('gc.drag.click', () => isBusy(this) || act(), button);
    this.element.append(button);
  }

  private finish(operation: typeof acceptTrade): void {
    const { plot, done } = this.options;
    operation(
      plot,
      busy(this)((fine: boolean) => fine && done()),
    );
  }
}
