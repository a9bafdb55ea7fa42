import { dict, string } from '../../../../core/strings.ts';
import { make } from '../../../../platform/dom.ts';
import { theUser } from '../../../../vod/users.ts';
import type { ItemSource } from '../../../api/endpoints/plots.ts';
import type { ActionReply, ActionResults } from '../../../api/records.ts';
import { buildingOnScreen, LANDMARKS, plotOnScreen } from '../../../landmarks.ts';
import { theAccount } from '../../../models/account.ts';
import { getFriendlyDisplay } from '../../../models/blocks.ts';
import { type Item, theItem } from '../../../models/items.ts';
import type { PlotKey } from '../../../models/news.ts';
import { getAssetImage, picture } from '../../../pictures.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { showNotification } from '../../../ui/dialogs/notification.ts';
import { flyFromBarn, flyToBarn, rise } from '../../../ui/dialogs/received.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import { bump, calm, puff } from '../../../ui/screen/flights.ts';
import { readableSeconds } from '../../../ui/words/durations.ts';
import { kilograms } from '../../../ui/words/formats.ts';

/** What the player hears of an action beside what has changed on the plot. */

const SMILES: Record<NonNullable<ActionResults['itemGrowth']>, string> = {
  low: ':|',
  medium: ':)',
  high: ':D',
};

const HOP: Keyframe[] = [
  { transform: 'none' },
  { transform: 'scale(1.12, 0.82)', offset: 0.25 },
  { transform: 'translateY(-12%) scale(0.94, 1.1)', offset: 0.6 },
  { transform: 'none' },
];
const OUT: Keyframe[] = [
  { transform: 'none' },
  { transform: 'scale(1.15, 0.8)', offset: 0.3 },
  { transform: 'translateY(-38%) scale(0.92, 1.12)', offset: 0.8 },
  { transform: 'translateY(-34%)' },
];

const UP: Keyframe[] = [
  { transform: 'scale(0.3, 0)' },
  { transform: 'scale(0.85, 1.25)', offset: 0.45 },
  { transform: 'scale(1.1, 0.9)', offset: 0.75 },
  { transform: 'none' },
];

/** What a plot has asked for sinks into it. */
const GIVEN: Keyframe[] = [
  { transform: 'none' },
  { transform: 'scale(1.3)', offset: 0.35 },
  { transform: 'translateY(90%) scale(0)' },
];

/** Ends what has been shown before the service knew of it, where the plot has not been drawn anew since. */
export type Settle = (done: boolean | undefined) => void;

/** What stands on a plot answers the touch at once. */
export function stir(plot: PlotKey, move = HOP): Settle {
  const place = sectorOnScreen(plot);
  if (!place || calm()) return () => {};
  const start = (selector: string, frames: Keyframe[]): Animation | undefined =>
    place.querySelector(selector)?.animate(frames, { duration: 240, easing: 'ease-out', fill: 'forwards' });
  const moves = [start('.itemImage', move), start('.status', GIVEN)];
  return () => {
    for (const one of moves) one?.reverse();
  };
}

/** A crop comes out of the soil, and hangs there until it is the player's. */
export function pull(plot: PlotKey): Settle {
  if (theAccount.plot(plot)?.occupant.type !== 'crop') return stir(plot);
  const place = sectorOnScreen(plot);
  if (place) puff(place);
  return stir(plot, OUT);
}

export function splash(plot: PlotKey): Settle {
  const place = sectorOnScreen(plot);
  if (place && theAccount.plot(plot)?.status === 'water') puff(place, 'drop');
  return stir(plot);
}

/** What is used on a plot comes out of the barn for it, and goes back there where the service refuses. */
export function use(plot: PlotKey, { source, itemId = 0 }: ItemSource): Settle {
  const settle = stir(plot);
  const place = sectorOnScreen(plot);
  if (!place || source !== 'inventory') return settle;
  const send = (fly: (item: Item, place: Element) => void): void =>
    theItem.one(
      itemId,
      (item) => fly(item, place),
      () => {},
    );
  send(flyFromBarn);
  return (done) => {
    settle(done);
    if (done === false) send(flyToBarn);
  };
}

const sectorOnScreen = ({ plotType, s_crd }: PlotKey): HTMLElement | null =>
  plotType === 'sector' ? plotOnScreen(s_crd) : null;

/** What has been planted comes up. */
export function tellGrowth(plot: PlotKey): void {
  const place = sectorOnScreen(plot);
  if (!place || calm()) return;
  puff(place);
  place.querySelector('.itemImage')?.animate(UP, { duration: 420, easing: 'ease-out' });
}

/** What was wild is a field now. */
export function tellLand(plot: PlotKey): void {
  const place = sectorOnScreen(plot);
  if (!place) return;
  puff(place, '', 2);
  bump(place);
}

/** Tells what an item has done to a plot. */
export function tellEffect({ Misc = {} }: ActionReply): void {
  const { appliedItem, position, testResult, deltaWeight = 0, itemGrowth = 'low' } = Misc;
  const weight = document.querySelector(`#${LANDMARKS.plotDialog} .${LANDMARKS.weight}`);
  if (deltaWeight > 0 && weight) rise(`+${kilograms(deltaWeight)} ${SMILES[itemGrowth]}`, weight);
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
