import type { PaymentMethod } from './pendingPayments.ts';

interface MethodProperties {
  /** Prefix of its items in the service's transaction list. */
  listPrefix?: string;
  /** Charges the player without asking for confirmation. */
  chargesAtOnce?: true;
  /** Stays pending after the order was accepted, for example until the player enters a PIN. */
  staysPending?: true;
}

export const PAYMENT_METHODS: Record<PaymentMethod, MethodProperties> = {
  refill: { listPrefix: 'PPAP_', chargesAtOnce: true },
  month: { listPrefix: 'PPNP_', chargesAtOnce: true },
  item: { listPrefix: 'PP', chargesAtOnce: true },
  bill: { listPrefix: 'MB_', chargesAtOnce: true, staysPending: true },
  /** The payment page arrives later, through the player's push channel. */
  pack: { listPrefix: 'PP_', staysPending: true },
  /** Permits later payments. The page where the player agrees comes with the response. */
  agreement: {},
  /** The phone's own store, which opens on top of the game and asks for confirmation there. */
  store: {},
};
