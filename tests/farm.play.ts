/*
 * Works on the plots of a farm by tap, hold, drag and keyboard, alone or with a second player, and
 * checks the plots and the balance afterwards. A plot's status mark that disappears is the sign
 * that watering or harvesting has taken effect. Requests to the server prepare items, let other
 * players act or order faulty responses, and they are sent before the step that they are meant to
 * influence. The last group delays, loses or refuses responses and checks that the farm still ends
 * up in the right state.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, expectFarm, fail, menu, money, play, press, settled, test } from './game.ts';
import { drag, hold } from './pointerInput.ts';

const plot = (page: Page, crd: string): Locator => page.locator(`#s_${crd}`);
const status = (page: Page, crd: string): Locator => plot(page, crd).locator('.status');

test('a tap waters, a hold harvests, and an empty plot can be planted from the barn or from the store', async ({
  page,
}) => {
  const farm = await play(page);
  await plot(page, '0_1').click();
  await expect(status(page, '0_1')).toHaveCount(0);

  // Ten helpers from a friend increase the harvest.
  await page.request.post('/local/give', { data: { to: 'moss', items: { Butterfly: 10 } } });
  // Moss sends the helpers under his own key, so they must have been given to him first. They must
  // also arrive before the harvest that they increase.
  await page.request.post(`/fynapi/1/sanctuary/${farm}/cupid/608`, {
    headers: { 'api-key': 'moss' },
    data: { source: 'inventory', quantity: 10 },
  });
  // The result of the harvest is visible for a moment, even with reduced motion.
  const read = page.waitForFunction(() => {
    const bonus = document.querySelector('.itemCount .bonus');
    return bonus?.textContent === '+1' && bonus.checkVisibility({ opacityProperty: true });
  });
  // The wait for the bonus is already running when the hold begins. Started afterwards, it could
  // miss the short moment in which the bonus is visible.
  await hold(plot(page, '0_0'));
  await read;
  await expect(status(page, '0_0')).toHaveCount(0);

  await plot(page, '1_0').click();
  await press(page, 'From barn');
  await press(page, /Carrot/);
  await expect(plot(page, '1_0').locator('.itemImage')).toBeVisible();

  // The price is checked as a difference: the seed costs 5, so a balance of 500 would become 495.
  const before = Number(await money(page, 'bb').textContent());
  await plot(page, '1_1').click();
  await press(page, 'From store');
  await press(page, /Corn/);
  await expect(plot(page, '1_1').locator('.itemImage')).toBeVisible();
  await expect(money(page, 'bb')).toHaveText(String(before - 5));
});

test('a picture that fails to load is requested again', async ({ page }) => {
  // The counter is raised before it is compared: requests 1 and 2 get a body that is no picture,
  // and request 3 goes through to the server. The final count of 3 also shows that nothing is
  // requested again after the success.
  let asked = 0;
  await page.route(/\/fyn\/Corn/, (route) =>
    ++asked < 3 ? route.fulfill({ contentType: 'image/png', body: 'broken' }) : route.continue(),
  );
  await play(page);
  await expect(plot(page, '0_0').locator('.itemImage')).toBeVisible();
  await expect(page.locator('.arriving')).toHaveCount(0);
  expect(asked).toBe(3);
});

test('a locked plot can be opened for barn bucks', async ({ page }) => {
  await play(page);
  const locked = plot(page, '3_0');
  await locked.click();
  await press(page, 'OK');
  await expect(locked.locator('.locked')).toHaveCount(0);
  await expect(money(page, 'bb')).toHaveText('450');
});

test('going back discards the new order of the plots', async ({ page }) => {
  await play(page);
  const open = async (): Promise<void> => {
    await plot(page, '0_4').click();
    await press(page, 'Move plots');
  };
  // The locators go by position, not by plant, so nth(1) is whatever is in second place now. Corn
  // moves from place 0 to 1 by pointer and from 1 to 2 by keyboard.
  const names = page.locator('.swapplots > .sector');
  await open();
  await expect(names.nth(0)).toHaveAccessibleName('Corn');
  // First by pointer, then by keyboard.
  await names.nth(0).click();
  await names.nth(1).click();
  await expect(names.nth(1)).toHaveAccessibleName('Corn');
  await names.nth(1).press('Enter');
  await names.nth(2).press('Enter');
  await expect(names.nth(2)).toHaveAccessibleName('Corn');
  // Leaves without pressing "Done", so the plot 0_0 must still hold the corn although it was last
  // displayed in the third place.
  await page.goBack();
  await expect(names).toHaveCount(0);
  await expect(page.locator('.currentView')).toHaveText('My farm');
  await expect(plot(page, '0_0')).toHaveAccessibleName('Corn: Harvest');
});

test('swapping two plots costs the price of one swap', async ({ page }) => {
  await play(page);
  await plot(page, '0_4').click();
  await press(page, 'Move plots');
  const places = page.locator('.swapplots > .sector');
  await settled(page);
  await drag(places.nth(0), places.nth(1));
  await expect(page.locator('.swapsnum')).toHaveText('1');
  await page.getByRole('button', { name: 'Done' }).click();
  // One swap moves two plots, which is why the counter shows 1 and this message says 2.
  await expect(page.getByRole('dialog').last()).toContainText('You have moved 2 plots');
  await expect(plot(page, '0_1')).toHaveAccessibleName('Corn: Harvest');
  await expect(money(page, 'cropCoins')).toHaveText('4');
});

test('a gift from the phone company is offered until the player has picked it up', async ({
  page,
  context,
}) => {
  // The script runs at each load before the page's own scripts, so the key is also there after the
  // reload. No load follows the "OK", so the key can be checked for its removal at the end.
  await page.addInitScript(() => localStorage.setItem('rdr', 'a&b'));
  await play(page);
  await press(page, 'Never mind');
  await page.reload();
  // Listens before the press, since the new page could otherwise open unnoticed.
  const opened = context.waitForEvent('page');
  await press(page, 'OK');
  // The ampersand tests the encoding: unescaped, it would end the parameter, and the result would
  // be "a".
  expect(new URL((await opened).url()).searchParams.get('rdr_token')).toBe('a&b');
  expect(await page.evaluate(() => localStorage.getItem('rdr'))).toBeNull();
});

test('a friend’s action on a farm is immediately visible to its owner @desktop', async ({
  page,
  other: moss,
}) => {
  // The message channel opens a moment after the start.
  const channel = page.waitForRequest(/\/1\/tubes\//);
  const userId = await play(page);
  await play(moss, 'moss');
  await moss.goto(`/fyn5/#/user/${userId}`);
  await expect(status(moss, '0_1')).toBeVisible();
  // The action has to wait for the channel. Without it, the owner's page might not be listening
  // yet when the plot is watered.
  await channel;
  await plot(moss, '0_1').click();
  await expect(status(moss, '0_1')).toHaveCount(0);
  await expect(status(page, '0_1')).toHaveCount(0);

  // If another player plants first, the list of seeds closes.
  await plot(moss, '1_4').click();
  await press(moss, 'From store');
  // Reed plants while Moss still has the list of seeds open for the same plot, so the choice of
  // corn below comes too late.
  await page.request.post(`/fynapi/1/user/${userId}/plot/1_4/place/101?plotType=sector`, {
    headers: { 'api-key': 'reed' },
    data: { source: 'store', payType: 'bb' },
  });
  await press(moss, /Corn/);
  await expect(moss.getByText('Something is already there.')).toBeVisible();
  await expect(moss.locator('#plantItem')).toHaveCount(0);
});

test('two friends exchange plants, and each sees the other’s offer @phone', async ({ page, other }) => {
  await play(other, 'moss');
  const owner = await other.evaluate(() => JSON.parse(localStorage.user).userId);
  await play(page);
  await page.goto(`/fyn5/#/user/${owner}`);
  for (const trader of [page, other]) {
    await plot(trader, '1_4').click();
    await press(trader, 'Trade');
    await press(trader, /Carrot/);
  }
  // The player's own offer and the other's offer, both carrots, make two.
  await expect(page.locator('.tradeDetail').getByText('Carrot')).toHaveCount(2);
  await press(other, 'Accept');
  await expect(plot(other, '1_4').locator('.itemImage')).toBeVisible();
  await expect(page.getByRole('dialog')).toContainText('Planted by');
});

test.describe('with an unreliable connection', () => {
  const failures = [
    { name: 'a slow response', path: '/build', status: 200, delay: 2000 },
    {
      name: 'a response that is lost after the server has watered the plot',
      path: '/build',
      status: 0,
      delay: 0,
    },
    { name: 'a server error', path: '/build', status: 500, delay: 0 },
  ];
  for (const { name, ...order } of failures) {
    test(`${name} blocks no plot, and the plot is watered in the end`, async ({ page, console }) => {
      await play(page);
      // Only one request is affected, so the second tap meets a server that responds normally.
      await page.request.post('/local/fail', { data: { ...order, times: 1 } });
      await plot(page, '0_1').click();
      await expect(plot(page, '0_1').locator('.wait')).toHaveCount(0);
      // If the response was lost, the server has already watered the plot, and this tap must cope
      // with work that is done.
      await plot(page, '0_1').click();
      await expect(status(page, '0_1')).toHaveCount(0);
      console.splice(0);
    });
  }

  test('a purchase whose response is lost is charged once', async ({ page, console }) => {
    await play(page);
    await fail(page, '/place/', 0);
    await plot(page, '1_1').click();
    await press(page, 'From store');
    // The wait is set up before the press so that the request cannot slip by. The test waits for
    // the request and not for the response, because the response is lost.
    const sent = page.waitForRequest('**/place/**');
    await press(page, /Corn/);
    await sent;
    await page.waitForTimeout(500);
    // Loading the page again replaces what it had assumed with what the server has recorded.
    await page.reload();
    await expectFarm(page);
    await expect(plot(page, '1_1').locator('.itemImage')).toBeVisible();
    // One seed for 5 leaves 495 of 500. A second charge would leave 490.
    await expect(money(page, 'bb')).toHaveText('495');
    console.splice(0);
  });

  test('a response that arrives after the player has left does not affect other screens', async ({
    page,
  }) => {
    await play(page);
    await page.request.post('/local/fail', { data: { path: '/build', status: 200, delay: 1500 } });
    await plot(page, '0_1').click();
    await menu(page, 'zedo');
    await expect(page.locator('.shelves')).toBeVisible();
    // Longer than the ordered delay of 1500 ms, so the late response falls into this pause while
    // the other screen is open.
    await page.waitForTimeout(1800);
    await expect(page.locator('.shelves')).toBeVisible();
    await menu(page, 'myfarm');
    await expect(status(page, '0_1')).toHaveCount(0);
  });
});
