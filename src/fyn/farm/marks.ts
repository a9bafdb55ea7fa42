import { now } from '../../core/clock.ts';
import { string } from '../../core/strings.ts';
import { make, remove, setContent } from '../../platform/dom.ts';
import { addressOf } from '../../platform/images.ts';
import { html } from '../../platform/markup.ts';
import { thePresence } from '../../vod/caches/profiles.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { showItemInfo, showSuperGiftRewards } from '../doors.ts';
import { buildingId, LANDMARKS } from '../landmarks.ts';
import { type Farm, publicStacks } from '../models/account.ts';
import { theFarmerProfile } from '../models/farmers.ts';
import { theInventory } from '../models/inventory.ts';
import { theItem } from '../models/items.ts';
import { isVIP } from '../models/membership.ts';
import { theSuperGift } from '../models/superGifts.ts';
import { getAssetImage, setBackground } from '../pictures.ts';
import { fyn_endsIn } from '../ui/controls/countdown.ts';
import { getTrophyLevel, userLevelBadge } from '../ui/players/names.ts';
import type { FarmView } from './farmView.ts';

/**
 * Draws the details around the plots: level and online state, marks on the buildings, the VIP theme and the yield
 * modifier.
 */
export function markFarm(view: FarmView, farm: Farm): void {
  const part = (selector: string): HTMLElement | null => view.element.querySelector<HTMLElement>(selector);
  const sign = part(`#${LANDMARKS.farmSign}`);
  const sanctuary = part(`#${buildingId('sanctuary')}`);
  const fence = part('.fence');
  if (sign) markSign(view, sign);
  markBarn(view, farm);
  markNext(view);
  if (sanctuary) markSanctuary(view, farm, sanctuary);
  if (fence && sign) dress(farm, fence, sign);
  if (fence) showYieldModifier(view, farm, fence);
  if (view.isOwn) offerReward(view);
}

function markSign(view: FarmView, sign: HTMLElement): void {
  const { userId } = view;
  const level = make('span', 'playerLevel');
  const online = make('span', 'online');
  sign.append(level, online);
  theFarmerProfile.get(
    userId,
    view.whileAlive((farmer) => {
      // An empty profile: the level is unknown, too.
      if (!farmer.createTimeStamp) return;
      getTrophyLevel(farmer, (trophies) => setContent(level, userLevelBadge(trophies)));
    }),
  );
  const tell = (here: boolean): void => {
    online.classList.toggle('ON', here);
    online.title = string(here ? 'labelON' : 'labelOFF');
  };
  if (view.isOwn || userId === CONFIG.catId) tell(true);
  else
    thePresence.get(
      userId,
      view.whileAlive((presence) => tell(presence.online > 0)),
    );
}

/** Sets or removes the mark of a building. A building has at most one. */
function mark(element: HTMLElement, text?: string | HTMLElement): void {
  const before = element.querySelector('.full');
  if (before) remove(before);
  if (text) element.append(typeof text === 'string' ? make('span', 'full', text) : text);
}

/** Marks the first locked plot of each kind as the next one to unlock. */
export function markNext({ element }: FarmView): void {
  const kinds = new Set<string>();
  for (const lock of element.querySelectorAll('.sectors .locked')) {
    const kind = lock.firstElementChild?.className ?? '';
    lock.classList.toggle('next', !kinds.has(kind));
    kinds.add(kind);
  }
}

/** Marks the player's own barn when it is full, and a friend's barn with the number of its public stacks. */
export function markBarn(view: FarmView, farm: Farm): void {
  const barn = view.element.querySelector<HTMLElement>(`#${buildingId('zedo')}`);
  if (!barn) return;
  if (!view.isOwn) {
    const { length } = publicStacks(farm);
    return mark(barn, length ? `${string('labelPublic')} ${length}` : undefined);
  }
  theInventory.get(
    view.whileAlive(({ stacks, maxSize }) =>
      mark(barn, maxSize <= stacks.length ? string('labelFull') : undefined),
    ),
    () => {},
  );
}

/** Marks a sanctuary that is full, or that takes no helpers until a countdown ends. */
export function markSanctuary(view: FarmView, { freeholds }: Farm, element: HTMLElement): void {
  const sanctuary = freeholds.freehold_0_2;
  if (!sanctuary?.itemId) return;
  const { itemId, occupant, turnsAt } = sanctuary;
  theItem.one(
    itemId,
    view.whileAlive(({ inventorySize = 0 }) => {
      if (inventorySize <= (occupant.elves ?? 0)) return mark(element, string('labelFull'));
      if (turnsAt > now()) mark(element, countdown(turnsAt));
    }),
    () => {},
  );
}

function countdown(endsIn: number): HTMLElement {
  const timer = make('span', 'full');
  fyn_endsIn.on(timer, { endsIn }).done.addListener(() => remove(timer));
  return timer;
}

/** Applies the theme that a VIP player has chosen for their farm. */
function dress(farm: Farm, fence: HTMLElement, sign: HTMLElement): void {
  const { vipTheme } = farm;
  if (!vipTheme || !isVIP(farm)) return;
  fence.classList.toggle('castle', vipTheme === 'castle');
  const tile = `vipThemes_${vipTheme}_fenceTile${CONFIG.theme === 'winter' ? 'Snow' : ''}`;
  // Some themes have no snowy fence. They show the usual one in winter.
  if (addressOf(tile)) setBackground(fence, tile);
  const board = sign.querySelector('img');
  const address = getAssetImage(`vipThemes_${vipTheme}_farmSignSquare`);
  if (board && address) board.src = address;
}

/** The only item with a picture from the side, which suits its walk along the fence. */
const OX_PLOW = 'OxPlow_108_1300991799';

/** Shows the active yield modifier on the fence until it expires. */
function showYieldModifier(view: FarmView, farm: Farm, fence: HTMLElement): void {
  const { yieldModifierItemId: itemId, yieldModifierExpireTime: until } = farm;
  if (!itemId || !until || until * 1000 < now()) return;
  theItem.one(
    itemId,
    view.whileAlive(({ icon, itemImgUrl, itemDisplayName }) => {
      const image = (icon === OX_PLOW && getAssetImage('oxPlow')) || itemImgUrl;
      const walker = make('button', 'yieldModifier', html`<img src="${image}" alt="${itemDisplayName}">`);
      const timer = make('span', 'full');
      fyn_endsIn.on(timer, { endsIn: until * 1000 }).done.addListener(() => remove(walker));
      walker.append(timer);
      onClick(walker, () => showItemInfo(itemId));
      fence.append(walker);
    }),
    () => {},
  );
}

/** Opens the choice of a super gift reward that is still pending. */
function offerReward(view: FarmView): void {
  theSuperGift.get(
    view.userId,
    view.whileAlive((gifts) => {
      const [itemId, { pendingGift = [] } = {}] =
        Object.entries(gifts).find(([, gift]) => gift.pendingGift?.length) ?? [];
      if (itemId) showSuperGiftRewards(Number(itemId), pendingGift);
    }),
    () => {},
  );
}
