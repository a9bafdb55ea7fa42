import type { Locator, Page, Route } from '@playwright/test';
import type { FarmAccount, PlotRecord } from '../src/fyn/api/records.ts';
import { addLatency, dialog, expect, play, settled, test } from './game.ts';
import { hold } from './pointerInput.ts';

/** The state of a plot and the player's barn bucks, either as displayed or as stored on the server. */
interface State {
  status: string | null;
  planted: boolean;
  locked: boolean;
  bb: number;
}

interface Action {
  crd: string;
  act: (page: Page) => Promise<void>;
  done: (plot: State) => boolean;
  /** The barn bucks that the action earns. Negative if it costs some. */
  earns: number;
  friend?: boolean;
}

/** Players are impatient: actions that take effect immediately get a double click. */
const TWICE = { clickCount: 2 };

const tap = (page: Page, crd: string, how = {}): Promise<void> =>
  page.locator(`#s_${crd}`).click({ timeout: 5000, ...how });

/** Presses a button of the topmost dialog. Because of the simulated failures, it may never appear. */
const press = (page: Page, name: string | RegExp, how = {}): Promise<void> =>
  dialog(page)
    .getByRole('button', { name })
    .first()
    .click({ timeout: 8000, ...how });

const ACTIONS: Record<string, Action> = {
  water: {
    crd: '0_1',
    act: (page) => tap(page, '0_1', TWICE),
    done: ({ status }) => status !== 'water',
    earns: 0,
  },
  harvest: {
    crd: '0_0',
    act: (page) => hold(page.locator('#s_0_0')),
    done: ({ planted }) => !planted,
    earns: 0,
  },
  plant: {
    crd: '1_1',
    act: async (page) => {
      await tap(page, '1_1');
      await press(page, 'From store');
      await press(page, /Corn/, TWICE);
    },
    done: ({ planted }) => planted,
    earns: -5,
  },
  unlock: {
    crd: '3_0',
    act: async (page) => {
      await tap(page, '3_0');
      await press(page, 'OK');
    },
    done: ({ locked }) => !locked,
    earns: -50,
  },
  help: {
    crd: '0_1',
    act: (page) => tap(page, '0_1', TWICE),
    done: ({ status }) => status !== 'water',
    earns: 2,
    friend: true,
  },
};

const isAction = (route: Route): boolean => /\/(build|harvest|place|bbUnlock)\b/.test(route.request().url());

async function answerLate(route: Route): Promise<void> {
  const response = await route.fetch();
  await new Promise((done) => setTimeout(done, 2000));
  await route.fulfill({ response });
}

/** Simulated failures of the connection. Each one starts over for every action. */
const FAILURES: Record<string, () => (route: Route) => Promise<void>> = {
  'a server that takes two seconds for each response': () => answerLate,
  'every third request failing': () => {
    let calls = 0;
    // Each request fails only once. Otherwise, the same one could be the third again on every retry.
    const failed = new Set<string>();
    return (route) => {
      const { pathname } = new URL(route.request().url());
      if (++calls % 3 || failed.has(pathname)) return route.continue();
      failed.add(pathname);
      return route.fulfill({ status: 500, json: {} });
    };
  },
  'the response to each action lost once': () => {
    const lost = new Set<string>();
    return async (route) => {
      const url = new URL(route.request().url()).pathname;
      if (!isAction(route) || lost.has(url)) return route.continue();
      lost.add(url);
      await route.fetch();
      await route.abort();
    };
  },
  'the player leaving before each response': () => (route) =>
    isAction(route) ? answerLate(route) : route.continue(),
};

async function displayed(page: Page, crd: string): Promise<State> {
  const bb = Number((await page.locator('.moneyBox .bb span').textContent())?.replaceAll(',', ''));
  return page.locator(`#s_${crd}`).evaluate(
    (plot, bb) => ({
      status: plot.querySelector('.status')?.classList[1] ?? null,
      planted: Boolean(plot.querySelector('.itemImage')),
      locked: Boolean(plot.querySelector('.locked')),
      bb,
    }),
    bb,
  );
}

