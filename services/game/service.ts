import { createHash, createPublicKey, randomInt, verify } from 'node:crypto';
import { clientCredential } from '../../tools/clientCredential.ts';
import { translated } from '../items/names.ts';
import type { Session } from '../people/sessions.ts';
import { type Call, currentSession, HttpError, Service } from '../server/router.ts';
import { stateOf } from '../server/world.ts';

/**
 * How many of a device's latest sequence numbers are valid: enough for all requests that a player's tabs send in some
 * minutes.
 */
const WINDOW = 2000;

/** The sequence numbers sent to one device, and the hashes of the requests that came with each number. */
interface Numbers {
  first: number;
  last: number;
  seen: Map<number, Set<string>>;
  /** If true, each number is valid for only one request that changes data. */
  once: boolean;
}

function newNumbers(once = false): Numbers {
  // Numbers from before a reset must be invalid afterwards.
  const first = randomInt(1e9);
  return { first, last: first, seen: new Map(), once };
}

const numbersOf = stateOf((_: Session) => newNumbers());

/** Invalidates all sequence numbers of a device, as after a restart. */
export const renumber = (session: Session, once: boolean): unknown =>
  Object.assign(numbersOf(session), newNumbers(once));

/**
 * The game's own server. Each response has a sequence number. A request contains a number that the device has received
 * lately, and a signature of the next one. So only the game's client can send requests, and a request that arrives
 * twice is processed once.
 */
class GameService extends Service {
  private readonly key = createPublicKey(clientCredential());

  override checkRequest(call: Call): void {
    const session = currentSession(call);
    const numbers = numbersOf(session);
    call.response.setHeader('seq', ++numbers.last);
    const { useq, seq } = call.request.headers;
    // A client that has just started has no number yet.
    if (useq === undefined) return;
    const number = Number(useq);
    if (!this.signed(number, String(seq))) {
      const text =
        'The signature is invalid. The build and the local services must use the same CLIENT_CREDENTIAL.';
      throw new HttpError(403, text, { name: 'AccessDenied' });
    }
    if (!acceptOnce(numbers, number, call))
      throw new HttpError(409, 'Please ask again.', { name: 'Sequence' });
  }

  override answer(call: Call, method: string, path: string): unknown {
    return translated(super.answer(call, method, path), call.query.get('lang') ?? 'en');
  }

  override errorBody({ status, message, more }: HttpError): object {
    return { status, name: 'Error', message, ...more };
  }

  private signed(number: number, signature: string): boolean {
    return verify('sha1', Buffer.from(String(number + 1)), this.key, Buffer.from(signature, 'base64'));
  }
}

export const game = new GameService('/fynapi');

/**
 * Stores a request under its sequence number. Returns false if it is a duplicate, or if the number is not valid for
 * this device.
 */
function acceptOnce({ first, last, seen, once }: Numbers, number: number, { request, body }: Call): boolean {
  if (!(number > Math.max(first, last - WINDOW) && number < last)) return false;
  const isChange = request.method !== 'GET';
  const content = createHash('sha1')
    .update(JSON.stringify(once && isChange ? 'change' : [request.method, request.url, body]))
    .digest('hex');
  const known = seen.get(number) ?? new Set();
  if (known.has(content)) return false;
  seen.set(number, known.add(content));
  for (const old of seen.keys()) if (old <= last - WINDOW) seen.delete(old);
  return true;
}
