import type { Locator } from '@playwright/test';
import sharp from 'sharp';
import { dialog, expect, expectFarm, play, press, test } from './game.ts';

/** Returns a photo of 12 megapixels, red above blue, with the EXIF orientation of a phone that was held upright. */
async function snapshot(): Promise<Buffer> {
  const [width, height] = [4000, 3000];
  const left = await sharp({ create: { width: width / 2, height, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
  return sharp({ create: { width, height, channels: 3, background: 'blue' } })
    .composite([{ input: left, left: 0, top: 0 }])
    .withMetadata({ orientation: 6 })
    .jpeg()
    .toBuffer();
}

/** Returns the colours near the top and the bottom of a portrait. */
async function colours(portrait: Locator): Promise<string[]> {
  const address = await portrait.evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());
  const { data, info } = await sharp(Buffer.from(address.split(',')[1] ?? '', 'base64'))
    .removeAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  return [0.1, 0.95].map((part) => {
    const at = (Math.floor(part * info.height) * info.width + 4) * info.channels;
    const [red = 0, , blue = 0] = data.subarray(at);
    if (red > 200) return 'red';
    return blue > 200 ? 'blue' : blue > 90 ? 'dark blue' : 'another';
  });
}

test('a large photo becomes the player’s portrait, and is marked as pending until it is approved', async ({
  page,
}) => {
  await play(page);
  await page.goto('/fyn5/#/settings');
  await page.getByRole('tab', { name: 'Profile' }).click();
  const sent = page.waitForRequest(/photos\/profiles/);
  await page.locator('input[type=file]').setInputFiles({
    name: 'snapshot.jpg',
    mimeType: 'image/jpeg',
    buffer: await snapshot(),
  });
  const [, data = ''] = (await sent).postDataJSON().split(',');
  const { width, height } = await sharp(Buffer.from(data, 'base64')).metadata();
  expect([width, height]).toEqual([375, 500]);

  const faces = [page.locator('#nav .profilePic'), page.locator('.profileHead .profilePic')];
  for (const face of faces) await expect.poll(() => colours(face)).toEqual(['red', 'dark blue']);
  await expect(page.locator('.album .pending')).toHaveText('Pending');
  await page.request.post('/local/approve', { data: { to: 'fern' } });
  for (const face of faces) await expect.poll(() => colours(face)).toEqual(['red', 'blue']);
  await expect(page.locator('.album .pending')).toHaveCount(0);
});

test('the player can switch to another account on the same device and back', async ({ page }) => {
  for (const player of ['moss', 'fern']) await play(page, player);
  for (const player of ['Moss', 'Fern']) {
    await page.locator('.profilePicBox').click();
    await press(page, player);
    await expect(dialog(page)).toHaveCount(0);
    await expectFarm(page);
    await expect(page.locator('#farmSummary canvas')).toHaveAttribute('aria-label', player);
  }
});
