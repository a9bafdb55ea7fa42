import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import type { Catch } from '../api/endpoints/teams.ts';
import { getFishQuests, questsAdvancedBy } from '../models/fishing.ts';
import { theGuilds } from '../models/guilds.ts';
import { theItem } from '../models/items.ts';
import { goalRow } from '../ui/controls/goals.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { flyToBarn } from '../ui/dialogs/receivedItem.ts';
import { fishImage, questImage } from '../ui/players/catches.ts';
import { weightWithCommas } from '../ui/words/formats.ts';
import './texts.ts';

const MAX_QUESTS = 6;

interface CatchOptions extends DialogOptions {
  fish: Catch;
}

/** Shows what the player has caught, and the team quests that it counts for. */
class fyn_catch extends fyn_dialog<CatchOptions> {
  protected override create(): void {
    super.create();
    const { fish } = this.options;
    const name = theItem.known(fish.id)?.itemDisplayName ?? string('labelFish');
    const quests = make('ul', 'rows quests');
    this.$body.append(
      make('p', 'caught', fishImage(fish.id), string('msgCaught', name, weightWithCommas(fish.w))),
      quests,
    );
    this.addButton({ id: 'buttonOk', text: string('labelOkay') });
    getFishQuests(
      theGuilds.guildId ?? '',
      this.whileAlive((all) => {
        const moved = questsAdvancedBy(all, fish).slice(0, MAX_QUESTS);
        const rows = moved.map((quest) =>
          goalRow({
            icon: questImage(quest),
            text: quest.description,
            done: quest.p >= quest.target,
            percent: quest.percent,
            progress: quest.progress,
          }),
        );
        setContent(quests, html`${rows}`);
      }),
      () => {},
    );
  }
}

/** Shows the caught fish, which then flies to the barn. */
export function showCatch(fish: Catch, closed: () => void): void {
  const dialog = fyn_catch.on(make('div'), { fish, title: string('titleFish') });
  dialog.closed.addListener(() => {
    const seen = dialog.element.querySelector<HTMLImageElement>('.caught img');
    if (seen) flyToBarn({ itemImgUrl: seen.src }, seen);
    closed();
  });
}
