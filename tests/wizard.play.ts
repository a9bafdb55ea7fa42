/*
 * Plays through signing up, logging in and retrieving a password as a player would, from the first
 * screen or from a link to a step. The steps are addresses after the `#`, so the tests move
 * between them with the game's buttons, the browser's history or a changed address. A completed
 * sign-in ends at the farm. Where a refused request is expected, the test takes its message out of
 * `console`.
 */
import type { Page, Route } from '@playwright/test';
import { expect, expectFarm, start, test } from './game.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name });
const field = (page: Page, name: string) => page.getByRole('textbox', { name });

test('a wrong password shows an error, and the right one leads to the farm', async ({ page, console }) => {
  await start(page);
  await button(page, 'Log in').click();
  await button(page, 'Email').click();
  await field(page, 'Email').fill('fern@farm.example');
  await button(page, 'Enter').click();
  await expect(page.getByRole('alert')).toHaveText('Please enter a password.');
  await field(page, 'Password').fill('farmmoss');
  await field(page, 'Password').press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Your email/Zelv id and password do not match.');
  // `splice(0)` empties the list while returning it. The form was submitted twice, yet there is
  // one message: the missing password caused no 401.
  expect(console.splice(0)).toEqual([expect.stringContaining('401')]);
  // The field has the focus and its text is selected, so typing replaces the wrong password.
  await page.keyboard.type('farmfern');
  await page.keyboard.press('Enter');
  await expectFarm(page);
  expect(new URL(page.url()).hash).toBe('#/');
});

test('if the email address is already in use, the player can type another one immediately', async ({
  page,
  console,
}) => {
  await start(page, '/fyn5/#/login/new/email');
  await button(page, 'Sign up').click();
  await expect(page.getByRole('alert')).toHaveText('Please enter a valid email.');
  await field(page, 'Email').fill('fern@farm.example');
  await field(page, 'Password').fill('secret');
  await button(page, 'Sign up').click();
  await expect(page.getByRole('alert')).toContainText('an account with this address already');
  expect(console.splice(0)).toEqual([expect.stringContaining('409')]);
  // Goes to whichever element has the focus. This works only if the error has moved the focus from
  // the button to the email field and selected the old address, which would otherwise remain part
  // of the text.
  await page.keyboard.type('fern2@farm.example');
  await button(page, 'Sign up').click();
  await expectFarm(page);
});

test('a player who has forgotten the password gets an email, and can return to the form', async ({
  page,
}) => {
  await start(page, '/fyn5/#/login/old/email');
  await field(page, 'Email').fill('fern@farm.example');
  await button(page, 'Click here').click();
  await expect(field(page, 'Email')).toHaveValue('fern@farm.example');
  // Repeated taps do not send a second email.
  await button(page, 'Send email').click({ clickCount: 3 });
  await expect(page.getByRole('heading')).toHaveText('Email sent');
  // Three clicks must leave one letter in the local mail service, so this count would reveal a
  // repeated request.
  expect(await (await page.request.get('/local/mails')).json()).toHaveLength(1);
  await button(page, 'Back to login').click();
  await expect(page.getByRole('heading')).toHaveText('Log in using email');
  await expect(field(page, 'Email')).toHaveValue('fern@farm.example');
});

test('a link from an email signs the player in once, and explains why it does not work again', async ({
  page,
  console,
}) => {
  await start(page, '/fyn5/#/login/old/email/forgotEmail');
  await expect(page.getByRole('heading')).toHaveText('Password retrieval');
  await field(page, 'Email').fill('fern@farm.example');
  await button(page, 'Send email').click();
  await expect(page.getByRole('heading')).toHaveText('Email sent');
  const [letter] = await (await page.request.get('/local/mails')).json();
  // Takes the path without the host, up to the next white space, so that the link opens on the
  // server under test.
  const link = /\/fyn5\/\?pin=\S+/.exec(letter.text)?.[0] ?? '';
  await page.goto(link);
  await expectFarm(page);
  // Removes what the first visit stored in the cookie and in the local storage, so the second
  // visit depends on the link alone.
  await page.context().clearCookies({ name: 'ZelvAPIKey' });
  await page.evaluate(() => localStorage.clear());
  await start(page, link);
  await expect(page.getByRole('alertdialog')).toContainText('This link has been used');
  console.splice(0);
});

