import { string } from '../../../core/strings.ts';
import { type Listing, theListings } from '../../models/auctions.ts';
import { fyn_endsIn } from './countdown.ts';

/** Shows the remaining time of an auction, and requests its result when it ends. */
export function runAuctionClock(place: HTMLElement, { id, endingAt }: Listing): void {
  const clock = fyn_endsIn.on(place, { endsIn: endingAt, short: true, over: string('labelClosed') });
  clock.done.addListener(() => theListings.readFinalResult(id));
}
