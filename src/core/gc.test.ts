import { readFileSync } from 'node:fs';
import { runInThisContext } from 'node:vm';
import { expect, test, vi } from 'vitest';

test('calls that the phone app makes before the game has loaded are not lost', async () => {
  vi.stubGlobal('window', globalThis);
  runInThisContext(readFileSync('public/gc/kp/static/libs/core/gc.js', 'utf8'));
  const early = Reflect.get(globalThis, 'GC');
  const [ready, token] = [vi.fn(), vi.fn()];
  early.native.host = 'game.example';
  early.registerDevice('token', 'app');
  early.registerReady();
  early.registerReady(ready);

  vi.resetModules();
  const { GC } = await import('./gc.ts');
  expect(GC).toBe(early);
  expect(ready).toHaveBeenCalledTimes(1);
  GC.registerDevice(token);
  expect(token).toHaveBeenCalledWith('token', 'app');
  expect(GC.native).toMatchObject({ ready: 1, host: 'game.example' });
});
