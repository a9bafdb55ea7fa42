import type { Way } from './paymentNotes.ts';

interface Kind {
  /** How the service's list names it. */
  listed?: string;
  /** It takes money without asking the player again. */
  charges?: true;
  /** It waits for somebody after its order has been taken. */
  goesOn?: true;
}

export const WAYS: Record<Way, Kind> = {
  refill: { listed: 'PPAP_', charges: true },
  month: { listed: 'PPNP_', charges: true },
  item: { listed: 'PP', charges: true },
  bill: { listed: 'MB_', charges: true, goesOn: true },
  /** The page to pay at comes later, through the player's channel. */
  pack: { listed: 'PP_', goesOn: true },
  /** From which later payments follow. The page where the player agrees comes with the answer. */
  agreement: {},
  /** The phone's own, which lies over the game and asks there. */
  store: {},
};
