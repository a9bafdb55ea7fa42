import type { ItemId, ItemRecord } from '../../src/fyn/api/records.ts';

/** What a player can do to a plant with items of a kind. */
const USES = {
  killsBugs: ['BugSpray'],
  fertilize: ['Fertilizer'],
  wands: ['MagicWand'],
  warpTime: ['AlarmClock'],
  expedites: ['LivestockMunchiesInjection'],
  cupid: ['Butterfly'],
  cultivates: ['GrowthHormone'],
  detoxifies: ['HerbalTea'],
  test: ['PetTest'],
  protect: ['PetMask'],
  vanity: ['PetHat'],
};
type Use = keyof typeof USES;
const uses = Object.keys(USES) as Use[];

export const fits = ({ itemStringKey }: ItemRecord): Use | undefined =>
  uses.find((use) => USES[use].includes(itemStringKey));

/** What is used up by itself, in the barn. */
const BY_ITSELF = new Set(['planting', 'fwbPackage', 'PlotRental', 'emotes', 'vip']);
export const isUsable = ({ itemTypeName }: ItemRecord): boolean => BY_ITSELF.has(itemTypeName);

/** What turns something else in the barn into another thing. */
const TOKENS = ['MysteriousToken', 'ReGiftToken'];
export const isToken = ({ itemStringKey }: ItemRecord): boolean => TOKENS.includes(itemStringKey);

/** The items for each use, for one's own farm and for that of a friend. */
export function useables(idOf: (key: string) => number): Record<string, (ItemId | 'all')[]> {
  const lists = [...uses.map((use) => [use, USES[use].map(idOf)] as const), ['donate', ['all']] as const];
  return Object.fromEntries(
    lists.flatMap(([use, ids]) => [
      [`${use}_personal`, [...ids]],
      [`${use}_friend`, [...ids]],
    ]),
  );
}
