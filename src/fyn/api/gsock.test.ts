import { createServer } from 'node:http';
import { type AddressInfo, connect as call, createServer as createLine } from 'node:net';
import { pipeline, Transform } from 'node:stream';
import { setTimeout as pause } from 'node:timers/promises';
import { Server, type ServerOptions, type Socket } from 'socket.io';
import { expect, onTestFinished, test, vi } from 'vitest';
import { GSock, type GSockOptions } from './gsock.ts';

/** Starts a server that accepts all clients and records their calls. The test sends the responses. */
async function serve(options: Partial<ServerOptions> = {}) {
  const http = createServer();
  const io = new Server(http, options);
  const calls: { id: number; body: { name: string } }[] = [];
  let line: Socket | undefined;
  io.on('connection', (socket) => {
    line = socket;
    socket.once('auth', () => socket.emit('authenticated'));
    socket.on('func', (call) => calls.push(call));
  });
  await new Promise<void>((ready) => http.listen(0, ready));
  onTestFinished(() => void io.close());
  const { port } = http.address() as AddressInfo;
  return { host: `http://localhost:${port}`, port, calls, line: () => line };
}

/** Returns the address of a proxy that delays all data by `ms` milliseconds. */
async function slowLine(port: number, ms: number): Promise<string> {
  const late = (): Transform =>
    new Transform({ transform: (data, _, done) => void setTimeout(done, ms, null, data) });
  const line = createLine({ allowHalfOpen: true }, (player) => {
    const there = call({ port, allowHalfOpen: true });
    pipeline(player, late(), there, () => {});
    pipeline(there, late(), player, () => {});
  });
  await new Promise<void>((ready) => line.listen(0, ready));
  onTestFinished(() => void line.close());
  return `http://localhost:${(line.address() as AddressInfo).port}`;
}

function connect(host: string, options: GSockOptions): GSock {
  const socket = new GSock({
    host,
    options: { transports: ['websocket'], reconnectionDelay: 10 },
    ...options,
  });
  onTestFinished(() => socket.disconnect());
  return socket;
}

test('a call ends once: with its response, a timeout or the end of the connection', async () => {
  const server = await serve();
  const authenticated = vi.fn();
  const msg = vi.fn();
  const socket = connect(server.host, { auth: () => ({ apiKey: 'fern' }), authenticated, msg });
  await vi.waitFor(() => expect(authenticated).toHaveBeenCalledTimes(1));

  const results: Record<string, unknown[]> = { quick: [], late: [], lost: [] };
  for (const [name, seconds] of [
    ['quick', 1],
    ['late', 0.1],
    ['lost', 0],
  ] as const) {
    socket.func({ name }, seconds, (answer) => results[name]?.push(answer));
  }
  await vi.waitFor(() => expect(server.calls.map(({ id }) => id)).toEqual([1, 2, 3]));
  server.line()?.emit('func', { id: 1, body: 'done' });
  await vi.waitFor(() => expect(results.late).toEqual([{ status: 504, msg: 'Timeout' }]));
  server.line()?.emit('func', { id: 2, body: 'done late' });
  await vi.waitFor(() => expect(msg).toHaveBeenCalledWith(socket, 'done late'));

  server.line()?.conn.close();
  await vi.waitFor(() => expect(authenticated).toHaveBeenCalledTimes(2));
  expect(results).toEqual({
    quick: ['done'],
    late: [{ status: 504, msg: 'Timeout' }],
    lost: [{ status: 502, msg: 'Disconnected' }],
  });
});

test('a refused client gets the reason and does not reconnect', async () => {
  const server = await serve();
  const error = vi.fn();
  const socket = connect(server.host, { error });
  await vi.waitFor(() => expect(socket.online()).toBe(true));
  socket.send({});
  server.line()?.emit('err', { status: 401, name: 'NotAuthorized' });
  await vi.waitFor(() => expect(socket.online()).toBe(false));
  socket.send({});
  expect(error.mock.calls.map(([, { status, msg, name }]) => [status, msg ?? name])).toEqual([
    [401, 'Not authorized'],
    [401, 'NotAuthorized'],
    [502, 'Not connected'],
  ]);
});

test('a connection stays open even if responses take longer than the upgrade timeout of the server', async () => {
  // The first attempts fail, as after a lost connection.
  let refusals = 2;
  const server = await serve({
    upgradeTimeout: 150,
    allowRequest: (_, say) => say(undefined, --refusals < 0),
  });
  const authenticated = vi.fn();
  const end = vi.fn();
  const host = await slowLine(server.port, 50);
  connect(host, { options: { reconnectionDelay: 10 }, auth: () => ({}), authenticated, end });
  await vi.waitFor(() => expect(authenticated).toHaveBeenCalled());
  await pause(500);
  expect(end).not.toHaveBeenCalled();
});

test('if the server offers no WebSocket, the connection uses polling', async () => {
  const server = await serve({ transports: ['polling'] });
  const socket = connect(server.host, { options: {} });
  await vi.waitFor(() => expect(socket.online()).toBe(true));
});
