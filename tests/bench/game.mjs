// Measures the game with the speed of a phone's processor: screens with few and with many items, the first response to
// a tap, and the memory.
import { heapOf, startGame } from './player.mjs';

const CPU_SLOWDOWN = 6;
const TAPS = 7;
const FLINGS = 3;
const ROUNDS = 10;
/** Milliseconds. By then, the game has processed everything that arrived in the background. */
const SETTLED = 6000;

/**
 * For each screen: its address, an element that it shows, and how to fill the server's response with any number of
 * items.
 */
const SCREENS = {
  farm: {
    hash: (friend) => `#/user/${friend}`,
    shown: '.sectors > .sector',
    sizes: [35, 350],
    calls: /fynapi\/user\/.*full=1/,
    fill(reply, size) {
      for (const farm of Object.values(reply.Accounts).filter(({ sectors }) => sectors)) {
        farm.sectors = repeat(farm.sectors, size, (plot, _, i) => [
          `sector_${Math.floor(i / 5)}_${i % 5}`,
          plot,
        ]);
      }
    },
  },
  barn: {
    hash: () => '#/zedo',
    shown: '.shelves .storeButton',
    sizes: [100, 5000],
    grid: '.shelves',
    sells: true,
    calls: /\/inventory\b/,
    fill({ zedo }, size) {
      zedo.itemHash = repeat(zedo.itemHash, size, (stack, _, i) => [
        `slot${i}`,
        { ...stack, id: `slot${i}` },
      ]);
      zedo.idList = Object.keys(zedo.itemHash);
    },
  },
  store: {
    hash: () => '#/store',
    shown: '.store .storeButton',
    sizes: [100, 1000],
    grid: '.store .content',
    calls: '**/fynapi/1/shop/*',
    fill({ shopItems }, size) {
      for (const [category, offers] of Object.entries(shopItems)) {
        shopItems[category] = Array.from(
          { length: offers.length && size },
          (_, i) => offers[i % offers.length],
        );
      }
    },
  },
  friends: {
    hash: () => '#/friends',
    shown: '.friendList > .playerRow',
    sizes: [100, 1000],
    grid: '.friendList',
    people: true,
  },
};

export async function benchGame(browser, origin) {
  const times = {};
  for (const [name, screen] of Object.entries(SCREENS)) {
    for (const size of screen.sizes) {
      console.log(`  ${name} of ${size}`);
      const open = (cpuSlowdown) => openScreen(browser, origin, screen, size, cpuSlowdown);
      const timeToOpen = async (cpuSlowdown) => {
        const { page, took } = await open(cpuSlowdown);
        await leave(page);
        return took;
      };
      times[`${name} of ${size}`] = {
        ...(await medians(TAPS, async () => ({
          'from the tap to the screen, ms': await timeToOpen(CPU_SLOWDOWN),
          // A virtual machine may be slowed down far more than requested. This figure stays comparable there, too.
          'without the slowdown, ms': await timeToOpen(1),
        }))),
        ...(screen.grid && (await medians(FLINGS, async () => useScreen(await open(CPU_SLOWDOWN), screen)))),
      };
    }
  }
  return { times, ...(await benchPlay(browser, origin)) };
}

/** Returns the median of each figure over a number of visits. */
async function medians(visits, visit) {
  const runs = [];
  while (runs.length < visits) runs.push(await visit());
  const median = (column) => runs.map((run) => run[column]).sort((a, b) => a - b)[visits >> 1];
  return Object.fromEntries(Object.keys(runs[0]).map((column) => [column, median(column)]));
}

async function openScreen(browser, origin, { hash, shown, calls, fill, people }, size, cpuSlowdown) {
  const { page, friends } = await startGame(browser, origin, cpuSlowdown, async (started) => {
    if (people) return started.request.post(`${origin}/local/friends`, { data: { to: 'fern', count: size } });
    await started.route(calls, async (route) => {
      const response = await route.fetch();
      const reply = await response.json();
      fill(reply, size);
      await route.fulfill({ response, json: reply });
    });
  });
  return { page, took: await page.evaluate(timeTo, [hash(friends[0]), shown]) };
}

