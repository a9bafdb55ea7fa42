import { randomUUID } from 'node:crypto';

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };

/** Opens Fern's farm on a phone with a slowed processor, in a new world. Also returns the IDs of two friends. */
export async function startGame(browser, origin, cpuSlowdown = 1, prepare = async () => {}) {
  const context = await browser.newContext(phone);
  await context.addCookies([{ name: 'world', value: randomUUID(), url: origin }]);
  const page = await context.newPage();
  // Marks the advertisement for the makers' other game as seen. Otherwise, it would cover the farm.
  await page.addInitScript(() => {
    if (location.protocol.startsWith('http')) localStorage.mewheistAd ??= '{"expiry":9000000000000}';
  });
  // This must happen before the start, because the game preloads the data of its screens.
  await prepare(page);
  await page.goto(`${origin}/fyn5/?apiKey=fern`);
  await page.locator('.sectors > .sector').first().waitFor();
  const friends = await page.evaluate(() =>
    Promise.all(
      ['moss', 'reed'].map(async (key) => {
        const answer = await fetch('/1/me', { headers: { 'api-key': key } });
        return (await answer.json()).user.userId;
      }),
    ),
  );
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: cpuSlowdown });
  return { page, context, session, friends };
}

/** Returns the memory that the page uses, in KB. */
export async function heapOf(session) {
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  return usedSize / 1024;
}
