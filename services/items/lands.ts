import type { Prices } from '../../src/fyn/api/records.ts';

/** A type of land for plots. */
export interface Land {
  key: string;
  /** The name of the picture, if it is not the key. */
  icon?: string;
  /** The client's name for a plot with this land. */
  type: string;
  pool: string;
  /** The string key of the category's name. */
  category: string;
  prices: Prices;
}

export const LANDS: Land[] = [
  { key: 'DirtPlot', type: 'dirtPlot', pool: 'basic', category: 'FieldLands', prices: { bb: 10 } },
  {
    key: 'MeadowPlot',
    type: 'meadowPlot',
    pool: 'basic',
    category: 'FieldLands',
    prices: { bb: 25, vc: 1 },
  },
  {
    key: 'FriendPlot',
    type: 'friendBasic',
    pool: 'friends',
    category: 'FriendLands',
    prices: { bb: 40 },
  },
  {
    key: 'StockingPlot',
    type: 'stockingPlot',
    pool: 'gifts',
    category: 'GiftLands',
    prices: { vc: 5, fc: 5 },
  },
  {
    key: 'ContestPlot',
    type: 'contestPlot',
    pool: 'contest',
    category: 'ContestLands',
    prices: { bb: 60 },
  },
  { key: 'FreeholdPlot', type: 'freeholdPlot', pool: 'none', category: '', prices: {} },
  // Players from the maker's portal have these from the start.
  { key: 'FieldPlot', type: 'fieldplot', pool: 'portal', category: '', prices: {} },
  { key: 'RanchPlot', icon: 'MeadowPlot', type: 'cattleRanch', pool: 'portal', category: '', prices: {} },
  { key: 'CoopPlot', icon: 'MeadowPlot', type: 'chickenCoop', pool: 'portal', category: '', prices: {} },
];

export function landNamed(key: string): Land {
  const land = LANDS.find((one) => one.key === key);
  if (!land) throw new Error(`There is no land called ${key}.`);
  return land;
}

/** Returns the ID of a land. Lands are the first items of the catalogue. */
export const landId = (key: string): number => 1 + LANDS.findIndex((one) => one.key === key);

const inPortal = LANDS.filter(({ pool }) => pool === 'portal').map(({ key }) => landId(key));
/** Returns true if something can be placed only on the lands of portal players. */
export const isForPortal = (lands: readonly number[] = []): boolean =>
  lands.length > 0 && lands.every((id) => inPortal.includes(id));
