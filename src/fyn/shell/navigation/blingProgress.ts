/*
 * Draws the first trophy under way as a picture with a progress bar, or the trophy box if there is
 * none. The list is loaded on creation and again at every 'fyn.trophies' event, and a tap hands
 * the latest list to the dialog that shows it.
 */
import { setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theUser } from '../../../vod/users.ts';
import { onClick } from '../../../widgets/taps.ts';
import { showNearest } from '../../doors.ts';
import { percent, progressOf, type TrophyUnderWay, trophiesUnderWay } from '../../models/trophies.ts';
import { picture } from '../../pictures.ts';
import { progressBar } from '../../ui/controls/progressBar.ts';

/** Shows the player's progress towards the nearest trophy. Only in the upper bar of a portal. */
export class BlingProgress extends Widget {
  private trophies: TrophyUnderWay[] = [];

  protected override create(): void {
    super.create();
    this.listen('fyn.trophies', () => this.load(), window);
    onClick(this.element, () => showNearest(this.trophies));
    this.load();
  }

  private load(): void {
    trophiesUnderWay(
      theUser.userId,
      this.whileAlive((trophies) => {
        this.trophies = trophies;
        // The first element counts as the nearest, so the display depends on the order of the
        // loaded list. An empty list leaves this undefined.
        const [nearest] = trophies;
        setContent(this.element, nearest ? strip(nearest) : picture('blingBox'));
      }),
    );
  }
}

const strip = (trophy: TrophyUnderWay) => html`
  <img src="${trophy.itemImgUrl}" alt="${trophy.itemDisplayName}">
  ${progressBar(percent(trophy.done, trophy.tasks), progressOf(trophy))}`;
