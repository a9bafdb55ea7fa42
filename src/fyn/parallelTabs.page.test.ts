import { expect, test, vi } from 'vitest';
import { seededRandom } from '../../tests/seededRandom.ts';
import { ask, newWorld } from '../vod/testing.ts';
import type { tab } from './tab.testing.ts';

const SEED = Number(import.meta.env.VITE_SEED ?? 1);
const STEPS = 100;
const HOURS = 6 * 3_600_000;
/**
 * Milliseconds. On a busy machine, reading the data of the service takes seconds. Only a result that never arrives is
 * an error.
 */
const STEP_TIMEOUT = 30_000;

/** Failures and delays of a response, before or after the service has processed the request. */
const TROUBLES = [
  { status: 0 },
  { status: 0, silent: true },
  { status: 200, late: 100 },
  { status: 200, delay: 100 },
];

/** Opens a frame, which acts as another tab: it has its own modules, but shares storage and messages. */
async function openTab(key: string): Promise<typeof tab> {
  const frame = document.createElement('iframe');
  // Any URL of the same server works, because the content of the page is not used.
  frame.src = '/package.json';
  document.body.append(frame);
  await new Promise((there) => frame.addEventListener('load', there, { once: true }));
  const { contentWindow: inside, contentDocument: page } = frame;
  if (!inside || !page) throw new Error('There is no frame.');
  for (const name of ['__vitest_browser_runner__', '__vitest_worker__', '__vitest_mocker__']) {
    Reflect.set(inside, name, Reflect.get(window, name));
  }
  const script = page.createElement('script');
  script.type = 'module';
  script.src = new URL('./tab.testing.ts', import.meta.url).href;
  await new Promise((loaded, failed) => {
    script.onload = loaded;
    script.onerror = failed;
    page.body.append(script);
  });
  const opened = Reflect.get(inside, 'tab') as typeof tab;
  await opened.open(key);
  return opened;
}

test.each([0, 1, 2])(
  `two tabs match the service, and no purchase is charged twice (seed ${SEED} + %i)`,
  async (part) => {
    const roll = seededRandom(SEED + part);
    document.body.replaceChildren();
    await newWorld(`trade${part}`);
    await ask('POST', '/local/player', { to: 'fern', bb: 1e7, points: 1e5, fc: 50 });
    const tabs = [await openTab('fern'), await openTab('fern')];
    for (let step = 1; step <= STEPS; step++) {
      const [here, there] = [tabs[roll(2)], tabs[roll(2)]];
      const [action, other] = [
        here?.actions[roll(here.actions.length)],
        there?.actions[roll(there.actions.length)],
      ];
      if (!here || !there || !action || !other) throw new Error('There is nothing to do.');
      if (step % 3 === 0)
        await ask('POST', '/local/fail', { path: `/${action}`, ...TROUBLES[roll(TROUBLES.length)] });
      if (roll(10) === 0) await ask('POST', '/local/clock', { advance: HOURS });
      await Promise.all([here.do(action, roll), there.do(other, roll)]);
      expect(here.offers() + there.offers(), `${action} and ${other} in step ${step}`).toBe(0);
      if (step % 25) continue;
      await vi.waitFor(async () => {
        const stored = await here.stored();
        for (const one of tabs) expect(await one.shown(), `step ${step}`).toEqual(stored);
      }, STEP_TIMEOUT);
    }
  },
  // A step takes 0.1 s alone, and 2 s on a busy machine.
  20 * STEP_TIMEOUT,
);
