import type { StoreItem } from '../models/store.ts';

/** Creates an offer for tests. */
export const offer = (fields: Partial<StoreItem>): StoreItem => ({
  itemId: 7,
  itemDisplayName: 'Corn',
  itemStringKey: 'Corn',
  itemTypeName: 'crop',
  icon: 'Corn',
  isFriend: 0,
  itemImgUrl: '',
  soldOut: false,
  sale: false,
  unlimitedQty: 1,
  ...fields,
});
