import type { Locator, Page } from '@playwright/test';
import { expect, fail, menu, play, press, settled, start, test } from './game.ts';
import { createPointer, withPausedClock } from './pointerInput.ts';

/** Milliseconds between two taps of a slow finger. */
const PAUSE = 600;

/** Taps an element twice, and returns the class of the element that the second tap has hit. */
async function tapTwice(page: Page, place: Locator): Promise<unknown> {
  const pointer = await createPointer(page, 'touch');
  await place.waitFor();
  await settled(page);
  const { x, y, width, height } = (await place.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  await withPausedClock(page, async () => {
    for (const isSecond of [false, true]) {
      if (isSecond)
        await page.evaluate(() => {
          const hit = ({ target }: Event): unknown =>
            Object.assign(window, { hit: target instanceof Element && target.className });
          document.addEventListener('gc.drag.click', hit, { capture: true, once: true });
        });
      await pointer.down(x + width / 2, y + height * 0.8);
      await pointer.wait(50);
      await pointer.up();
      await pointer.wait(PAUSE - 50);
    }
  });
  return page.evaluate('hit');
}

const plot = (page: Page, crd: string): Promise<void> => page.locator(`#s_${crd}`).click();

/** The layers above the farm: how each one opens, and where a tap closes it. */
const LAYERS: Record<string, [open: (page: Page) => Promise<unknown>, closes: string]> = {
  'a message': [(page) => page.evaluate("theGame.onError(404, { msg: 'Hello' })"), '.gc_alert .exit'],
  'a plot': [(page) => plot(page, '0_4'), '#viewPlot .close'],
  'a question': [(page) => plot(page, '3_0'), '#noConfirm'],
  'the wallet': [(page) => page.locator('.moneyBox').click(), '.dialogContainer .close'],
  'the news': [(page) => page.locator('#feedsBtn').click(), '.navBase'],
  'the plots to move': [
    async (page) => {
      await plot(page, '0_4');
      await press(page, 'Move plots');
    },
    '.swapCancel',
  ],
};

test('after a tap has closed a layer, a second one does not reach what lies below, even if it is slow @phone', async ({
  page,
}) => {
  await page.clock.install();
  await play(page);
  for (const [what, [open, closes]] of Object.entries(LAYERS)) {
    await open(page);
    const place = page.locator(closes).last();
    expect(await tapTwice(page, place), what).toBe('shield');
    await expect(place).toHaveCount(0);
  }
});

test('a second tap on a hint does not reach what lies below @phone', async ({ page }) => {
  await page.clock.install();
  const credential = { email: 'nina@farm.example', password: 'melons' };
  const reply = await page.request.post('/1/users/register', { data: credential });
  const { apiKey } = await reply.json();
  await start(page, `/fyn5/?apiKey=${apiKey}`);
  await page.getByRole('button', { name: "Let's start!" }).click();
  expect(await tapTwice(page, page.getByRole('button', { name: 'Not now' }))).toBe('shield');
});

const BACK_ACTIONS: [string, (page: Page) => Promise<unknown>][] = [
  ['Escape', (page) => page.keyboard.press('Escape')],
  ["the browser's Back button", (page) => page.goBack()],
  ["the phone's Back button", (page) => page.evaluate("document.dispatchEvent(new Event('backbutton'))")],
];

for (const [name, goBack] of BACK_ACTIONS)
  test(`${name} leads from an expired session to the sign-in @phone`, async ({ page, console }) => {
    await play(page);
    await menu(page, 'store');
    await page.locator('.store .storeButton').first().waitFor();
    await fail(page, '/tradingpost', 401);
    await page.evaluate(() => location.assign('#/trade'));
    await expect(page.getByRole('alertdialog')).toContainText('signed you out');
    await goBack(page);
    await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible();
    console.splice(0);
  });
