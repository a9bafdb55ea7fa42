import { now } from '../../core/clock.ts';
import { endOfDay } from '../../core/dates.ts';
import { both } from '../../core/flow.ts';
import type { ApiError } from '../../core/http.ts';
import { dict, error as errorText, string } from '../../core/strings.ts';
import { make, partsOf, remove } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { Widget } from '../../platform/widget.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { onClick } from '../../widgets/taps.ts';
import type { CastReply, Catch, FishingRules, FishRecord } from '../api/endpoints/teams.ts';
import type { Flag, GameError } from '../api/records.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { castsLeft, dropTeamFish, getBestCatches, theFish, theFishingRules } from '../models/fishing.ts';
import { theGuilds } from '../models/guilds.ts';
import { type Barn, type Stack, strongLast, theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { refreshWallet } from '../models/resync.ts';
import { picture, setBackground } from '../pictures.ts';
import { fyn_greenbtn } from '../ui/controls/buttons.ts';
import { chooseItem } from '../ui/dialogs/chooseItem.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { moneyMarkup } from '../ui/money/price.ts';
import { myCatches } from '../ui/players/catches.ts';
import { apiError, smokeyError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { stepBack } from '../ui/screen/pageHead.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { sendChange } from '../ui/screen/sendChange.ts';
import { Waters } from '../ui/screen/waters.ts';
import { showCatch } from './catchDialog.ts';
import './texts.ts';

/**
 * The state of the fishing line: not cast ("idle"), in the air ("fishing"), floating until the player strikes
 * ("ready"), splashing ("reel"), or waiting for the response that tells what was caught ("reveal").
 */
type State = 'idle' | 'fishing' | 'ready' | 'reel' | 'reveal';

/** Milliseconds that the float is in the air, and that the splash lasts. */
const FLIGHT = 500;
const SPLASH = 800;
/** Milliseconds until a hint tells the player to strike. */
const HINT_DELAY = 3000;
/** Minimum distance between the float and the banks, as a fraction of the pond's width. */
const BANK = 0.15;
/** Position of the rod's tip in its picture, as fractions of width and height. */
const TIP = { x: 0.1, y: 0.05 };

/** The pond, where members of a team fish with bait from their barn. */
class FishView extends Screen {
  private state: State = 'idle';
  private bait: Stack | undefined;
  private pay: Flag = 0;
  private caught: Catch | undefined;
  private rules: Partial<FishingRules> = {};
  private isOver = false;
  /** The currency of the next cast depends on the player's money, which may arrive after the screen is drawn. */
  private updatePrice = (): void => {};

  protected override create(): void {
    super.create();
    this.element.id = 'fish';
    this.setTitle(string('tabFish'));
    setBackground(this.element, 'fish_bg');
    this.listenNative(window, 'resize', () => this.giveUp());
    this.listen('fyn.money', () => this.updatePrice(), window);
    this.listen('fyn.team', () => theGuilds.guildId || !theGuilds.isKnown || this.leave(), window);
    this.begin();
  }

  /** Only members of a team can fish. */
  private begin(): void {
    const again = (): void => this.begin();
    const found = (): void => {
      if (!CONFIG.fish) return refuse(501);
      this.refresh();
      this.awaitDay();
    };
    theGuilds.mine(
      this.whileAlive(found),
      this.whileAlive((status: number, error: ApiError) =>
        status === 404 ? this.leave() : apiError({ ...error, status }, again),
      ),
    );
  }

  private leave(): void {
    if (!this.isOver) refuse(403);
    this.isOver = true;
  }

  /** Refreshes the screen at midnight, because each day brings new casts. */
  private awaitDay(): void {
    this.later(() => {
      this.refresh();
      this.awaitDay();
    }, endOfDay() - now());
  }

  /** Loads rules and records. While the line is out, the screen stays as it is: it is refreshed after the catch. */
  private refresh(): void {
    both<FishingRules, FishRecord, [GameError]>(
      (...callbacks) => theFishingRules.get(...callbacks),
      (...callbacks) => theFish.get(theUser.userId, ...callbacks),
      (rules, record) =>
        getBestCatches(
          record,
          this.whileAlive((best) => {
            this.rules = rules;
            if (this.state === 'idle') this.show(record, best);
          }),
        ),
      this.whileAlive((error) => apiError(error, () => this.refresh())),
    );
  }

  private show(record: FishRecord, best: readonly Catch[]): void {
    const { free, paid } = castsLeft(this.rules, record);
    this.draw(Waters.on(make('div')).element, pondMarkup(best));
    const { pond, go, back } = partsOf(this.element, 'pond', 'go', 'back');
    const button = fyn_greenbtn.on(go, { html: this.caption(free, paid), inline: 0 });
    this.updatePrice = () => button.setOptions({ html: this.caption(free, paid) });
    onClick(pond, () => this.strike());
    onClick(back, () => stepBack('#/team'));
    onClick(go, () => {
      // If the phone was asleep at midnight, the screen still shows the casts of the day before.
      const left = castsLeft(this.rules, record);
      this.pay = left.free ? 0 : 1;
      if (left.free || left.paid) this.chooseBait();
      else showNoCastsLeft();
    });
    if (!free && !paid) showNoCastsLeft();
  }

  private caption(free: number, paid: number): Html {
    if (free) return dict('labelItemCount', string('buttonFishNow'), free);
    if (!paid) return dict('labelNA');
    return html`${string('buttonFishNow')} ${moneyMarkup('credits', this.rules.fishCost ?? 0)}`;
  }

  private chooseBait(): void {
    if (this.state !== 'idle') return smokeySimple(string('msgNoFish'));
    const answered = opening();
    const choose = ({ stacks, maxSize }: Barn): void => {
      // After a double tap, the line may be out already.
      if (this.state !== 'idle') return;
      // The catch needs a free slot in the barn.
      if (stacks.length >= maxSize) return void Alert.start('', errorText('Fish', 410));
      const options = {
        id: 'itemPicker',
        title: string('titleBait'),
        choices: strongLast(stacks),
        empty: string('bodyNoBait'),
        search: true,
      };
      chooseItem(options, (stack, layer) => {
        layer.close();
        this.cast(stack);
      });
    };
    theInventory.get(
      answered(choose),
      answered((error) => smokeyError('Inventory', error)),
    );
  }

  private cast(bait: Stack): void {
    this.bait = bait;
    this.state = 'fishing';
    const { rod, pond } = partsOf(this.element, 'rod', 'pond');
    rod.classList.add('swings');
    this.later(() => {
      rod.classList.remove('swings');
      pond.append(this.float());
      this.state = 'ready';
      this.later(
        () => this.state === 'ready' && !this.isOver && smokeySimple(string('msgStrike')),
        HINT_DELAY,
      );
    }, FLIGHT);
  }

  /** Draws the float at a random position on the pond, with the line to the rod. */
  private float(): HTMLElement {
    const { rod, pond } = partsOf(this.element, 'rod', 'pond');
    const { clientWidth: width, clientHeight: height } = pond;
    const bank = BANK * width;
    const any = (length: number): number => bank + Math.random() * Math.max(length - 2 * bank, 0);
    const [x, y] = [any(width), any(height)];
    const [water, held] = [pond.getBoundingClientRect(), rod.getBoundingClientRect()];
    const across = held.x + TIP.x * held.width - water.x - x;
    const down = held.y + TIP.y * held.height - water.y - y;
    const line = make('i', 'line');
    line.style.height = `${Math.hypot(across, down)}px`;
    line.style.rotate = `${Math.atan2(-across, down)}rad`;
    const float = make(
      'span',
      'float',
      picture('fish_floatBg'),
      line,
      html`${picture('fish_float', 'bobs')}${picture('fish_floatFg')}`,
    );
    float.style.transform = `translate(${x}px, ${y}px)`;
    return float;
  }

  /** Pulls the line in when the window size changes, for example because the phone is turned. */
  private giveUp(): void {
    if (this.state !== 'ready') return;
    this.element.querySelector('.float')?.remove();
    this.state = 'idle';
  }

  private strike(): void {
    const { state, bait, pay } = this;
    if (state === 'idle') return;
    if (state !== 'ready' || !bait) return smokeySimple(string('msgNoFish'));
    this.state = 'reel';
    this.caught = undefined;
    this.splash();
    const reveal = this.whileAlive(() => this.reveal());
    const begin = this.whileAlive(() => {
      this.state = 'idle';
      this.refresh();
    });
    // The player may have used casts on another device.
    const lookAgain = (): void => {
      theFish.invalidate(theUser.userId);
      begin();
    };
    // If the player leaves and returns before the response, the cached record must not offer this cast again.
    theFish.invalidate(theUser.userId);
    sendChange<CastReply>(
      Widget.on(partsOf(this.element, 'pond').pond),
      (...callbacks) =>
        fyn.api.castLine(theUser.userId, { baitId: bait.itemId, stackId: bait.id, pay }, ...callbacks),
      {
        context: 'Fish',
        explainError: (error) => {
          const showError = (): void => smokeyError('Fish', error);
          if (error.status !== 404) return showError();
          // The server also responds with 404 if the player has been removed from the team.
          theGuilds.expireMembership();
          theGuilds.mine(showError, (status) => status === 404 || showError());
        },
        onSuccess: ({ last, ...record }) => {
          updateCaches(record, pay);
          this.caught = last;
          if (this.state === 'reveal') reveal();
        },
        onRefused: lookAgain,
        onLostResponse: lookAgain,
      },
    );
  }

  private splash(): void {
    const float = this.element.querySelector('.float');
    float?.classList.add('splashes');
    float?.replaceChildren(make('span', 'splash', picture('fish_splash')));
    this.later(() => {
      if (float) remove(float);
      if (this.state !== 'reel') return;
      this.state = 'reveal';
      if (this.caught) this.reveal();
    }, SPLASH);
  }

  /** Runs when both the splash and the request are finished. */
  private reveal(): void {
    const { caught } = this;
    this.state = 'idle';
    if (!caught) return this.refresh();
    const show = this.whileAlive(() => showCatch(caught, () => this.refresh()));
    theItem.all([caught.id], show, show);
  }
}

/** Updates the caches, even if the player has left the screen. */
function updateCaches(record: FishRecord, pay: Flag): void {
  theFish.storeValue(record, theUser.userId);
  theInventory.expireAll();
  if (theGuilds.guildId) dropTeamFish(theGuilds.guildId);
  if (pay) refreshWallet();
}

const refuse = (status: number): void =>
  void Alert.start('', errorText('Fish', status), undefined, () => stepBack('#/team'));

const showNoCastsLeft = (): void => void Alert.start('', errorText('Fish', 404));

const pondMarkup = (best: readonly Catch[]): Html => html`
  <div class="top" id="top">${myCatches(best)}</div>
  <button class="pond" id="pond" aria-label="${string('labelPond')}"></button>
  ${picture('fish_rod', 'rod')}
  <div class="buttons">
    <button class="button quiet back" id="backBtn">${string('labelBackBtn')}</button>
    <button class="go" id="buttonFish"></button>
  </div>`;

export const showFish = (): void => void FishView.on(mainArea());
