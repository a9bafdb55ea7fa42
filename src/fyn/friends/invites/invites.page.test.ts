import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { GC } from '../../../core/gc.ts';
import type { AddressEntry, PhonePlugin } from '../../../platform/outside/native.ts';
import { settings } from '../../../platform/settings.ts';
import { ask, newWorld } from '../../../vod/testing.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { press } from '../../../widgets/pressable.ts';
import { stage } from '../../../widgets/testing.ts';
import { createApi } from '../../api/fynAPI.ts';
import { fyn } from '../../fyn.ts';
import { inviteContacts } from './addressBook.ts';
import { showInvites } from './invites.ts';
import '../../texts.ts';

const person = (name: string, number: string): AddressEntry => ({ name, number });

/** A phone with settings for the United States, in Great Britain, with a Spanish number. */
function phone(version: number, numbers: Record<string, AddressEntry[]>): PhonePlugin {
  return {
    version,
    locale: (success) => success('US'),
    me: (success) => success('+34 (555) 0100'),
    address: vi.fn((...args: unknown[]) => {
      const [country, success] = args.length > 1 ? args : ['', args[0]];
      (success as (found?: AddressEntry[]) => void)(numbers[String(country)]);
    }),
    emails: (success) => success([person('Ann', 'ann@farm.example'), person('Anna', 'ann@farm.example')]),
    sms: vi.fn(),
    email: vi.fn(),
  };
}

const layer = (): HTMLElement | null => document.querySelector('.dialogContainer');
const tap = (selector: string): Promise<void> =>
  vi.waitFor(() => {
    const control = layer()?.querySelector<HTMLElement>(selector);
    if (!control) throw new Error(`There is no ${selector}`);
    press(control);
  });

beforeEach(async () => {
  vi.restoreAllMocks();
  await newWorld('invites');
  stage();
  fyn.api = createApi();
  new User().initUser(await new Promise((done, fail) => theUser.me('fern', done, fail)));
  GC.native.ready = 1;
});
afterEach(() => {
  GC.native.ready = 0;
  delete GC.native.phone;
});

test('each person in the address book gets one text message, however their number is written', async () => {
  const plugin = phone(2, {
    '': [person('Zoe', '+44 7700 900-100'), person('Bea', '555 0101')],
    GB: [person('Zoe at work', '+44 (7700) 900100'), person('Bea', '555 0101')],
    ES: [person('Cid', '555 0102')],
  });
  GC.native.phone = plugin;
  const invite = vi.spyOn(fyn.api, 'invite');
  inviteContacts();
  await tap('.footer .quiet');
  await tap('#send');
  await vi.waitFor(() => expect(plugin.sms).toHaveBeenCalled());
  const [numbers, names, text] = vi.mocked(plugin.sms).mock.lastCall ?? [];
  expect(numbers).toEqual(['5550101', '5550102', '+447700900100']);
  expect(names).toEqual(['Bea', 'Cid', 'Zoe at work']);
  expect(text).toContain(`${location.origin}/`);
  expect(invite.mock.lastCall?.slice(1, 3)).toEqual(['phonenumber', numbers]);
  expect(layer()).toBeNull();
});

test('a newer app sends one email that hides the recipients from one another', async () => {
  const plugin = phone(3, {});
  GC.native.phone = plugin;
  settings.addressBookMailbox = 'invite@farm.example';
  inviteContacts();
  await vi.waitFor(() => expect(layer()?.querySelector('#send')).toBeDisabled());
  await tap('.footer .quiet');
  await tap('#send');
  await vi.waitFor(() => expect(plugin.email).toHaveBeenCalled());
  expect(vi.mocked(plugin.email).mock.lastCall?.[0]).toMatchObject({
    to: ['invite@farm.example'],
    bcc: ['ann@farm.example'],
  });
});

test('people without a name can be invited as well', async () => {
  const nameless = JSON.parse('{"name":null,"number":"555 0103"}');
  GC.native.phone = phone(2, { '': [person('Bea', '555 0101'), nameless] });
  inviteContacts();
  await vi.waitFor(() => expect(layer()?.querySelector('.rows, ul')?.textContent).toContain('555 0103'));
  expect(layer()?.textContent).not.toContain('null');
});

test('an empty address book shows a message', async () => {
  GC.native.phone = phone(2, {});
  inviteContacts();
  await vi.waitFor(() => expect(document.querySelector('.gc_alert')?.textContent).toContain('address book'));
});

test('on the web, an email invitation contains its link, and an alert appears if there is none', async () => {
  GC.native.ready = 0;
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  showInvites();
  expect([...(layer()?.querySelectorAll('.listRow') ?? [])].map(({ textContent }) => textContent)).toEqual([
    'Twitter',
    'Email',
  ]);
  await tap('.listRow:last-child');
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  const [address = ''] = open.mock.lastCall ?? [];
  const link = new URLSearchParams(String(address).split('?')[1]).get('Body')?.split(' ').at(-1) ?? '';
  const { url } = await fetch(link);
  expect(url).toMatch(/\?token=\w+&theme=fyn&login=1$/);

  await ask('POST', '/local/fail', { path: '/token/', status: 409 });
  showInvites();
  await tap('.listRow:last-child');
  await vi.waitFor(() => expect(document.querySelector('.gc_alert')).not.toBeNull());
  expect(open).toHaveBeenCalledOnce();
});

test('two quick taps open one Facebook sign-in, and cancelling it shows no error', async () => {
  const login = vi.fn();
  vi.stubGlobal('nativeFacebook', { init: () => ({ login }) });
  showInvites();
  for (let tapped = 0; tapped < 2; tapped++) await tap('.listRow:last-child');
  expect(login).toHaveBeenCalledOnce();
  login.mock.lastCall?.[0](null);
  expect(document.querySelector('.gc_alert')).toBeNull();
  await tap('.listRow:last-child');
  expect(login).toHaveBeenCalledTimes(2);
  vi.unstubAllGlobals();
});
