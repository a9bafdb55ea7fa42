// A derby in full swing: eight boats on the water, fish and lines that fly between them, cards that are played. Beside it,
// the same picture without the game, in which the browser alone moves as much.
import { enter } from './player.mjs';

const SLOWED = 4;
const SECONDS = 8;
const RUNS = 4;

export async function benchDerby(browser, origin) {
  const runs = [];
  while (runs.length < RUNS) runs.push(await fish(browser, origin));
  // What else the machine does can only add to it.
  const best = (who, name) => Math.min(...runs.map((run) => run[who][name]));
  const row = (name) => ({ derby: best('derby', name), 'the browser alone': best('alone', name) });
  return { 'median frame, ms': row('median'), 'worst frame, ms': row('worst') };
}

async function fish(browser, origin) {
  const { page, context } = await enter(browser, origin, 1, seenToday);
  const local = (path, data) => page.request.post(`${origin}/local/${path}`, { data });
  const pass = async (seconds) => {
    await local('clock', { advance: seconds * 1000 });
    // The page's clock follows whatever the services say.
    await local('message', { to: 'fern', message: { system: { flushQuestCache: 1 } } });
  };
  await local('give', { to: 'fern', items: { DerbyTicket3: 1 } });
  // The other rooms arrive when the page is idle.
  await page.waitForTimeout(3000);
  await page.evaluate(() => location.assign('#/derby'));
  await page.locator('.tier .play').last().tap();
  await page.locator('#derbyTickets .storeButton').first().tap();
  await page.locator('.playerCount').waitFor();
  await pass(10);
  await page.locator('#countDownString').waitFor();
  await pass(9);
  await page.locator('.card').first().waitFor();
  await page.waitForTimeout(1000);
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWED });
  const derby = await page.evaluate(countFrames, SECONDS);
  const still = (await page.content()).replace(/<script[\s\S]*?<\/script>/g, '');
  await page.goto(`${origin}/licences.txt`);
  await page.setContent(still.replace('<head>', `<head><base href="${origin}/fyn5/">`));
  const alone = await page.evaluate(countFrames, SECONDS);
  await context.close();
  return { derby, alone };
}

/** The makers' other game has introduced itself: it would lie over the water. */
const seenToday = (page) =>
  page.addInitScript(() => {
    if (location.protocol.startsWith('http')) localStorage.mewheistAd ??= '{"expiry":9000000000000}';
  });

/** Meanwhile, cards are played where there is a game. Where there is none, pictures fly as they do in one. */
async function countFrames(seconds) {
  const isGame = document.scripts.length > 0;
  const move = () => {
    if (isGame) {
      for (const place of ['.choosable', '.card.able:not(.waiting)']) document.querySelector(place)?.click();
      return;
    }
    for (const from of [0, 90, 180]) {
      const image = document.querySelector('.boat').cloneNode();
      image.style.cssText = `position:fixed;top:200px;left:${from}px;width:60px`;
      document.body.append(image);
      const frames = [{ opacity: 1 }, { opacity: 0, transform: 'translate(120px, 200px) scale(0.4)' }];
      image.animate(frames, 1100).finished.then(() => image.remove());
    }
  };
  const times = [];
  const begin = performance.now();
  let last = begin;
  const moving = setInterval(move, 500);
  while (last - begin < seconds * 1000) {
    const now = await new Promise(requestAnimationFrame);
    times.push(now - last);
    last = now;
  }
  clearInterval(moving);
  times.sort((a, b) => a - b);
  const round = (time) => Math.round(time * 10) / 10;
  return { median: round(times[times.length >> 1]), worst: round(times.at(-1)) };
}
