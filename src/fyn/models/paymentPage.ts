import { hearTabs, tellTabs } from '../../vod/browserTabs.ts';

declare module '../../vod/browserTabs.ts' {
  interface TabNews {
    payment: Page;
  }
}

/** In milliseconds: the tab that has ordered takes the page up as soon as it can, if it is still there. */
const ANSWER = 1500;

interface Page {
  address: string;
  /** A tab has taken it up. */
  taken: boolean;
}

let ordered = false;
/** Pages that a tab has taken up, this one or another. */
const taken = new Set<string>();

/**
 * The page to pay at comes through the player's messages, which all of their tabs hear, one a little before another. It
 * belongs to the one in which they have ordered.
 */
export function followPaymentPages(open: (address: string) => void): void {
  hearTabs('payment', (page) => {
    if (page.taken) {
      taken.add(page.address);
      // The player has one payment under way at a time, and may have tried here, too.
      ordered = false;
    } else if (ordered) take(page.address, open);
  });
}

/** The player orders here. */
export function expectPaymentPage(): void {
  ordered = true;
}

/** Opens the page here, unless another tab of the player is waiting for it. */
export function takePaymentPage(address: string, open: (address: string) => void): void {
  if (ordered) return take(address, open);
  tell(address, false);
  // Where the tab that has ordered is gone, the page opens before the player's eyes.
  setTimeout(() => document.hidden || take(address, open), ANSWER);
}

function take(address: string, open: (address: string) => void): void {
  if (taken.has(address)) return;
  ordered = false;
  taken.add(address);
  tell(address, true);
  open(address);
}

const tell = (address: string, isTaken: boolean): void => tellTabs('payment', { address, taken: isTaken });
