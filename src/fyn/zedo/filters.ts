import type { TextKey } from '../../core/strings.ts';
import type { Stack } from '../models/inventory.ts';

export interface Filter {
  label: TextKey;
  /** Whether it leaves a stack bright. */
  keeps: (stack: Stack) => boolean;
}

/** What the player can look for on the shelves. */
export const FILTERS = {
  all: { label: 'buttonAll', keeps: () => true },
  sellable: {
    label: 'labelSellables',
    keeps: ({ sellPrice, canNotSell }) => Boolean(sellPrice) && !canNotSell,
  },
  auctionable: { label: 'labelAuctionables', keeps: ({ canList }) => canList },
  public: { label: 'labelPublic', keeps: ({ isPublic }) => Boolean(isPublic) },
} satisfies Record<string, Filter>;
