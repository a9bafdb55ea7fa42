import type { Locator, Page } from '@playwright/test';
import { dialog, expect, menu, play, press, settled, test } from './game.ts';
import { createPointer, drag, hold, tap, withPausedClock } from './pointerInput.ts';

const top = (area: Locator): Promise<number> => area.evaluate(({ scrollTop }) => scrollTop);

async function open(page: Page, address: string): Promise<void> {
  await page.evaluate((hash) => {
    location.hash = hash;
  }, address);
}

test('long content can be scrolled by touch, without pressing anything @phone', async ({ page }) => {
  await page.setViewportSize({ width: 568, height: 320 });
  await page.clock.install();
  await play(page);
  const friend: string = await (await page.request.get('/1/names/Moss')).json();
  const screens: [address: string, area: string, filled: string][] = [
    ['#/zedo', '.shelves', '.storeButton'],
    ['#/store', '.store > .content', '.storeButton'],
    ['#/blings', '.blings', '.storeButton'],
    [`#/user/${friend}`, '.screen', '.sector'],
  ];
  for (const [address, place, filled] of screens) {
    await open(page, address);
    const area = page.locator(`#main ${place}`);
    const thing = area.locator(filled).first();
    await thing.waitFor();
    await withPausedClock(page, () => drag(thing, { dy: -120 }));
    await expect.poll(() => top(area), address).toBeGreaterThan(50);
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }

  await open(page, '#/');
  await page.locator('#s_1_0').click();
  await press(page, 'From store');
  const item = dialog(page).locator('.itemGrid .storeButton').first();
  const height = async (): Promise<number> => (await item.boundingBox())?.y ?? 0;
  // After a new layer has appeared, the game ignores taps for a moment.
  await expect(page.locator('.shield')).toHaveCount(0);
  const before = await height();
  // The items may still be loading during the first swipe.
  await expect(async () => {
    await withPausedClock(page, () => drag(item, { dy: -120 }));
    await expect.poll(height, { timeout: 3000 }).toBeLessThan(before - 50);
  }).toPass();
});

test('pulling down a list loads new data @phone', async ({ page }) => {
  await play(page);
  await open(page, '#/store');
  const area = page.locator('.store > .content');
  await area.locator('.storeButton').first().waitFor();
  const asked = page.waitForRequest(/personalStore\/items/);
  await drag(area, { dy: 120 });
  await asked;
});

test('controls react to a touch immediately, also under their picture, and a ring indicates a hold @phone', async ({
  page,
}) => {
  await play(page);
  const pointer = await createPointer(page, 'touch');
  const touched: [address: string, control: string, part: string, held: boolean][] = [
    ['#/', '.sector:has(.harvest)', '.itemImage', true],
    ['#/', '#menuBar > button', 'img', false],
    ['#/', '.moneyBox > .money', 'img', false],
    ['#/store', '.storeButton', 'img', true],
    ['#/friends', '.friendList > .playerRow', '.player > img', true],
  ];
  for (const [address, place, part, held] of touched) {
    await open(page, address);
    const control = page.locator(place).first();
    const touchedPart = control.locator(part).first();
    await touchedPart.tap({ trial: true });
    const box = await touchedPart.boundingBox();
    if (!box) throw new Error(`Not visible: ${place}`);
    // Checks the styles during the event itself, even if the machine is busy. After that, the hold may open a dialog
    // and remove the control.
    await control.evaluate((element: HTMLElement, place) => {
      const look = (): void => {
        for (const sinking of element.getAnimations()) sinking.finish();
        const sunk = Number(getComputedStyle(element).scale) < 1;
        document.body.dataset.seen = `${place}: ${sunk} ${Boolean(document.querySelector('.gc_ring'))}`;
      };
      document.addEventListener('touchstart', () => queueMicrotask(look), { once: true });
    }, place);
    await pointer.down(box.x + box.width / 2, box.y + box.height / 2);
    await expect(page.locator('body')).toHaveAttribute('data-seen', `${place}: true ${held}`);
    await pointer.move(box.x, box.y + 60);
    await pointer.up();
    await expect(page.locator('.gc_ring')).toHaveCount(0);
  }
});

test('a hold can also be triggered by keyboard, and closing its dialog restores the focus', async ({
  page,
}) => {
  await play(page);
  await open(page, '#/store');
  const item = page.locator('.store .storeButton').first();
  await hold(item);
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await item.press('Shift+Enter');
  await expect(page.getByRole('dialog')).toHaveCount(1);
  await page.keyboard.press('Escape');
  await expect(item).toBeFocused();
});

test('a double tap leaves the news open, and going back from a leaderboard restores the scroll position', async ({
  page,
}) => {
  await play(page);
  const feeds = page.locator('.feedsWrapper');
  await page.locator('#feedsBtn').dblclick();
  await expect(feeds.getByRole('list')).toBeVisible();
  await page.locator('#nav .navBase').click({ position: { x: 20, y: 700 } });
  await expect(feeds).toBeHidden();

  await open(page, '#/leaderboard');
  const board = page.locator('.board[data-id="17"]');
  await board.scrollIntoViewIfNeeded();
  await board.locator('.all').click();
  await page.locator('#backBtn').click();
  await expect(board).toBeInViewport();
});

/** On iPhones, the keyboard covers up to this share of the window, whose size does not change. */
const KEYBOARD = [
  { width: 375, height: 667, share: 0.45 },
  { width: 667, height: 375, share: 0.65 },
];

for (const { width, height, share } of KEYBOARD) {
  test(`on an iPhone (${width} x ${height}), the keyboard covers neither the text field nor the buttons of a dialog @phone`, async ({
    page,
  }) => {
    // Only browsers on iPhones support this property.
    await page.route('**/css/app.css*', async (route) => {
      const response = await route.fetch();
      const body = (await response.text()).replace('(-webkit-touch-callout:none)', '(display:block)');
      await route.fulfill({ response, body });
    });
    await page.setViewportSize({ width, height });
    await play(page);
    await menu(page, 'zedo');
    for (const action of ['Sell', 'Auction']) {
      await page.locator('.storeButton').first().click();
      await press(page, action);
      const field = dialog(page).getByRole('spinbutton').last();
      const button = dialog(page).getByRole('button', { name: action });
      // Animations do not change this value.
      const offset = (): Promise<number> =>
        dialog(page).evaluate((element: HTMLElement) => element.offsetTop);
      await field.waitFor();
      const opened = await offset();
      await settled(page);
      expect(await offset(), `${action}: the dialog moved after it had opened`).toBe(opened);
      await tap(field);
      // The dialog moves when the keyboard opens.
      await expect(async () => {
        const [above, below] = [await field.boundingBox(), await button.boundingBox()];
        expect(above?.y, action).toBeGreaterThan(0);
        expect(above && above.y + above.height, action).toBeLessThan(below?.y ?? 0);
        expect(below && below.y + below.height, action).toBeLessThan(height * (1 - share));
      }).toPass();
      // The tap closes the keyboard, and the dialog becomes longer.
      await tap(button);
      await expect(field).toBeHidden();
      await page.keyboard.press('Escape');
      await page.keyboard.press('Escape');
    }
  });
}
