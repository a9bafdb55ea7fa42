import type { Page } from '@playwright/test';

export type Touch = 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel';

export interface Hand {
  down(x: number, y: number): Promise<void>;
  move(x: number, y: number): Promise<void>;
  up(): Promise<void>;
  /** The page's time stands still otherwise, so that a busy machine makes no hold of a tap. */
  wait(ms: number): Promise<void>;
}

export async function handOf(page: Page, kind: 'mouse' | 'touch'): Promise<Hand> {
  const wait = (ms: number): Promise<void> => page.clock.runFor(ms);
  if (kind === 'mouse') {
    const down = async (x: number, y: number): Promise<void> => {
      await page.mouse.move(x, y);
      await page.mouse.down();
    };
    return { down, move: (x, y) => page.mouse.move(x, y), up: () => page.mouse.up(), wait };
  }
  const client = await page.context().newCDPSession(page);
  const send = async (type: Touch, touchPoints: { x: number; y: number }[]): Promise<void> => {
    await client.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  return {
    down: (x, y) => send('touchStart', [{ x, y }]),
    move: (x, y) => send('touchMove', [{ x, y }]),
    up: () => send('touchEnd', []),
    wait,
  };
}
