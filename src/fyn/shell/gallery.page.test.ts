import { beforeEach, expect, test, vi } from 'vitest';
import { reportNoResponse, reportResponse } from '../../core/connection.ts';
import type { Assets } from '../../kp/pictures.ts';
import { resources } from '../../platform/images.ts';
import { Alert } from '../../widgets/alert.ts';
import { stage } from '../../widgets/testing.ts';
import { Wait } from '../../widgets/wait.ts';
import { loadErrors } from '../models/loadErrors.ts';
import { EMOTES, shellList } from '../pictureList.ts';
import { Gallery } from './gallery.ts';

const asIs = (pictures: Assets): Assets => pictures;
const DOT = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
const BROKEN = 'data:image/gif,none';

let gallery: Gallery;

beforeEach(() => {
  // Resets the alert without closing it, as closing it would leave the page.
  stage();
  Alert.$alert = undefined;
  resources.images = {};
  resources.$images = {};
  gallery = new Gallery();
  gallery.build(shellList(), {}, asIs);
});

test("the startup loads the pictures of the first screens, and uses a client's own ones", () => {
  const own = {
    wave: '/own/wave.png',
    greenBg: '/own/green.png',
    fyn_logo: '/own/logo.png',
    nothing: '/own/0.png',
  };
  const list = gallery.build(shellList(), own, asIs);
  expect(list).toMatchObject({
    wave: '/own/wave.png',
    greenBg: '/own/green.png',
    farm_50: '/fyn5/img/farm_50.png',
  });
  expect(Object.keys(list)).not.toContain('nothing');
  expect(list).not.toHaveProperty('fyn_logo');
  // The farm may use them before they are loaded.
  expect(resources.images).toMatchObject({
    fyn_logo: '/own/logo.png',
    alert: '/gc/kp/static/images/alert.png',
  });
});

test("a carrier's own pictures, loaded at startup, are not replaced later", () => {
  const own = ['alert', ...EMOTES];
  for (const key of own) {
    resources.images[key] = DOT;
    resources.$images[key] = new Image();
  }
  gallery.loadLater();
  gallery.registerTrophies();
  expect(own.map((key) => resources.images[key])).toEqual(own.map(() => DOT));
});

test('a group of pictures that fails to load shows an error, and can be loaded again', async () => {
  const opened = vi.fn();
  gallery.load('auction', { retina_wood: DOT, auctioneer: BROKEN }, opened);
  expect(Wait.busy()).toBe(true);
  await vi.waitFor(() => expect(Alert.$alert).toBeDefined());
  expect([Wait.busy(), opened.mock.calls.length]).toEqual([false, 0]);
  gallery.load('auction', { retina_wood: BROKEN, auctioneer: DOT }, opened);
  await vi.waitFor(() => expect(opened).toHaveBeenCalledOnce());
  expect(resources.images).toMatchObject({ retina_wood: DOT, auctioneer: DOT });
  gallery.load('auction', {}, opened);
  expect(opened).toHaveBeenCalledTimes(2);
});

test('a group of pictures that fails during a connection failure offers to try again', async () => {
  vi.spyOn(performance, 'now').mockReturnValueOnce(-60_000);
  reportNoResponse();
  const offer = vi.spyOn(loadErrors, 'offerRetry').mockReturnValue();
  const opened = vi.fn();
  gallery.load('auction', { retina_wood: DOT, auctioneer: BROKEN }, opened);
  await vi.waitFor(() => expect(offer).toHaveBeenCalledOnce());
  expect(Alert.$alert).toBeUndefined();
  reportResponse();
});

test('groups that share pictures can load at the same time, and each calls back', async () => {
  const opened: string[] = [];
  const pictures = { retina_wood: DOT, fish_bg: DOT, auctioneer: DOT };
  for (const name of ['fish', 'auction', 'fish']) gallery.load(name, pictures, () => opened.push(name));
  expect(opened).toEqual([]);
  await vi.waitFor(() => expect(opened.toSorted()).toEqual(['auction', 'fish', 'fish']));
  expect(Wait.busy()).toBe(false);
  gallery.load('auction', {}, () => opened.push('again'));
  expect(opened.at(-1)).toBe('again');
});
