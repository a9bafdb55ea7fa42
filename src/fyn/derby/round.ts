/*
 * Draws a running round and keeps it in step with three sources: new records, results of the
 * player's own cards, and notices about others. Each of these replaces options.record, from which
 * tick() regularly derives the daylight, the pointers and the energy. Boats are delegated to Sea
 * and cards to Hand, which exists only for an active player. A chosen card leaves through
 * `played`, and its outcome comes back through derbyActionUpdate or giveBack. Weight comparisons
 * rely on mWeight still holding the old value, so effects are chosen before myWeight stores the
 * new one.
 */
import { serverText, string } from '../../core/strings.ts';
import { make, partsOf, setContent } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Signal } from '../../platform/signal.ts';
import { onClick } from '../../widgets/taps.ts';
import type { DerbyNotice, DerbyResult, DerbyRound, Outcome } from '../api/derbyRecords.ts';
import type { GamesId, ItemId, Seconds } from '../api/records.ts';
import { emotes } from '../models/emotes.ts';
import { getAssetImage, picture } from '../pictures.ts';
import { drawEmote } from '../ui/controls/userInput.ts';
import { derbyFishFly } from '../ui/money/fishFlight.ts';
import { readableSeconds } from '../ui/words/durations.ts';
import type { CardDetails } from './cards.ts';
import { energyAt, FULL } from './energy.ts';
import { Hand } from './hand.ts';
import { describeAction } from './logs.ts';
import { refusalText } from './messages.ts';
import { type DerbyRecord, type RoundDetails, type RoundRecord, seconds } from './record.ts';
import { Sea } from './sea.ts';
import { Stage } from './stage.ts';

/**
 * `record` is replaced during the round, whereas `me` and `energyRate` stay as given at the start.
 */
interface RoundOptions {
  record: RoundRecord;
  energyRate: Seconds | undefined;
  me: GamesId;
}

/** A played card and its target. */
export interface Play {
  cardId: ItemId;
  target: GamesId | null;
}

/** Emotes of the attacked player if the attack fails. */
const MOODS: Partial<Record<Outcome['status'], string>> = { blocked: 'grin', noFish: 'cry' };
const LARGE = 48;

const TICK = 200;
/** Milliseconds that a hint is visible. */
const HINT = 2500;
/** The light begins to fade after this part of the round. */
const EVENING = 0.6;

const sky = html`
  <div class="dusk"></div>
  <div class="daylight">
    <p class="lastLight"><span class="until"></span> <b class="left"></b></p>
    <div class="sky"><div class="path"><span class="sun"></span></div></div>
  </div>`;

/**
 * Built on each call, so its texts and picture are looked up when a round opens, not when the
 * module loads. renderEnergy fills in the units, the bar and the label.
 */
const deck = (): Html => html`
  <div class="deck">
    <div class="energy">
      <b class="units">0</b>
      <div class="powerBar"><div class="trough"><span class="fill"></span></div>${picture('derby_powerBar')}
        <b class="max" hidden>${string('labelMax')}</b></div>
    </div>
    <div class="cards"></div>
  </div>`;

const bank = (isOut: boolean): Html => html`
  <div class="bank">
    ${isOut && html`<p>${string('bodyYouAreEliminated')}</p>`}
    <button class="button leave">${string('buttonDerbyLeave')}</button>
  </div>`;

/** A running round: all players in their boats, and the player's own energy and cards. Spectators have no cards. */
export class Round extends Stage<RoundOptions> {
  /**
   * Fires once per card played, with a null target if the card needs none.
   */
  readonly played = new Signal<Play>();
  private sea: Sea | undefined;
  private hand: Hand | undefined;
  /** Weight of the player's catch, as last reported. */
  private mWeight: number | undefined;
  private readonly hint = make('p', 'hint');
  /**
   * Cancels the pending end of the current hint. It starts as an empty function, so showHint can
   * call it before there is a timer.
   */
  private endHint = (): void => {};
  /** A question that the player has to answer. Other messages replace it only for a moment. */
  private question = '';

