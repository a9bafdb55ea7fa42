/*
 * Plays through the sign-in wizard in a real page, from opening it to a finished or abandoned
 * sign-in. open() starts a wizard and returns a list that grows whenever the wizard reports that
 * it is done. tap() waits until the panels stand still and then presses a control of the top
 * panel, so the tests read as a series of steps. Requests and Facebook are replaced by functions
 * whose answers the tests control. The page, theUser and the replaced globals are shared, so each
 * test has to leave them clean for the next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { GC } from '../../core/gc.ts';
import { make, remove } from '../../platform/dom.ts';
import { raise } from '../../platform/events.ts';
import { Facebook } from '../../vod/facebook.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Wait } from '../../widgets/wait.ts';
import { kp_loginWiz } from './loginWiz.ts';

const wizard = (): HTMLElement | null => document.getElementById('wizard');
/**
 * Several panels can be in the document at once; the last one that is not invisible counts as the
 * top.
 */
const top = (): Element | undefined => [...document.querySelectorAll('.panel:not(.invisible)')].at(-1);
const settle = (): Promise<unknown> =>
  vi.waitFor(() => expect(kp_loginWiz.of(opened())?.moving()).toBe(false));

function opened(): HTMLElement {
  const element = wizard();
  if (!element) throw new Error('The wizard is closed.');
  return element;
}

/** Taps the control whose text starts with `text`. */
async function tap(text: string): Promise<void> {
  await settle();
  // The back button is looked up in the whole wizard, outside the top panel. It comes last, so a
  // button of the panel with a matching text wins.
  const control = [...(top()?.querySelectorAll('button') ?? []), opened().querySelector('.back')];
  const found = control.find((button) => button?.textContent?.startsWith(text));
  if (!found) throw new Error(`There is no ${text}.`);
  // The forms listen to this event and not to the browser's own click.
  raise(found, 'gc.drag.click');
}

function open(): string[] {
  new User();
  const done: string[] = [];
  kp_loginWiz.on(make('div'), { phonenumber: 1 }).done.addListener(() => done.push(location.hash));
  return done;
}

afterEach(() => {
  const left = wizard();
  if (left) remove(left);
  // The forms fill in the id from theUser, so a stored address would show up in the next test.
  theUser.set({});
});

test('the wizard also works without URL changes, and offers a typed email address again', async () => {
  const before = location.href;
  open();
  // Opening the wizard a second time must not leave two of them in the document.
  kp_loginWiz.on(make('div'), {});
  expect(document.querySelectorAll('#wizard')).toHaveLength(1);
  await tap('buttonExistingUser');
  await tap('buttonEmail');
  await settle();
  // A function, because the top panel, and with it the field, is a different one after each step.
  const field = (): HTMLInputElement | null | undefined => top()?.querySelector('#textUid input');
  Object.assign(field() ?? {}, { value: 'reed@farm.example' });
  // Leaving the form stores the typed text in theUser, because it has an "@" after the first
  // character.
  await tap('buttonBack');
  await settle();
  // Escape goes back one more step, from the sign-in methods to the question whether the player is
  // new.
  dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  await tap('buttonNewUser');
  await tap('buttonEmail');
  await settle();
  expect(field()?.value).toBe('reed@farm.example');
  expect(location.href).toBe(before);
});

test('going back from the form does not sign out a player who has signed in in another tab', async () => {
  open();
  await tap('buttonExistingUser');
  await tap('buttonEmail');
  await settle();
  Object.assign(top()?.querySelector('#textUid input') ?? {}, { value: 'reed@farm.example' });
  const stored = { owner: '"moss"', user: '{"userId":"moss","apiKey":"moss"}' };
  // Writes past theUser, as another tab would. The page that writes gets no storage event, so
  // nothing tells it about the change.
  for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value);
  await tap('buttonBack');
  await settle();
  // Leaving the form also stores the typed address. That must not replace the record of the player
  // who has signed in meanwhile.
  expect(localStorage.getItem('user')).toBe(stored.user);
});

test('a phone number is accepted in the format that phones fill in', async () => {
  open();
  const signIn = vi.spyOn(theUser, 'signInOrUp').mockImplementation(() => {});
  await tap('buttonExistingUser');
  await tap('Phone number');
  await settle();
  for (const [id, value] of Object.entries({ textUid: '(555) 123-4567', textPass: 'melons' }))
    Object.assign(top()?.querySelector(`#${id} input`) ?? {}, { value });
  await tap('Login');
  // The form keeps the digits 5551234567, and the leading 1 is added before signInOrUp is called.
  expect(signIn.mock.lastCall?.[1]).toMatchObject({ phonenumber: '15551234567' });
  vi.restoreAllMocks();
});

