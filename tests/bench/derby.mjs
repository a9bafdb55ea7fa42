// Measures a derby at its busiest: eight boats, fish and lines that fly between them, and cards being played. For
// comparison, it measures the same page without the game, on which the browser alone animates as many pictures.
import { startGame } from './player.mjs';

const CPU_SLOWDOWN = 4;
const SECONDS = 8;
const RUNS = 4;

export async function benchDerby(browser, origin) {
  const runs = [];
  while (runs.length < RUNS) runs.push(await measureDerby(browser, origin));
  // Other programs can only make a run slower, so the best run counts.
  const best = (variant, name) => Math.min(...runs.map((run) => run[variant][name]));
  const row = (name) => ({ derby: best('derby', name), 'the browser alone': best('alone', name) });
  return { 'median frame, ms': row('median'), 'worst frame, ms': row('worst') };
}

async function measureDerby(browser, origin) {
  const { page, context } = await startGame(browser, origin);
  const local = (path, data) => page.request.post(`${origin}/local/${path}`, { data });
  const advanceTime = async (seconds) => {
    await local('clock', { advance: seconds * 1000 });
    // Any message makes the page adopt the server's clock.
    await local('message', { to: 'fern', message: { system: { flushQuestCache: 1 } } });
  };
  await local('give', { to: 'fern', items: { DerbyTicket3: 1 } });
  // The other screens are loaded while the page is idle.
  await page.waitForTimeout(3000);
  await page.evaluate(() => location.assign('#/derby'));
  await page.locator('.tier .play').last().tap();
  await page.locator('#derbyTickets .storeButton').first().tap();
  await page.locator('.playerCount').waitFor();
  await advanceTime(10);
  await page.locator('#countDownString').waitFor();
  await advanceTime(9);
  await page.locator('.card').first().waitFor();
  await page.waitForTimeout(1000);
  const session = await context.newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
  const derby = await page.evaluate(countFrames, SECONDS);
  const snapshot = (await page.content()).replace(/<script[\s\S]*?<\/script>/g, '');
  await page.goto(`${origin}/licences.txt`);
  await page.setContent(snapshot.replace('<head>', `<head><base href="${origin}/fyn5/">`));
  const alone = await page.evaluate(countFrames, SECONDS);
  await context.close();
  return { derby, alone };
}

/**
 * Measures frames for some seconds. In the game, cards are played in the meantime. On the page without it, pictures
 * move the way they do in the game.
 */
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
