import { dict, string } from '../../core/strings.ts';
import { html } from '../../platform/markup.ts';
import type { SystemNotice } from '../../vod/records.ts';
import { listOf, number, record, tableOf } from '../../vod/shapes.ts';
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
import { flyToPurse, MONEY, type MoneyType } from '../ui/money/money.ts';
import { price } from '../ui/money/price.ts';
import { bump, fly, spotOf } from '../ui/screen/flights.ts';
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
  /** Kept by level until the player has confirmed an e-mail address. */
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

/** Celebrates a new level. Once its trophies stand on the farm, tells what else it has brought. */
export function showLevelUp(notice: SystemNotice): void {
  const data = levelUp(notice) ?? {};
  const { numTrophiesCompleted: level = 0, newlyCompletedTrophyIds = [], newCreditLevelRewards: won } = data;
  if (won) refreshWallet();
  fyn.user.level = level;
  theItem.all(newlyCompletedTrophyIds, (trophies) => {
    const content = html`
      <div class="modalContainer levelUp">
        <h2 class="title">${string('titleLevelUp')}</h2>
        <div class="pictures"><b class="levelNum" style="background: ${getLevelColor(level)}">${level}</b></div>
        <div class="trophies">${trophies.map((trophy) => itemImage(trophy, trophy.itemDisplayName))}</div>
        <p class="msg">${string('bodyLevelUp', level)}</p>
      </div>`;
    showModal(content, { id: 'levelUp', selfClose: true }, ({ closed, modal }) => {
      modal.classList.add('festive');
      closed.hear(() => {
        const seen = modal.querySelectorAll('.itemImage');
        const flights = trophies.map((trophy, i) => flyHome(trophy, seen[i]));
        void Promise.all(flights).then(() => {
          showLevelRewards(data);
          showTutorial();
        });
      });
    });
  });
}

/** A new trophy finds its place on the farm, from where the player has seen it. */
async function flyHome({ itemImgUrl: picture }: Item, seen: Element | undefined): Promise<void> {
  const shelf = buildingOnScreen('bling');
  const [from, to] = [spotOf(seen), location.hash === '#/' && spotOf(shelf)];
  if (!from || !to) return;
  const landed = (): void => bump(shelf);
  await fly({ picture, width: 120, from, to, scale: 0.4, duration: 900, landed });
}

function showLevelRewards({ deferredLevelRewards, newCreditLevelRewards: won }: LevelUp): void {
  if (deferredLevelRewards) {
    const rewards = Object.values(deferredLevelRewards).flat();
    const sum = (wanted: ItemId): number =>
      rewards.reduce((all, { itemId, count }) => all + (itemId === wanted ? count : 0), 0);
    const money = [
      { payType: 'bbs' as const, amount: sum(BARN_BUCKS) },
      { payType: 'fc' as const, amount: sum(CROP_COINS) },
    ].filter(({ amount }) => amount);
    if (money.length) {
      const said = money.map((cost, i) => html`${i > 0 && ' + '}${price(cost)}`);
      auditEmail(dict('msgLevelRewardNeedsEmail', html`${said}`));
    }
    return;
  }
  if (!won) return;
  const [msg, amount, type] = rewardOf(won);
  const images = [picture(MONEY[type])];
  const { modal, closed } = showNotification({ msg: dict(msg, won.levels ?? 0, amount), images });
  modal.classList.add('festive');
  closed.hear(() => flyToPurse(type, spotOf(modal.querySelector('img')), amount));
}

type Told = 'msgBBReward' | 'msgCreditReward' | 'msgCropCoinLevelReward';

function rewardOf({ bbs, vc, fc, amount = 0 }: Rewards): [Told, number, MoneyType] {
  if (bbs) return ['msgBBReward', bbs, 'bb'];
  if (vc) return ['msgCreditReward', vc, 'credits'];
  if (fc) return ['msgCropCoinLevelReward', fc, 'cropCoins'];
  return ['msgBBReward', amount, 'credits'];
}
