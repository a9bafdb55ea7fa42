import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Page } from '@playwright/test';
import { expect, play, settled, test } from './game.ts';

/** The accessibility checker axe-core, which runs in the page. */
const AXE = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** The game prevents zooming with two fingers on purpose. */
const faults = (page: Page): Promise<string[]> =>
  page.evaluate(`axe
    .run({ resultTypes: ['violations'], rules: { 'meta-viewport': { enabled: false } } })
    .then(({ violations }) => violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => id + ': ' + html)))`);

/**
 * Together, these screens contain every kind of row, card, field and tab. Some also have an element that opens a
 * dialog.
 */
const SCREENS: [hash: string, waits: string, opens?: string][] = [
  ['#/', '#s_0_4[aria-label]', '#s_0_4'],
  ['#/zedo', '.storeButton', '.storeButton'],
  ['#/store', '.storeButton', '.storeButton'],
  ['#/friends', '.playerRow .farmStatus img', '.playerRow .player'],
  ['#/mail', '.chats p'],
  ['#/team', '[role=tab]'],
  ['#/forum', '.said'],
  ['#/auctions', '.auction', '.auction .goods'],
  ['#/leaderboard', '.score'],
  ['#/calendar', '.cell'],
  ['#/settings', '[role=switch]'],
];

test('all screens and their dialogs are accessible', async ({ page }) => {
  await play(page);
  await page.evaluate(AXE);
  for (const [hash, waits, opens] of SCREENS) {
    await page.evaluate((target) => location.assign(target), hash);
    await page.locator(waits).first().waitFor();
    expect(await faults(page), hash).toEqual([]);
    if (!opens) continue;
    await page.locator(opens).first().click();
    await page.getByRole('dialog').waitFor();
    await settled(page);
    expect(await faults(page), `what opens on ${hash}`).toEqual([]);
    await page.keyboard.press('Escape');
  }
});

test('screen readers announce when plants are ready, what items cost, and what a harvest has brought @desktop', async ({
  page,
}) => {
  await play(page);
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  await expect(button(/^Pumpkin: ready by .*\d+:\d\d/)).toBeVisible();
  await expect(button('Locked: Rent plots').first()).toBeVisible();
  await button('Corn: Harvest').press('Shift+Enter');
  await expect(page.getByRole('log')).toMatchAriaSnapshot(`
    - log:
      - img "Corn"
      - text: /×\\d+/`);
  await page.locator('#menuBar').getByRole('button', { name: 'Store' }).press('Enter');
  await expect(button(/^Sale .+ Barn bucks \d+$/).first()).toBeVisible();
});
