/** Something that the phone's own store sells for money. */
export interface StoreProduct {
  /** Opens the store's order dialog. The player's wallet hears of the outcome from the game's server. */
  order(payload: { userId: string }): void;
}

/** The phone's own store, behind the app around the game. */
export interface PurchaseStore {
  product(purchaseKey: string, platform: 'ios' | 'android'): StoreProduct | undefined;
}

declare global {
  interface Window {
    purchaseStore?: PurchaseStore;
  }
}

export const purchaseStore = (): PurchaseStore | undefined => window.purchaseStore;
