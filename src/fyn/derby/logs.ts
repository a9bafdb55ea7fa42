/*
 * Shows the log of one derby in a modal, with a strip of player buttons above the pages of events.
 * `load` requests a page for the ids in `picked`, `addRows` waits for the names and draws the
 * rows, and `ended` reports the page back to the pager. A tap on a player changes `picked` and
 * restarts the pages. The functions from `logRow` down turn an entry into a sentence, a list of
 * fish and a time.
 */
import { dict, isText, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { DerbyLogEntry } from '../api/derbyRecords.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { showModal } from '../ui/dialogs/modal.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { drawNames } from '../ui/players/names.ts';
import { faceOf, showPortraits } from '../ui/players/portrait.ts';
import { smokeyError } from '../ui/screen/failures.ts';
import { weightWithCommas } from '../ui/words/formats.ts';
import { dictLabel, time } from '../ui/words/helpers.ts';

/** Entries per page. */
const PAGE = 5;

/** Lists the events of a finished derby. The player can filter them by participants. */
export function showLogs(derbyId: string): void {
  const strip = make('div', 'fishers');
  const list = make('ul', 'rows');
  const content = make(
    'div',
    'modalContainer wide',
    make('h2', 'title', string('titleDerbyLogs')),
    strip,
    list,
  );
  // Shared by `load` and `pick`. It starts empty, so the first page is requested without naming a
  // participant.
  const picked = new Set<GamesId>();
  const layer = showModal(content, { id: 'derbyLogsModal' });
  const load = (offset: number, ended: PageEnded): void =>
    fyn.api.getLogs(
      derbyId,
      [...picked],
      { offset, size: PAGE },
      (entries) => addRows(entries, ended),
      (error) => {
        smokeyError('Derby', error);
        // The pager must learn that the request is over, even though there are no rows.
        ended();
      },
    );
  const pages = fyn_pages.on(list, { size: PAGE, load });
  const pick = (userId: GamesId): boolean => {
    // `delete` returns whether the id was there, so a second tap removes the player again. The set
    // has to change before `restart`, since `load` reads it for the new request.
    if (!picked.delete(userId)) picked.add(userId);
    pages.restart();
    return picked.has(userId);
  };
  // If the players cannot be loaded, the list works without the filter.
  const show = layer.whileAlive((users: GamesId[]) => {
    strip.append(...users.map((user) => filter(user, pick)));
    showPortraits(strip);
  });
  fyn.api.getArchivedDerby(
    derbyId,
    ({ users }) => show(Object.keys(users)),
    () => {},
  );
}

function filter(userId: GamesId, pick: (userId: GamesId) => boolean): HTMLElement {
  const button = make('button', 'filter', faceOf(userId));
  button.ariaPressed = 'false';
  onClick(button, () => {
    button.ariaPressed = String(pick(userId));
  });
  return button;
}

/**
 * Draws the rows once the names are there. A full page of 5 entries is reported as true and a
 * shorter one as false, so 10 events give true twice although nothing follows the second page.
 */
function addRows(entries: DerbyLogEntry[], ended: PageEnded): void {
  drawNames(
    entries.flatMap(({ userIds }) => userIds),
    (names) =>
      ended(
        entries.length === PAGE,
        entries.map((entry) => make('li', 'logRow', logRow(entry, names))),
      ),
  );
}

export function logRow(entry: DerbyLogEntry, names: Record<GamesId, Html>): Html {
  // An entry without an acting player is treated as an event of the derby itself.
  const { text, fishes = [] } = entry.details.gamesId ? describeEntry(entry, names) : describeRound(entry);
  return html`
    ${text && html`<p>${text}</p>`}
    ${fishes.length > 0 && html`<ul>${fishes.map((fish) => html`<li>${fish}</li>`)}</ul>`}
    <small>${time(entry.ts * 1000)}</small>`;
}

interface Description {
  text?: Html;
  fishes?: Html[];
}

/**
 * With both rounds given, one round has ended and the next follows. Only a new round means the
 * start of the derby, and no new round means its end. Other types get a row with just the time.
 */
function describeRound({ type, details: { newRound, prevRound } }: DerbyLogEntry): Description {
  if (type !== 'roundUpdate') return {};
  if (!newRound) return { text: dict('labelDerbyEnd') };
  return { text: dict(prevRound ? 'labelDerbyRoundEnd' : 'labelDerbyStart') };
}

/** Describes an action. The fish are listed under the acting player. If there are several targets, none is named. */
function describeEntry({ type, details }: DerbyLogEntry, names: Record<GamesId, Html>): Description {
  const { gamesId = '', fishers = {} } = details;
  const { deltaWeight = 0, fishes = {} } = fishers[gamesId] ?? {};
  const targets = Object.keys(fishers).filter((userId) => userId !== gamesId);
  const target = targets.length === 1 ? names[targets[0] ?? ''] : undefined;
  // A net loss is shown as 0, so a `deltaWeight` of -30 does not appear as a negative catch.
  return {
    text: describeAction(type, names[gamesId], target, Math.max(deltaWeight, 0)),
    fishes: Object.values(fishes)
      .flat()
      .map(({ size, weight }) => dict('labelFishWeight', dictLabel(size), weightWithCommas(weight))),
  };
}

/** Describes in a sentence what a player has done to whom. For an unknown action, returns its name. */
export function describeAction(action: string, actor?: Html, target?: Html, weight = 0): Html {
  const key = `labelAction${action}`;
  return isText(key) ? dict(key, actor, target, weightWithCommas(weight)) : html`${action}`;
}