  protected override create(): void {
    super.create();
    const { me, record } = this.options;
    const { data, seen } = record;
    const isActive = data.status === 'ACTIVE';
    // An active player is left out here because `fishers` puts them first. For a spectator, nobody
    // is excluded by id. If player 7 is active and the ranking is 3, 7, and 9 eliminated, the
    // boats are 7, 3.
    const isRival = (userId: GamesId): boolean => !isActive || userId !== me;
    const others = data.lb.filter(({ userId, status }) => isRival(userId) && status !== 'ELIMINATED');
    const fishers = [...(isActive ? [me] : []), ...others.map(({ userId }) => userId)];
    const place = make('div');
    this.element.classList.add('round');
    this.element.classList.toggle('watching', !isActive);
    this.hint.role = 'status';
    setContent(this.element, sky, this.hint, place, isActive ? deck() : bank(data.status === 'ELIMINATED'));
    this.sea = Sea.on(place, { fishers, me: isActive ? me : undefined, profiles: false });
    if (isActive) this.takeCards(data);
    else onClick(partsOf(this.element, 'leave').leave, () => this.exited.publish());
    if (isActive && data.score !== undefined) this.myWeight(data.score);
    this.recall(seen);
    // Draws the time at once instead of leaving the sky blank until the first interval has passed.
    this.tick();
    this.every(() => this.tick(), TICK);
  }

  /**
   * Returns false, with nothing changed, if the record does not fit this view: another derby,
   * round or status, or a ranking of different length. The boats and the deck are built once in
   * create(), so they cannot follow such a change.
   */
  override acceptRecord(record: DerbyRecord): boolean {
    if (!('derbyRoundUpdate' in record)) return false;
    const { data, seen } = record;
    const { id, round, status, lb } = this.options.record.data;
    const isSame = id === data.id && status === data.status && round?.number === data.round?.number;
    if (!isSame || lb.length !== data.lb.length) return false;
    this.options.record = record;
    this.hand?.deal(data.cards ?? []);
    // A fresh record cancels a target choice in progress, so its question has to go too. Other
    // hints may run out by themselves.
    this.sea?.endChoice();
    if (this.question) this.hideHint();
    if (status === 'ACTIVE' && data.score !== undefined) this.myWeight(data.score);
    this.recall(seen);
    return true;
  }

  /** Shows the result of the player's own card. */
  derbyActionUpdate(result: DerbyResult, record: RoundRecord): void {
    // Stored before the early returns, so that tick() uses the new energy even if the card was
    // refused.
    this.options.record = record;
    const { me } = this.options;
    const { sea, hand } = this;
    if (!sea || !hand) return;
    if ('error' in result) {
      if (result.cardId) hand.giveBack(result.cardId);
      return this.showHint(refusalText(result.error));
    }
    const { actionName, targetId, totalWeight, fishes = [], numBlocks, replaceCard, cardId } = result;
    const isTheft = actionName === 'Steal' && targetId;
    // The flying fish need the positions of the boats. Reading them before any change saves the browser another layout.
    if (isTheft && fishes.length) this.fly(targetId, me, fishes);
    // A replaced card passes its old and new id on. Without a replacement, the played card returns
    // to the hand.
    if (replaceCard) hand.replaceCard(...replaceCard);
    else if (cardId) hand.giveBack(cardId);
    sea.say(me, actionImage(actionName));
    if (actionName === 'Block') sea.showNumBlocks(numBlocks ?? 0);
    if (totalWeight !== undefined) {
      // If no weight was known, the comparison is with itself and shows no gain. After a theft the
      // list is empty, since those fishes already fly across from the other boat.
      if (totalWeight > (this.mWeight ?? totalWeight)) sea.gainFishEffect(me, isTheft ? [] : fishes);
      this.myWeight(totalWeight);
    }
    if (result.status !== 'success') this.failedStatus(result, true);
    this.showRest(result, me);
  }

