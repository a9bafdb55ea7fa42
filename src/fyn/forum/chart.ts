/*
 * Draws a fixed line chart as SVG markup, with the values of four consecutive days, one line for
 * each kind of case and a legend below.
 */
import { DAY } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { type Html, html } from '../../platform/markup.ts';
import { writeDate } from '../ui/words/durations.ts';

/** A chart that the staff can insert into a post. */

const FIRST = new Date(2020, 10, 1);
/** The values of each day: positive and mutated cases. */
const ROWS: [positive: number, mutated: number][] = [
  [1000, 400],
  [1170, 460],
  [660, 1120],
  [1030, 540],
];
/**
 * The order has to match the tuples in `ROWS`, because the index of a line picks its value from
 * each row.
 */
const LINES = ['labelPositive', 'labelMutated'] as const;
/**
 * Has to be at least the greatest value, 1170, and a multiple of `STEP`: 1200 and 400 give grid
 * lines at 0, 400, 800 and 1200.
 */
const HIGHEST = 1200;
const STEP = 400;
const [WIDTH, HEIGHT] = [300, 150];

/**
 * Leaves 40 units on the left for the numbers and 30 on the right, so the four days are at about
 * 40, 117, 193 and 270. It needs two rows or more, as it divides by the gaps between them.
 */
const x = (day: number): number => 40 + (day * (WIDTH - 70)) / (ROWS.length - 1);
/**
 * SVG counts downwards, so 0 is at 150, 600 at 80 and 1200 at 10.
 */
const y = (value: number): number => HEIGHT - (value * (HEIGHT - 10)) / HIGHEST;

export function chart(): Html {
  const days = ROWS.map((_, day) =>
    writeDate(FIRST.getTime() + day * DAY, { day: 'numeric', month: 'short' }),
  );
  const steps = Array.from({ length: HIGHEST / STEP + 1 }, (_, i) => i * STEP);
  return html`<figure class="forumChart" dir="ltr">
    <svg viewBox="0 0 ${WIDTH} ${HEIGHT + 24}" role="img" aria-label="${LINES.map((line) => string(line)).join(', ')}">
      ${steps.map((value) => html`<path class="grid" d="M40 ${y(value)}H${WIDTH}"/><text x="34" y="${y(value) + 4}" text-anchor="end">${value}</text>`)}
      ${days.map((day, i) => html`<text x="${x(i)}" y="${HEIGHT + 16}" text-anchor="middle">${day}</text>`)}
      ${LINES.map(
        (line, i) => html`<g class="${line}">
        <polyline points="${ROWS.map((row, day) => `${x(day)},${y(row[i] ?? 0)}`).join(' ')}"/>
        ${ROWS.map((row, day) => html`<circle cx="${x(day)}" cy="${y(row[i] ?? 0)}" r="4"><title>${days[day]}: ${string(line)} ${row[i]}</title></circle>`)}
      </g>`,
      )}
    </svg>
    <figcaption>${LINES.map((line) => html`<span class="${line}">${string(line)}</span>`)}</figcaption>
  </figure>`;
}