test('the on-screen keyboard stays open when the player presses Enter in the sign-in form', async () => {
  open();
  const signIn = vi.spyOn(theUser, 'signInOrUp').mockImplementation(() => {});
  await tap('buttonNewUser');
  await tap('buttonEmail');
  await settle();
  const [id, password] = top()?.querySelectorAll('input') ?? [];
  const pressEnter = (): void =>
    void document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  // Collects where the focus goes at each blur. An entry of null would mean that no element took
  // it over, which closes the keyboard on phones.
  const next: unknown[] = [];
  for (const field of [id, password]) {
    // Both fields need a text, because the form refuses an empty id or password before it calls
    // signInOrUp.
    if (field) field.value = 'reed@farm.example';
    field?.addEventListener('blur', ({ relatedTarget }) => next.push(relatedTarget));
  }
  id?.focus();
  pressEnter();
  expect(next).toEqual([password]);
  pressEnter();
  await vi.waitFor(() => expect(signIn).toHaveBeenCalledOnce());
  // The second Enter sends the form without another blur, so the list has not grown.
  expect(next).toEqual([password]);
  vi.restoreAllMocks();
});

test('a rejected address for the password reminder can be corrected, and the busy indicator ends with the response', async () => {
  open();
  const ask = vi.spyOn(User.instance, 'post').mockReturnValue({ abort: () => {}, header: () => null });
  await tap('buttonExistingUser');
  await tap('buttonEmail');
  await tap('buttonClickHere');
  // The reminder form opens after a short delay, so the old panel can still be on top right after
  // the tap.
  await vi.waitFor(() => expect(top()?.id).toBe('forgot'));
  Object.assign(top()?.querySelector('#textForgot input') ?? {}, { value: 'reed@farm.example' });
  await tap('buttonSend');
  expect(Wait.busy()).toBe(true);
  // Argument 3 of post is the callback for failures, and argument 2, used below, the one for
  // success.
  ask.mock.lastCall?.[3](404, {});
  // Typing replaces the rejected address.
  expect(document.activeElement).toBe(top()?.querySelector('#textForgot input'));
  await tap('buttonSend');
  ask.mock.lastCall?.[2]({});
  expect([Wait.busy(), top()?.querySelector('h1')?.textContent]).toEqual([false, 'msgSent']);
  vi.restoreAllMocks();
});

test('the player can go back while Facebook does not respond, and a late sign-in still counts', async () => {
  const done = open();
  // Replaced when FB.login is called. Calling it later plays the player's late consent.
  let agree = (): void => {};
  vi.stubGlobal('parent', window);
  vi.stubGlobal('FB', {
    login: (callback: (response: object) => void) => {
      agree = () => callback({ status: 'connected', authResponse: { accessToken: 'token' } });
    },
    api: (path: string, callback: (answer: object) => void) => callback(path === '/me' ? { id: '1' } : {}),
  });
  Facebook._initialized = true;
  vi.spyOn(theUser, 'signInOrUp').mockImplementation((_, __, success) => success({}));
  await tap('buttonNewUser');
  await tap('buttonFacebook');
  expect(Wait.busy()).toBe(true);
  await tap('buttonBack');
  await tap('buttonExistingUser');
  await settle();
  // Going back ends the busy indicator, although Facebook's answer is still due, and does not
  // count as done.
  expect([Wait.busy(), done.length]).toEqual([false, 0]);
  // The replaced functions answer immediately, so the wizard is already closed when agree()
  // returns.
  agree();
  expect([wizard(), done.length]).toEqual([null, 1]);
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('a sign-in through Facebook uses the first invitation and deletes all of them', async () => {
  const done = open();
  const deleted: string[] = [];
  // An empty entry, an id without an underscore and two regular ones. The token is the part before
  // the underscore, so "123_456" gives 123.
  const invitations = [null, { id: 'odd' }, { id: '123_456' }, { id: '789_1' }];
  vi.stubGlobal('parent', window);
  vi.stubGlobal('FB', {
    login: (callback: (response: object) => void) =>
      callback({ status: 'connected', authResponse: { accessToken: 'token' } }),
    api: (path: string, ...rest: unknown[]) => {
      // The callback comes last, after a varying number of arguments.
      const callback = rest.at(-1) as (answer: object) => void;
      if (rest[0] === 'DELETE') deleted.push(path);
      callback(path === '/me/apprequests' ? { data: invitations } : { id: '1' });
    },
  });
  Facebook._initialized = true;
  const signIn = vi.spyOn(theUser, 'signInOrUp').mockImplementation((_, __, success) => success({}));
  await tap('buttonNewUser');
  await tap('buttonFacebook');
  expect(signIn.mock.lastCall?.[0]).toBe('register');
  expect(GC.Referrer).toBe('token=123');
  // Even the id that gives no token is deleted; only the empty entry is skipped.
  expect(deleted).toEqual(['/odd', '/123_456', '/789_1']);
  expect(done).toHaveLength(1);
  expect(wizard()).toBeNull();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});
