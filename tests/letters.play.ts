import type { Locator, Page, Request } from '@playwright/test';
import type { TubeMessage } from '../src/vod/records.ts';
import { addLatency, expect, fail, menu, money, play, press, test } from './game.ts';

const DAY = 86_400_000;

const idOf = async (page: Page, name: string): Promise<string> =>
  (await page.request.get(`/1/names/${name}`)).json();

/** Sends a message from Moss to Fern. */
async function write(page: Page, text: string): Promise<void> {
  const fern = await idOf(page, 'Fern');
  await page.request.post(`/1/imsgs/${fern}`, { headers: { 'api-key': 'moss' }, data: { text } });
}

const open = (page: Page, hash: string): Promise<void> =>
  page.evaluate((address) => {
    location.hash = address;
  }, hash);

const mark = (page: Page) => page.locator('#mailBtn.new');

test('two tabs show the same messages, the same team, and the same money after founding it', async ({
  page,
  tab,
}) => {
  const moss = await idOf(page, 'Moss');
  const listens = tab.waitForRequest('**/1/tubes/*');
  await play(tab);
  await listens;
  await play(page);
  // The new tab does not receive messages from the server yet.
  await write(page, 'Come and see');
  for (const one of [page, tab]) await expect(mark(one)).toBeVisible();

  await open(page, `#/mail/${moss}`);
  await expect(page.locator('.chatView')).toContainText('Come and see');
  await expect(mark(tab)).toHaveCount(0);
  await open(page, '#/');
  await write(page, 'It is ripe');
  await open(tab, '#/mail');
  const count = tab.locator('.chat', { hasText: 'It is ripe' }).locator('.count');
  await expect(count).toHaveText('1');
  await open(page, `#/mail/${moss}`);
  await expect(count).toHaveCount(0);

  await menu(tab, 'team');
  await menu(page, 'team');
  await page.getByRole('button', { name: 'Start a team' }).click();
  await page.getByRole('dialog').getByRole('textbox').fill('Night Owls');
  await press(page, 'Start a team');
  for (const one of [page, tab]) {
    await expect(one.locator('.teamHead')).toContainText('Night Owls');
    await expect(money(one, 'credits')).toHaveText('80');
  }
  await tab.locator('.teamChat').getByRole('textbox').fill('/leave');
  await tab.keyboard.press('Enter');
  await press(tab, 'OK');
  await expect(page.getByRole('button', { name: 'Start a team' })).toBeVisible();

  // The player returns to a tab while a message is on its way to the one that receives them.
  await open(tab, '#/');
  const isTube = (request: Request): boolean => request.url().includes('/1/tubes/');
  await page.route(/\/1\/tubes\//, async (route) => {
    await route.fetch();
    const hungUp = page.waitForEvent('requestfailed', isTube);
    await tab.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await hungUp;
  });
  const asked = page.waitForRequest(isTube);
  await write(page, 'Good morning');
  await asked;
  await write(page, 'On its way');
  await open(tab, '#/mail');
  await expect(tab.locator('.chat')).toContainText('On its way');
});

test('messages are kept if the device’s clock is days ahead or behind @phone', async ({ page }) => {
  await play(page);
  await write(page, 'Come and see');
  await expect(mark(page)).toBeVisible();
  for (const days of [9, -9]) {
    await page.clock.setSystemTime(Date.now() + days * DAY);
    await page.reload();
    await expect(mark(page)).toBeVisible();
    await write(page, `${days} days off`);
    await open(page, '#/mail');
    await expect(page.locator('.chat')).toContainText(`${days} days off`);
  }
});

test('messages can be read offline, even if the author’s profile was loaded days ago @phone', async ({
  page,
  console,
}) => {
  await play(page);
  await write(page, 'Come and see');
  await open(page, '#/mail');
  await expect(page.locator('.chat .name')).toHaveText('Moss');
  await open(page, '#/');
  await page.clock.setSystemTime(Date.now() + 3 * DAY);
  await page.context().setOffline(true);
  await open(page, '#/mail');
  await page.locator('.chat', { hasText: 'Moss' }).locator('.open').click();
  await expect(page.locator('.chatView')).toContainText('Come and see');
  await expect(page.locator('.currentView')).toContainText('Moss');
  console.splice(0);
});

