import { joinTabs } from '../vod/browserTabs.ts';
import { http } from '../vod/http.ts';
import { theUser } from '../vod/users.ts';
import { createApi } from './api/fynAPI.ts';
import type { ActionReply, GameError, InventoryReply } from './api/records.ts';
import { harvest, placeItem } from './farm/plots/actions/operations.ts';
import { fyn } from './fyn.ts';
import { type Farm, theAccount } from './models/account.ts';
import { type Barn, theInventory } from './models/inventory.ts';
import { listenToOtherTabs } from './models/otherTabs.ts';
import { costsOf, type StoreItem, theStoreSummary } from './models/store.ts';
import { theWallet } from './models/wallet.ts';
import { showModal } from './ui/dialogs/modal.ts';
import { type SendRequest, sendChange } from './ui/screen/sendChange.ts';
import { sell } from './zedo/sell.ts';

/** One tab of a player, for tests that open several. Each runs in a frame with its own modules. */

export type Roll = (sides: number) => number;
export type Action = keyof typeof ACTIONS;

const answered = <T>(question: (success: (answer: T) => void, fail: (error: GameError) => void) => void) =>
  new Promise<T>((done, fail) => question(done, (error) => fail(new Error(JSON.stringify(error)))));
const ended = (work: (done: () => void) => void): Promise<void> => new Promise(work);
const barn = (): Promise<Barn> => answered<Barn>((...back) => theInventory.get(...back));
const farm = (): Promise<Farm> => answered<Farm>((...back) => theAccount.get(theUser.userId, ...back));
const counts = (stacks: { itemId: number; count: number }[]): object =>
  Object.fromEntries(stacks.map(({ itemId, count }) => [itemId, count]));
const pick = <T>(roll: Roll, list: T[]): T | undefined => list[roll(list.length)];

/** Sends a request from a dialog, which closes after the response or if the outcome is unknown. */
function inLayer(send: SendRequest): Promise<void> {
  return ended((done) => {
    const layer = showModal(document.createElement('p'), { id: 'offer' });
    const close = (): void => layer.close();
    const tracked: SendRequest = (success, fail) =>
      send(
        (reply) => {
          success(reply);
          done();
        },
        (error) => {
          fail(error);
          done();
        },
      );
    sendChange(layer, tracked, { context: 'Store', onSuccess: close, onRefused: close });
  });
}

const ACTIONS = {
  buy: async (roll: Roll) => {
    const offers = await new Promise<StoreItem[]>((done) =>
      theStoreSummary.search(({ soldOut }) => !soldOut, done),
    );
    const offer = pick(roll, offers);
    const [cost] = offer ? costsOf(offer) : [];
    if (!offer || !cost || cost.payType === 'pp') return;
    const count = 1 + roll(3);
    await inLayer((...back) =>
      fyn.api.doBuyItem(offer.specialId ?? offer.itemId, count, cost.payType, ...back),
    );
  },
  sell: async (roll: Roll) => {
    const { stacks } = await barn();
    const stack = pick(
      roll,
      stacks.filter(({ canNotSell, sellPrice }) => !canNotSell && sellPrice),
    );
    if (stack) await ended((done) => sell(stack, 1 + roll(stack.count), () => done()));
  },
  harvest: async (roll: Roll) => {
    const plot = pick(roll, await openPlots());
    if (plot) await ended((done) => harvest(plot, () => done()));
  },
  place: async (roll: Roll) => {
    const { stacks } = await barn();
    const seed = pick(
      roll,
      stacks.filter(({ itemTypeName }) => itemTypeName === 'crop'),
    );
    const plot = pick(roll, await openPlots());
    if (!seed || !plot) return;
    await ended((done) =>
      placeItem(plot, seed.itemId, { source: 'inventory', location: seed.id }, () => done()),
    );
  },
  personalStore: () => inLayer((...back) => fyn.api.getPersonalSales(true, ...back)),
  comments: (roll: Roll) => {
    const text = `Hello ${roll(1e6)}`;
    return inLayer((...back) => fyn.api.postComment(theUser.userId, text, ...back));
  },
};

const openPlots = async () => Object.values((await farm()).sectors).filter(({ plotLocked }) => !plotLocked);

export const tab = {
  actions: Object.keys(ACTIONS) as Action[],
  async open(key: string): Promise<void> {
    fyn.api = createApi();
    await ended((done) => theUser.me(key, () => done(), done));
    http.apiKey = key;
    joinTabs();
    listenToOtherTabs();
    await farm();
    await barn();
  },
  do: (action: Action, roll: Roll): Promise<void> => ACTIONS[action](roll),
  /** Number of dialogs that are still open. */
  offers: (): number => document.querySelectorAll('#offer').length,
  /** The amounts and items that the player sees. */
  async shown(): Promise<object> {
    const { credits: bb, fc } = await farm();
    await answered((done, fail) => theWallet.get(done, (status) => fail({ status })));
    return { bb, fc, credits: fyn.user.credits, barn: counts((await barn()).stacks) };
  },
  /** The amounts and items that the service has stored. */
  async stored(): Promise<object> {
    const { userId } = theUser;
    const { Accounts } = await answered<ActionReply>((...back) => fyn.api.getSelfFarm(...back));
    const { zedo } = await answered<InventoryReply>((...back) => fyn.api.getInventory(userId, ...back));
    const reply = await fetch(`/1/wallets/${userId}`, { headers: { 'api-key': http.apiKey ?? '' } });
    const { points } = await reply.json();
    const { credits: bb, fc } = Accounts?.[userId] ?? {};
    return { bb, fc, credits: points, barn: counts(Object.values(zedo.itemHash)) };
  },
};
Reflect.set(window, 'tab', tab);
