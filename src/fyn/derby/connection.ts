import { User } from '../../vod/user/user.ts';
import { GSock, type SocketError } from '../api/gsock.ts';
import { host } from '../host.ts';

/** How often a lost connection is tried again, before the player is asked. */
const ATTEMPTS = 5;

export interface Heard {
  message: (message: unknown) => void;
  refused: (error: SocketError) => void;
  /** Whether the server is there. */
  online: (online: boolean) => void;
  givenUp: () => void;
}

/** Connects the player to the server of a derby, through the game's own host. */
export function connectTo(derbyId: string, port: number, heard: Heard): GSock {
  const { isNative, host: server } = host.nativeShell;
  return new GSock({
    host: isNative ? new URL(server).origin : location.origin,
    options: { path: `/derby/${Number(port)}/socket.io`, reconnectionAttempts: ATTEMPTS },
    auth: () => ({ clientType: 'client', apiKey: User.instance.user?.apiKey, derbyId }),
    authenticated: () => heard.online(true),
    end: () => heard.online(false),
    msg: (_, message) => heard.message(message),
    error: (_, error) => heard.refused(error),
    reconnectFailed: () => heard.givenUp(),
  });
}