/** Closes the page and ignores its pending requests. */
async function leave(page) {
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  await page.context().close();
}

async function useScreen({ page }, { grid, sells }) {
  await page.waitForTimeout(SETTLED);
  const times = { 'worst frame of a fling, ms': await page.evaluate(fling, grid) };
  if (sells) Object.assign(times, await useBarn(page));
  await leave(page);
  return times;
}

/** Scrolls a list down and up again as fast as a finger can. Returns the longest frame. */
async function fling(grid) {
  const list = document.querySelector(grid);
  const frame = () => new Promise(requestAnimationFrame);
  let [worst, last] = [0, await frame()];
  for (let i = 0; i < 120; i++) {
    list.scrollTop += i < 60 ? 300 : -300;
    const now = await frame();
    worst = Math.max(worst, now - last);
    last = now;
  }
  list.scrollTop = 0;
  return Math.round(worst);
}

/** Measures how long the barn takes to apply a filter, and to show the result of a sale. */
async function useBarn(page) {
  const search = await page.evaluate(async () => {
    const filters = document.querySelector('.filters');
    filters.value = 'public';
    const begin = performance.now();
    filters.dispatchEvent(new Event('change'));
    await new Promise(requestAnimationFrame);
    return new Promise((done) => setTimeout(() => done(Math.round(performance.now() - begin))));
  });
  // The server does not know these stacks.
  await page.route('**/sell/**', (route) => route.fulfill({ json: { Notification: [], Misc: {} } }));
  await page.locator('.shelves .storeButton').first().click();
  await page.locator('#sellItem').click();
  const sold = page.evaluate(() => {
    const count = () => document.querySelector('.zedoStatus .detail').textContent;
    const before = count();
    return new Promise((done) => {
      const begin = () => {
        const start = performance.now();
        const look = () => {
          if (count() === before) requestAnimationFrame(look);
          else setTimeout(() => done(Math.round(performance.now() - start)));
        };
        look();
      };
      addEventListener('pointerup', begin, { once: true, capture: true });
    });
  });
  await page.locator('#submit').click();
  return { 'search, ms': search, 'sale, ms': await sold };
}

/**
 * Measures the first response to a tap on a plot, and how much memory is added while the player switches between
 * screens.
 */
async function benchPlay(browser, origin) {
  const { page, context, session } = await startGame(browser, origin, CPU_SLOWDOWN);
  await page.evaluate(() => {
    document.addEventListener(
      'pointerup',
      () => {
        const begin = performance.now();
        const look = () => {
          if (document.querySelector('.dialogContainer, .modal-container, .gc_busy'))
            window.answered = performance.now() - begin;
          else requestAnimationFrame(look);
        };
        requestAnimationFrame(look);
      },
      { once: true, capture: true },
    );
  });
  await page.locator('.sectors > .sector').nth(4).click();
  await page.waitForFunction(() => window.answered);
  const tap = Math.round(await page.evaluate(() => window.answered));
  await page.keyboard.press('Escape');

  const round = async () => {
    for (const { hash, shown } of [
      SCREENS.barn,
      SCREENS.store,
      { hash: () => '#/', shown: SCREENS.farm.shown },
    ]) {
      await page.evaluate(timeTo, [hash(), shown]);
    }
  };
  await round();
  const before = await heapOf(session);
  for (let i = 0; i < ROUNDS; i++) await round();
  const leaked = Math.round(((await heapOf(session)) - before) / ROUNDS);
  await context.close();
  return { tap, leaked };
}

/** Opens a screen and returns the time until it is painted. */
function timeTo([hash, shown]) {
  const begin = performance.now();
  for (const old of document.querySelectorAll(shown)) old.remove();
  location.hash = hash;
  return new Promise((done) => {
    const look = () => {
      if (document.querySelector(shown)) setTimeout(() => done(Math.round(performance.now() - begin)));
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
}

function repeat(things, size, copy) {
  const entries = Object.entries(things);
  return Object.fromEntries(
    Array.from({ length: size }, (_, i) => {
      const [key, thing] = entries[i % entries.length];
      return copy(thing, key, i);
    }),
  );
}
