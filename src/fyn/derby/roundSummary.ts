/*
 * Builds the screen between two rounds: a header with the time until the next start, and the
 * ranked players below it. create() sets up the fixed parts and the countdown at once, then asks
 * for the names; the rows are added only when the names arrive. For a newer record, acceptRecord()
 * decides whether this drawing can stay. The final standings use scoreOf() too, so a change to it
 * affects both screens.
 */
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { same } from '../../vod/merge.ts';
import type { DerbyRound, Ranked } from '../api/derbyRecords.ts';
import type { GamesId } from '../api/records.ts';
import { drawNames } from '../ui/players/names.ts';
import { addPlayerRows, type PlayerRow } from '../ui/players/playerRow.ts';
import { kilograms } from '../ui/words/formats.ts';
import { untilStart } from './meeting.ts';
import type { DerbyRecord } from './record.ts';
import { Stage, timber } from './stage.ts';

/** Returns the weight of a player's catch, or an empty text if it is unknown. The player always knows their own. */
export function scoreOf({ userId, score }: Ranked, { score: own }: DerbyRound, me: GamesId): string {
  // A negative score marks a hidden weight. If the list has -1 for the player, the round's own
  // score, say 12, is formatted instead; the same -1 for somebody else gives an empty text. A
  // weight of 0 counts as known and is shown.
  const known = score < 0 && userId === me ? own : score;
  return known === undefined || known < 0 ? '' : kilograms(known);
}

interface IntervalOptions {
  data: DerbyRound;
  me: GamesId;
}

/** Shows the standings after a round, until the next one starts. */
export class RoundSummary extends Stage<IntervalOptions> {
  protected override create(): void {
    super.create();
    const { data, me } = this.options;
    const { round = { number: 1, start: 0 }, lb, status } = data;
    const header = timber('head');
    header.id = 'header';
    const line = make('p');
    header.append(line);
    // An eliminated player gets both this notice and the leave button, an active player neither.
    if (status === 'ELIMINATED') header.append(make('p', 'lost', string('bodyYouAreEliminated')));
    if (status !== 'ACTIVE') header.append(this.leaveButton());
    const list = make('ol', 'playerList');
    list.id = 'leaderBoard';
    // The round number is that of the coming round: with 4, the title speaks of round 3.
    const title = make('h2', '', string('titleDerbyRoundSummary', round.number - 1));
    this.element.classList.add('interval');
    this.element.append(header, make('section', 'card board', title, list));
    untilStart(line, round.number, round.start);
    drawNames(
      lb.map(({ userId }) => userId),
      this.whileAlive((names) => {
        // The rank is the position in the list as received, as nothing is sorted here.
        const rows = lb.map(
          (one, i): PlayerRow => ({
            userId: one.userId,
            name: names[one.userId],
            before: html`<b>${i + 1}</b>`,
            end: html`<b class="score">${scoreOf(one, data, me)}</b>`,
            classes: `${one.userId === me ? 'me' : ''} ${one.status === 'ELIMINATED' ? 'out' : ''}`.trim(),
          }),
        );
        addPlayerRows(rows, (elements) => list.append(...elements));
        // This has to come after the rows are in the list, or there is no own row to find. With
        // "nearest", a row already in view does not move.
        this.later(() => list.querySelector('.me')?.scrollIntoView({ block: 'nearest' }), 0);
      }),
    );
  }

  /** Returns true if the record has not changed: the server repeats it for each new connection. */
  override acceptRecord(record: DerbyRecord): boolean {
    if (!('derbyRoundUpdate' in record)) return false;
    const { id, round, lb, status } = this.options.data;
    const { data } = record;
    return same([id, round, lb, status], [data.id, data.round, data.lb, data.status]);
  }
}
