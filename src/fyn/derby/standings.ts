/*
 * Draws the end of a derby in two steps. create() puts the header and an empty result section in
 * place and requests the names; draw() then divides the players between the podium and a plain
 * list, and has row() build each entry. The statistics in the data steer the layout: they decide
 * whether there is a podium, and which rows open a dialog with details.
 */
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import type { DerbyRound, Ranked } from '../api/derbyRecords.ts';
import type { GamesId } from '../api/records.ts';
import { picture } from '../pictures.ts';
import { drawNames } from '../ui/players/names.ts';
import { faceOf, portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { showLogs } from './logs.ts';
import { scoreOf } from './roundSummary.ts';
import { Stage, timber } from './stage.ts';
import { drawMedals, showStats } from './statistics.ts';

interface StandingsOptions {
  data: DerbyRound;
  me: GamesId;
}

const PODIUM = 3;
/** Maximum number of medals in a row. */
const SHOWN = 3;
/**
 * Indexed by the place on the podium, so it needs an entry for each of its steps.
 */
const PLACES = ['gold', 'silver', 'bronze'];

/** Shows the final result of a derby. */
export class Standings extends Stage<StandingsOptions> {
  protected override create(): void {
    super.create();
    const { id, lb } = this.options.data;
    const header = timber('head', make('p', '', string('bodyDerbyEnded')));
    header.id = 'header';
    const logs = make('button', 'button quiet logs', string('buttonLogs'));
    onClick(logs, () => showLogs(id));
    header.append(make('div', 'buttons', this.leaveButton(), logs));
    const heading = make(
      'h2',
      'scroll',
      html`${picture('derby_finalStanding_title_scroll2')}<span>${string('titleFDFinalStandings')}</span>`,
    );
    const results = make('section', 'results', heading);
    this.element.classList.add('final');
    // The results must be in the document tree of this element before draw() runs, because it
    // inserts the plain list after them, and that does nothing for an element without a parent.
    this.element.append(header, results);
    drawNames(
      lb.map(({ userId }) => userId),
      this.whileAlive((names) => this.draw(results, names)),
    );
  }

  private draw(results: HTMLElement, names: Record<GamesId, Html>): void {
    // With statistics, five players split into three on the podium and two in the list; without
    // them, all five go to the list.
    const { lb, stats } = this.options.data;
    // Without statistics, there is no podium.
    const honoured = stats ? PODIUM : 0;
    const podium = make('ol', 'podium');
    const others = make('ol', 'playerList card');
    others.id = 'lbFinal';
    for (const [i, one] of lb.entries()) {
      const name = names[one.userId] ?? html``;
      if (i < honoured) podium.append(this.row(one, i, name, 'step'));
      else others.append(this.row(one, i, name, 'playerRow'));
    }
    if (honoured) results.append(podium);
    if (lb.length > honoured) results.after(others);
    // This covers the whole element, since the plain list is a sibling of the results and not
    // inside them.
    showPortraits(this.element);
  }

  private row(one: Ranked, index: number, name: Html, kind: string): HTMLLIElement {
    const { data, me } = this.options;
    const { userId } = one;
    // A player can lack an entry even if the derby has statistics. Their name is then plain text,
    // and the row does not react to taps.
    const stats = data.stats?.[userId];
    const title = stats ? html`<button class="name">${name}</button>` : html`<div class="name">${name}</div>`;
    const crown = kind === 'step' && index === 0 && picture('derby_crown', 'crown');
    const medal = kind === 'step' && picture(`derby_finalStanding_${PLACES[index]}`, 'medal');
    const row = make(
      'li',
      `${kind} place${index + 1} ${userId === me ? 'me' : ''}`.trim(),
      html`
        <div class="rowStart"><b>${index + 1}</b></div>
        <div class="face">${data.stats ? faceOf(userId) : portraitOf(userId)}${crown}${medal}</div>
        <div class="said">${title}<span class="medals">${stats && drawMedals(stats.medals.slice(0, SHOWN))}</span></div>
        <b class="score">${scoreOf(one, data, me)}</b>`,
    );
    row.dataset.uid = userId;
    // The whole row takes the tap, which is why rows of a derby with statistics use a face instead
    // of a portrait with its own action. The dialog gets all medals, not just those that fit into
    // the row.
    if (stats) onClick(row, () => showStats(stats, userId, name));
    return row;
  }
}
