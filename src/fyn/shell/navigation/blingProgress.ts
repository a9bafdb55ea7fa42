import { string } from '../../../core/strings.ts';
import { make, setContent } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { Widget } from '../../../platform/widget.ts';
import { theUser } from '../../../vod/users.ts';
import { onClick } from '../../../widgets/taps.ts';
import { viewTrophy } from '../../doors.ts';
import { percent, type TrophyUnderWay, trophiesUnderWay } from '../../models/trophies.ts';
import { picture } from '../../pictures.ts';
import { progressBar } from '../../ui/controls/progressBar.ts';
import { chooseItem } from '../../ui/dialogs/chooseItem.ts';

const MOST = 5;

/** In a portal, the upper bar shows how far the player is with the nearest trophy. */
export class BlingProgress extends Widget {
  private trophies: TrophyUnderWay[] = [];

  protected override create(): void {
    super.create();
    this.listen('fyn.trophies', () => this.load(), window);
    onClick(this.element, () => this.open());
    this.load();
  }

  private load(): void {
    trophiesUnderWay(
      theUser.userId,
      this.whileHere((trophies) => {
        this.trophies = trophies;
        const [nearest] = trophies;
        setContent(this.element, nearest ? strip(nearest) : picture('blingBox'));
      }),
    );
  }

  private open(): void {
    const [nearest, ...others] = this.trophies;
    if (!nearest) return showAll();
    if (!others.length) return void viewTrophy(theUser.userId, nearest.itemId);
    const choices = this.trophies.slice(0, MOST).map((trophy) => ({ ...trophy, note: count(trophy) }));
    const options = { id: 'blingProgressSplash', title: string('labelMyBlings'), choices, empty: '' };
    const layer = chooseItem(options, ({ itemId }) => void viewTrophy(theUser.userId, itemId));
    if (this.trophies.length <= MOST) return;
    const more = make('button', 'button quiet', string('labelMore'));
    onClick(more, showAll);
    layer.modal.querySelector('.modalContainer')?.append(make('div', 'footer', more));
  }
}

const count = ({ done, tasks }: TrophyUnderWay): string => `${done}/${tasks}`;

const strip = (trophy: TrophyUnderWay) => html`
  <img src="${trophy.itemImgUrl}" alt="${trophy.itemDisplayName}">
  ${progressBar(percent(trophy.done, trophy.tasks), count(trophy))}`;

function showAll(): void {
  location.hash = '#/blings';
}
