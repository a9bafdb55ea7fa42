import type { PaymentMethod } from './pendingPayments.ts';

interface Kind {
  /** Prefix of its items in the service's transaction list. */
  listed?: string;
  /** Charges the player without asking for confirmation. */
  charges?: true;
  /** Stays pending after the order was accepted, for example until the player enters a PIN. */
  goesOn?: true;
}

export const PAYMENT_METHODS: Record<PaymentMethod, Kind> = {
  refill: { listed: 'PPAP_', charges: true },
  month: { listed: 'PPNP_', charges: true },
  item: { listed: 'PP', charges: true },
  bill: { listed: 'MB_', charges: true, goesOn: true },
  /** The payment page arrives later, through the player's push channel. */
  pack: { listed: 'PP_', goesOn: true },
  /** Permits later payments. The page where the player agrees comes with the response. */
  agreement: {},
  /** The phone's own store, which opens on top of the game and asks for confirmation there. */
  store: {},
};
