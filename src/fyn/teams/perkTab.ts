import { serverText, string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { Widget } from '../../platform/widget.ts';
import { entryOf } from '../../vod/merge.ts';
import { UpdateOrder } from '../../vod/responseOrder.ts';
import { busyInBackground, isInProgress } from '../../widgets/busy.ts';
import { shieldBelow } from '../../widgets/shield.ts';
import { onClick } from '../../widgets/taps.ts';
import type { Perk, PerkLevels, PerkReply } from '../api/endpoints/teams.ts';
import { fyn } from '../fyn.ts';
import { type Team, theGuilds } from '../models/guilds.ts';
import { thePerks } from '../models/social.ts';
import { picture } from '../pictures.ts';
import { progressBar } from '../ui/controls/progressBar.ts';
import { responseCallbacks } from '../ui/screen/sendChange.ts';
import { panel } from './panel.ts';
import './texts.ts';

/** Shows the perks of the team. Each level of a perk costs one point, and the team's leader spends the points. */
export function perkTab(head: HTMLElement, place: HTMLElement, team: Team): void {
  const { percent, progress } = theGuilds.experience(team.points);
  setContent(
    head,
    html`<p class="motto">${string('teamLevel', team.name, theGuilds.level(team.points))}</p>${progressBar(percent, progress)}`,
  );
  place.append(
    panel((show, fail) =>
      thePerks.get((perks) => {
        if (perks)
          return readLevels((levels) => {
            show(() => fyn_perks.on(make('div'), { perks, levels, team }).element);
            publishLevels(levels);
          }, fail);
        thePerks.invalidate();
        fail();
      }, fail),
    ),
  );
}

const readLevels = (success: (levels: PerkLevels) => void, fail: () => void): void =>
  fyn.api.getTeamProfile(({ progress }) => success(progress), fail);

interface PerksOptions {
  perks: Record<string, Perk>;
  levels: PerkLevels;
  team: Team;
}

/**
 * Publishes the levels after a purchase, because the player may have left the tab and opened it again before the
 * response.
 */
const bought = new Signal<PerkLevels>();
/** If two perks are bought at once, the first response may arrive last and lack the other perk. */
const levelUpdates = new UpdateOrder(() => reloadLevels());

function publishLevels(levels: PerkLevels): void {
  if (levelUpdates.acceptsUpdate('levels', () => true)) bought.publish(levels);
}

const reloadLevels = (): void => readLevels(publishLevels, () => {});

/** Pictures of the perks. All others are about harvests and share one picture. */
const PICTURES: Record<string, string> = {
  fishing: 'LeaderIcon_BoardTopFisher',
  growing: 'action_fertilize',
};

class fyn_perks extends Widget<PerksOptions> {
  protected override create(): void {
    super.create();
    this.element.classList.add('panel2');
    this.addCleanup(
      bought.addListener((levels) => {
        this.options.levels = levels;
        this.draw();
      }),
    );
    this.draw();
  }

  private draw(): void {
    const { perks, levels, team } = this.options;
    const spent = Object.values(levels).reduce((sum, { level }) => sum + level, 0);
    const left = theGuilds.level(team.points) - spent;
    const list = make('ul', 'rows');
    list.append(...Object.entries(perks).map(([perkId, perk]) => this.row(perkId, perk, left)));
    setContent(
      this.element,
      make('h2', 'title', string('tabPerks'), left ? html`<span>${string('perksLeft', left)}</span>` : ''),
      list,
    );
  }

  private row(perkId: string, { maxLevel, reward: { opBy } }: Perk, left: number): HTMLElement {
    const level = this.options.levels[perkId]?.level ?? 0;
    const name = serverText(`perk_${perkId}`);
    const percent = Math.trunc((100 * level) / maxLevel);
    const row = make(
      'li',
      'listRow',
      html`${picture(entryOf(PICTURES, perkId) ?? 'action_harvest')}
        <div class="said">
          <b>${name}</b><small>${serverText(`desc_${perkId}`, opBy, (level * Number(opBy)).toFixed(2))}</small>
          ${progressBar(percent, string('bodyFraction', level, maxLevel))}
        </div>`,
    );
    if (!theGuilds.admin()) return row;
    const button = make('button', 'inc upgrade', '+');
    // A spent point cannot be taken back, so a double tap must not buy twice.
    shieldBelow(Widget.on(button));
    button.ariaLabel = string('labelImprove', name);
    button.disabled = level >= maxLevel || left <= 0;
    onClick(button, () => this.buy(perkId));
    row.append(button);
    return row;
  }

  private buy(perkId: string): void {
    const purchase = `buyPerk ${perkId}`;
    // Changes of the team redraw the tab, and a tap on the new button must not buy again.
    if (isInProgress(purchase)) return;
    const answered = busyInBackground(purchase);
    const [success, fail] = responseCallbacks<PerkReply>({
      context: 'Perk',
      onSuccess: ({ progress }) => (progress ? publishLevels(progress) : reloadLevels()),
      onRefused: reloadLevels,
      onLostResponse: reloadLevels,
    });
    fyn.api.buyPerk(perkId, answered(success), answered(fail));
  }
}
