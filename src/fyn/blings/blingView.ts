import { retryOnFailure } from '../../core/connection.ts';
import { string } from '../../core/strings.ts';
import { make, partOf, partsOf, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { theUser } from '../../vod/users.ts';
import { onClick } from '../../widgets/taps.ts';
import type { LevelReward } from '../api/endpoints/goals.ts';
import type { GamesId, ItemId } from '../api/records.ts';
import { mewheistPersona, showTutorial } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theAccount } from '../models/account.ts';
import { getFriendlyDisplay } from '../models/blocks.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import { type Item, theItem, theItemByType } from '../models/items.ts';
import {
  percent,
  theCompletedTrophies,
  theTrophyCategories,
  theTrophyCategory,
  trophiesUnderWay,
} from '../models/trophies.ts';
import { picture } from '../pictures.ts';
import { retryButton } from '../ui/controls/buttons.ts';
import { fyn_store } from '../ui/controls/itemGrid.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { nameFilter } from '../ui/controls/nameFilter.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { getTrophyLevel, type TrophyLevel, userLevelBadge } from '../ui/players/names.ts';
import { apiError, onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { stepBack } from '../ui/screen/pageHead.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { kilo } from '../ui/words/formats.ts';
import { pickTrophy, viewTrophy } from './trophy.ts';
import './texts.ts';

interface BlingOptions {
  userId: GamesId;
}

interface Row extends Item {
  note: string;
}

/** Milliseconds until a hint may appear. */
const AFTER_SHOW = 500;
/** Minimum number of places on a shelf, including empty ones. */
const ROOM = 5;

/** A player's trophies: those in progress, and all others by category. */
class BlingView extends Screen<BlingOptions> {
  protected override create(): void {
    super.create();
    this.listen('fyn.trophies', () => this.load(), window);
    this.load();
  }

  private get isOwn(): boolean {
    return this.options.userId === theUser.userId;
  }

  private load(): void {
    const { userId } = this.options;
    if (this.isOwn) this.setTitle(string('labelMyBlings'));
    else {
      getFriendlyDisplay(
        userId,
        this.whileAlive(({ display }) => this.setTitle(string('labelWhoseBlings', display))),
      );
    }
    theCompletedTrophies.get(
      userId,
      this.whileAlive((won) =>
        theFarmerProfile.get(
          userId,
          this.whileAlive((farmer) =>
            getTrophyLevel({ ...farmer, numCompletedTrophies: won.length }, (level) => this.show(level, won)),
          ),
        ),
      ),
      this.whileAlive((error) => apiError(error, () => this.load())),
    );
  }

  private show(trophyLevel: TrophyLevel, won: readonly ItemId[]): void {
    // After a change, the shelves stay, because new ones would scroll back to their start.
    if (!this.element.querySelector('.blings')) this.drawShelves();
    const { level, stand, shelf, progress, categories } = partsOf(
      this.element,
      'level',
      'stand',
      'shelf',
      'progress',
      'categories',
    );
    setContent(
      level,
      html`${userLevelBadge(trophyLevel)}${this.isOwn && html`<button class="plank lvlReward awaited">${nextReward(AWAITED)}</button>`}`,
    );
    this.showStand(stand);
    this.showWon(shelf, won);
    this.showProgress(progress);
    this.showCategories(categories);
    if (this.isOwn) this.offerRewards();
    showTutorial(AFTER_SHOW);
  }

  private drawShelves(): void {
    this.draw(shelves());
    const { search, backBtn, stand } = partsOf(this.element, 'search', 'backBtn', 'stand');
    if (this.isOwn) onClick(stand, () => void pickTrophy());
    onClick(search, () => this.search());
    onClick(backBtn, () => stepBack(this.isOwn ? undefined : `#/user/${this.options.userId}`));
  }

  private showStand(place: HTMLElement): void {
    theAccount.get(
      this.options.userId,
      this.whileAlive(({ freeholds }) => {
        const { itemImgUrl, occupant } = freeholds.freehold_0_3 ?? {};
        const rarity = occupant?.heirloom?.result ? occupant.rarity : undefined;
        setContent(place, itemImgUrl ? itemImage({ itemImgUrl, rarity }) : picture('blingBox', 'nothingYet'));
        if (occupant?.mhId) void mewheistPersona(place, occupant.mhId);
      }),
      () => {},
    );
  }

  /** Shows the completed trophies, starting with the latest. Empty places fill a short shelf. */
  private showWon(place: HTMLElement, won: readonly ItemId[]): void {
    const show = (trophies: readonly Item[]): void => {
      const choices = won.toReversed().flatMap((id) => trophies.find(({ itemId }) => itemId === id) ?? []);
      this.grid(place, choices, this.isOwn ? string('bodyNoTrophies') : undefined, ROOM);
    };
    theItem.all(
      [...won],
      this.whileAlive(show),
      this.retryIn(place, () => this.showWon(place, won)),
    );
  }

  /** Shows the trophies in progress. The shelf itself is drawn from the start, so that nothing below it moves. */
  private showProgress(place: HTMLElement): void {
    trophiesUnderWay(
      this.options.userId,
      this.whileAlive((trophies) => {
        const rows = trophies.map((trophy) => ({
          ...trophy,
          note: `${percent(trophy.done, trophy.tasks)}%`,
        }));
        this.grid(place, rows, undefined, ROOM);
      }),
      this.retryIn(place, () => this.showProgress(place)),
    );
  }

  /** Shows the categories. A category is an item, but its picture is that of one of its trophies. */
  private showCategories(place: HTMLElement): void {
    const failed = this.retryIn(place, () => this.showCategories(place));
    theTrophyCategories.get(
      this.whileAlive((categories) => {
        const ids = Object.keys(categories)
          .map(Number)
          .toSorted((a, b) => b - a);
        const show = (items: readonly Item[]): void => {
          const choices = ids.flatMap((id) => {
            const item = items.find(({ itemId }) => itemId === id);
            const shown = items.find(({ itemId }) => itemId === categories[id]);
            return item ? [{ ...item, itemImgUrl: shown?.itemImgUrl ?? item.itemImgUrl }] : [];
          });
          const drawn = fyn_store.of(place);
          if (drawn) return drawn.update(choices);
          const grid = fyn_store.on(place, { choices, empty: '', onHold: null });
          grid.open.addListener((category) => this.openCategory(category));
        };
        theItem.all([...ids, ...Object.values(categories)], this.whileAlive(show), failed);
      }),
      failed,
    );
  }

  /** Returns the handler for a failed read. It offers to try again, unless the place still shows older content. */
  private retryIn(place: HTMLElement, read: () => void): () => void {
    const again = (): void => {
      setContent(place);
      read();
    };
    return this.whileAlive(() => fyn_store.of(place) ?? setContent(place, retryButton(again)));
  }

  private openCategory({ itemId, itemDisplayName }: { itemId: ItemId; itemDisplayName: string }): void {
    const { userId } = this.options;
    const answered = opening();
    theTrophyCategory.get(
      userId,
      itemId,
      (done) =>
        theItem.all(
          Object.keys(done)
            .map(Number)
            .toSorted((a, b) => b - a),
          (trophies) =>
            this.withHidden(
              trophies,
              answered((counts) => {
                const rows = trophies.map((trophy): Row => {
                  const { itemId: id, trophyQuests = [] } = trophy;
                  const { numQuests = trophyQuests.length, numCompletedQuests = done[id]?.length ?? 0 } =
                    counts[id] ?? {};
                  return { ...trophy, note: `${percent(numCompletedQuests, numQuests)}%` };
                });
                const list = make('div', 'trophyListWrapper');
                this.openList(itemDisplayName, list);
                this.grid(list, rows);
              }),
            ),
        ),
      answered(onError('bling')),
    );
  }

  /** Loads the number of quests of hidden trophies, which the catalogue does not contain. */
  private withHidden(
    trophies: Item[],
    callback: (counts: Record<string, { numQuests: number; numCompletedQuests: number }>) => void,
  ): void {
    const hidden = trophies.filter(({ isHiddenTrophy }) => isHiddenTrophy).map(({ itemId }) => itemId);
    if (!hidden.length) return callback({});
    fyn.api.getHiddenTrophyQuests(this.options.userId, hidden, callback, () => callback({}));
  }

  private openList(title: string, ...content: HTMLElement[]): void {
    const element = make('div');
    element.id = 'blingViewCategory';
    fyn_dialog.on(element, { title, content: make('div', '', ...content) });
  }

  private search(): void {
    const answered = opening();
    theItemByType.get(
      'trophy',
      answered((trophies) => {
        const list = make('div', 'trophyListWrapper');
        const field = nameFilter(trophies, 'labelSearchTrophies', (found, word) => {
          shown.options.empty = word && string('labelNotFound');
          shown.show(word ? found : []);
        });
        this.openList(string('labelSearchTrophies'), field, list);
        const shown = this.grid(list, [], '');
        field.focus();
      }),
      answered(onError('bling')),
    );
  }

  private grid(
    place: HTMLElement,
    choices: readonly Item[],
    empty: string = string('bodyEmptyList'),
    places = 0,
  ): fyn_store {
    const drawn = fyn_store.of(place);
    if (drawn) {
      drawn.update(choices);
      return drawn;
    }
    const grid = fyn_store.on(place, { choices, empty, places });
    grid.open.addListener(({ itemId }) => void viewTrophy(this.options.userId, itemId));
    return grid;
  }

  private offerRewards(): void {
    const button = partOf(this.element, 'lvlReward', HTMLElement);
    fyn.api.getNextLevelRewards(
      this.options.userId,
      this.whileAlive((rewards) => {
        const [next] = rewards;
        button.hidden = !next;
        if (!next) return;
        setContent(button, nextReward(next));
        button.classList.remove('awaited');
        onClick(button, () => showRewardsOf(rewards));
      }),
      retryOnFailure(this.whileAlive(() => this.offerRewards())),
    );
  }
}

/** Draws the reward for a level. In these records, "vc" means crop coins, and is the default. */
function reward({ rewards: [first] = [], ...given }: LevelReward): Html {
  const { type = 'vc', count = 0 } = { ...given, ...first };
  return type === 'bbs' ? moneyMarkup(type, kilo(count)) : moneyMarkup(type === 'vc' ? 'fc' : type, count);
}

const nextReward = (next: LevelReward): Html =>
  html`${string('labelNextReward', next.level)} ${reward(next)}`;

/**
 * Placeholder until the next reward is loaded. The text has a similar length, because it needs a line of its own on
 * small phones.
 */
const AWAITED: LevelReward = { level: 10, type: 'bbs', count: 50 };

function showRewardsOf(rewards: LevelReward[]): void {
  const element = make('div');
  element.id = 'rewards';
  const list = rewards.map((one) => html`<li>${string('labelLevelN', one.level)} ${reward(one)}</li>`);
  fyn_dialog.on(element, {
    title: string('titleLevelReward'),
    content: html`<ul class="levelRewards">${list}</ul>`,
  });
}

const shelves = (): Html => html`
  <div class="blings paper wide" id="blingView">
    <header class="blingHead">
      <button class="stand" title="${string('labelMainBling')}"></button>
      <div class="level"></div>
      <div class="ways">
        <button class="plank search">${string('labelSearch')}</button>
        <button class="plank backBtn">${string('labelBackBtn')}</button>
      </div>
    </header>
    <div class="strip shelf"></div>
    <section><h2>${string('titleInProgress')}</h2><div class="strip progress"></div></section>
    <section><h2>${string('titleCategories')}</h2><div class="categories"></div></section>
  </div>`;

export const showBlings = (userId: GamesId): void => void BlingView.on(mainArea(), { userId });
