import { readdirSync, readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { findOldChromium } from '../tools/oldChromium.mjs';
import { expect, play, signUp, test } from './game.ts';

/** Features that Chromium 111 has, but Safari 16.0 lacks. */
const MISSING = [
  'CompressionStream',
  'DecompressionStream',
  'Document.prototype.startViewTransition',
  'Element.prototype.checkVisibility',
  'String.prototype.isWellFormed',
  'String.prototype.toWellFormed',
  'requestIdleCallback',
];
/** An element of each screen that appears once the screen is loaded. */
const SCREENS = {
  zedo: '.storeButton img',
  store: '.storeButton img',
  friends: '.playerRow .player',
  mail: '.chat .open',
  team: '.teamChat .send',
  fish: '.gc_ibutton.go',
  forum: '.said',
  auctions: '.auction .goods',
  trade: '.card',
  derby: '.button.play',
  spin: '.sspin',
};

/** Expects that no control is too flat to be tapped, and that each one centres its content vertically. */
const expectIntactControls = (page: Page, place: string): Promise<void> => {
  const controls = page.locator(
    '.gc_ibutton > .text, .button, .card, .chat, .playerRow, .storeButton .itemImage',
  );
  const broken = () =>
    controls.evaluateAll((all) => {
      const content = document.createRange();
      const isBroken = (control: Element): boolean => {
        const { top, bottom, height } = control.getBoundingClientRect();
        content.selectNodeContents(control);
        const inside = content.getBoundingClientRect();
        return height < 30 || Math.abs(inside.top - top - (bottom - inside.bottom)) > 10;
      };
      return all
        .filter((control) => control.getClientRects().length && isBroken(control))
        .map((control) => `${control.className}: ${control.textContent}`);
    });
  return expect.poll(broken, place).toEqual([]);
};

test.describe('in the oldest supported browsers @oldest', () => {
  test.skip(!findOldChromium(111), '`npm test` fetches Chromium 111 where it can run');

  test.beforeEach(({ page }) =>
    page.addInitScript((missing) => {
      for (const path of missing) {
        const keys = path.split('.');
        const name = keys.pop() ?? '';
        Reflect.deleteProperty(
          keys.reduce((object, key) => Reflect.get(object, key), globalThis),
          name,
        );
      }
    }, MISSING),
  );

  test('a new player can sign up and reach the farm', async ({ page }) => {
    await page.goto('/fyn5/');
    const press = async (name: string): Promise<void> => {
      const button = page.getByRole('button', { name });
      await button.waitFor();
      await expectIntactControls(page, name);
      await button.click();
    };
    await press('Start');
    await press('Sign up');
    await press('Email');
    await press('Back');
    await press('Back');
    await signUp(page);
    await expectIntactControls(page, 'farm');
  });

  test('all screens are displayed correctly', async ({ page }) => {
    await page.request.post('/local/life', { data: {} });
    await play(page, 'moss');
    for (const [screen, content] of Object.entries(SCREENS)) {
      await page.evaluate((hash) => location.assign(hash), `#/${screen}`);
      await page.locator(content).first().waitFor();
      await expectIntactControls(page, screen);
    }
  });
});

test('the game also starts on the second visit in an older browser @older', async ({ page }) => {
  test.skip(!findOldChromium(119), '`npm test` fetches Chromium 119 where it can run');
  // Some browsers crash only when they load cached files.
  for (const _visit of ['first', 'second']) {
    await page.goto('/fyn5/');
    await page.getByRole('button', { name: 'Start' }).waitFor();
  }
});

test('the built files contain no syntax that the oldest browsers cannot read @desktop', () => {
  const filesIn = (folder: string): string[] =>
    readdirSync(`dist/${folder}`).map((file) => readFileSync(`dist/${folder}/${file}`, 'utf8'));
  for (const script of filesIn('fyn5/js')) expect(script).not.toMatch(/\(\?<[=!]/);
  // Chrome 117 to 121 crash if a cached style sheet contains `@starting-style`.
  for (const sheet of [...filesIn('fyn5/css'), ...filesIn('gc/kp/static/css')])
    expect(sheet).not.toMatch(/color-mix\(|:dir\(|@starting-style|\dr?lh\b|content:[^;{}]*\/ ""/);
});

test('an unsupported browser immediately shows a message in its own language, and nothing else', async ({
  page,
}) => {
  const asked: string[] = [];
  page.on('request', (request) => asked.push(new URL(request.url()).pathname));
  await page.route('**/fyn5/', async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replace('container-type: size', 'container-type: unheard-of');
    await route.fulfill({ response, body });
  });
  await page.goto('/fyn5/');
  await expect(page.getByText('This browser cannot show the game.')).toBeInViewport();
  await page.addInitScript(() => Object.defineProperty(navigator, 'language', { value: 'es-MX' }));
  await page.reload();
  await expect(page.getByText('Este navegador no puede mostrar el juego.')).toBeInViewport();
  expect(asked.filter((path) => path.startsWith('/1/'))).toEqual([]);
});

test('browsers that darken pages automatically leave all pages bright @phone', async ({ page }) => {
  const client = await page.context().newCDPSession(page);
  await client.send('Emulation.setScriptExecutionDisabled', { value: true });
  await page.emulateMedia({ colorScheme: 'dark' });
  const screenshot = async (enabled: boolean): Promise<string> => {
    await client.send('Emulation.setAutoDarkModeOverride', { enabled });
    return (await page.screenshot()).toString('base64');
  };
  for (const name of readdirSync('fyn5')) {
    await page.goto(`/fyn5/${name}`);
    // The first screenshot of a picture can differ slightly.
    await expect.poll(async () => (await screenshot(true)) === (await screenshot(false)), name).toBe(true);
  }
  await client.detach();
});