  /** Shows another player's action. */
  derbyActionNotify(notice: DerbyNotice, record: RoundRecord): void {
    this.options.record = record;
    const { me } = this.options;
    const { sea } = this;
    const { gamesId, actionName, status, totalWeight, fishes = [], numBlocks, lostWeight } = notice;
    if (!sea) return;
    // Only the player who was hit receives the remaining weight and shields.
    const isHit =
      this.hand && (notice.targetId === me || totalWeight !== undefined || numBlocks !== undefined);
    // A notice may leave out its target. If it carries the player's own weight or shields, the
    // player is taken as the target.
    const { targetId = isHit ? me : undefined } = notice;
    const isTheft = actionName === 'Steal' && status === 'success';
    const victim = isTheft || lostWeight ? targetId : undefined;
    // Picks at most one loss effect. The last case covers a weight below the known one when
    // neither a theft nor `lostWeight` names a victim, and it needs mWeight from before the
    // update.
    if (isTheft && targetId) this.fly(targetId, gamesId, fishes);
    else if (victim) sea.loseFishEffect(victim);
    else if (totalWeight !== undefined && totalWeight < (this.mWeight ?? 0)) sea.loseFishEffect(me);
    sea.say(gamesId, actionImage(actionName));
    if (numBlocks !== undefined) sea.showNumBlocks(numBlocks);
    // With 12 known and 9 reported, 3 are lost. Without a reported weight, or with none known
    // before, the result is 0.
    const lost = Math.max((this.mWeight ?? 0) - (totalWeight ?? this.mWeight ?? 0), 0);
    if (totalWeight !== undefined) this.myWeight(totalWeight);
    if (isHit) this.showHint(describeAction(actionName, sea.nameOf(gamesId), sea.nameOf(me), lost));
    if (isTheft || actionName === 'Fish') sea.gainFishEffect(gamesId, isTheft ? [] : fishes);
    if (status !== 'success') this.failedStatus(notice, targetId === me);
    // Passes the completed target on, so that the link is drawn even if the notice named none.
    this.showRest({ ...notice, targetId }, gamesId);
  }

  /** Makes a card available again that got no response. */
  giveBack(cardId: ItemId): void {
    this.hand?.giveBack(cardId);
  }

  private takeCards({ cards = [] }: DerbyRound): void {
    const hand = Hand.on(partsOf(this.element, 'cards').cards, { cards });
    this.hand = hand;
    hand.chosen.addListener((card) => this.useCard(card));
    hand.withdrawn.addListener(() => {
      this.sea?.endChoice();
      this.hideHint();
    });
    // A card lacking a target repeats the question, which stays until it is answered. Lack of
    // energy is only a passing hint.
    hand.refused.addListener((lack) => {
      if (lack === 'target') this.ask(string('bodySelectDerbyTarget'));
      else this.showHint(string('bodyDerbyInsuffEnergy'));
    });
  }

  private useCard({ id: cardId, choose }: CardDetails): void {
    // A card without a target is published at once. Otherwise publishing waits until Sea reports
    // the chosen boat, and withdrawing the card or a new record ends that choice first.
    if (!choose) return this.played.publish({ cardId, target: null });
    this.ask(string('bodySelectDerbyTarget'));
    this.sea?.choose((target) => {
      this.hideHint();
      this.hand?.send();
      this.played.publish({ cardId, target });
    });
  }

  /** Restores what was known before the page was reloaded or the client reconnected. */
  private recall({ numBlocks, head }: RoundDetails): void {
    if (numBlocks) this.sea?.showNumBlocks(numBlocks);
    if (head) this.sea?.topFisher(head.userId, head.weight);
  }

  private showRest({ targetId, targetWeight, head }: Outcome, actor: GamesId): void {
    const { sea } = this;
    if (targetId) sea?.link(actor, targetId);
    if (targetId && targetWeight !== undefined) sea?.reveal(targetId, targetWeight);
    if (head?.userId) sea?.topFisher(head.userId, head.weight);
  }

  private fly(from: GamesId, to: GamesId, fishes: NonNullable<Outcome['fishes']>): void {
    this.sea?.loseFishEffect(from);
    // Registers the flight for cleanup, so that it is tied to the life of this round.
    this.addCleanup(derbyFishFly(from, to, fishes));
  }

