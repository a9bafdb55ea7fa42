import type { Prices } from '../../src/fyn/api/records.ts';

/** What a plot consists of. */
export interface Land {
  key: string;
  /** The picture, where it has another name. */
  icon?: string;
  /** How the client calls a plot with this land. */
  type: string;
  pool: string;
  /** The key of its name. */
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
  // Farms of the maker's portal have them from the start.
  { key: 'FieldPlot', type: 'fieldplot', pool: 'portal', category: '', prices: {} },
  { key: 'RanchPlot', icon: 'MeadowPlot', type: 'cattleRanch', pool: 'portal', category: '', prices: {} },
  { key: 'CoopPlot', icon: 'MeadowPlot', type: 'chickenCoop', pool: 'portal', category: '', prices: {} },
];

export function landNamed(key: string): Land {
  const land = LANDS.find((one) => one.key === key);
  if (!land) throw new Error(`There is no land called ${key}.`);
  return land;
}

/** The land types are the first items of the catalogue. */
export const landId = (key: string): number => 1 + LANDS.findIndex((one) => one.key === key);

const inPortal = LANDS.filter(({ pool }) => pool === 'portal').map(({ key }) => landId(key));
/** Whether something can be put on other lands only. */
export const isForPortal = (lands: readonly number[] = []): boolean =>
  lands.length > 0 && lands.every((id) => inPortal.includes(id));
