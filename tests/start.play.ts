/*
 * Takes players from the first page through sign-in to the farm, and disturbs this path with lost
 * connections, refused requests, missing files and shifted clocks. A test usually prepares the
 * disturbance before it opens the game, because many requests are sent during the start. It then
 * answers the dialogs as a player would and ends on the farm or at the expected message. Tests
 * that provoke errors finally empty the `console` array, which has collected their messages.
 */
import type { Page, Route } from '@playwright/test';
import {
  dialog,
  expect,
  expectFarm,
  fail,
  fastForwardTo,
  menu,
  money,
  play,
  press,
  settled,
  signUp,
  start,
  test,
} from './game.ts';
import { drag, tap } from './pointerInput.ts';

/** Goes from the first step of the sign-in to the form, and fills it in. */
async function fillInAs(page: Page, name: string): Promise<void> {
  // Stops before the form is submitted. The callers press Enter themselves, so that they can first
  // cut the connection or hold back the login request.
  await page.getByRole('button', { name: 'Log in' }).click();
  await page.getByRole('button', { name: 'Email' }).click();
  await page.getByRole('textbox', { name: 'Email' }).fill(`${name}@farm.example`);
  await page.getByRole('textbox', { name: 'Password' }).fill(`farm${name}`);
}

test('a new player sees the carousel, signs up and reaches the farm', async ({ page }) => {
  await page.goto('/fyn5/');
  await expect(page.locator('#frame .ribbon')).toHaveText('Grow your farm');
  // Nobody swipes here. The second expectation passes only once the carousel has turned its page
  // by itself.
  await expect(page.locator('#frame .ribbon')).toHaveText('Trade with friends');
  await page.getByRole('button', { name: 'Start' }).click();
  await signUp(page);
});

test('a player who only follows the hints harvests, sells and buys @phone', async ({ page }) => {
  const credential = { email: 'nina@farm.example', password: 'melons' };
  const reply = await page.request.post('/1/users/register', { data: credential });
  const { apiKey } = await reply.json();
  await start(page, `/fyn5/?apiKey=${apiKey}`);
  await page.getByRole('button', { name: "Let's start!" }).click();
  const hint = page.locator('#tutorial');
  // Waits for the hints in the given order and taps the element that each one highlights. A part
  // of the text is enough, but a missing hint stops the test at that point.
  const follow = async (...hints: string[]): Promise<void> => {
    for (const text of hints) {
      await expect(hint).toContainText(text);
      await settled(page);
      // The highlighted element pulses.
      await tap(page.locator('.tutorialAnchor'), { moves: true });
    }
  };
  // Taps the button inside the hint instead of the highlighted element, so the step itself is not
  // carried out.
  const decline = async (text: string): Promise<void> => {
    await expect(hint).toContainText(text);
    await tap(hint.getByRole('button', { name: 'Not now' }));
  };
  await follow('thirsty', 'Ripe!', 'into the barn');
  await decline('bugs');
  await decline('hungry');
  await follow('is in the barn', 'Tap it!', 'Sell it');
  await press(page, 'Sell');
  await follow('Back to the farm');
  await tap(page.getByRole('button', { name: 'Done' }));
  await follow('Tap the empty plot', 'The store has seeds');
  // After a reload halfway, the hints continue where they were, without those that the player has declined.
  await page.reload();
  await follow('Tap the empty plot', 'The store has seeds', 'Potatoes grow fast');
  // Accepts any amount from 500 to 509.
  await expect(money(page)).toHaveText(/^50\d$/);
  await decline('for a friend');
  await follow('more to find', 'who else is farming');
  await expect(dialog(page)).toContainText('birthday');
});