  /** Shows the new weight of the player's own catch. */
  private myWeight(weight: number): void {
    this.mWeight = weight;
    this.sea?.weigh(this.options.me, weight);
  }

  /** Shows that an action has failed. Only if it concerns the player, a text explains it. */
  private failedStatus({ status, targetId }: Outcome, isMine: boolean): void {
    // A status without an entry in MOODS finds no emote, and then only the text appears.
    const emote = emotes.basic.find(({ key }) => key === MOODS[status]);
    if (targetId && emote) this.sea?.say(targetId, drawEmote(emote, LARGE));
    if (isMine) this.showHint(serverText(`bodyDerbyActionStatus_${status}`));
  }

  private ask(question: string): void {
    this.question = question;
    this.showHint(question);
  }

  /**
   * The current question stays without a timer. Any other text lasts for HINT, after which the
   * question returns, or the hint disappears if there is none. Ending the previous timer first
   * keeps it from cutting the new text short.
   */
  private showHint(text: string | Html): void {
    this.endHint();
    setContent(this.hint, text);
    this.hint.classList.add('said');
    if (text === this.question) return;
    this.endHint = this.later(() => (this.question ? this.showHint(this.question) : this.hideHint()), HINT);
  }

  private hideHint(): void {
    // Has to be cleared, otherwise a later passing hint would bring the answered question back.
    this.question = '';
    this.endHint();
    this.hint.classList.remove('said');
  }

  /** Updates everything that changes with time. It is calculated from the clock, so a pause does no harm. */
  private tick(): void {
    const { record, energyRate } = this.options;
    const { round, energy } = record.data;
    this.sea?.point(record.seen.pointers);
    if (!round) return;
    const time = seconds();
    const left = round.start + round.duration - time;
    // The elapsed part of the round, from 0 to 1. With start 100, duration 60 and time 145, 15
    // seconds are left and the day is 0.75. The dusk opacity is then (0.75 - 0.6) / 0.4 = 0.375.
    // Before the start and after the end, the limits hold it at 0 and 1.
    const day = Math.min(Math.max(1 - left / round.duration, 0), 1);
    const { sun, dusk, until, left: clock } = partsOf(this.element, 'sun', 'dusk', 'until', 'left');
    // Moves the parent of the sun, because a percentage in translateX refers to the moved
    // element's own width.
    sun.parentElement?.style.setProperty('transform', `translateX(${day * 100}%)`);
    dusk.style.opacity = String(Math.max((day - EVENING) / (1 - EVENING), 0));
    this.element.classList.toggle('late', left <= 0);
    write(until, string(left > 0 ? 'labelLastLightIn' : 'labelLastLight'));
    // Rounded up, so the clock still shows 1 when 0.3 seconds are left and becomes empty only at
    // the end.
    write(clock, left > 0 ? readableSeconds(Math.ceil(left)) : '');
    if (!this.hand || !energy) return;
    // Energy reserved by the hand is subtracted, so it cannot be spent twice. The result is never
    // shown below 0.
    this.renderEnergy(Math.max(energyAt(time, energy, round, energyRate) - this.hand.reserved, 0));
  }

  private renderEnergy(energy: number): void {
    const { fill, units, max } = partsOf(this.element, 'fill', 'units', 'max');
    fill.style.transform = `scaleX(${energy / FULL})`;
    // With 3.8 units the number shows 3, while the bar and the hand receive the exact value.
    write(units, String(Math.floor(energy)));
    max.hidden = energy < FULL;
    this.hand?.charge(energy);
  }
}

/**
 * Runs on every tick, so it leaves the document alone while the text is the same.
 */
function write(element: HTMLElement, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}

/**
 * An action without a picture gives empty markup instead of a broken image.
 */
const actionImage = (name: string): Html => {
  const address = getAssetImage(`derby_action_${name}`);
  return address ? html`<img src="${address}" alt="">` : html``;
};
