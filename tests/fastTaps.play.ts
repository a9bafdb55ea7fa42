import { setTimeout as pause } from 'node:timers/promises';
import type { Locator, Page } from '@playwright/test';
import { addLatency, dialog, expect, play, test } from './game.ts';

/** Milliseconds between two taps of a player in a hurry. */
const PACE = 200;
/** Milliseconds from the appearance of an element until the player taps it. */
const REACTION = 300;

/** Returns the centre of an element if it can be tapped there, and nothing if something else covers it. */
function tappableCentre(place: Element): [x: number, y: number] | undefined {
  const { x, y, width, height } = place.getBoundingClientRect();
  const middle: [number, number] = [x + width / 2, y + height / 2];
  const top = document.elementsFromPoint(...middle).find((over) => !over.matches('.shield'));
  return place.contains(top ?? null) ? middle : undefined;
}

/** Taps an element as soon as nothing covers it, and hits whatever is there at that moment. */
async function tapOnceVisible(place: Locator): Promise<void> {
  // The game ignores taps on new elements for a moment.
  const isNew = (await place.page().locator('.shield').count()) > 0;
  let delay = !isNew && (await place.isVisible()) ? PACE : REACTION;
  let spot = await place.evaluate(tappableCentre);
  while (!spot) {
    delay = REACTION;
    await pause(20);
    spot = await place.evaluate(tappableCentre);
  }
  await pause(delay);
  await place.page().touchscreen.tap(...spot);
}

const plot = (page: Page, crd: string): Locator => page.locator(`#s_${crd}`);
const FIRST = ['0_0', '0_1', '0_2', '0_3', '0_4', '1_0', '1_1', '1_2', '1_3', '1_4'];

test.describe('ten taps in two seconds, and the game closed right after the last one,', () => {
  const farms = [
    { action: 'water', item: 'Carrot', state: 'water' },
    { action: 'feed', item: 'Cow', state: 'food' },
    { action: 'spray', item: 'Tomato', state: 'bugs', bugs: true },
  ];
  for (const { action, state, ...planted } of farms) {
    test(`${action} ten plots, even if each sequence number is valid only once @phone`, async ({
      page,
      console,
    }) => {
      const order = (path: string, data: object): Promise<unknown> =>
        page.request.post(`/local/${path}`, { data: { to: 'fern', ...data } });
      await order('plant', { ...planted, count: FIRST.length });
      await order('give', { items: { Hay: 30, BugSpray: 30 } });
      await page.goto('/licences.txt');
      await page.evaluate(() => {
        localStorage.static = '{"fyn5":{"regularFeed":1}}';
      });
      const userId = await play(page);
      const countUntended = async (): Promise<number> => {
        const reply = await page.request.get('/fynapi/user', { headers: { 'api-key': 'fern' } });
        const { sectors } = (await reply.json()).Accounts[userId];
        return FIRST.filter((crd) => sectors[`sector_${crd}`].state === state).length;
      };
      expect(await countUntended()).toBe(FIRST.length);
      // This also simulates a restart of the service.
      await order('numbers', { once: true });
      // Requests that have left the phone are processed, even if the page no longer waits for the response.
      await order('fail', { path: '/', status: 200, delay: 200, late: 200, times: 1e6 });
      const spots = await Promise.all(FIRST.map((crd) => plot(page, crd).boundingBox()));
      for (const spot of spots) {
        const next = pause(PACE);
        await page.touchscreen.tap((spot?.x ?? 0) + 20, (spot?.y ?? 0) + 20);
        await next;
      }
      await expect(page.getByRole('alertdialog')).toHaveCount(0);
      // A busy machine processes the last tap late. Requests that use up an item are sent only once the browser has
      // granted a lock.
      await page.evaluate(() => navigator.locks.request('last', () => {}));
      await page.goto('about:blank');
      await expect.poll(countUntended).toBeLessThanOrEqual(1);
      // The console contains the refused requests.
      console.splice(0);
    });
  }
});

interface Row {
  action: string;
  /** The elements that the player taps, in this order. */
  taps: (page: Page) => Locator[];
  /** Expects that each tap has taken effect. */
  check: (page: Page) => Promise<unknown>;
}
const PLANTS = ['Carrot', 'Tomato', 'Pumpkin'];
const AGAIN = [0, 1, 2];
const rows: Row[] = [
  {
    action: 'plots are planted from the barn',
    taps: (page) =>
      PLANTS.flatMap((item, i) => [
        plot(page, `1_${i}`),
        dialog(page).getByRole('button', { name: 'From barn', exact: true }),
        dialog(page).getByRole('button', { name: item }),
      ]),
    check: (page) =>
      Promise.all(
        PLANTS.map((item, i) => expect(plot(page, `1_${i}`)).toHaveAccessibleName(new RegExp(item))),
      ),
  },
  {
    action: 'friends are accepted',
    taps: (page) => [
      page.locator('#menuBar [data-id="friends"]'),
      page.locator('.requests'),
      ...AGAIN.map((i) => page.locator('#friendRequests .accept').nth(i)),
    ],
    check: async (page) => {
      await expect(page.locator('#friendRequests')).toHaveCount(0);
      await expect(page.locator('#menuBar [data-id="friends"]')).not.toHaveClass(/new/);
    },
  },
  {
    action: 'gifts are unwrapped',
    taps: (page) => [
      plot(page, '2_4'),
      dialog(page).getByRole('button', { name: 'Open gifts' }),
      ...AGAIN.slice(1).map((i) =>
        page
          .locator('.gift')
          .nth(i - 1)
          .getByRole('button', { name: 'Unwrap' }),
      ),
    ],
    check: (page) =>
      expect(page.locator('.gift').getByRole('button', { name: 'Move to barn' })).toHaveCount(2),
  },
];
for (const { action, taps, check } of rows) {
  test(`with a phone’s latency, ${action} as fast as the player taps @phone`, async ({ page }) => {
    await page.request.post('/local/life', { data: {} });
    await page.request.post('/local/give', { data: { to: 'fern', items: { Tomato: 1, Pumpkin: 1 } } });
    await play(page);
    // A higher latency than most players have, because a busy machine takes some time for each tap.
    await addLatency(page, 800, 1200);
    for (const place of taps(page)) await tapOnceVisible(place);
    await check(page);
  });
}