test('a swipe turns the pages of the carousel', async ({ page }) => {
  // The pages also turn automatically, which may happen before a busy machine has swiped. Therefore, the time passes
  // only in steps.
  await page.clock.install();
  // The clock can only be paused at a time that it has not passed yet. The extra second keeps the
  // target ahead of the page's clock, which has been running since the installation.
  await page.clock.pauseAt(Date.now() + 1000);
  await page.goto('/fyn5/');
  // With a paused clock, the start would wait forever for its timers. Each attempt lets half a
  // second pass and then looks for the button.
  await expect(async () => {
    await page.clock.runFor(500);
    expect(await page.locator('#start').isVisible()).toBe(true);
  }).toPass();
  // The last caption is expected twice, because a swipe on the last page must neither leave it nor
  // return to the first.
  for (const caption of ['Trade with friends', 'Play as a team', 'Play as a team']) {
    await drag(page.locator('#frame'), { dx: -90 });
    await page.clock.runFor(500);
    await expect(page.locator('#frame .ribbon')).toHaveText(caption);
  }
});

test('a known player reaches the farm immediately, and all its pictures come in two files', async ({
  page,
}) => {
  const asked: string[] = [];
  // Listens before the game is opened, so that the earliest requests are also recorded.
  page.on('request', (request) => asked.push(new URL(request.url()).pathname));
  await play(page);
  // The key that brings the player in must not remain visible in the address.
  expect(page.url()).not.toContain('fern');
  await expect.poll(() => asked.filter((path) => path.endsWith('.pack'))).toHaveLength(2);
  expect(asked).not.toContain('/fyn5/img/store_50.png');
});

test('the game uses the full width after a phone is turned upright @phone', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 });
  await play(page);
  await page.setViewportSize({ width: 390, height: 844 });
  // The game has started at a width of 844, and must follow the change to 390 without a reload. It
  // is polled because the layout may adapt a moment later.
  await expect.poll(async () => (await page.locator('#FYN').boundingBox())?.width).toBe(390);
});

test('during maintenance the player sees a message, and after an error they can continue', async ({
  page,
  console,
}) => {
  // The same request fails in two ways. Status 503 leads to the message about maintenance, and
  // status 500 to a dialog whose Cancel button lets the start go on.
  await fail(page, 'profileconfigs', 503);
  await page.goto('/fyn5/?apiKey=fern');
  await expect(page.getByRole('alertdialog')).toContainText('maintenance');
  await fail(page, 'profileconfigs', 500);
  await page.goto('/fyn5/?apiKey=fern');
  await page.getByRole('alertdialog').getByRole('button', { name: 'Cancel' }).click();
  await expectFarm(page);
  console.splice(0);
});

test('if the game’s script cannot be loaded, the page reloads when the server is back', async ({
  page,
  console,
}) => {
  // The two 502 responses are set up before the script is aborted. Otherwise, the page could
  // reload before they are in place. The pattern matches only the page itself, not the files below
  // it, and after two requests the server seems to be back.
  const loseServer = async (route: Route): Promise<void> => {
    await page.route(/\/fyn5\/(\?.*)?$/, (next) => next.fulfill({ status: 502 }), { times: 2 });
    await route.abort();
  };
  await page.route('**/js/game-*.js', loseServer, { times: 1 });
  await play(page);
  console.splice(0);
});

test('if a picture cannot be loaded, the player sees its name and can reload', async ({ page, console }) => {
  // Without the file that contains all pictures, they are loaded one by one.
  const address = /\/store_50\.png|\.pack$/;
  await page.route(address, (route) => route.abort());
  await page.goto('/fyn5/?apiKey=fern');
  await expect(page.getByRole('alertdialog')).toContainText('store_50.png');
  await page.unroute(address);
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expectFarm(page);
  console.splice(0);
});

test('without a connection, the player sees an error and can continue once it is back', async ({
  page,
  context,
  console,
}) => {
  await start(page);
  await fillInAs(page, 'fern');
  await context.setOffline(true);
  // The form was filled in while the page was online, so only the submission meets the lost
  // connection. The second attempt presses Enter again without filling in anything, which requires
  // that the form keeps its contents.
  await page.getByRole('button', { name: 'Enter' }).click();
  await expect(page.getByRole('alert')).toContainText('lost your internet connection');
  await context.setOffline(false);
  await page.getByRole('button', { name: 'Enter' }).click();
  await expectFarm(page);
  console.splice(0);
});

