import { string, type TextKey } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { onClick } from '../../widgets/taps.ts';
import { showItemInfo, showTeamProfile } from '../doors.ts';
import { theGuildNames } from '../models/guilds.ts';
import { theItem } from '../models/items.ts';
import { theNewsletter, type WeekLeader } from '../models/newsletter.ts';
import { getPeople } from '../models/people.ts';
import { picture } from '../pictures.ts';
import { retryButton, retryRow } from '../ui/controls/buttons.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { nameWithLevel, withLevels } from '../ui/players/names.ts';
import { addPlayerRows } from '../ui/players/playerRow.ts';
import { stepOf } from '../ui/players/podium.ts';
import { apiError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { kilograms, numberWithCommas } from '../ui/words/formats.ts';
import './texts.ts';

const PAGE = 10;

const CATEGORIES: [key: string, title: TextKey][] = [
  ['top3FishingTeams', 'labelLBGFish'],
  ['top3TopFishers', 'labelTopFisher'],
  ['top3TopCatchers', 'labelLBTopCatch'],
  ['top3Cocks', 'labelLBChallenge'],
  ['top3Levels', 'labelLBHighestLevel'],
  ['top5AuctionTrades', 'labelTopAuctions'],
  ['top3FarmingTeams', 'labelLBGProfit'],
];
/** Categories with a plain number. All others are in kilograms. */
const COUNTED = ['top3Levels', 'top3FarmingTeams'];

/** The best players, teams and items of each week. */
class NewsletterView extends Screen {
  private readonly list = make('ol', 'newsletters');
  private weeks: string[] = [];

  protected override create(): void {
    super.create();
    this.setTitle(string('titleNewsLetter'));
    this.read();
  }

  private read(): void {
    theNewsletter.weeks(
      this.whileAlive((weeks) => this.open(weeks)),
      this.whileAlive((status, error) => {
        if (status === 404) this.open([]);
        else apiError(error, () => this.read());
      }),
    );
  }

  private open(weeks: string[]): void {
    this.weeks = weeks;
    this.element.classList.add('paper', 'wide');
    this.draw(weeks.length ? this.list : html`<p class="emptyList">${string('bodyNoNewsletter')}</p>`);
    if (weeks.length) fyn_pages.on(this.list, { size: PAGE, load: (...page) => this.load(...page) });
  }

  private load(offset: number, ended: PageEnded): void {
    const rows = this.weeks.slice(offset, offset + PAGE).map((week) => this.week(week));
    ended(offset + PAGE < this.weeks.length, rows);
  }

  /** The latest week is open. The others open with a tap on their date. */
  private week(week: string): HTMLElement {
    const row = make(
      'li',
      'card week',
      html`<button class="timeStamp">${week.replace(/(\d{4})(\d\d)(\d\d)/, '$1-$2-$3')}<i class="arrow"></i></button><div class="categories"></div>`,
    );
    row.id = week;
    const { timeStamp, categories } = partsOf(row, 'timeStamp', 'categories');
    const open = (shown: boolean): void => {
      categories.hidden = !shown;
      timeStamp.ariaExpanded = String(shown);
      if (shown && !categories.hasChildNodes()) this.fill(week, categories);
    };
    open(week === this.weeks[0]);
    onClick(timeStamp, () => open(Boolean(categories.hidden)));
    return row;
  }

  private fill(week: string, place: HTMLElement): void {
    setContent(place, make('p', 'emptyList', string('labelLoading')));
    theNewsletter.get(
      week,
      this.whileAlive((content) => {
        setContent(place);
        for (const [key, title] of CATEGORIES) {
          const leaders = content[key];
          if (!leaders) continue;
          const list = make('ol', 'playerList podium small');
          place.append(make('section', '', make('h2', '', string(title)), list));
          drawLeaders(leaders, COUNTED.includes(key), (rows) => list.replaceChildren(...rows));
        }
      }),
      this.whileAlive(() =>
        setContent(
          place,
          retryButton(() => this.fill(week, place)),
        ),
      ),
    );
  }
}

type Place = (rows: HTMLElement[]) => void;

/** A list contains only players, only teams or only items, depending on its first entry. */
function drawLeaders(leaders: WeekLeader[], counted: boolean, place: Place): void {
  const [first] = leaders;
  const score = ({ score: points = 0 }: WeekLeader): string =>
    counted ? numberWithCommas(points) : kilograms(points);
  if (first?.guildId) return drawTeams(leaders, score, place);
  if (first?.itemId) return drawItems(leaders, place);
  const ids = leaders.map(({ gamesId }) => gamesId ?? '');
  getPeople(ids, (people) =>
    withLevels((levelOf) => {
      const rows = leaders.map((leader, i) => ({
        userId: leader.gamesId ?? '',
        ...nameWithLevel(
          people.find(({ userId }) => userId === leader.gamesId),
          levelOf,
        ),
        before: i + 1,
        end: html`<b>${score(leader)}</b>`,
        classes: stepOf(i),
      }));
      addPlayerRows(rows, place);
    }),
  );
}

export const leaderRow = (i: number, image: Html, name: string, end: Html, open: () => void): HTMLElement => {
  const element = make(
    'li',
    `playerRow ${stepOf(i)}`,
    html`<div class="rowStart">${i + 1}</div>${image}<button class="said name">${name}</button><div class="rowEnd">${end}</div>`,
  );
  onClick(element, open);
  return element;
};

function drawTeams(leaders: WeekLeader[], score: (leader: WeekLeader) => string, place: Place): void {
  theGuildNames.get(
    leaders.map(({ guildId }) => guildId ?? ''),
    (names) =>
      place(
        leaders.map((leader, i) => {
          const { guildId = '' } = leader;
          const name = names[guildId] || string('labelNoGuild');
          return leaderRow(i, picture('leaders_50', 'teamPicture'), name, html`<b>${score(leader)}</b>`, () =>
            showTeamProfile({ guildId }),
          );
        }),
      ),
    () => place([retryRow(() => drawTeams(leaders, score, place))]),
  );
}

function drawItems(leaders: WeekLeader[], place: Place): void {
  theItem.all(
    leaders.map(({ itemId }) => itemId ?? 0),
    (items) =>
      place(
        leaders.flatMap(({ itemId, avgPriceVC = 0, avgPriceBBS = 0 }, i) => {
          const item = items.find((one) => one.itemId === itemId);
          if (!item) return [];
          const prices = html`${moneyMarkup('vc', avgPriceVC)} ${moneyMarkup('bbs', avgPriceBBS)}`;
          return [
            leaderRow(i, html`${itemImage(item)}`, item.itemDisplayName, prices, () =>
              showItemInfo(item.itemId),
            ),
          ];
        }),
      ),
    () => place([retryRow(() => drawItems(leaders, place))]),
  );
}

export const showNewsletter = (): void => void NewsletterView.on(mainArea());
