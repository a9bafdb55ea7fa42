import { beforeEach, expect, test } from 'vitest';
import { theStaticVars } from '../../../vod/staticVars.ts';
import {
  type AppSettings,
  configs,
  type DeviceSettings,
  delStaticVar,
  getStaticVars,
  setStaticVar,
} from './deviceSettings.ts';

/** What the next visit finds. */
function stored(): DeviceSettings {
  theStaticVars.init();
  let found: DeviceSettings = {};
  getStaticVars((settings) => {
    found = settings;
  });
  return { ...found };
}

beforeEach(() => {
  theStaticVars.reset();
});

test('a device keeps its settings, and none until the first one is set', () => {
  expect(stored()).toEqual({});
  setStaticVar('snow', 0);
  setStaticVar('tutor', '1,2');
  delStaticVar('snow');
  delStaticVar('debug');
  expect(stored()).toEqual({ tutor: '1,2' });
  localStorage.static = '{"fyn5":"damaged"}';
  theStaticVars.init();
  setStaticVar('snow', 0);
  expect(stored()).toEqual({ snow: 0 });
});

test('the first visit finds no record of the app, and makes one', () => {
  const found: (AppSettings | undefined)[] = [];
  configs((settings) => found.push(settings));
  theStaticVars.init();
  configs((settings) => found.push(settings));
  expect(found).toEqual([undefined, { music: 0, sound: 0 }]);
});
