import { isRecord } from '../../vod/merge.ts';
import { User } from '../../vod/user/user.ts';
import type { DerbyMessage } from '../api/derbyRecords.ts';
import { GSock, type SocketError } from '../api/gsock.ts';
import { host } from '../host.ts';
import { readMessage } from './messages.ts';
import type { Play } from './round.ts';

/** Number of reconnection attempts before the player is asked. */
const ATTEMPTS = 5;
/** Seconds to wait for the response to a card. */
const ANSWER = 3;

export interface ConnectionCallbacks {
  message: (message: unknown) => void;
  refused: (error: SocketError) => void;
  /** Called when the connection is established or lost. */
  online: (online: boolean) => void;
  givenUp: () => void;
}

/** Connects the player to the server of a derby, through the game's own host. */
export function connectTo(derbyId: string, port: number, callbacks: ConnectionCallbacks): GSock {
  const { isNative, host: server } = host.nativeShell;
  return new GSock({
    host: isNative ? new URL(server).origin : location.origin,
    options: { path: `/derby/${Number(port)}/socket.io`, reconnectionAttempts: ATTEMPTS },
    auth: () => ({ clientType: 'client', apiKey: User.instance.user?.apiKey, derbyId }),
    authenticated: () => callbacks.online(true),
    end: () => callbacks.online(false),
    msg: (_, message) => callbacks.message(message),
    error: (_, error) => callbacks.refused(error),
    reconnectFailed: () => callbacks.givenUp(),
  });
}

/** Sends a card to the derby server. `callback` receives the result, or nothing if there is no valid response. */
export function playCard(
  socket: GSock,
  derbyId: string,
  { cardId, target }: Play,
  callback: (result?: DerbyMessage) => void,
): void {
  const body = { clientType: 'client', derbyId, cardId, targets: [target], eventType: 'action' };
  socket.func(body, ANSWER, (answer) => {
    const { data, ...rest } = isRecord(answer) ? answer : {};
    // The response need not repeat the card and its target.
    const whole = isRecord(data) && { cardId, ...(target && { targetId: target }), ...data };
    callback(readMessage({ ...rest, data: whole }));
  });
}
