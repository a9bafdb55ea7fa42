import { createHash, createPublicKey, randomInt, verify } from 'node:crypto';
import { clientCredential } from '../../tools/clientCredential.ts';
import { type Call, device, Refusal, Service } from '../ground/router.ts';
import { stateOf } from '../ground/world.ts';
import { translated } from '../items/names.ts';
import type { Session } from '../people/sessions.ts';

/** How far back a device's numbers are good: as many requests as a player's tabs send in some minutes. */
const WINDOW = 2000;

/** The numbers that the answers to one device carry, and the requests that have come with each. */
interface Numbers {
  first: number;
  last: number;
  seen: Map<number, Set<string>>;
  /** Each is good for one request alone that acts. */
  once: boolean;
}

function newNumbers(once = false): Numbers {
  // A number from before a reset means nothing afterwards.
  const first = randomInt(1e9);
  return { first, last: first, seen: new Map(), once };
}

const numbersOf = stateOf((_: Session) => newNumbers());

/** Knows none of a device's numbers any more, as after a restart. */
export const renumber = (session: Session, once: boolean): unknown =>
  Object.assign(numbersOf(session), newNumbers(once));

/**
 * The game's own server. Each answer carries a number. A request brings the last one that the device knows, and a
 * signature of the next: so only our client can ask, and a request that comes twice acts once.
 */
class GameService extends Service {
  private readonly key = createPublicKey(clientCredential());

  override admit(call: Call): void {
    const session = device(call);
    const numbers = numbersOf(session);
    call.response.setHeader('seq', ++numbers.last);
    const { useq, seq } = call.request.headers;
    // A client that has just started knows none.
    if (useq === undefined) return;
    const number = Number(useq);
    if (!this.signed(number, String(seq))) {
      throw new Refusal(403, 'This request has not been signed by the game.', { name: 'AccessDenied' });
    }
    if (!fresh(numbers, number, call)) throw new Refusal(409, 'Please ask again.', { name: 'Sequence' });
  }

  override answer(call: Call, method: string, path: string): unknown {
    return translated(super.answer(call, method, path), call.query.get('lang') ?? 'en');
  }

  override explain({ status, message, more }: Refusal): object {
    return { status, name: 'Error', message, ...more };
  }

  private signed(number: number, signature: string): boolean {
    return verify('sha1', Buffer.from(String(number + 1)), this.key, Buffer.from(signature, 'base64'));
  }
}

export const game = new GameService('/fynapi');

/** Notes a request under its number, unless it has come before or the number is none of this device's. */
function fresh({ first, last, seen, once }: Numbers, number: number, { request, body }: Call): boolean {
  if (!(number > Math.max(first, last - WINDOW) && number < last)) return false;
  const isAct = request.method !== 'GET';
  const content = createHash('sha1')
    .update(JSON.stringify(once && isAct ? 'act' : [request.method, request.url, body]))
    .digest('hex');
  const known = seen.get(number) ?? new Set();
  if (known.has(content)) return false;
  seen.set(number, known.add(content));
  for (const old of seen.keys()) if (old <= last - WINDOW) seen.delete(old);
  return true;
}
