import { string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GiftBox, OpenedBox } from '../api/endpoints/events.ts';
import type { TeamProfile } from '../api/endpoints/teams.ts';
import { showRewards } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { theGuilds } from '../models/guilds.ts';
import { readBarnAfter } from '../models/resync.ts';
import { theCharity, theTeamProfile } from '../models/social.ts';
import { picture } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { rise } from '../ui/dialogs/received.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { act } from '../ui/screen/act.ts';
import './texts.ts';

const KIND = 'walletGift';
const TEAM_POINTS = 8510;

/** Boxes from the team, above its chat, and how far the team is towards better ones. */
export class GiftBubble extends Widget {
  protected override create(): void {
    super.create();
    this.element.id = 'guildGifts';
    this.listen('fyn.letter', ({ about }) => about === 'teamGift' && this.refresh(), window);
    this.listen('fyn.paid', () => this.refresh(), window);
    this.listen('fyn.team', () => this.load(), window);
    this.load();
  }

  private refresh(): void {
    theCharity.drop(KIND);
    theTeamProfile.drop();
    this.load();
  }

  private load(): void {
    this.element.hidden = !theGuilds.guildId;
    if (!theGuilds.guildId) return raise(window, 'fyn.boxes', false);
    if (!this.element.hasChildNodes()) {
      this.element.classList.add('awaited');
      setContent(this.element, level());
    }
    const failed = this.whileHere(() => {
      this.element.hidden = this.element.classList.contains('awaited');
    });
    theCharity.get(
      KIND,
      this.whileHere((boxes) =>
        theTeamProfile.get(
          this.whileHere((profile) => this.draw(boxes, profile)),
          failed,
        ),
      ),
      failed,
    );
  }

  private draw(boxes: GiftBox[], { gift }: TeamProfile): void {
    raise(window, 'fyn.boxes', boxes.length > 0);
    const list = make('ul', 'allGifts');
    list.append(...boxes.map((box) => this.box(box)));
    this.element.classList.remove('awaited');
    setContent(this.element, level(gift), list);
    list.hidden = !boxes.length;
    showPortraits(list);
  }

  /** What a box has brought the team. */
  private showPoints(points: number): void {
    const bar = this.element.querySelector('progress');
    if (bar && points) rise(`+${points}`, bar);
  }

  private box(box: GiftBox): HTMLElement {
    const row = make(
      'li',
      '',
      html`<button class="open" aria-label="${string('labelOpenBox')}">${picture('lootbox_1')}</button>${portraitOf(box.userId ?? '')}`,
    );
    const timer = make('small');
    if (box.et) fyn_endsIn.on(timer, { endsIn: box.et }).done.hear(() => this.refresh());
    row.append(timer);
    onClick(partsOf(row, 'open').open, () => this.open(box.id));
    return row;
  }

  private open(boxId: string): void {
    const again = this.whileHere(() => this.refresh());
    act<OpenedBox>(this, (...answer) => fyn.api.openGift(boxId, undefined, ...answer), {
      context: 'Charity',
      done: (reply) => {
        const items = reply.data?.items ?? [];
        readBarnAfter(reply);
        const points = items.find(({ itemId }) => itemId === TEAM_POINTS)?.count ?? 0;
        const closed = this.whileHere(() => this.showPoints(points));
        const others = items.filter(({ itemId }) => itemId !== TEAM_POINTS);
        const title = string('labelLBMostGiftReceived');
        if (others.length) showRewards(others, title, 'guildGiftsReceived', { closed });
        else {
          smokeySimple(title);
          closed();
        }
        again();
      },
      refused: again,
      doubted: again,
    });
  }
}

function level({ level: number = 0, lvlUp, points, ptsReq }: Partial<TeamProfile['gift']> = {}): Html {
  return html`
    <div class="giftLevel"><b>${string('teamGiftLvl', number)}</b>
    ${Boolean(lvlUp && ptsReq) && html`<progress value="${points}" max="${ptsReq}"></progress><small>${string('bodyFraction', points ?? 0, ptsReq ?? 0)}</small>`}</div>
    <p>${string('teamGiftLvlInfo')}</p>`;
}
