import { theUser } from '../../vod/users.ts';

/** In milliseconds: the tab that has ordered takes the page up as soon as it can, if it is still there. */
const ANSWER = 1500;

interface Page {
  id: string;
  userId: string;
  /** Nothing where a tab says that it has taken the page up. */
  address?: string;
}

let ordered = false;
let tabs: BroadcastChannel | undefined;
/** Pages that this tab has heard of for another one. */
const waiting = new Map<string, ReturnType<typeof setTimeout>>();

/**
 * The page to pay at comes through the player's messages, and any of their tabs may hear it. It belongs to the one in
 * which they have ordered.
 */
export function followPaymentPages(open: (address: string) => void): void {
  tabs?.close();
  tabs = new BroadcastChannel('fyn.payment');
  tabs.onmessage = ({ data }: MessageEvent<Page>) => {
    const { id, userId, address } = data;
    if (!address) {
      clearTimeout(waiting.get(id));
      waiting.delete(id);
    } else if (ordered && userId === theUser.userId) {
      ordered = false;
      tabs?.postMessage({ id, userId });
      open(address);
    }
  };
}

/** The player orders here. */
export function expectPaymentPage(): void {
  ordered = true;
}

/** Opens the page here, unless another tab of the player is waiting for it. */
export function takePaymentPage(address: string, open: (address: string) => void): void {
  if (ordered || !tabs) {
    ordered = false;
    return open(address);
  }
  const id = crypto.randomUUID();
  const alone = (): void => {
    waiting.delete(id);
    open(address);
  };
  waiting.set(id, setTimeout(alone, ANSWER));
  tabs.postMessage({ id, userId: theUser.userId, address } satisfies Page);
}
