import type { ServerResponse } from 'node:http';
import type { TubeMessage } from '../../src/vod/records.ts';
import { Refusal } from '../ground/router.ts';

/** How long a request is held open while there is nothing to tell. */
const HOLD = 25_000;
/** Whoever has heard an answer asks again at once; after one that broke off, a client waits longer than this. */
const AT_ONCE = 900;
const KEPT = 5000;

/** A message on its way, and the time that tells it from all others of this player. */
export interface Letter {
  message: TubeMessage;
  time: number;
}

interface Delivery extends Letter {
  /** An answer has carried it whole, as far as can be seen from here. */
  sent: boolean;
}

interface Poll {
  answer(deliveries: Delivery[]): void;
  refuse(reason: Refusal): void;
}

/** The messages on their way to one device, and the request that waits for them. */
export class Channel {
  private waiting: Delivery[] = [];
  private poll: Poll | undefined;
  private answered = 0;

  get open(): boolean {
    return this.poll !== undefined;
  }

  /** What no answer has carried yet. */
  get unsent(): Letter[] {
    return this.waiting.filter(({ sent }) => !sent).map(({ message, time }) => ({ message, time }));
  }

  /** The letter leaves at once when the device is listening, else with its next request. */
  send(letter: Letter): void {
    this.waiting.push({ ...letter, sent: false });
    if (this.waiting.length > KEPT) this.waiting.shift();
    // What is sent in one go arrives in one go.
    setImmediate(() => this.flush());
  }

  /** Waits for messages. The mark is the time of the last one that the client knows. */
  listen(mark: number, response: ServerResponse): Promise<TubeMessage[]> {
    this.settle(mark);
    this.poll?.refuse(new Refusal(410, 'Another page listens now.'));
    return new Promise((done, fail) => {
      const timer = setTimeout(() => poll.answer([]), HOLD);
      const end = (): void => {
        clearTimeout(timer);
        if (this.poll === poll) this.poll = undefined;
      };
      const poll: Poll = {
        answer: (deliveries) => {
          end();
          response.on('finish', () => {
            this.answered = Date.now();
            for (const delivery of deliveries) delivery.sent = true;
          });
          done(deliveries.map(({ message }) => message));
        },
        refuse: (reason) => {
          end();
          fail(reason);
        },
      };
      response.on('close', end);
      this.poll = poll;
      this.flush();
    });
  }

  /** Ends the request that waits, if any. Whoever leaves may not have heard the last answer, however soon they are back. */
  close(): void {
    this.poll?.answer([]);
    this.answered = 0;
  }

  private flush(): void {
    const unsent = this.waiting.filter(({ sent }) => !sent);
    if (unsent.length) this.poll?.answer(unsent);
  }

  /** Forgets what the client has kept. The rest comes again, but not to whoever has just heard it. */
  private settle(mark: number): void {
    this.waiting = this.waiting.filter(({ sent, time }) => !sent || time > mark);
    if (Date.now() - this.answered < AT_ONCE) return;
    for (const delivery of this.waiting) delivery.sent = false;
  }
}
