import { io, type ManagerOptions, type Socket, type SocketOptions } from 'socket.io-client';
import { isRecord } from '../../vod/merge.ts';

/** An error from the server, or the reason why a message could not be sent. */
export interface SocketError {
  status?: number;
  name?: string;
  stringKey?: string;
  message?: string;
  msg?: string;
}

type Handler<T extends unknown[] = []> = (socket: GSock, ...args: T) => void;

export interface SocketHandlers {
  /** Returns the player's credentials. Called for each new connection; they are never logged. */
  auth?: () => object;
  authenticated?: Handler;
  /** The connection is lost or closed. */
  end?: Handler;
  msg?: Handler<[message: unknown]>;
  error?: Handler<[error: SocketError]>;
  /** The connection is back after a loss. */
  reconnect?: Handler;
  reconnecting?: Handler<[count: number]>;
  reconnectFailed?: Handler;
  connectError?: Handler<[error: Error]>;
}

export interface GSockOptions extends SocketHandlers {
  host?: string;
  /** Options of the socket client, such as the path and the number of reconnection attempts. */
  options?: Partial<ManagerOptions & SocketOptions>;
}

type Callback = (answer: unknown) => void;

interface Pending {
  callback: Callback;
  /** Timestamp in milliseconds; 0 means no timeout. */
  deadline: number;
}

const LOCAL = 'http://localhost:10001';
const SWEEP = 1000;
/**
 * Tries WebSocket first. A connection that starts with polling is upgraded later, and with a latency of seconds, the
 * server aborts the upgrade.
 */
const WEBSOCKET_FIRST = { transports: ['websocket', 'polling'], tryAllTransports: true };

/**
 * A live connection to a game server, with numbered calls. A response that arrives after its call has timed out is
 * passed on as a message, because the server has performed the action.
 */
export class GSock {
  readonly options: GSockOptions;
  private socket: Socket | undefined;
  private authorized = false;
  private fid = 0;
  private readonly calls = new Map<number, Pending>();
  private sweep: ReturnType<typeof setTimeout> | undefined;

  constructor(options: GSockOptions = {}) {
    this.options = options;
    const { host = LOCAL, auth } = options;
    const socket = io(host, { forceNew: true, ...WEBSOCKET_FIRST, ...options.options });
    this.socket = socket;
    socket.on('connect', () => {
      this.authorized = false;
      if (auth) socket.emit('auth', auth());
    });
    socket.on('connect_error', (error) => {
      // Some networks do not refuse WebSocket connections, but let them time out.
      if (error.message === 'timeout') socket.io.opts.transports = ['polling'];
      options.connectError?.(this, error);
    });
    socket.on('disconnect', () => this.onDisconnect());
    socket.on('authenticated', () => {
      this.authorized = true;
      options.authenticated?.(this);
    });
    socket.on('err', (error: SocketError) => this.onError(error));
    socket.on('msg', (message: unknown) => options.msg?.(this, message));
    socket.on('func', (answer: unknown) => this.onFunc(answer));
    socket.io.on('reconnect', () => options.reconnect?.(this));
    socket.io.on('reconnect_attempt', (count) => options.reconnecting?.(this, count));
    socket.io.on('reconnect_failed', () => options.reconnectFailed?.(this));
  }

  online(): boolean {
    return Boolean(this.socket?.connected);
  }

  /** Sends a message as an event of the given name. */
  emit(command: string, message: unknown): void {
    if (!this.socket?.connected) this.onError({ status: 502, msg: 'Not connected' });
    else if (this.authorized) this.socket.emit(command, message);
    // The connection is fine, so it stays open.
    else this.options.error?.(this, { status: 401, msg: 'Not authorized' });
  }

  send(message: unknown): void {
    this.emit('api', message);
  }

  /**
   * Calls a function of the server. After `seconds`, or when the connection is lost, the callback gets an object with
   * an error status instead of the response. Without a connection, the call is not sent, not even later.
   */
  func(body: object, seconds: number, callback: Callback): void {
    const id = ++this.fid;
    this.calls.set(id, { callback, deadline: seconds && Date.now() + seconds * 1000 });
    if (this.socket?.connected) this.socket.emit('func', { id, body });
    if (seconds && !this.sweep) this.sweep = setTimeout(() => this.cleanup(), SWEEP);
  }

  admin(command: object, callback: Callback): void {
    this.func({ ...command, admin: 1 }, 0, callback);
  }

  admin_stat(callback: Callback): void {
    this.admin({ command: 'stat' }, callback);
  }

  admin_kick(id: string, callback: Callback): void {
    this.admin({ command: 'kick', id }, callback);
  }

  admin_disconnect(id: string, callback: Callback): void {
    this.admin({ command: 'disconnect', id }, callback);
  }

  admin_msg(id: string, msg: unknown, callback: Callback): void {
    this.admin({ command: 'msg', id, msg }, callback);
  }

  disconnect(): void {
    this.socket?.disconnect();
    this.socket = undefined;
  }

  private onError(error: SocketError): void {
    // A refused client would be refused again at each reconnection.
    if (error.status === 401) this.disconnect();
    this.options.error?.(this, error);
  }

  private onFunc(answer: unknown): void {
    if (!isRecord(answer)) return;
    const call = this.calls.get(Number(answer.id));
    this.calls.delete(Number(answer.id));
    if (call) call.callback(answer.body);
    else this.options.msg?.(this, answer.body);
  }

  private onDisconnect(): void {
    this.authorized = false;
    this.options.end?.(this);
    clearTimeout(this.sweep);
    this.sweep = undefined;
    const lost = [...this.calls.values()];
    this.calls.clear();
    for (const { callback } of lost) callback({ status: 502, msg: 'Disconnected' });
  }

  private cleanup(): void {
    const late = [...this.calls].filter(([, { deadline }]) => deadline && deadline < Date.now());
    for (const [id, { callback }] of late) {
      this.calls.delete(id);
      callback({ status: 504, msg: 'Timeout' });
    }
    this.sweep = this.calls.size ? setTimeout(() => this.cleanup(), SWEEP) : undefined;
  }
}
