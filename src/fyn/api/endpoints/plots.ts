import { below, type Path, path } from '../../../core/path.ts';
import { withQuery } from '../../../core/url.ts';
import type {
  ActionReply,
  GamesId,
  ItemId,
  LandOffer,
  PayType,
  PlotCrd,
  PlotHandler,
  PlotType,
  ZelvId,
} from '../records.ts';
import { bought, free, get, list, mapResponse, type Request, rising } from '../request.ts';

/** Where an item for a plot comes from, and how the player pays for it. */
export interface ItemSource {
  source: 'inventory' | 'store' | 'blings';
  /** For an item from the store, the id of the offer, if it has one. */
  itemId?: ItemId | string;
  /** The slot in the barn. */
  location?: string;
  payType?: PayType;
  quantity?: number;
  /** Uses the item for all remaining steps. */
  doComplete?: 1;
  action?: string;
  /** The player whose figure from the sister game a trophy shows. */
  mhId?: string;
}

const plot = (userId: GamesId, crd: PlotCrd) => below(path`/fynapi/1/user/${userId}/plot/${crd}`);
const typed = (url: Path, plotType: PlotType): Path => withQuery(url, { plotType });

/** Creates an action without parameters other than the plot. */
const simpleAction = (name: string) => (userId: GamesId, crd: PlotCrd) =>
  free.post<ActionReply>(plot(userId, crd)`/${name}`);

/** Actions on one plot. Their responses contain its new state. */
export const plots = {
  /** Performs the next step that the plot needs, such as watering, building, unwrapping or melting. */
  doBuild: simpleAction('build'),
  contestRub: simpleAction('rub'),
  contestSpy: simpleAction('spy'),
  doPet: (userId: GamesId, crd: PlotCrd, plotType: PlotType) =>
    free.post<ActionReply>(typed(plot(userId, crd)`/pet`, plotType)),
  doInput: (userId: GamesId, crd: PlotCrd, item: ItemSource) =>
    bought.post<ActionReply>(plot(userId, crd)`/input/${item.itemId}`, item),
  doPlaceItem: (
    userId: GamesId,
    crd: PlotCrd,
    plotType: PlotType,
    itemId: ItemId | string,
    item: ItemSource,
  ) => bought.post<ActionReply>(typed(plot(userId, crd)`/place/${itemId}`, plotType), item),
  doApplyItem: (userId: GamesId, crd: PlotCrd, plotType: PlotType, item: ItemSource): Request<ActionReply> =>
    bought.post(typed(path`/fynapi/2/user/${userId}/plot/${crd}/applyItem/${item.itemId}`, plotType), {
      ...item,
      plotType,
    }),
  donate: (userId: GamesId, crd: PlotCrd, plotType: PlotType, slot: ItemId | string, qty: number) =>
    bought.post<ActionReply>(typed(plot(userId, crd)`/donate/${slot}/use/${qty}`, plotType)),
  /** With `loot`, the harvest comes from that loot table. */
  doHarvest: (crd: PlotCrd, options: { plotType: PlotType; loot?: string }) =>
    free.post<ActionReply>(
      withQuery(path`/fynapi/1/user/plot/${crd}/harvest`, { loot: options.loot, plotType: options.plotType }),
      options,
    ),
  /** Clears the plot. Anything that can be kept goes to its owner's barn. */
  doRemove: (crd: PlotCrd) => free.post<ActionReply>(path`/fynapi/1/plot/${crd}/remove`),
  doUnlockBBPlot: (crd: PlotCrd) => rising.get<ActionReply>(path`/fynapi/plot/${crd}/bbUnlock`),
  quitContest: (crd: PlotCrd) => free.get<ActionReply>(path`/fynapi/plot/${crd}/quit`),
  askForHelp: (crd: PlotCrd) => free.get<ActionReply>(path`/fynapi/plot/${crd}/help`),
  getPlotHelpers: (userId: GamesId, crd: PlotCrd, plotType: PlotType) =>
    get<Record<ZelvId, PlotHandler>>(typed(path`/fynapi/user/${userId}/plot/${crd}/handlers`, plotType)),

  doTrade: (userId: GamesId, crd: PlotCrd, offer: ItemSource) =>
    bought.put<ActionReply>(plot(userId, crd)`/trade`, offer),
  acceptTrade: (crd: PlotCrd, tradeId: string) =>
    bought.post<ActionReply>(path`/fynapi/1/user/plot/${crd}/trade/${tradeId}`),
  cancelTrade: (userId: GamesId, crd: PlotCrd, tradeId: string) =>
    free.del<ActionReply>(plot(userId, crd)`/trade/${tradeId}`),

  /** Some lands have only one of the two ids, or have it under another name. */
  getLandBuyList: (crd: PlotCrd) =>
    mapResponse(
      list<Partial<LandOffer> & Omit<LandOffer, 'id' | 'itemId'> & { specialId?: string }>(
        path`/fynapi/1/plot/${crd}/buyList`,
      ),
      (lands) =>
        lands.flatMap(({ specialId, ...land }): LandOffer[] => {
          const id = land.id ?? specialId ?? land.itemId;
          return id === undefined ? [] : [{ ...land, id, itemId: land.itemId ?? Number(id) }];
        }),
    ),
  doBuyLand: (crd: PlotCrd, landId: ItemId | string, payType: PayType) =>
    rising.post<ActionReply>(path`/fynapi/1/plot/${crd}/buyLand/${landId}`, { payType }),
  doTrickOrTreat: (userId: GamesId, crd: PlotCrd) =>
    free.get<ActionReply>(path`/fynapi/user/${userId}/plot/${crd}/tot`),
};
