/**
 * Resolves race conditions between responses. Responses can arrive out of order, so every request gets a sequence
 * number when it is sent. A response may update a resource only if no response to a later request has already done so.
 * The HTTP client reports requests and responses here; caches ask whether an update is still valid.
 */

import { currentPlayerId } from './deviceOwner.ts';

/** Logical clock: increases with every request sent and every change reported. */
let lastSequence = 0;

/** The request whose response is being handled right now. */
interface TrackedRequest {
  left: number;
  /**
   * True if the request may have changed data. A read-only request only describes the state at the time it was sent, or
   * later.
   */
  acts: boolean;
  /** The player who was signed in when the request was sent. */
  player?: string;
}
let handledRequest: TrackedRequest | undefined;
/**
 * Push messages answer no request. They describe the current state, so they count as newer than every pending request.
 */
const currentRequest = (): TrackedRequest => handledRequest ?? { left: ++lastSequence, acts: true };

/**
 * False if the response belongs to a player who has signed out since. Needed by code that processes responses to other
 * callers' requests; a caller protects its own callback with `forThisPlayer`.
 */
export const isForCurrentPlayer = (): boolean =>
  !handledRequest?.player || handledRequest.player === currentPlayerId();

/** Number of pending requests that may change data. */
let pendingChanges = 0;
/** Milliseconds. In a series of changes, each request starts within this time after the previous response. */
const PAUSE = 100;
const waiting: (() => void)[] = [];
let timer: ReturnType<typeof setTimeout> | undefined;

/** Runs a listener as the handler of one particular response. */
export type ResponseRunner = (listen: () => void) => void;

/** Registers a request that is being sent, and returns the function that must run its response handlers. */
export function trackRequest(acts: boolean): ResponseRunner {
  const mine = { left: ++lastSequence, acts, player: currentPlayerId() };
  let isOpen = acts;
  if (isOpen) {
    pendingChanges++;
    clearTimeout(timer);
  }
  return (listen) => {
    const before = handledRequest;
    handledRequest = mine;
    try {
      listen();
    } finally {
      handledRequest = before;
      if (isOpen) {
        isOpen = false;
        pendingChanges--;
        workSoon();
      }
    }
  };
}

/** Runs the work as soon as no request that may change data is pending. */
function whenIdle(work: () => void): void {
  waiting.push(work);
  workSoon();
}

function workSoon(): void {
  clearTimeout(timer);
  if (pendingChanges || !waiting.length) return;
  timer = setTimeout(() => {
    for (const work of waiting.splice(0)) work();
  }, PAUSE);
}

/**
 * What is known about one resource: requests sent before `holds` are outdated; `left` is the newest request that
 * mentioned it.
 */
interface ResourceState {
  holds: number;
  left: number;
}

/** Tracks, for one cache, which responses may still update which resource. */
export class UpdateOrder {
  private readonly last = new Map<string, ResourceState>();
  private readonly resourcesToRefetch = new Set<string>();
  private readonly refetch: (thing: string) => void;

  constructor(readAnew: (thing: string) => void) {
    this.refetch = readAnew;
  }

  /** Records a response that contained the complete resource. */
  recordComplete(thing: string): void {
    const { left, acts } = currentRequest();
    const before = this.last.get(thing) ?? { holds: 0, left: 0 };
    const holds = acts ? ++lastSequence : left;
    this.last.set(thing, { holds: Math.max(before.holds, holds), left: Math.max(before.left, left) });
  }

  /**
   * Records an update of a resource, or of one part of it, and returns whether to apply it. If two requests were
   * pending at the same time, the server may have processed them in either order. If their responses differ, the
   * resource is fetched again.
   */
  acceptsUpdate(thing: string, differs: () => boolean, part = ''): boolean {
    if (!isForCurrentPlayer()) return false;
    const { left, acts } = currentRequest();
    const before = [thing, thing + part].flatMap((known) => this.last.get(known) ?? []);
    const isSure = before.every((word) => word.holds <= left || word.left === left);
    if (!isSure && differs()) this.refetchWhenIdle(thing);
    this.recordComplete(thing + part);
    return isSure || (acts && before.every((word) => word.left <= left));
  }

  private refetchWhenIdle(thing: string): void {
    if (!this.resourcesToRefetch.size) {
      whenIdle(() => {
        const things = [...this.resourcesToRefetch];
        this.resourcesToRefetch.clear();
        for (const doubtful of things) this.refetch(doubtful);
      });
    }
    this.resourcesToRefetch.add(thing);
  }
}
