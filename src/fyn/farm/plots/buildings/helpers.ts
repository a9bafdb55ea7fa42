import { string, type TextKey } from '../../../../core/strings.ts';
import { type Html, html } from '../../../../platform/markup.ts';
import { theUser } from '../../../../vod/users.ts';
import type { Givers } from '../../../api/endpoints/gifts.ts';
import type { GamesId, Seconds } from '../../../api/records.ts';
import { fyn } from '../../../fyn.ts';
import { buildingOn } from '../../../landmarks.ts';
import type { Plot } from '../../../models/plots.ts';
import { picture } from '../../../pictures.ts';
import { drawNames } from '../../../ui/players/names.ts';
import { portraitOf } from '../../../ui/players/portrait.ts';
import { timeAgo } from '../../../ui/words/durations.ts';
import { buttonForAction } from '../actions/actions.ts';

/** Players who have helped with a plot: tended it, put gifts into its basket, or sent helpers to the sanctuary. */

interface Group {
  title: TextKey;
  helpers: { gamesId: GamesId; count?: number; time?: Seconds; actions?: string[] }[];
  /** Adds a button to find more helpers. */
  needsHelp?: boolean;
}

/** Some gifts are anonymous. */
const isKnown = ({ gamesId }: { gamesId?: GamesId }): boolean => Boolean(gamesId);

const MAX_HELPERS = 7;
const GIVERS = 10;

const moreHelpers = (): Html =>
  html`<button class="button quiet needHelp">${string('labelFindHelpers')}</button>`;

/** Returns what to show until the helpers are loaded. The player's own plots always have the button to find helpers. */
export const awaitedHelpers = (plot: Plot): Html =>
  isTended(plot) && plot.gamesId === theUser.userId
    ? html`<h3>${string('labelFriendlyFarmers')}</h3><div class="helpers awaited">${moreHelpers()}</div>`
    : html``;

/**
 * Loads the helpers of a plot and draws them with their portraits. The callback does not run if there is nothing to
 * show.
 */
export function findHelpers(plot: Plot, callback: (drawn: Html) => void): void {
  ask(plot, (groups) => {
    const known = groups.filter(({ helpers, needsHelp }) => helpers.length || needsHelp);
    const ids = known.flatMap(({ helpers }) => helpers.map(({ gamesId }) => gamesId));
    if (!known.length) return;
    drawNames(ids, (names) =>
      callback(
        html`${known.map(
          ({ title, helpers, needsHelp }) => html`
          <h3>${string(title)}</h3>
          <div class="helpers">
            ${helpers.map(({ gamesId, count, time, actions }) =>
              portraitOf(
                gamesId,
                html`
                  ${names[gamesId]}${Boolean(count) && html`<b>×${count}</b>`}${actions && drawActions(plot, actions)}
                  ${time && html`<small>${timeAgo(time * 1000)}</small>`}`,
              ),
            )}
            ${needsHelp && moreHelpers()}
          </div>`,
        )}`,
      ),
    );
  });
}

/** Draws the actions of a helper with the icons of the matching buttons. */
const drawActions = (plot: Plot, actions: string[]): Html =>
  html`<span class="helpActions">${[...new Set(actions)].map((action) => {
    const { image, label } = buttonForAction(plot, action) ?? {};
    return image && picture(image, '', label);
  })}</span>`;

/** True if other players can tend the occupant of the plot. */
function isTended(plot: Plot): boolean {
  const building = buildingOn(plot);
  const isOther = plot.type === 'blingPlot' || plot.type === 'stockingPlot';
  return Boolean(plot.itemId) && !isOther && (!building || building === 'mood');
}

function ask(plot: Plot, callback: (found: Group[]) => void): void {
  const { gamesId, s_crd, plotType, type, itemId } = plot;
  const none = (): void => {};
  const givers = ({ recent, top }: Givers): void =>
    callback([
      { title: 'labelRecentHelpers', helpers: recent.filter(isKnown) },
      { title: 'labelTopHelpers', helpers: top.filter(isKnown) },
    ]);
  if (itemId && buildingOn(plot) === 'sanctuary') fyn.api.getSanctuaryDeployer(gamesId, givers, none);
  else if (itemId && type === 'stockingPlot') fyn.api.getGifters(gamesId, GIVERS, givers, none);
  else if (isTended(plot)) {
    const tell = (helpers: Group['helpers']): void =>
      callback([{ title: 'labelFriendlyFarmers', helpers, needsHelp: gamesId === theUser.userId }]);
    fyn.api.getPlotHelpers(
      gamesId,
      s_crd,
      plotType,
      (reply) => {
        const latest = Object.values(reply).toSorted((a, b) => b.time - a.time);
        tell(latest.slice(0, MAX_HELPERS));
      },
      // If the helpers cannot be loaded, the button to find more is still shown.
      () => tell([]),
    );
  }
}
