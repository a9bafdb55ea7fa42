import { readdirSync, readFileSync } from 'node:fs';
import { expect, signUp, start, test } from './game.ts';

/** What Safari 16.0 or Chrome 111 do not have yet: some of it single calls, and some of it all that a thing can do. */
const LACKING = [
  'AbortSignal.any',
  'Array.fromAsync',
  'CompressionStream',
  'DecompressionStream',
  'Document.prototype.startViewTransition',
  'Element.prototype.checkVisibility',
  'Element.prototype.moveBefore',
  'HTMLElement.prototype.showPopover',
  'HTMLSelectElement.prototype.showPicker',
  'Intl.DurationFormat',
  'Iterator.prototype.*',
  'Map.groupBy',
  'Object.groupBy',
  'Promise.try',
  'Promise.withResolvers',
  'RegExp.escape',
  'Set.prototype.difference',
  'Set.prototype.intersection',
  'Set.prototype.isSubsetOf',
  'Set.prototype.union',
  'String.prototype.isWellFormed',
  'String.prototype.toWellFormed',
  'URL.canParse',
  'URL.parse',
  'requestIdleCallback',
];
const SCREENS = {
  zedo: 'Barn',
  store: 'Store',
  friends: 'My friends',
  mail: 'Mail',
  team: 'My team',
  forum: 'Forums',
  auctions: 'Auction house',
  trade: 'Trading post',
  derby: 'Fishing derby',
  spin: 'SPIN',
};

test('the oldest browsers lead a new player to the farm and show all rooms @phone', async ({ page }) => {
  await page.addInitScript((lacking) => {
    for (const path of lacking) {
      const way = path.split('.');
      const name = way.pop() ?? '';
      const owner = way.reduce((thing, key) => Reflect.get(thing, key), globalThis);
      for (const one of name === '*' ? Object.getOwnPropertyNames(owner) : [name])
        Reflect.deleteProperty(owner, one);
    }
  }, LACKING);
  await start(page);
  await signUp(page);
  for (const [screen, title] of Object.entries(SCREENS)) {
    await page.goto(`/fyn5/#/${screen}`);
    await expect(page.locator('#nav .currentView')).toHaveText(title);
    await expect(page.locator('#wait')).toHaveCount(0);
  }
});

test('the oldest browsers can read what is built @desktop', () => {
  const filesIn = (folder: string): string[] =>
    readdirSync(`dist/${folder}`).map((file) => readFileSync(`dist/${folder}/${file}`, 'utf8'));
  for (const script of filesIn('fyn5/js')) expect(script).not.toMatch(/\(\?<[=!]/);
  for (const sheet of [...filesIn('fyn5/css'), ...filesIn('gc/kp/static/css')])
    expect(sheet).not.toMatch(/color-mix\(|:dir\(|\dr?lh\b|content:[^;{}]*\/ ""/);
});

test('who has an older browser reads so at once, in its language, and nothing else', async ({ page }) => {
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
