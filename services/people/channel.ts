import type { ServerResponse } from 'node:http';
import type { TubeMessage } from '../../src/vod/records.ts';
import { HttpError } from '../server/router.ts';

/** Milliseconds that a request is held open while there are no messages. */
const POLL_TIMEOUT = 25_000;
/**
 * Milliseconds. A client that has received a response sends its next request within this time. After a broken response,
 * it waits longer.
 */
const QUICK_REQUEST = 900;
/** Number of messages that are kept for a device. */
const MAX_WAITING = 5000;

/** A message to be delivered. Its timestamp is unique among this player's messages. */
export interface QueuedMessage {
  message: TubeMessage;
  time: number;
}

interface Delivery extends QueuedMessage {
  /** True once a response with this message was sent completely. The client may still not have received it. */
  sent: boolean;
}

interface Poll {
  answer(deliveries: Delivery[]): void;
  refuse(reason: HttpError): void;
}

/** The queue of messages for one device, and its pending request (long polling). */
export class Channel {
  private waiting: Delivery[] = [];
  private poll: Poll | undefined;
  private answered = 0;

  get open(): boolean {
    return this.poll !== undefined;
  }

  /** Returns the messages that no response has delivered yet. */
  get unsent(): QueuedMessage[] {
    return this.waiting.filter(({ sent }) => !sent).map(({ message, time }) => ({ message, time }));
  }

  /** Delivers a message immediately if a request is pending, otherwise with the next one. */
  send(letter: QueuedMessage): void {
    this.waiting.push({ ...letter, sent: false });
    if (this.waiting.length > MAX_WAITING) this.waiting.shift();
    // Waits for the end of the tick, so that messages sent together arrive in one response.
    setImmediate(() => this.flush());
  }

  /** Responds as soon as there are messages. `mark` is the timestamp of the last message that the client has stored. */
  listen(mark: number, response: ServerResponse): Promise<TubeMessage[]> {
    this.removeStored(mark);
    this.poll?.refuse(new HttpError(410, 'Another page receives the messages now.'));
    return new Promise((done, fail) => {
      const timer = setTimeout(() => poll.answer([]), POLL_TIMEOUT);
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

  /**
   * Ends the pending request, if any. The client may have missed the last response, so its messages are sent again even
   * if the next request follows immediately.
   */
  close(): void {
    this.poll?.answer([]);
    this.answered = 0;
  }

  private flush(): void {
    const unsent = this.waiting.filter(({ sent }) => !sent);
    if (unsent.length) this.poll?.answer(unsent);
  }

  /**
   * Removes messages that the client has stored. The others are sent again, unless the client's quick request proves
   * that it has just received them.
   */
  private removeStored(mark: number): void {
    this.waiting = this.waiting.filter(({ sent, time }) => !sent || time > mark);
    if (Date.now() - this.answered < QUICK_REQUEST) return;
    for (const delivery of this.waiting) delivery.sent = false;
  }
}