const isTextSelected = (field: HTMLInputElement | HTMLTextAreaElement): boolean =>
  Number(field.selectionEnd) - Number(field.selectionStart) === field.value.length;

test('messages sent in quick succession arrive in order, and the text of a failed one returns to the field', async ({
  page,
  console,
}) => {
  await play(page);
  await addLatency(page, 300, 500);
  const typeAll = async (place: Locator, path: string): Promise<void> => {
    const field = place.getByRole('textbox');
    await field.click();
    await fail(page, path, 500);
    for (const line of ['one', 'two', 'three', 'four']) {
      await field.pressSequentially(line, { delay: 40 });
      await field.press('Enter');
      // The text of a failed message returns to the field and is selected, so that the next one replaces it.
      await expect.poll(() => field.evaluate(isTextSelected)).toBe(true);
    }
    await expect(field).toHaveValue('one');
  };
  await open(page, `#/mail/${await idOf(page, 'Moss')}`);
  await typeAll(page.locator('.chatView'), '/imsgs/');
  await expect(page.locator('.message .msg')).toHaveText(['two', 'three', 'four']);
  await open(page, '#/');
  await page.locator('#farmSummary').click();
  // The comments have been loaded, so the next request is the first new comment.
  await expect(page.locator('.comments > .empty')).toBeVisible();
  await typeAll(page.getByRole('dialog'), '/comment');
  await expect(page.locator('.commentBox .said > div')).toHaveText(['four', 'three', 'two']);
  console.splice(0);
});

test('messages sent in quick succession all arrive, even if the player closes the game right after the last one @phone', async ({
  page,
  tab,
}) => {
  const headers = { 'api-key': 'moss' };
  const lines = ['one', 'two', 'three', 'four'];
  await play(tab);
  const { user: moss } = await (await page.request.get('/1/me', { headers })).json();
  await page.request.post('/local/fail', {
    data: { path: '/imsgs/', status: 200, late: 500, times: lines.length },
  });
  await open(tab, `#/mail/${moss.userId}`);
  const field = tab.locator('.chatView').getByRole('textbox');
  for (const line of lines) {
    await field.fill(line);
    await field.press('Enter');
    await expect(field).toHaveValue('');
  }
  // A busy tab takes some time to close.
  await Promise.all([tab.waitForEvent('close'), tab.close({ runBeforeUnload: true })]);
  const arrived = new Set<string>();
  const countArrived = async (): Promise<number> => {
    const answer = await page.request.get(`/1/tubes/${moss.tubeId}`, { headers });
    const letters: TubeMessage[] = await answer.json();
    for (const { msg } of letters) arrived.add(msg?.text ?? '');
    return arrived.size;
  };
  await expect.poll(countArrived).toBe(lines.length);
});

test('while the on-screen keyboard covers half of the chat, sent and new messages do not move the text field @phone', async ({
  page,
}) => {
  await play(page);
  for (const text of ['One', 'Two', 'Three', 'Four', 'Five', 'Six', 'Seven', 'Eight'])
    await write(page, text);
  await open(page, `#/mail/${await idOf(page, 'Moss')}`);
  await expect(page.locator('.chatView')).toContainText('Eight');
  const field = page.locator('.chatView input');
  await field.tap();
  await page.setViewportSize({ width: 390, height: 460 });
  await field.pressSequentially('Hello');
  const top = async (): Promise<number | undefined> => (await field.boundingBox())?.y;
  const before = await top();
  await field.press('Enter');
  await expect(page.locator('.message').last()).toContainText('Hello');
  await write(page, 'Nine');
  await expect(page.locator('.message').last()).toContainText('Nine');
  expect(await top()).toBe(before);
});
