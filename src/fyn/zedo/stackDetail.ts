/*
 * Builds the page of one stack in a modal layer and connects its buttons to selling, using,
 * auctioning and moving the stack. The catalogue item is looked up first, then merged with the
 * stack into a view that the template draws. While the layer is open, the stack is followed: a new
 * count draws the page again, and a stack that is gone closes it. Drawing replaces the buttons, so
 * binding has to follow it.
 */
import { string } from '../../core/strings.ts';
import { make, setContent } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { createAuction, showItemInfo } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { type Stack, theInventory } from '../models/inventory.ts';
import { type Item, theItem } from '../models/items.ts';
import { fyn_switch } from '../ui/controls/switch.ts';
import { type fyn_modal, showModal } from '../ui/dialogs/modal.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { followStack } from './followStack.ts';
import { moveToTop } from './moveToTop.ts';
import { sellStack } from './sell.ts';
import { useToken } from './tokens.ts';
import { useStack } from './use.ts';
import { type StackView, stackDetail } from './zedo.html.ts';

/**
 * Emotes below this level offer a level-up, and from this level on the use button is left out.
 */
const HIGHEST_EMOTE = 11;
const TOKENS = ['MysteriousToken', 'ReGiftToken'];

/** Shows a stack in the barn, with the actions for it. */
export function showStack(stack: Stack): void {
  // Items that are missing from the catalogue can still be sold.
  const show = opening()(([item]: Item[]) => {
    // Undefined for things that are not emotes and for emotes the player does not have, so no
    // message appears for those.
    const level = fyn.user.emotes?.[stack.itemStringKey];
    if (level) tellLevel(Number(level));
    const page = make('div', 'modalContainer stackDetail');
    // Replaces the whole content of the page, including the buttons that had handlers. Call bind
    // again after drawing.
    const draw = (shown: Stack): void => setContent(page, stackDetail(viewOf(shown, item)));
    draw(stack);
    showModal(page, { id: 'zedoItemDetail' }, (layer) => {
      bind(layer, stack);
      let { count } = stack;
      followStack(layer, stack.id, (left) => {
        if (!left) return layer.close();
        // Changes that leave the count as it was do not redraw the page, so the public switch
        // keeps its state while it is being used.
        if (left.count === count) return;
        ({ count } = left);
        draw(left);
        bind(layer, left);
      });
    });
  });
  theItem.all([stack.itemId], show);
}

function viewOf(stack: Stack, item?: Item): StackView {
  // Fields of the stack win over those of the catalogue item, except for the picture, where the
  // catalogue comes first. Without an item, the stack has to supply everything.
  return {
    stack: { ...item, ...stack, itemImgUrl: item?.itemImgUrl ?? stack.itemImgUrl },
    isFirst: theInventory.mine()?.stacks[0]?.id === stack.id,
    canTogglePublic: Boolean(item && canTogglePublic(item)),
    useLabel: stack.allowUse ? useLabel(fyn.user.emotes?.[stack.itemStringKey]) : undefined,
    canAuction: stack.canList && CONFIG.ah !== 0,
  };
}

/**
 * Level 0 or undefined gives the plain use label, 10 gives the level-up label, and 11 gives
 * undefined, which hides the button.
 */
function useLabel(emoteLevel: number | undefined): 'buttonUse' | 'titleLevelUp' | undefined {
  if (!emoteLevel) return 'buttonUse';
  return emoteLevel < HIGHEST_EMOTE ? 'titleLevelUp' : undefined;
}

const tellLevel = (level: number): void =>
  smokeySimple(string(level < HIGHEST_EMOTE ? 'msgCurrentEmoteLvl' : 'errorMaxLevelReached_emotes', level));

/** Only plants made for friends' farms can be public. Friends can then request them. */
const canTogglePublic = ({ isFriend, landRequiredIds, itemTypeName }: Item): boolean =>
  Boolean(isFriend && landRequiredIds?.length) && itemTypeName !== 'livestock';

function bind(layer: fyn_modal, stack: Stack): void {
  const close = (): void => layer.close();
  // Keys are selectors of elements in the template, so an id changed there must be changed here,
  // too. Moving to the top is ignored while the layer is busy, and closes the page only if it went
  // well.
  const actions: Record<string, () => void> = {
    '.about': () => void showItemInfo(stack.itemId),
    '#sellItem': () => sellStack(stack, close),
    '#useItem': () =>
      TOKENS.includes(stack.itemStringKey) ? useToken(stack, close) : useStack(stack, layer),
    '#listItem': () =>
      createAuction({ itemId: stack.itemId, slotId: stack.id, maximum: stack.count, created: close }),
    '#moveToTop': () =>
      isBusy(layer) ||
      moveToTop(
        stack,
        busy(layer)((fine: boolean) => fine && close()),
      ),
  };
  for (const [selector, action] of Object.entries(actions)) {
    // The template omits buttons that do not apply, so a missing one is normal.
    const button = layer.element.querySelector(selector);
    if (button) onClick(button, action);
  }
  const toggle = layer.element.querySelector<HTMLElement>('.publicSwitch');
  if (toggle) bindPublic(toggle, stack);
  showRequests(layer, stack);
}

/**
 * The inventory is changed only after the server has accepted the new state. On failure, the
 * switch is set back to its previous position.
 */
function bindPublic(toggle: HTMLElement, { id, isPublic }: Stack): void {
  const control = fyn_switch.on(toggle, { on: Boolean(isPublic) });
  control.changed.addListener((on) =>
    fyn.api.setZedoPublicDisplay(
      id,
      on,
      () => theInventory.change(id, { isPublic: on ? 1 : 0 }),
      onError('Zedo', () => control._setOption('on', !on)),
    ),
  );
}

/** Shows friends who have seen the stack on display and would like to have it. */
function showRequests(layer: fyn_modal, { requests = [] }: Stack): void {
  // The box is drawn hidden and stays so if nobody has asked for the item.
  const box = layer.element.querySelector<HTMLElement>('.friendlyFarmerBox');
  if (!box || !requests.length) return;
  const farmers = requests.map(
    ({ userId, rbq = [] }) => html`<span class="${rbq.length > 0 && 'rbq'}">${portraitOf(userId)}</span>`,
  );
  box.append(make('h3', 'title', string('labelWishedFor')), make('div', 'helpers', html`${farmers}`));
  box.hidden = false;
  showPortraits(box);
}
