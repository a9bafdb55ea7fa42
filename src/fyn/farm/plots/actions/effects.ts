import { dict, string } from '../../../../core/strings.ts';
import { make } from '../../../../platform/dom.ts';
import { theUser } from '../../../../vod/users.ts';
import type { ActionReply, ActionResults } from '../../../api/records.ts';
import { buildingOnScreen, LANDMARKS, plotOnScreen } from '../../../landmarks.ts';
import { theAccount } from '../../../models/account.ts';
import { getFriendlyDisplay } from '../../../models/blocks.ts';
import { theItem } from '../../../models/items.ts';
import type { PlotKey } from '../../../models/news.ts';
import { getAssetImage, picture } from '../../../pictures.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { showNotification } from '../../../ui/dialogs/notification.ts';
import { rise } from '../../../ui/dialogs/received.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import { readableSeconds } from '../../../ui/words/durations.ts';

/** What the player hears of an action beside what has changed on the plot. */

const SMILES: Record<NonNullable<ActionResults['itemGrowth']>, string> = {
  low: ':|',
  medium: ':)',
  high: ':D',
};

/** Tells what an item has done to a plot. */
export function tellEffect({ Misc = {} }: ActionReply): void {
  const { appliedItem, position, testResult, deltaWeight = 0, itemGrowth = 'low' } = Misc;
  const weight = document.querySelector(`#${LANDMARKS.plotDialog} .${LANDMARKS.weight}`);
  if (deltaWeight > 0 && weight) rise(`+${string('labelKg', deltaWeight)} ${SMILES[itemGrowth]}`, weight);
  if (testResult) {
    smokeySimple(string(testResult === 'sick' ? 'msgTestResults_positive' : 'msgTestResults_negative'));
  } else if (appliedItem?.itemTypeName === 'wand') smokeySimple(string('msgWandApplied'));
  else if (position) smokeySimple(string('msgCockRank', position));
  else if (appliedItem?.reduceTimeInSec) {
    showNotification({
      title: 'titleItemApplied',
      msg: dict('bodyTimeReduced', readableSeconds(appliedItem.reduceTimeInSec, { trim: true })),
      images: [picture('cowLove')],
    });
  }
}

/** An animal that a friend has brought goes home to them. */
export function tellWhereTo({ Misc: { moved, item } = {} }: ActionReply): void {
  if (!moved || !item || moved === theUser.userId) return;
  theItem.one(
    item.itemId,
    ({ itemDisplayName }) =>
      getFriendlyDisplay(moved, ({ display }) =>
        smokeySimple(string('bodyAnimalMovedToFriendZedo', itemDisplayName, display)),
      ),
    () => {},
  );
}

/** A contestant has been rubbed. */
export function tellRelief(plot: PlotKey): void {
  theItem.one(
    theAccount.plot(plot)?.itemId ?? 0,
    ({ itemDisplayName }) => smokeySimple(string('bodyRubSuccess', itemDisplayName), 5000),
    () => {},
  );
}

export function tellJoy(): void {
  const pet = buildingOnScreen('mood');
  const itemImgUrl = getAssetImage('action_rub');
  if (pet && itemImgUrl) rise(make('div', 'itemCount', itemImage({ itemImgUrl })), pet);
}

/** An animal on a plot enjoys its munchies. */
export function tellTaste({ s_crd }: PlotKey): void {
  const plot = plotOnScreen(s_crd);
  if (plot) rise(string('bodyOmNomNom'), plot);
}
