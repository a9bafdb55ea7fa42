import type { ItemId, ItemRecord } from '../../src/fyn/api/records.ts';

/** The actions on plants and pets, and the items that they require. */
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

/** The types of items that are used directly in the barn. */
const BY_ITSELF = new Set(['planting', 'fwbPackage', 'PlotRental', 'emotes', 'vip']);
export const isUsable = ({ itemTypeName }: ItemRecord): boolean => BY_ITSELF.has(itemTypeName);

/** Tokens convert another item in the barn. */
const TOKENS = ['MysteriousToken', 'ReGiftToken'];
export const isToken = ({ itemStringKey }: ItemRecord): boolean => TOKENS.includes(itemStringKey);

/** Returns the items for each action, for the player's own farm and for a friend's. */
export function useables(idOf: (key: string) => number): Record<string, (ItemId | 'all')[]> {
  const lists = [...uses.map((use) => [use, USES[use].map(idOf)] as const), ['donate', ['all']] as const];
  return Object.fromEntries(
    lists.flatMap(([use, ids]) => [
      [`${use}_personal`, [...ids]],
      [`${use}_friend`, [...ids]],
    ]),
  );
}
