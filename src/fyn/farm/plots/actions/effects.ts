import { dict, string } from '../../../../core/strings.ts';
import { make } from '../../../../platform/dom.ts';
import { theUser } from '../../../../vod/users.ts';
import type { ItemSource } from '../../../api/endpoints/plots.ts';
import type { ActionReply, ActionResults } from '../../../api/records.ts';
import { buildingOnScreen, LANDMARKS, plotOnScreen } from '../../../landmarks.ts';
import { theAccount } from '../../../models/account.ts';
import { getFriendlyDisplay } from '../../../models/blocks.ts';
import type { PlotKey } from '../../../models/gameEvents.ts';
import { type Item, theItem } from '../../../models/items.ts';
import { getAssetImage, picture } from '../../../pictures.ts';
import { itemImage } from '../../../ui/controls/itemImage.ts';
import { showNotification } from '../../../ui/dialogs/notification.ts';
import { flyFromBarn, flyToBarn, rise } from '../../../ui/dialogs/receivedItem.ts';
import { smokeySimple } from '../../../ui/dialogs/toast.ts';
import { areAnimationsOff, bump, puff } from '../../../ui/screen/flights.ts';
import type { ChangeResult } from '../../../ui/screen/sendChange.ts';
import { readableSeconds } from '../../../ui/words/durations.ts';
import { kilograms } from '../../../ui/words/formats.ts';

/** Animations and messages that accompany the actions on a plot. */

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

/** The status icon grows, then sinks into the plot. */
const GIVEN: Keyframe[] = [
  { transform: 'none' },
  { transform: 'scale(1.3)', offset: 0.35 },
  { transform: 'translateY(90%) scale(0)' },
];

/** Ends an animation that started before the response arrived. Has no effect if the plot has been redrawn since. */
export type EndAnimation = (result: ChangeResult) => void;

/** Animates the occupant and the status icon as soon as the player taps. */
export function animateTap(plot: PlotKey, move = HOP): EndAnimation {
  const place = sectorOnScreen(plot);
  if (!place || areAnimationsOff()) return () => {};
  const start = (selector: string, frames: Keyframe[]): Animation | undefined =>
    place.querySelector(selector)?.animate(frames, { duration: 240, easing: 'ease-out', fill: 'forwards' });
  const moves = [start('.itemImage', move), start('.status', GIVEN)];
  return () => {
    for (const one of moves) one?.reverse();
  };
}

/** Pulls a crop out of the soil. It stays there until the response arrives. */
export function animateHarvest(plot: PlotKey): EndAnimation {
  if (theAccount.plot(plot)?.occupant.type !== 'crop') return animateTap(plot);
  const place = sectorOnScreen(plot);
  if (place) puff(place);
  return animateTap(plot, OUT);
}

export function animateWatering(plot: PlotKey): EndAnimation {
  const place = sectorOnScreen(plot);
  if (place && theAccount.plot(plot)?.status === 'water') puff(place, 'drop');
  return animateTap(plot);
}

/** Moves an item from the barn to the plot, and back again if the server refuses. */
export function animateItemUse(plot: PlotKey, { source, itemId = 0 }: ItemSource): EndAnimation {
  const endAnimation = animateTap(plot);
  const place = sectorOnScreen(plot);
  if (!place || source !== 'inventory') return endAnimation;
  const show = (fly: (item: Item, place: Element) => void): void =>
    theItem.one(
      itemId,
      (item) => fly(item, place),
      () => {},
    );
  show(flyFromBarn);
  return (result) => {
    endAnimation(result);
    if (result === 'refused') show(flyToBarn);
  };
}

const sectorOnScreen = ({ plotType, s_crd }: PlotKey): HTMLElement | null =>
  plotType === 'sector' ? plotOnScreen(s_crd) : null;

export function animateGrowth(plot: PlotKey): void {
  const place = sectorOnScreen(plot);
  if (!place || areAnimationsOff()) return;
  puff(place);
  place.querySelector('.itemImage')?.animate(UP, { duration: 420, easing: 'ease-out' });
}

export function animateUnlock(plot: PlotKey): void {
  const place = sectorOnScreen(plot);
  if (!place) return;
  puff(place, '', 2);
  bump(place);
}

export function showItemEffect({ Misc = {} }: ActionReply): void {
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

/** Tells the player that a friend's animal has returned to that friend's barn. */
export function announceReturn({ Misc: { moved, item } = {} }: ActionReply): void {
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

export function confirmRub(plot: PlotKey): void {
  theItem.one(
    theAccount.plot(plot)?.itemId ?? 0,
    ({ itemDisplayName }) => smokeySimple(string('bodyRubSuccess', itemDisplayName), 5000),
    () => {},
  );
}

export function showPetJoy(): void {
  const pet = buildingOnScreen('mood');
  const itemImgUrl = getAssetImage('action_rub');
  if (pet && itemImgUrl) rise(make('div', 'itemCount', itemImage({ itemImgUrl })), pet);
}

export function showMunching({ s_crd }: PlotKey): void {
  const plot = plotOnScreen(s_crd);
  if (plot) rise(string('bodyOmNomNom'), plot);
}
