import type { TextKey } from '../../core/strings.ts';
import type { Stack } from '../models/inventory.ts';

export interface Filter {
  label: TextKey;
  /** Whether a stack matches. The others are dimmed. */
  keeps: (stack: Stack) => boolean;
}

/** The filters for the stacks in the barn. */
export const FILTERS = {
  all: { label: 'buttonAll', keeps: () => true },
  sellable: {
    label: 'labelSellables',
    keeps: ({ sellPrice, canNotSell }) => Boolean(sellPrice) && !canNotSell,
  },
  auctionable: { label: 'labelAuctionables', keeps: ({ canList }) => canList },
  public: { label: 'labelPublic', keeps: ({ isPublic }) => Boolean(isPublic) },
} satisfies Record<string, Filter>;
