import { string } from '../../../../core/strings.ts';
import { theFriends } from '../../../../vod/caches/people.ts';
import { busy, isBusy } from '../../../../widgets/busy.ts';
import {
  buyMembership,
  giveGift,
  pickTrophy,
  rentPlots,
  showAddFriend,
  showGifts,
  showLootTable,
  showOnlineUsers,
  swapPlots,
} from '../../../doors.ts';
import { theAccount } from '../../../models/account.ts';
import { theItem } from '../../../models/items.ts';
import type { Plot } from '../../../models/plots.ts';
import { getAssetImage } from '../../../pictures.ts';
import { confirm } from '../../../ui/dialogs/confirm.ts';
import type { fyn_modal } from '../../../ui/dialogs/modal.ts';
import { onError } from '../../../ui/screen/failures.ts';
import { opening, whileThere } from '../../../ui/screen/opening.ts';
import type { ActionButton } from '../actions/actions.ts';
import type { ButtonId } from '../actions/actionTable.ts';
import { askForHelp, type OnResult, OPERATIONS } from '../actions/operations.ts';
import { activateFarmHand, pickFarmHand, pickSanctuary } from '../buildings/buildings.ts';
import { pickLand } from '../buildings/land.ts';
import { showContestPrizes } from '../contest/contestPrizes.ts';
import { showPetStats } from '../pet/petStats.ts';
import { chooseReward } from '../pickers/chooseReward.ts';
import { pickInput } from '../pickers/inputs.ts';
import { plantFromBarn, plantFromStore, plantTrophy } from '../pickers/pickers.ts';
import { setProfilePicture } from '../pickers/profilePicture.ts';
import { tradePlant } from '../pickers/trade.ts';

/** Actions that are allowed on the farms of strangers. */
const FOR_STRANGERS = [
  'actionGift',
  'actionFertilize',
  'actionWand',
  'actionGiftFWB',
  'actionSpy',
  'actionCrowbar',
];

/** Actions that keep the dialog open: they can be repeated, or another player has to agree. */
const KEEP_OPEN_ACTIONS = [
  'actionTrade',
  'actionSpy',
  'actionInject',
  'actionFertilize',
  'actionDetox',
  'actionWand',
  'actionCrowbar',
];

type ActionHandler = (plot: Plot, done: OnResult, button: ActionButton, layer: fyn_modal) => void;

const ask =
  (question: (plot: Plot) => string, next: ActionHandler): ActionHandler =>
  (plot, done, button, layer) =>
    void confirm({ body: question(plot) }, () => next(plot, done, button, layer));

const run: ActionHandler = (plot, done, { btnId }) => OPERATIONS[btnId]?.(plot, done);

const ACTION_HANDLERS: Partial<Record<ButtonId, ActionHandler>> = {
  actionUseZedoItem: plantFromBarn,
  actionBuyAndUseItem: plantFromStore,
  actionClear: ask(() => string('bodyClearPlot'), run),
  actionMoveToZedo: ask(
    ({ isFriend, occupant }) =>
      string(`bodyConfirmMoveToZedo${isFriend && occupant.type === 'babyLivestock' ? 'Friend' : ''}`),
    run,
  ),
  actionQuitContest: ask(
    ({ itemId }) => string('bodyQuitContestConfirm', theItem.known(itemId)?.itemDisplayName),
    run,
  ),
  actionAskForHelp: callFriends,
  actionChangeType: pickLand,
  actionSwap: (_plot, done) => {
    swapPlots();
    done('succeeded');
  },
  actionTrade: tradePlant,
  actionOpenWorkshop: () => {
    location.hash = '#/workshop';
  },
  actionViewLoot: viewLoot,
  actionHarvestMystery: chooseReward,
  actionGift: (plot, done) => giveGift(plot, (given) => done(given ? 'succeeded' : 'refused')),
  actionShowGifts: (plot) => showGifts(plot),
  actionSetBling: (plot, done) => (plot.plotType === 'sector' ? plantTrophy(plot, done) : pickTrophy()),
  actionSanctuaryUpgrade: pickSanctuary,
  actionActivateFarmHand: activateFarmHand,
  actionChangeFarmHand: pickFarmHand,
  actionGiftFWB: ({ gamesId }, done) => buyMembership(gamesId, () => done('succeeded')),
  actionExtendFWB: ({ gamesId }, done) => buyMembership(gamesId, () => done('succeeded')),
  actionExtendRent1: ({ gamesId }, done) => rentPlots(gamesId, () => done('succeeded')),
  actionContestPrizes: ({ itemId }) => showContestPrizes(itemId),
  actionSetProfilePic: (plot, done, _button, layer) => setProfilePicture(plot, done, layer),
  action_stats: () => showPetStats(),
  action_leaders: (_plot, _done, { actionParam }) => {
    location.hash = `#/leaderboard/${actionParam}`;
  },
};

function viewLoot({ itemId }: Plot): void {
  const answered = opening();
  theItem.one(
    itemId,
    answered(({ lootTables = {} }) => void showLootTable(Object.values(lootTables), itemId)),
    answered(onError('Plot')),
  );
}

/** Asks the player's friends for help. A player without friends is offered to find some first. */
function callFriends(plot: Plot, done: OnResult): void {
  const ask = (): void => askForHelp(plot, done);
  if (plot.type === 'friendBasic') return ask();
  const tellAlone = whileThere(() => {
    const image = getAssetImage('lonelyfarmer');
    confirm({ body: string('bodyYouNeedFriends'), image }, () => void showOnlineUsers());
  });
  theFriends.get(plot.gamesId, (friends) => (friends.length ? ask() : tellAlone()), onError('Plot'));
}

/**
 * Performs the action of a button. Then closes the dialog, unless the server has refused or the action is in `KEEP_OPEN_ACTIONS`.
 * After a lost response, it always closes.
 */
export function performAction(plot: Plot, button: ActionButton, layer: fyn_modal): void {
  const { btnId } = button;
  if (isBusy(layer)) return;
  if (theAccount.known(plot.gamesId)?.relationship === 'stranger' && !FOR_STRANGERS.includes(btnId)) {
    return void showAddFriend(plot.gamesId);
  }
  const done: OnResult = (result) => {
    if (result === 'unknown' || (result === 'succeeded' && !KEEP_OPEN_ACTIONS.includes(btnId))) layer.close();
  };
  const special = ACTION_HANDLERS[btnId];
  if (special) special(plot, done, button, layer);
  else if (btnId in OPERATIONS) run(plot, busy(layer)(done), button, layer);
  else pickInput(plot, button, done);
}
