/**
 * Race conditions between answers. Their order means nothing: a later one may overtake an earlier one. So each request is
 * numbered when it leaves, and what an answer says of a thing counts only while no answer to a later request has spoken of
 * the same. The client says who leaves and who speaks; a cache asks its `Words` what counts.
 */

import { playerHere } from './owner.ts';

/** Counts whatever leaves or is said. */
let moment = 0;

/** A request whose answer is being heard. */
interface Speaker {
  left: number;
  /** It may have changed something. What only reads tells how things were when it left, or later. */
  acts: boolean;
  /** In whose name it left. */
  player?: string;
}
let speaker: Speaker | undefined;
/** Who speaks unasked speaks of now: later than whatever is still under way. */
const whoSpeaks = (): Speaker => speaker ?? { left: ++moment, acts: true };

/**
 * Whether the answer that is being heard is for who plays here now, and not for the player before. For whoever takes up
 * what others have asked: who has asked themselves wraps the callback in `forThisPlayer`.
 */
export const isAnswerForPlayer = (): boolean => !speaker?.player || speaker.player === playerHere();

/** How many requests are under way that act on the services. */
let acting = 0;
/** In milliseconds: in a row of deeds, each begins so soon after the answer to the one before. */
const PAUSE = 100;
const waiting: (() => void)[] = [];
let timer: ReturnType<typeof setTimeout> | undefined;

/** Runs whatever hears the answer to a request. */
export type Hear = (listen: () => void) => void;

/** Numbers a request that leaves. */
export function depart(acts: boolean): Hear {
  const mine = { left: ++moment, acts, player: playerHere() };
  let isOpen = acts;
  if (isOpen) {
    acting++;
    clearTimeout(timer);
  }
  return (listen) => {
    const before = speaker;
    speaker = mine;
    try {
      listen();
    } finally {
      speaker = before;
      if (isOpen) {
        isOpen = false;
        acting--;
        workSoon();
      }
    }
  };
}

/** Does something once nothing that acts is under way any more. */
function whenQuiet(work: () => void): void {
  waiting.push(work);
  workSoon();
}

function workSoon(): void {
  clearTimeout(timer);
  if (acting || !waiting.length) return;
  timer = setTimeout(() => {
    for (const work of waiting.splice(0)) work();
  }, PAUSE);
}

/** Until when a word on something holds, and when the latest request has left whose answer has spoken of it. */
interface Word {
  holds: number;
  left: number;
}

/** What a cache has heard of its things. */
export class Words {
  private readonly last = new Map<string, Word>();
  private readonly doubtful = new Set<string>();
  private readonly readAnew: (thing: string) => void;

  constructor(readAnew: (thing: string) => void) {
    this.readAnew = readAnew;
  }

  /** Takes note of an answer that has told the whole of a thing. */
  note(thing: string): void {
    const { left, acts } = whoSpeaks();
    const before = this.last.get(thing) ?? { holds: 0, left: 0 };
    const holds = acts ? ++moment : left;
    this.last.set(thing, { holds: Math.max(before.holds, holds), left: Math.max(before.left, left) });
  }

  /**
   * Takes note of a word on a thing, or on a part of it, and tells whether it counts. Of two requests that were under way
   * at once, nobody knows which one the service has heard first: where their words differ, the thing is read anew.
   */
  counts(thing: string, differs: () => boolean, part = ''): boolean {
    if (!isAnswerForPlayer()) return false;
    const { left, acts } = whoSpeaks();
    const before = [thing, thing + part].flatMap((known) => this.last.get(known) ?? []);
    const isSure = before.every((word) => word.holds <= left || word.left === left);
    if (!isSure && differs()) this.doubt(thing);
    this.note(thing + part);
    return isSure || (acts && before.every((word) => word.left <= left));
  }

  private doubt(thing: string): void {
    if (!this.doubtful.size) {
      whenQuiet(() => {
        const things = [...this.doubtful];
        this.doubtful.clear();
        for (const doubtful of things) this.readAnew(doubtful);
      });
    }
    this.doubtful.add(thing);
  }
}