test('in Arabic, the sign-in and the farm are laid out from right to left', async ({
  page,
  context,
  baseURL,
}) => {
  // The cookie must exist before the page is opened, because the test never chooses the language
  // in the game.
  await context.addCookies([{ name: 'lang', value: 'ar', url: baseURL ?? '' }]);
  await start(page);
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl');
  // The elements are found by class and id, since their labels are in Arabic here.
  await page.locator('.login1').first().click();
  await page.locator('.login2').last().click();
  await page.locator('#textUid input').fill('layla@farm.example');
  await page.locator('#textPass input').fill('melons');
  await page.locator('#buttonLogin').click();
  await expectFarm(page);
});

test('an unexpected error is reported without keys, and the player is notified only once', async ({
  page,
  console,
}) => {
  await page.goto('/fyn5/?apiKey=fern&icode=secret1');
  await expectFarm(page);
  // The timer lets the evaluation finish first. The rejection then belongs to nobody and reaches
  // the page as an unhandled one, instead of failing the test's own call.
  const throwError = (message: string): Promise<unknown> =>
    page.evaluate((text) => void setTimeout(() => Promise.reject(new Error(text))), message);
  const bugs = (): Promise<unknown> => page.request.get('/local/bugs').then((reply) => reply.json());
  await throwError('No answer to /1/me?apiKey=secret2');
  // Waits for the first report before causing the second error, so that the order of the two is
  // certain.
  await expect.poll(bugs).toHaveLength(1);
  await throwError('Again');
  const dialog = page.locator('#confirm');
  // The text is that of the first error, although the second has already been thrown. If each
  // error opened its own dialog, this locator would match two elements and fail.
  await expect(dialog).toContainText('Oopsies!');
  await expect(dialog).toContainText('apiKey=...');
  // `icode` must follow the question mark directly, which shows that `apiKey` is gone from the
  // address and not just shortened. The value of `icode` is replaced by dots.
  const url = expect.stringMatching(/\?icode=\.\.\.#\/$/);
  await expect.poll(bugs).toMatchObject([
    { error: 'Error: No answer to /1/me?apiKey=...', url },
    { error: 'Error: Again', url },
  ]);
  // Starts waiting before the click, because the page could otherwise have loaded before anyone
  // listens.
  const reloaded = page.waitForEvent('load');
  await dialog.getByRole('button', { name: 'Ok' }).click();
  await reloaded;
  await expect(dialog).toHaveCount(0);
  console.splice(0);
});

test('an error has a readable message even before texts and pictures are loaded', async ({
  page,
  console,
}) => {
  // The handler neither answers nor aborts, so the request stays open and the game remains in the
  // phase before its configuration arrives.
  await page.route('**/1/profileconfigs*', () => {});
  await page.goto('/fyn5/');
  await page.evaluate(() => void setTimeout(() => Promise.reject(new Error('Early'))));
  await expect(page.locator('#confirm')).toContainText('Sorry!');
  await expect(page.locator('#confirm').getByRole('button', { name: 'Ok' })).toBeVisible();
  console.splice(0);
});

test('running the start again adds no duplicate fonts, styles or messages', async ({ page, console }) => {
  await play(page);
  // Only `style` elements are counted, because screens that open in the meantime add `link` elements.
  const count = (): Promise<unknown> =>
    page.evaluate("[document.fonts.size, document.querySelectorAll('style').length]");
  const before = await count();
  await page.evaluate('theGame.load()');
  await page.waitForFunction("g_step === 'start'");
  expect(await count()).toEqual(before);
  await page.evaluate("theGame.onError(500, { msg: 'Closed for lunch' })");
  const alert = page.getByRole('alertdialog');
  // If the second start had registered the error handling once more, the message could appear
  // twice.
  await expect(alert.locator('.modalwave')).toHaveCount(1);
  await alert.getByRole('button').click();
  await expect(alert).toHaveCount(0);
  console.splice(0);
});

test('a player who was signed out elsewhere can sign in again', async ({ page, console }) => {
  await fail(page, '/1/tubes/', 401);
  await page.goto('/fyn5/?apiKey=fern');
  await expectFarm(page);
  for (const name of ['moss', 'fern']) {
    // The first time, the server refuses the channel for messages. The second time, it also refuses the request for the
    // farm.
    if (name === 'fern')
      await page.evaluate('theGame.onError(401, {}); fyn.api.getSelfFarm(() => {}, () => {})');
    await page.getByRole('alertdialog').getByRole('button').click();
    await fillInAs(page, name);
    await page.getByRole('button', { name: 'Enter' }).click();
    await expect(page.locator('#wizard')).toHaveCount(0);
    await expectFarm(page);
    // The farm alone does not tell whose session it is. The email address proves that the data of
    // the previous player has been replaced.
    await expect.poll(() => page.evaluate('fyn.user.email')).toBe(`${name}@farm.example`);
    await expect(page).toHaveURL(/#\/$/);
  }
  // The server also refuses the requests of the farm that were pending when the session ended.
  expect(console.splice(0).filter((line) => !line.includes('401'))).toEqual([]);
});

test('if a session ends during a request, the next session shows no loading indicator for it @phone', async ({
  page,
  console,
}) => {
  // Runs twice with the same friend. That works because the first request is refused, so Reed is
  // still in the list of the next session.
  const removeFriend = async (): Promise<void> => {
    await menu(page, 'friends');
    await page.locator('.friendList .playerRow', { hasText: 'Reed' }).click();
    for (const name of ['More', 'Remove from friends', 'OK']) await press(page, name);
  };
  await play(page);
  await fail(page, '/fynapi/1/contact', 401);
  await removeFriend();
  await page.getByRole('alertdialog').getByRole('button').click();
  await fillInAs(page, 'fern');
  const held: Route[] = [];
  // Holds the login request back, so that the loading indicator can be observed for as long as
  // needed. The request goes on only after the check.
  await page.route('**/users/login', (route) => void held.push(route));
  await page.getByRole('button', { name: 'Enter' }).click();
  await expect(page.locator('#fynLoader')).toHaveCSS('opacity', '1');
  await held[0]?.continue();
  await expectFarm(page);
  // The menu bar is visible before the new session has opened its first screen.
  await page.locator('#s_0_0').waitFor();
  await removeFriend();
  await expect(page.locator('#smokey')).toContainText('no longer friends');
  // A request that was left over from the ended session would keep the indicator on the screen,
  // even though the new request has been answered.
  await expect(page.locator('#fynLoader')).toHaveCount(0);
  console.splice(0);
});

test('if a session ends during the start, the player sees a message and can sign in again @desktop', async ({
  page,
  console,
}) => {
  // Signs the player in first, so that the later visit without a key in the address resumes a
  // known session.
  await play(page);
  await fail(page, '/fynapi/user', 401, 2);
  await page.goto('/fyn5/');
  await page.getByRole('alertdialog').getByRole('button').click();
  await fillInAs(page, 'fern');
  await page.getByRole('button', { name: 'Enter' }).click();
  await expectFarm(page);
  console.splice(0);
});

test('a player who declines to retry can still do so from the loading screen', async ({ page, console }) => {
  await play(page);
  await fail(page, '/fynapi/user', 500, 2);
  await page.goto('/fyn5/');
  await press(page, 'Cancel');
  await page.locator('#loading').getByRole('button', { name: 'Try again' }).click();
  await expectFarm(page);
  console.splice(0);
});

test('a player who continues during maintenance gets the missing data once the servers are back @phone', async ({
  page,
  console,
}) => {
  await play(page);
  // The word boundary limits the failure to the player's own data. An address such as
  // `/fynapi/users/login` does not match, because an "s" follows.
  const farm = /\/fynapi\/user\b/;
  await page.route(farm, (route) => route.fulfill({ status: 503, json: { name: 'Maintenance' } }));
  await page.goto('/fyn5/');
  // The servers open before the player has answered, so no other request fails.
  await expect(page.getByRole('button', { name: 'Cancel' })).toBeVisible();
  await page.unroute(farm);
  await press(page, 'Cancel');
  await menu(page, 'friends');
  await menu(page, 'myfarm');
  // The player's data was refused during the start, so the level shows that it has been requested
  // again since then.
  await expect.poll(() => page.evaluate('fyn.user.level')).toBe(1);
  console.splice(0);
});

test('responses for which the start did not wait are applied when they arrive @phone', async ({ page }) => {
  // Keeps functions that answer the requests, instead of answering at once. The requests stay
  // pending until the test calls them, after the menu bar has appeared.
  const respond: (() => Promise<void>)[] = [];
  await page.route('**/1/carrierconfigs*', (route) => {
    respond.push(() => route.fulfill({ json: { confirmPurchase: 1 } }));
  });
  // With a clock under its control, the test can skip the time for which the start waits for these
  // responses.
  await page.clock.install();
  await page.goto('/fyn5/?apiKey=fern');
  await fastForwardTo(page.locator('#menuBar'));
  for (const send of respond) await send();
  await expect.poll(() => page.evaluate('theGame.carrierConfigs')).toEqual({ confirmPurchase: 1 });
});

test('players can sign up even if the carousel cannot be loaded', async ({ page, console }) => {
  await page.route('**/js/landing-*.js', (route) => route.abort());
  await page.goto('/fyn5/');
  await expect(page.getByRole('button', { name: 'Sign up' })).toBeVisible();
  console.splice(0);
});

test('if a new release has removed the files of a screen, it works again after reloading the page', async ({
  page,
  console,
}) => {
  await page.route('**/js/derby-*.js', (route) => route.fulfill({ status: 404 }));
  await play(page);
  // Changes only the fragment, so the running game stays in place and asks for the script that is
  // gone.
  await page.evaluate(() => location.assign('#/derby'));
  await expect(page.locator('#confirm')).toContainText('Try refreshing the page');
  // The script must be available again before the dialog is confirmed. The address still names the
  // screen, so it opens after the reload without another step.
  await page.unrouteAll();
  await press(page, 'Ok');
  await expect(page.getByRole('heading', { name: 'Take a ticket' })).toBeVisible();
  console.splice(0);
});

test('news arrives regardless of the device’s clock @desktop', async ({ page }) => {
  // The device is ten minutes ahead in the first round and nine hours behind in the second. The
  // quantities differ, so a message from the first round cannot pass for that of the second.
  for (const [minutes, quantity] of [
    [10, 7],
    [-540, 8],
  ] as const) {
    await page.clock.setSystemTime(Date.now() + minutes * 60_000);
    await play(page);
    const message = { system: { fynUpdate: 'cropCoin', data: { quantity } } };
    await page.request.post('/local/message', { data: { to: 'fern', message } });
    await expect(page.locator('#smokey')).toContainText(String(quantity), { timeout: 20_000 });
  }
});

test('the advertisement for the makers’ other game appears once the news is closed @phone', async ({
  page,
}) => {
  await page.request.post('/local/news', { data: { id: '1', string: { en: 'Pumpkins for all' } } });
  // A plain text file of the same origin gives access to the game's storage before the game runs.
  // The script that marks the advertisement as seen only fills in a missing value, so the expired
  // one set here survives the next navigation.
  await page.goto('/licences.txt');
  await page.evaluate(() => {
    localStorage.mewheistAd = '{"expiry":0}';
  });
  await play(page);
  await expect(page.locator('#news')).toContainText('Pumpkins for all');
  await press(page, 'Cancel');
  await expect(page.locator('#mewheistAd')).toBeVisible();
});

test('the advertisement also reaches players who open a dialog right after the start @phone', async ({
  page,
}) => {
  await page.goto('/licences.txt');
  await page.evaluate(() => {
    localStorage.mewheistAd = '{"expiry":0}';
  });
  // The request succeeds, but takes 1.5 seconds. This leaves time to open a dialog while the
  // response is still on its way.
  await page.request.post('/local/fail', {
    data: { path: '/promo/category/paypal', status: 200, delay: 1500 },
  });
  // Both waits begin before the game is opened, because the request may be sent while `play` is
  // still running.
  const isGreeting = page.waitForRequest('**/promo/category/paypal*');
  const loaded = page.waitForResponse('**/promo/category/paypal*');
  await play(page);
  await isGreeting;
  await page.locator('#s_0_0').click();
  await expect(dialog(page)).toBeVisible();
  // The response has to arrive while the dialog is open. Only then does closing it show that the
  // advertisement was postponed and not dropped.
  await loaded;
  await page.keyboard.press('Escape');
  await expect(page.locator('#mewheistAd')).toBeVisible();
});
