import { make, partsOf, remove, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { entryOf } from '../../vod/merge.ts';
import { onClick } from '../../widgets/taps.ts';
import type { Fish } from '../api/derbyRecords.ts';
import type { GamesId, Milliseconds } from '../api/records.ts';
import { getAssetImage, picture } from '../pictures.ts';
import { drawNames } from '../ui/players/names.ts';
import { faceOf, portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { kilograms } from '../ui/words/formats.ts';
import { BoatAnimations } from './boatAnimations.ts';
import { GLOW, PUMP, play, SHAKE } from './motion.ts';
import { type RoundDetails, seconds } from './record.ts';

interface SeaOptions {
  fishers: readonly GamesId[];
  /** The player, whose boat also shows private information. Undefined for spectators. */
  me: GamesId | undefined;
  /**
   * True before the derby, when a tap on a portrait opens the profile. In a round, the names are shown, and a tap can
   * choose a target.
   */
  profiles: boolean;
}

const EFFECT = 1000;
const REVEALED = 3000;
/** Maximum number of boats in a row. */
const ROW = { narrow: 3, wide: 4 };

const boat = (face: Html): Html => html`
  <span class="afloat">
    <span class="glow"></span>
    ${face}
    ${picture('derby_woodenBoat', 'boat')}
    <b class="catch" hidden></b>
  </span>
  <span class="name"></span>`;

/** The players of a derby in their boats, and what happens to them. */
export class Sea extends Widget<SeaOptions> {
  private readonly boxes = new Map<GamesId, HTMLElement>();
  private leader: GamesId | undefined;
  private readonly crown = make('span', 'crown', picture('derby_crown'));
  private readonly pointers = new Map<GamesId, HTMLElement>();
  private names: Record<GamesId, Html> = {};
  private air: BoatAnimations | undefined;
  private chosen: ((userId: GamesId) => void) | undefined;

  protected override create(): void {
    super.create();
    const { fishers, me, profiles } = this.options;
    const { element } = this;
    element.classList.add('sea');
    element.classList.toggle('few', fishers.length <= 3);
    element.classList.toggle('crowded', fishers.length > 6);
    element.id = 'fishersHub';
    for (const [water, most] of Object.entries(ROW)) {
      const rows = Math.ceil(fishers.length / most);
      element.style.setProperty(`--${water}-rows`, String(rows));
      element.style.setProperty(`--${water}-columns`, String(Math.ceil(fishers.length / rows)));
    }
    element.append(
      ...fishers.map((userId) => {
        const kind = `fisher ${userId === me ? 'me' : 'others'}`;
        // During a round, a tap must not open a profile by mistake.
        const box = profiles
          ? make('div', kind, boat(portraitOf(userId)))
          : Object.assign(make('button', kind, boat(faceOf(userId))), { disabled: true });
        // Also used by the animation of stolen fish.
        box.id = `fisherBox_${userId}`;
        this.boxes.set(userId, box);
        box.dataset.uid = userId;
        return box;
      }),
    );
    showPortraits(element);
    const air = make('div');
    element.append(air);
    this.air = BoatAnimations.on(air, { boats: this.boxes });
    this.readNames();
    onClick(element, (target) => {
      const userId = target.closest<HTMLElement>('.choosable')?.dataset.uid;
      const { chosen } = this;
      if (!userId || !chosen) return;
      this.endChoice();
      chosen(userId);
    });
  }

  /** Loads the names before the derby starts, so that the first round can show them at once. */
  private readNames(): void {
    const { fishers, profiles } = this.options;
    drawNames(
      fishers,
      this.whileAlive((names) => {
        this.names = names;
        if (profiles) return;
        for (const userId of fishers) {
          const place = this.part(userId, 'name');
          if (place) setContent(place, names[userId] ?? '');
        }
      }),
    );
  }

  nameOf(userId: GamesId): Html {
    return entryOf(this.names, userId) ?? html``;
  }

  /** Lets the player choose one of the other boats as a target. */
  choose(chosen: (userId: GamesId) => void): void {
    this.chosen = chosen;
    this.mark(true);
  }

  endChoice(): void {
    this.chosen = undefined;
    this.mark(false);
  }

  /** Shows the weight of a player's catch. */
  weigh(userId: GamesId, weight: number): void {
    const label = this.part(userId, 'catch');
    if (!label) return;
    label.textContent = kilograms(weight);
    label.hidden = false;
  }

  gainFishEffect(userId: GamesId, fishes: readonly Fish[] = []): void {
    this.shine(userId, 'gain', PUMP);
    this.air?.leap(
      userId,
      fishes.map(({ size }) => getAssetImage(`derby_fish_${size}`) ?? ''),
    );
  }

  loseFishEffect(userId: GamesId): void {
    this.shine(userId, 'loss', SHAKE);
  }

  /** Lets a picture or text rise above a player. */
  say(userId: GamesId, content: Html | string, duration?: Milliseconds): void {
    this.air?.float(userId, content, duration);
  }

  reveal(userId: GamesId, weight: number): void {
    this.say(userId, html`<b class="weight">${kilograms(weight)}</b>`, REVEALED);
  }

  /** Gives the crown to the leader. Their weight shows only if the server has sent it. */
  topFisher(userId: GamesId, weight?: number): void {
    const { me } = this.options;
    const before = this.leader && this.leader !== me && this.part(this.leader, 'catch');
    if (before) before.hidden = true;
    const isNew = userId !== this.leader;
    this.leader = userId;
    for (const box of this.element.querySelectorAll('.top')) box.classList.remove('top');
    const box = this.boxes.get(userId);
    if (!box) return this.crown.remove();
    box.classList.add('top');
    partsOf(box, 'afloat').afloat.append(this.crown);
    if (isNew) play(this.crown, SHAKE, EFFECT);
    if (weight !== undefined && userId !== me) this.weigh(userId, weight);
  }

  /** Draws the signs that point at players, and removes them when they expire. */
  point(pointers: RoundDetails['pointers'] = {}): void {
    const time = seconds();
    for (const [userId, sign] of this.pointers) {
      if ((pointers[userId]?.until ?? 0) > time) continue;
      this.pointers.delete(userId);
      sign.classList.add('leaving');
      this.later(() => remove(sign), EFFECT / 2);
    }
    for (const [userId, { until, size }] of Object.entries(pointers)) {
      const box = this.boxes.get(userId);
      if (!box || until <= time) continue;
      const sign = this.pointers.get(userId) ?? make('span', 'pointer', picture('derby_action_Point'));
      sign.style.setProperty('--size', String(size));
      if (!sign.parentElement) partsOf(box, 'afloat').afloat.append(sign);
      this.pointers.set(userId, sign);
    }
  }

  /** Shows who acts on whom. The line is brighter if the player is involved. */
  link(from: GamesId, to: GamesId): void {
    this.air?.cast(from, to, [from, to].includes(this.options.me ?? ''));
  }

  /** Shows how many more thefts the player is protected from. */
  showNumBlocks(count: number): void {
    const box = this.boxes.get(this.options.me ?? '');
    if (!box) return;
    const old = box.querySelector('.blocks');
    if (old) remove(old);
    if (count > 0) {
      const badge = make('span', 'blocks', html`${picture('derby_action_Block')}<b>${count}</b>`);
      partsOf(box, 'afloat').afloat.append(badge);
    }
  }

  private part(userId: GamesId, name: string): HTMLElement | undefined {
    const box = this.boxes.get(userId);
    return box && partsOf(box, name)[name];
  }

  private shine(userId: GamesId, kind: 'gain' | 'loss', motion: Keyframe[]): void {
    const [face, glow] = [this.part(userId, 'player'), this.part(userId, 'glow')];
    if (!face || !glow) return;
    glow.classList.toggle('loss', kind === 'loss');
    play(face, motion, EFFECT);
    play(glow, GLOW, EFFECT);
  }

  private mark(choosable: boolean): void {
    for (const box of this.element.querySelectorAll<HTMLButtonElement>('button.others')) {
      box.classList.toggle('choosable', choosable);
      box.disabled = !choosable;
    }
  }
}