async function stored(page: Page, crd: string, owner: string): Promise<State> {
  const ask = async (id: string): Promise<FarmAccount> => {
    const reply = await page.request.get(`/fynapi/user/${id}`, { headers: { 'api-key': 'fern' } });
    return (await reply.json()).Accounts[id];
  };
  const me = await page.evaluate(() => JSON.parse(localStorage.user).userId as string);
  const plot: PlotRecord | undefined = (await ask(owner)).sectors[`sector_${crd}`];
  return {
    status: /_(\w+)/.exec(plot?.occupant.status ?? '')?.[1] ?? null,
    planted: Boolean(plot?.occupant.itemId),
    locked: Boolean(plot?.plotLocked),
    bb: (await ask(me)).credits,
  };
}

for (const [failure, begin] of Object.entries(FAILURES)) {
  test(`with ${failure}, the farm matches the server, and everything is charged once @desktop`, async ({
    page,
    console,
  }) => {
    test.setTimeout(180_000);
    const me = await play(page);
    const friends = await page.request.get(`/1/contacts/${me}/friends`, { headers: { 'api-key': 'fern' } });
    const [friend = ''] = await friends.json();
    const leaves = failure.includes('leaving');

    for (const [name, { crd, act, done, earns, friend: away }] of Object.entries(ACTIONS)) {
      const owner = away ? friend : me;
      const visit = async (): Promise<void> => {
        await page.evaluate((hash) => location.assign(hash), away ? `#/user/${owner}` : '#/');
        await page.locator(`#s_${crd}`).waitFor();
      };
      await visit();
      const before = await stored(page, crd, owner);
      await page.route('**/fynapi/**', begin());
      const errors: string[] = [];
      // The player retries the action if something has gone wrong.
      for (let attempt = 0; attempt < 5 && !done(await stored(page, crd, owner)); attempt++) {
        await act(page).catch((error) => errors.push(String(error)));
        if (leaves) {
          await page.evaluate(() => location.assign('#/zedo'));
          await page.waitForTimeout(2500);
          await expect(page.locator('.shelves')).toBeVisible();
          await expect(page.getByRole('dialog')).toHaveCount(0);
          await visit();
        }
        await expect(page.locator(`#s_${crd} .wait`)).toHaveCount(0);
        for (let i = 0; i < 4; i++) await page.keyboard.press('Escape');
        await expect(async () => {
          expect(await displayed(page, crd)).toEqual(await stored(page, crd, owner));
        }, name).toPass({ timeout: 15_000 });
      }
      await page.unrouteAll({ behavior: 'ignoreErrors' });
      const after = await stored(page, crd, owner);
      const outcome = { name, done: done(after), earned: after.bb - before.bb };
      expect(outcome, errors.join('\n')).toEqual({ name, done: true, earned: earns });
    }
    console.splice(0);
  });
}

test('neither late data nor switching to another plot moves the buttons of the dialog', async ({ page }) => {
  await play(page);
  await addLatency(page, 400);
  /** Returns the position in the layout, since the dialog may still be animated. */
  const top = (button: Locator): Promise<number> =>
    button.evaluate((element) => {
      let sum = 0;
      for (let at: Element | null = element; at instanceof HTMLElement; at = at.offsetParent)
        sum += at.offsetTop;
      return sum;
    });
  await tap(page, '0_0');
  const harvest = dialog(page).getByRole('button', { name: 'Harvest', exact: true });
  const next = dialog(page).getByRole('button', { name: 'Next plot' });
  await harvest.waitFor();
  await next.waitFor();
  await settled(page);
  const [before, arrow] = [await top(harvest), await top(next)];
  await expect(dialog(page).getByText('Find helpers')).toBeVisible();
  expect(await top(harvest)).toBe(before);
  await next.click();
  await expect(dialog(page).getByRole('heading', { name: 'Carrot' })).toBeVisible();
  await expect.poll(() => top(next)).toBe(arrow);
});
