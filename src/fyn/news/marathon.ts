import { empty } from '../../core/records.ts';
import { dict, string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { latest } from '../../platform/latest.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { ItemCount, MarathonStanding } from '../api/endpoints/events.ts';
import { fyn } from '../fyn.ts';
import { type Item, theItem } from '../models/items.ts';
import { goToSister, sisterUser } from '../models/sister.ts';
import { theMarathon } from '../models/social.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { apiError } from '../ui/screen/failures.ts';
import { leaveGame } from '../ui/screen/leaving.ts';
import { stepBack } from '../ui/screen/pageHead.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { dayInWords } from '../ui/words/durations.ts';
import './texts.ts';

type Standing = Partial<MarathonStanding>;
type PastEvent = MarathonStanding['prevEvents'][number];

interface Bracket {
  /** The last rank of the bracket. Ranks start at 0. */
  last: number;
  label: string;
  prizes: ItemCount[];
}

/** Groups the prizes of a marathon by the ranks that win them. */
function brackets(rewards: Record<string, ItemCount[]> = {}): Bracket[] {
  const lasts = Object.keys(rewards)
    .map(Number)
    .toSorted((a, b) => a - b);
  return lasts.map((last, i) => {
    const before = lasts[i - 1];
    const label = before === undefined ? `${last + 1}` : `${before + 2} - ${last + 1}`;
    return { last, label, prizes: rewards[last] ?? [] };
  });
}

export const prizesOf = (all: Bracket[], rank: number): ItemCount[] =>
  (rank >= 0 && all.find(({ last }) => rank <= last)?.prizes) || [];

/** The marathon of the sister game. Its prizes are paid out in this game. */
class MarathonView extends Screen<{ mhId: string }> {
  private items: Item[] = [];
  private prizes: Bracket[] = [];
  private needs = { minFYNLevel: 0, minNumCats: 0 };
  private readonly latestRequest = latest();

  protected override create(): void {
    super.create();
    this.listen('fyn.marathon', () => this.items.length && this.readStanding(this.items), window);
    this.setTitle(string('labelMhMarathon'));
    this.element.classList.add('paper', 'marathon');
    this.read();
  }

  private read(): void {
    theMarathon.get(
      this.whileAlive(({ rewards, req = {} }) => {
        // If the requirements are missing, the prizes cannot be won yet.
        this.prizes = empty(req) ? [] : brackets(rewards);
        this.needs = { ...this.needs, ...req };
        const ids = this.prizes.flatMap(({ prizes }) => prizes.map(({ itemId }) => itemId));
        theItem.all(
          [...new Set(ids)],
          this.whileAlive((items) => this.readStanding(items)),
        );
      }),
      this.whileAlive((error) => apiError(error, () => this.read())),
    );
  }

  private readStanding(items: Item[]): void {
    this.items = items;
    const answered = this.latestRequest();
    fyn.api.getMhMarathonUser(
      this.options.mhId,
      this.whileAlive(answered((standing) => this.open(standing))),
      this.whileAlive(
        answered((error) => {
          this.open({});
          // Status 404 means that the player has never taken part. After other errors, there may be prizes to claim.
          if (error.status !== 404) apiError(error, () => this.readStanding(items));
        }),
      ),
    );
  }

  private open({ curRank = -1, curEventEndTime = 0, prevEvents = [], ...own }: Standing): void {
    const { minFYNLevel, minNumCats } = this.needs;
    const title = html`<h1>${string('bodyMhMarathonPrizes')}</h1>`;
    if (!this.prizes.length)
      return this.draw(html`${title}<p class="emptyList">${string('bodyMhMarathonNotAvailable')}</p>`);
    this.draw(html`
      ${title}
      <h2>${string('bodyMhMarathonPrizeList')}</h2>
      <ol class="rows card">${this.prizes.map(
        ({ label, prizes }) =>
          html`<li class="listRow"><b class="said">${label}</b>${this.show(prizes)}</li>`,
      )}</ol>
      <p class="needs">${string('bodyMhMarathonPrizePrereq', minFYNLevel, minNumCats)}</p>
      <h2>${string(curEventEndTime ? 'bodyMhMarathonCurMarathon' : 'bodyMhMarathonNotAvailable')}</h2>
      <p class="standing">${Boolean(curEventEndTime) && (curRank < 0 ? string('bodyMhMarathonNoRank') : string('bodyMhMarathonCurRank', curRank + 1))}</p>
      <div class="countdown">${Boolean(curEventEndTime) && dict('MhMarathonTimeRemaining', html`<b class="timer mhMarathonEnds"></b>`)}</div>
      <ul class="prevMarathons rows"></ul>`);
    const timer = this.element.querySelector<HTMLElement>('.timer');
    if (timer) fyn_endsIn.on(timer, { endsIn: curEventEndTime });
    const { prevMarathons } = partsOf(this.element, 'prevMarathons');
    prevMarathons.append(...prevEvents.map((event) => this.past(event, own)));
  }

  private show(prizes: ItemCount[]): Html {
    return html`${prizes.map(({ itemId, count }) => {
      const item = this.items.find((one) => one.itemId === itemId);
      return (
        item &&
        html`<span class="marathonPrize">${itemImage(item, item.itemDisplayName)} ${string('labelMultiplyBy', count)}</span>`
      );
    })}`;
  }

  private past(event: PastEvent, { FYNLvl = 0, numCats = 0 }: Standing): HTMLElement {
    const { minFYNLevel, minNumCats } = this.needs;
    const prizes = prizesOf(this.prizes, event.rank);
    const day = typeof event.date === 'number' ? dayInWords(event.date) : event.date;
    const need = (met: boolean, text: string): Html => html`<p>${met ? '☑' : '☐'} ${text}</p>`;
    const row = make(
      'li',
      'card',
      html`<h3>${string('mhMarathonPrevEventTitle', day)}</h3>
        ${need(true, string('mhMarathonPrevEventCatPlacement', event.rank + 1, event.total))}
        ${need(minFYNLevel <= FYNLvl, string('mhMarathonPrevEventCatLevel', minFYNLevel))}
        ${need(minNumCats <= numCats, string('mhMarathonPrevEventCatNumCats', minNumCats))}
        ${
          prizes.length > 0 &&
          html`<h4>${string('mhMarathonRewardTitle')}</h4>
            <div>${this.show(prizes)}</div>
            <button class="button claim"></button>`
        }`,
    );
    if (!prizes.length) return row;
    const { claim } = partsOf(row, 'claim');
    const showClaimed = (claimed: boolean): void => {
      setContent(claim, string(claimed ? 'mhMarathonEventClaimed' : 'mhMarathonEventClaim'));
      claim.toggleAttribute('disabled', claimed);
    };
    showClaimed(Boolean(event.claimed));
    const reload = (): void => raise(window, 'fyn.marathon');
    onClick(claim, () =>
      sendChange(
        Widget.on(row),
        (...callbacks) => fyn.api.postMhClaimEvent(this.options.mhId, event.eId, ...callbacks),
        {
          context: 'mhMarathon',
          onSuccess: () => {
            showClaimed(true);
            smokeySimple(string('bodyRewardsGranted', this.listOf(prizes)));
            // If the player has left and come back, the new screen may have loaded before the server processed the claim.
            if (!row.isConnected) reload();
          },
          onLostResponse: reload,
        },
      ),
    );
    return row;
  }

  private listOf(prizes: ItemCount[]): string {
    const texts = prizes.map(({ itemId, count }) => {
      const name = this.items.find((one) => one.itemId === itemId)?.itemDisplayName ?? '';
      return `${name} ${string('labelMultiplyBy', count)}`;
    });
    return texts.join(', ');
  }
}

/** Shows the player's rank if they have an account in the sister game. Otherwise, they are asked to sign in there. */
export function showMarathon(): void {
  const mhId = sisterUser();
  if (mhId) return void MarathonView.on(mainArea(), { mhId });
  leaveGame(() => {
    // Replaces the entry in the browser history. Otherwise, the back button would lead there again.
    const isLeaving = goToSister('#/mhmarathon', (address) => location.replace(address));
    if (isLeaving) return;
    smokeySimple(string('bodyMhMarathonNotAvailable'));
    stepBack();
  });
}
