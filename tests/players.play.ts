import { type BrowserContext, expect, type Page } from '@playwright/test';
import { toolkitPage } from '../playwright.config.ts';
import { openToolkit } from './game.ts';
import type {} from './pages/player.ts';
import { test } from './sharedPages.ts';

/** Opens a client for one player, in the same world as the other players of the test. */
async function join(
  context: BrowserContext,
  world: string,
  key: string,
): Promise<{ page: Page; id: string }> {
  await context.addCookies([{ name: 'world', value: world, url: new URL(toolkitPage('player')).origin }]);
  const page = await context.newPage();
  await openToolkit(page, 'player', `?apiKey=${key}`);
  return { page, id: await page.evaluate(() => window.player.start()) };
}

test('messages, profile changes and friend requests of one player reach the other @desktop', async ({
  context,
  browser,
}) => {
  const world = crypto.randomUUID();
  const headers = { cookie: `world=${world}` };
  await context.request.post(new URL('/local/reset', toolkitPage('player')).href, { headers });
  const fern = await join(context, world, 'fern');
  const other = await browser.newContext();
  const moss = await join(other, world, 'moss');

  const write = (text: string): Promise<unknown> =>
    fern.page.evaluate(([to, message]) => window.player.write(to, message), [moss.id, text] as const);
  const read = (): Promise<unknown> => moss.page.evaluate((id) => window.player.messages(id), fern.id);
  await write('Rain is coming');
  await expect.poll(read).toEqual(['Rain is coming']);
  expect(await moss.page.evaluate(() => window.player.unread())).toBe(1);
  expect(await fern.page.evaluate(() => window.player.unread())).toBe(0);

  // Messages that are sent while the other player is offline arrive later, once and in order.
  await other.setOffline(true);
  await write('Hello?');
  await write('Are you there?');
  await other.setOffline(false);
  await expect.poll(read).toEqual(['Rain is coming', 'Hello?', 'Are you there?']);

  const seen = (): Promise<string | undefined> =>
    fern.page.evaluate((id) => window.player.avatarOf(id), moss.id);
  expect(await seen()).not.toBe('f-nice-01');
  await moss.page.evaluate(() => window.player.chooseAvatar('f-nice-01'));
  await expect.poll(seen).toBe('f-nice-01');

  const friends = (): Promise<string[]> => fern.page.evaluate(() => window.player.friends());
  expect(await friends()).toContain(moss.id);
  await moss.page.evaluate((id) => window.player.removeFriend(id), fern.id);
  await expect.poll(friends).not.toContain(moss.id);
  await fern.page.evaluate(() => window.player.addFriend('moss@farm.example'));
  await expect.poll(() => moss.page.evaluate(() => window.player.requests())).toEqual([fern.id]);
  await moss.page.evaluate(() => window.player.accept());
  await expect.poll(friends).toContain(moss.id);
  await other.close();
});
