import { dict, string } from '../../core/strings.ts';
import { partsOf } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import type { SystemNotice } from '../../vod/records.ts';
import { listOf, number, record, tableOf } from '../../vod/shapes.ts';
import { theUser } from '../../vod/users.ts';
import type { ItemId } from '../api/records.ts';
import { auditEmail, showTutorial } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { buildingOnScreen } from '../landmarks.ts';
import { type Item, theItem } from '../models/items.ts';
import { refreshWallet } from '../models/resync.ts';
import { picture } from '../pictures.ts';
import { itemImage } from '../ui/controls/itemImage.ts';
import { showModal } from '../ui/dialogs/modal.ts';
import { showNotification } from '../ui/dialogs/notification.ts';
import { holdBackReward, MONEY, type MoneyType } from '../ui/money/money.ts';
import { price } from '../ui/money/price.ts';
import { allLanded, bump, fly, puff, spotOf } from '../ui/screen/flights.ts';
import { whenPlayerPauses } from '../ui/screen/opening.ts';
import { getLevelColor } from '../ui/words/formats.ts';

interface Rewards {
  levels?: number;
  bbs?: number;
  vc?: number;
  fc?: number;
  amount?: number;
}

interface Counted {
  itemId: ItemId;
  count: number;
}

interface LevelUp {
  /** The new level. */
  numTrophiesCompleted?: number;
  newlyCompletedTrophyIds?: ItemId[];
  newCreditLevelRewards?: Rewards;
  /** Rewards by level that the player gets after confirming an email address. */
  deferredLevelRewards?: Record<string, Counted[]>;
}

const levelUp = record<LevelUp>(
  {},
  {
    numTrophiesCompleted: number,
    newlyCompletedTrophyIds: listOf(number),
    newCreditLevelRewards: record<Rewards>(
      {},
      { levels: number, bbs: number, vc: number, fc: number, amount: number },
    ),
    deferredLevelRewards: tableOf(listOf(record<Counted>({ itemId: number, count: number }, {}))),
  },
);

const BARN_BUCKS = 888;
const CROP_COINS = 10_799;

/**
 * Settles when the dialogs of all previous levels are closed. Resolves to their deferred rewards that were not
 * announced yet.
 */
let celebrated = Promise.resolve<Counted[]>([]);

const pause = (): Promise<void> => new Promise((done) => whenPlayerPauses(done));

/** Announces a new level. When its trophies have reached the farm, announces its rewards. */
export function showLevelUp(notice: SystemNotice): void {
  const data = levelUp(notice) ?? {};
  const { numTrophiesCompleted: level = 0, newlyCompletedTrophyIds = [], newCreditLevelRewards: won } = data;
  const { deferredLevelRewards: deferred } = data;
  const reward = won && !deferred && rewardOf(won);
  const { userId } = theUser;
  /** False once another player has signed in: they must not see this level. */
  const isHere = (): boolean => theUser.userId === userId;
  const handOver = reward ? holdBackReward(reward.type, reward.amount) : () => {};
  if (won) refreshWallet();
  fyn.user.level = level;
  // If the trophies cannot be loaded, the level is announced without them.
  const found = new Promise<Item[]>((done) => theItem.all(newlyCompletedTrophyIds, done, () => done([])));
  const show = async (before: Counted[]): Promise<Counted[]> => {
    const trophies = await found;
    await allLanded();
    await pause();
    if (isHere()) await celebrate(level, trophies);
    if (reward) await pause();
    if (isHere() && reward) await showLevelReward(reward, handOver);
    if (!isHere()) {
      handOver();
      return [];
    }
    const waiting = [...before, ...Object.values(deferred ?? {}).flat()];
    if (waiting.length) await pause();
    // Another level follows. Its dialog would cover the question about the email address, or a step of the tutorial.
    if (shown !== celebrated) return waiting;
    if (!askToConfirmEmail(waiting)) showTutorial();
    return [];
  };
  const shown = celebrated.then(show, () => show([]));
  celebrated = shown;
}

/** Resolves when the player has closed the dialog and its trophies have reached the farm. */
async function celebrate(level: number, trophies: Item[]): Promise<void> {
  const content = html`
    <div class="modalContainer levelUp">
      <h2 class="title">${string('titleLevelUp')}</h2>
      <div class="pictures"><b class="levelNum" style="background: ${getLevelColor(level)}">${level}</b></div>
      <div class="trophies">${trophies.map((trophy) => itemImage(trophy, trophy.itemDisplayName))}</div>
      <p class="msg">${string('bodyLevelUp', level)}</p>
      <div class="footer"><button class="button">${string('labelOkay')}</button></div>
    </div>`;
  const { modal, closed } = showModal(content, { id: 'levelUp', selfClose: true });
  modal.classList.add('festive');
  puff(partsOf(modal, 'levelNum').levelNum, 'spark', 3);
  // The trophies start from their positions in the dialog, so those are measured while it closes.
  const flights = new Promise<Promise<void>[]>((done) =>
    closed.addListener(() => {
      const seen = modal.querySelectorAll('.itemImage');
      done(trophies.map((trophy, i) => flyHome(trophy, seen[i])));
    }),
  );
  await Promise.all(await flights);
}

/** Moves a trophy from its position in the dialog to the trophy shelf on the farm. */
async function flyHome({ itemImgUrl: picture }: Item, seen: Element | undefined): Promise<void> {
  const shelf = buildingOnScreen('bling');
  const [from, to] = [spotOf(seen), location.hash === '#/' && spotOf(shelf)];
  if (!from || !to) return;
  const landed = (): void => bump(shelf);
  await fly({ picture, width: 120, from, to, scale: 0.4, duration: 900, landed });
}

/** Asks for a confirmed email address if rewards depend on it. Returns whether there are any. */
function askToConfirmEmail(rewards: readonly Counted[]): boolean {
  const sum = (wanted: ItemId): number =>
    rewards.reduce((all, { itemId, count }) => all + (itemId === wanted ? count : 0), 0);
  const money = [
    { payType: 'bbs' as const, amount: sum(BARN_BUCKS) },
    { payType: 'fc' as const, amount: sum(CROP_COINS) },
  ].filter(({ amount }) => amount);
  if (!money.length) return false;
  const amounts = money.map((cost, i) => html`${i > 0 && ' + '}${price(cost)}`);
  void auditEmail(dict('msgLevelRewardNeedsEmail', html`${amounts}`));
  return true;
}

/** Resolves when the player has closed the dialog and the money is added to the displayed balance. */
async function showLevelReward({ msg, levels, amount, type }: Reward, handOver: () => void): Promise<void> {
  const card = showNotification({ msg: dict(msg, levels, amount), images: [picture(MONEY[type])] });
  card.modal.classList.add('festive');
  await new Promise<void>((done) =>
    card.closed.addListener(() => {
      handOver();
      done();
    }),
  );
}

interface Reward {
  msg: 'msgBBReward' | 'msgCreditReward' | 'msgCropCoinLevelReward';
  levels: number;
  amount: number;
  type: MoneyType;
}

function rewardOf({ levels = 0, bbs, vc, fc, amount = 0 }: Rewards): Reward {
  if (bbs) return { msg: 'msgBBReward', levels, amount: bbs, type: 'bb' };
  if (vc) return { msg: 'msgCreditReward', levels, amount: vc, type: 'credits' };
  if (fc) return { msg: 'msgCropCoinLevelReward', levels, amount: fc, type: 'cropCoins' };
  return { msg: 'msgBBReward', levels, amount, type: 'credits' };
}