test('going back while the sign-in is pending does not cancel it', async ({ page }) => {
  await start(page, '/fyn5/#/login/old');
  await button(page, 'Email').click();
  await field(page, 'Email').fill('fern@farm.example');
  await field(page, 'Password').fill('farmfern');
  // The handler keeps each login request without answering it, which leaves the sign-in pending
  // until `continue` is called.
  const held: Route[] = [];
  await page.route('**/users/login', (route) => void held.push(route));
  await button(page, 'Enter').click();
  // Going back earlier could overtake the request, and then `held[0]?.continue()` would silently
  // do nothing.
  await expect.poll(() => held.length).toBe(1);
  await page.goBack();
  await expect(page.getByRole('heading')).toHaveText('Log in using...');
  await held[0]?.continue();
  await expectFarm(page);
  // The player had returned to an earlier step, so the late answer must also remove the wizard,
  // not just show the farm.
  await expect(page.locator('#wizard')).toHaveCount(0);
});

test('the browser’s buttons lead through the steps of the sign-in', async ({ page }) => {
  const title = page.getByRole('heading');
  await start(page);
  await button(page, 'Sign up').click();
  await button(page, 'Email').click();
  await expect(title).toHaveText('Sign up using email');
  await page.goBack();
  await expect(title).toHaveText('Sign up using...');
  await page.goForward();
  await expect(title).toHaveText('Sign up using email');
  // The game's button has to go back in the history rather than add an entry, or
  // `history.forward()` below would have nowhere to go.
  await button(page, 'Back').click();
  await expect(title).toHaveText('Sign up using...');
  // Two steps in quick succession, the second one while the panel of the first is still moving.
  await page.evaluate(() => history.forward());
  // Waits for the address instead of the title, because the address does not depend on the panel's
  // movement.
  await expect(page).toHaveURL(/new\/email$/);
  // Two entries back from the email step, past "Sign up using...", is the first screen.
  await page.evaluate(() => history.go(-2));
  await expect(button(page, 'Log in')).toBeVisible();
  await expect(title).toHaveCount(0);
  // Playwright counts an element with an opacity of 0 as visible, so the style itself is checked.
  await expect(button(page, 'Back')).toHaveCSS('opacity', '0');
});

test('after the sign-in, going back skips its steps', async ({ page }) => {
  // Puts a page outside the game into the history, as the place where going back must end.
  await page.goto('/gc/kp/static/terms.html');
  await start(page);
  await button(page, 'Log in').click();
  await button(page, 'Email').click();
  await field(page, 'Email').fill('fern@farm.example');
  await field(page, 'Password').fill('farmfern');
  await button(page, 'Enter').click();
  await expectFarm(page);
  await expect(page).toHaveURL(/#\/$/);
  // A single step back must reach the terms, so neither the list of methods nor the email form may
  // remain in between.
  await page.goBack();
  await expect(page).toHaveURL(/terms/);
});

test('a link to a step of the sign-in has a way back within the game', async ({ page }) => {
  const title = page.getByRole('heading');
  await start(page, '/fyn5/#/farm/login/old/email');
  await expect(title).toHaveText('Log in using email');
  // The page was opened at this step, so the history holds no earlier step of the game to return
  // to.
  await button(page, 'Back').click();
  await expect(title).toHaveText('Log in using...');
  await button(page, 'Back').click();
  await button(page, 'Sign up').click();
  await expect(title).toHaveText('Sign up using...');
  // Every plain object inherits a property named `constructor`, so a simple lookup of the step by
  // name would find something. The address must instead fall back to the first screen.
  await page.evaluate(() => location.assign('#/farm/login/new/constructor'));
  await expect(button(page, 'Log in')).toBeVisible();
  await expect(page).toHaveURL(/#\/farm\/login$/);
});
