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
  /** Its sequence number. */
  sequence: number;
  /**
   * True if the request may have changed data. A read-only request only describes the state at the time it was sent, or
   * later.
   */
  mayChangeData: boolean;
  /** The player who was signed in when the request was sent. */
  player?: string;
}
let handledRequest: TrackedRequest | undefined;
/**
 * Push messages answer no request. They describe the current state, so they count as newer than every pending request.
 */
const currentRequest = (): TrackedRequest =>
  handledRequest ?? { sequence: ++lastSequence, mayChangeData: true };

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
export type ResponseRunner = (handler: () => void) => void;

/** Registers a request that is being sent, and returns the function that must run its response handlers. */
export function trackRequest(mayChangeData: boolean): ResponseRunner {
  const request = { sequence: ++lastSequence, mayChangeData, player: currentPlayerId() };
  let isPendingChange = mayChangeData;
  if (isPendingChange) {
    pendingChanges++;
    clearTimeout(timer);
  }
  return (handler) => {
    const before = handledRequest;
    handledRequest = request;
    try {
      handler();
    } finally {
      handledRequest = before;
      if (isPendingChange) {
        isPendingChange = false;
        pendingChanges--;
        runWorkSoon();
      }
    }
  };
}

/** Runs the work as soon as no request that may change data is pending. */
function whenIdle(work: () => void): void {
  waiting.push(work);
  runWorkSoon();
}

function runWorkSoon(): void {
  clearTimeout(timer);
  if (pendingChanges || !waiting.length) return;
  timer = setTimeout(() => {
    for (const work of waiting.splice(0)) work();
  }, PAUSE);
}

/** What is known about one resource. */
interface ResourceState {
  /** Requests with a lower sequence number are outdated. */
  validFrom: number;
  /** The newest request whose response has mentioned the resource. */
  newestRequest: number;
}

/** Tracks, for one cache, which responses may still update which resource. */
export class UpdateOrder {
  private readonly last = new Map<string, ResourceState>();
  private readonly resourcesToRefetch = new Set<string>();
  private readonly refetch: (resource: string) => void;

  constructor(refetch: (resource: string) => void) {
    this.refetch = refetch;
  }

  /** Records a response that contained the complete resource. */
  recordComplete(resource: string): void {
    const { sequence, mayChangeData } = currentRequest();
    const before = this.last.get(resource) ?? { validFrom: 0, newestRequest: 0 };
    const validFrom = mayChangeData ? ++lastSequence : sequence;
    this.last.set(resource, {
      validFrom: Math.max(before.validFrom, validFrom),
      newestRequest: Math.max(before.newestRequest, sequence),
    });
  }

  /**
   * Records an update of a resource, or of one part of it, and returns whether to apply it. If two requests were
   * pending at the same time, the server may have processed them in either order. If their responses differ, the
   * resource is fetched again.
   */
  acceptsUpdate(resource: string, differs: () => boolean, part = ''): boolean {
    if (!isForCurrentPlayer()) return false;
    const { sequence, mayChangeData } = currentRequest();
    const states = [resource, resource + part].flatMap((key) => this.last.get(key) ?? []);
    const isInOrder = states.every(
      ({ validFrom, newestRequest }) => validFrom <= sequence || newestRequest === sequence,
    );
    if (!isInOrder && differs()) this.refetchWhenIdle(resource);
    this.recordComplete(resource + part);
    return isInOrder || (mayChangeData && states.every(({ newestRequest }) => newestRequest <= sequence));
  }

  private refetchWhenIdle(resource: string): void {
    if (!this.resourcesToRefetch.size) {
      whenIdle(() => {
        const resources = [...this.resourcesToRefetch];
        this.resourcesToRefetch.clear();
        for (const one of resources) this.refetch(one);
      });
    }
    this.resourcesToRefetch.add(resource);
  }
}
