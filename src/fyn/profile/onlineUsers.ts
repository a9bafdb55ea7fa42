import { toAge } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { theProfiles } from '../../vod/caches/profiles.ts';
import { api, http } from '../../vod/http.ts';
import { listed } from '../../vod/shapes.ts';
import { theUser } from '../../vod/users.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { getPeople, type Person } from '../models/people.ts';
import { withPictures } from '../pictures.ts';
import { fyn_btnGroup } from '../ui/controls/buttonGroup.ts';
import { fyn_searchBar } from '../ui/controls/searchBar.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { fyn_pages, type PageEnded } from '../ui/dialogs/pages.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { getDisplay } from '../ui/players/names.ts';
import { addPlayerRows, type PlayerRow } from '../ui/players/playerRow.ts';
import { findPlayer } from '../ui/players/tags.ts';
import { opening } from '../ui/screen/opening.ts';
import './texts.ts';

const PAGE = 10;
/** Years. Only adults can see who is online. */
const ADULT = 18;
const SEXES = ['male', 'female'] as const;

interface OnlineOptions extends DialogOptions {
  /** Includes players of the other games. */
  all: boolean;
}

/** Shows the players who are online, in pages. Players can also be found by name. */
class OnlineUsers extends fyn_dialog<OnlineOptions> {
  static override defaults = { ...fyn_dialog.defaults, all: false };
  /** Loaded once. If players came or went between two pages, some would be skipped or repeated. */
  private ids: GamesId[] = [];
  private readonly list = make('ul', 'userListBox playerList');

  protected override create(): void {
    super.create();
    this.element.id = 'onlineFarmers';
    const search = fyn_searchBar.on(make('div'), { hint: 'bodySearchFriends' });
    search.searched.addListener((name) => findPlayer(name));
    this.$body.append(search.element, this.filter(), this.list);
    fyn_pages.on(this.list, { size: PAGE, load: (...page) => this.load(...page) });
  }

  private filter(): HTMLElement {
    const Filter = fyn_btnGroup<string>;
    this.list.dataset.shown = 'all';
    const filter = Filter.on(make('div'), {
      btnList: [
        { label: string('labelAll'), btnData: 'all' },
        { label: html`<i class="fi-male-symbol"></i> ${string('labelMale')}`, btnData: 'male' },
        { label: html`<i class="fi-female-symbol"></i> ${string('labelFemale')}`, btnData: 'female' },
      ],
      value: 'all',
    });
    filter.changed.addListener((shown) => {
      this.list.dataset.shown = shown;
    });
    return filter.element;
  }

  private load(offset: number, ended: PageEnded): void {
    if (offset) return this.showPage(offset, ended);
    const found = this.whileAlive((ids: GamesId[]) => {
      this.ids = ids;
      this.showPage(0, ended);
    });
    const failed = (): void => ended();
    if (this.options.all) http.get(api`/onlinenow`, listed(found), failed);
    else fyn.api.getOnlineNow(found, failed);
  }

  private showPage(offset: number, ended: PageEnded): void {
    const ids = this.ids.slice(offset, offset + PAGE);
    const more = offset + PAGE < this.ids.length;
    getPeople(
      ids,
      this.whileAlive((people) => {
        const adults = people.filter(({ birthday }) => (toAge(birthday) ?? ADULT) >= ADULT);
        const rows = adults.map((player) => ({
          userId: player.userId,
          name: getDisplay(player.farmer, player.display),
          ...sexOf(player),
        }));
        // The style sheet hides this while there are visible rows.
        const nobody = more ? [] : [make('li', 'emptyList', string('bodyNobodyOnline'))];
        addPlayerRows(rows, (elements) => ended(more, [...elements, ...nobody]));
      }),
    );
  }
}

function sexOf({ sex }: Person): Pick<PlayerRow, 'classes' | 'end'> {
  const name = sex === undefined ? undefined : SEXES[sex];
  return name ? { classes: name, end: html`<i class="gender fi-${name}-symbol"></i>` } : { classes: 'noSex' };
}

/** Shows adults who is online. `all` includes players of the other games. */
export function showOnlineUsers(all = false): void {
  const answered = opening();
  theProfiles.get(
    theUser.userId,
    answered(({ birthday }) => {
      const age = toAge(birthday);
      if (!age) askForBirthday();
      else if (age < ADULT) smokeySimple(string('bodyNotOldEnough'));
      else
        withPictures(
          'online',
          answered(() => void OnlineUsers.on(make('div'), { title: string('labelOnlineNow'), all })),
        );
    }),
  );
}

const askForBirthday = (): void =>
  void confirm({ body: string('bodyNeedBirthday') }, () => {
    location.hash = '#/profiles';
  });
