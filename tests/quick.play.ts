import { setTimeout as pause } from 'node:timers/promises';
import type { Locator, Page } from '@playwright/test';
import { dialog, distance, expect, play, test } from './game.ts';

/** In milliseconds: between two taps of somebody who goes through what they see. */
const PACE = 200;
/** In milliseconds: from what has just come until the finger that was waiting for it meets it. */
const REACTION = 300;

/** Where a place can be tapped, unless something lies over it. */
function openSpot(place: Element): [x: number, y: number] | undefined {
  const { x, y, width, height } = place.getBoundingClientRect();
  const middle: [number, number] = [x + width / 2, y + height / 2];
  const top = document.elementsFromPoint(...middle).find((over) => !over.matches('.shield'));
  return place.contains(top ?? null) ? middle : undefined;
}

/** Aims at something as soon as it lies open, and meets whatever is there by then. */
async function finger(place: Locator): Promise<void> {
  // What has just come takes no taps yet.
  const isNew = (await place.page().locator('.shield').count()) > 0;
  let patience = !isNew && (await place.isVisible()) ? PACE : REACTION;
  let spot = await place.evaluate(openSpot);
  while (!spot) {
    patience = REACTION;
    await pause(20);
    spot = await place.evaluate(openSpot);
  }
  await pause(patience);
  await place.page().touchscreen.tap(...spot);
}

const plot = (page: Page, crd: string): Locator => page.locator(`#s_${crd}`);
const FIRST = ['0_0', '0_1', '0_2', '0_3', '0_4', '1_0', '1_1', '1_2', '1_3', '1_4'];

test.describe('ten taps in two seconds, and the game closed right after the last one,', () => {
  const farms = [
    { deed: 'water', item: 'Carrot', wish: 'water' },
    { deed: 'feed', item: 'Cow', wish: 'food' },
    { deed: 'spray', item: 'Tomato', wish: 'bugs', bugs: true },
  ];
  for (const { deed, wish, ...planted } of farms) {
    test(`${deed} ten plots, though the service takes each number once @phone`, async ({ page, console }) => {
      const order = (what: string, data: object): Promise<unknown> =>
        page.request.post(`/local/${what}`, { data: { to: 'fern', ...data } });
      await order('plant', { ...planted, count: FIRST.length });
      await order('give', { items: { Hay: 30, BugSpray: 30 } });
      await page.goto('/licences.txt');
      await page.evaluate(() => {
        localStorage.static = '{"fyn5":{"regularFeed":1}}';
      });
      const userId = await play(page);
      const open = async (): Promise<number> => {
        const reply = await page.request.get('/fynapi/user', { headers: { 'api-key': 'fern' } });
        const { sectors } = (await reply.json()).Accounts[userId];
        return FIRST.filter((crd) => sectors[`sector_${crd}`].state === wish).length;
      };
      expect(await open()).toBe(FIRST.length);
      // It has been started anew, too.
      await order('numbers', { once: true });
      // What has left the phone arrives, also where nobody waits for the answer any more.
      await order('fail', { path: '/', status: 200, delay: 200, late: 200, times: 1e6 });
      const spots = await Promise.all(FIRST.map((crd) => plot(page, crd).boundingBox()));
      for (const spot of spots) {
        const next = pause(PACE);
        await page.touchscreen.tap((spot?.x ?? 0) + 20, (spot?.y ?? 0) + 20);
        await next;
      }
      await expect(page.getByRole('alertdialog')).toHaveCount(0);
      // A busy machine hears the last tap late. What is used up leaves once the browser has given it a lock.
      await page.evaluate(() => navigator.locks.request('last', () => {}));
      await page.goto('about:blank');
      await expect.poll(open).toBeLessThanOrEqual(1);
      // Refusals are told there.
      console.splice(0);
    });
  }
});

interface Row {
  deed: string;
  /** What the finger meets, one after the other. */
  taps: (page: Page) => Locator[];
  /** What shows that each has counted. */
  proof: (page: Page) => Promise<unknown>;
}
const PLANTS = ['Carrot', 'Tomato', 'Pumpkin'];
const AGAIN = [0, 1, 2];
const rows: Row[] = [
  {
    deed: 'plots are planted from the barn',
    taps: (page) =>
      PLANTS.flatMap((item, i) => [
        plot(page, `1_${i}`),
        dialog(page).getByRole('button', { name: 'From barn', exact: true }),
        dialog(page).getByRole('button', { name: item }),
      ]),
    proof: (page) =>
      Promise.all(
        PLANTS.map((item, i) => expect(plot(page, `1_${i}`)).toHaveAccessibleName(new RegExp(item))),
      ),
  },
  {
    deed: 'friends are accepted',
    taps: (page) => [
      page.locator('#menuBar [data-id="friends"]'),
      page.locator('.requests'),
      ...AGAIN.map((i) => page.locator('#friendRequests .accept').nth(i)),
    ],
    proof: async (page) => {
      await expect(page.locator('#friendRequests')).toHaveCount(0);
      await expect(page.locator('#menuBar [data-id="friends"]')).not.toHaveClass(/new/);
    },
  },
  {
    deed: 'gifts are unwrapped',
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
    proof: (page) =>
      expect(page.locator('.gift').getByRole('button', { name: 'Move to barn' })).toHaveCount(2),
  },
];
for (const { deed, taps, proof } of rows) {
  test(`with a phone’s distance to the services, ${deed} as fast as one taps @phone`, async ({ page }) => {
    await page.request.post('/local/life', { data: {} });
    await page.request.post('/local/give', { data: { to: 'fern', items: { Tomato: 1, Pumpkin: 1 } } });
    await play(page);
    // Farther than most: a busy machine takes its time for a tap.
    await distance(page, 800, 1200);
    for (const place of taps(page)) await finger(place);
    await proof(page);
  });
}
