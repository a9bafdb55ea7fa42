import { spawnSync } from 'node:child_process';
import {
  type Browser,
  type BrowserContext,
  test as base,
  expect,
  type Page,
  type PlaywrightTestOptions,
  type TestInfo,
} from '@playwright/test';

/** Methods whose effect outlasts the current page. It cannot be undone. */
const IRREVERSIBLE = [
  'addInitScript',
  'exposeBinding',
  'exposeFunction',
  'routeWebSocket',
  'setExtraHTTPHeaders',
] as const;
const CLOCK = ['install', 'setFixedTime', 'setSystemTime'] as const;
const PAGE_EVENTS = [
  'console',
  'dialog',
  'pageerror',
  'popup',
  'request',
  'requestfailed',
  'requestfinished',
];

/** Contexts on which a test has called such a method. They are closed after the test. */
const notReusable = new WeakSet<BrowserContext>();

type Surroundings = Partial<Pick<PlaywrightTestOptions, 'viewport' | 'baseURL'>>;

interface Players {
  /** A second tab of the player. */
  tab: Page;
  /** The page of another player. */
  other: Page;
}

/**
 * The tests of a worker process share their pages, because a browser that has cached the game starts it three times
 * faster. Between two tests, the pages are reset.
 */
export const test = base.extend<Players, { core: number | undefined; pool: Map<string, BrowserContext> }>({
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from it what a fixture needs.
  core: [async ({}, use, { parallelIndex }) => use(pinCore(parallelIndex)), { scope: 'worker', auto: true }],
  // biome-ignore lint/correctness/noEmptyPattern: as above.
  pool: [async ({}, use) => use(new Map()), { scope: 'worker' }],

  context: ({ browser, pool, userAgent }, use, info) =>
    withContext(browser, pool, `player ${userAgent}`, use, info),
  page: async ({ context }, use) => use(await tabOf(context, 0)),
  tab: async ({ context, page: _first }, use) => use(await tabOf(context, 1)),
  other: ({ browser, pool }, use, info) =>
    withContext(browser, pool, 'other', async (context) => use(await tabOf(context, 0)), info),
});

/**
 * Binds a worker process and its browser to one of the CPU cores, if the system has a program for it. Their threads
 * exchange small messages all the time: across cores, this takes 50% more processor time.
 */
function pinCore(index: number): number | undefined {
  const pid = String(process.pid);
  const { stdout } = spawnSync('taskset', ['--cpu-list', '--pid', pid], { encoding: 'utf8' });
  const cores = parseCores(stdout?.split(': ')[1] ?? '');
  const core = cores[index % cores.length];
  if (core !== undefined) spawnSync('taskset', ['--all-tasks', '--cpu-list', '--pid', String(core), pid]);
  return core;
}

/** Parses a list such as "0-3,6". */
const parseCores = (list: string): number[] =>
  [...list.matchAll(/(\d+)(?:-(\d+))?/g)].flatMap(([, first, last = first]) =>
    Array.from({ length: Number(last) - Number(first) + 1 }, (_, index) => Number(first) + index),
  );

async function withContext(
  browser: Browser,
  pool: Map<string, BrowserContext>,
  name: string,
  runTest: (context: BrowserContext) => Promise<void>,
  info: TestInfo,
): Promise<void> {
  const context = pool.get(name) ?? (await open(browser));
  pool.delete(name);
  await runTest(context);
  if (notReusable.has(context) || info.status !== info.expectedStatus) return context.close();
  await resetContext(context, info.project.use);
  pool.set(name, context);
}

const tabOf = async (context: BrowserContext, index: number): Promise<Page> =>
  context.pages()[index] ?? context.newPage();

async function open(browser: Browser): Promise<BrowserContext> {
  const context = await browser.newContext();
  // Marks the advertisement for the makers' other game as seen. Otherwise, it would cover the farm.
  await context.addInitScript(() => {
    if (location.protocol.startsWith('http')) localStorage.mewheistAd ??= '{"expiry":9000000000000}';
  });
  const markNotReusable = (): void => void notReusable.add(context);
  context.on('page', (page) => {
    for (const name of [...IRREVERSIBLE, 'emulateMedia'] as const) onCall(page, name, markNotReusable);
  });
  for (const name of IRREVERSIBLE) onCall(context, name, markNotReusable);
  for (const name of CLOCK) onCall(context.clock, name, markNotReusable);
  return context;
}

/** Calls back whenever a method is called. */
function onCall<T extends object>(owner: T, name: keyof T, callback: () => void): void {
  const method = owner[name];
  if (typeof method !== 'function') return;
  Object.defineProperty(owner, name, {
    value: (...args: unknown[]) => {
      callback();
      return Reflect.apply(method, owner, args);
    },
  });
}

async function resetContext(context: BrowserContext, { viewport, baseURL }: Surroundings): Promise<void> {
  await context.unrouteAll({ behavior: 'ignoreErrors' });
  for (const [index, page] of context.pages().entries()) {
    if (index > 1 || (await page.opener())) await page.close();
    else await resetPage(page, viewport);
  }
  await context.setOffline(false);
  await context.clearCookies();
  // From here on, no tab can write to the storage any more.
  const [page] = context.pages();
  if (!page || !baseURL) return;
  // The browser renders a page behind another tab only about once a second.
  await page.bringToFront();
  const client = await context.newCDPSession(page);
  const { origin } = new URL(baseURL);
  await client.send('Storage.clearDataForOrigin', { origin, storageTypes: 'local_storage' });
  await client.detach();
}

async function resetPage(page: Page, viewport: Surroundings['viewport']): Promise<void> {
  for (const type of PAGE_EVENTS) page.removeAllListeners(type);
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  if (viewport) await page.setViewportSize(viewport);
  // The game still sends requests while it closes, and they must belong to the previous player. It may also be
  // reloading, which can interrupt this navigation more than once.
  await expect(() => page.goto('about:blank')).toPass();
  const client = await page.context().newCDPSession(page);
  await client.send('Page.resetNavigationHistory');
  await client.detach();
}
