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

/** Returns what the next visit reads from the storage. */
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

test('settings are stored from the first change on, and damaged ones are replaced', () => {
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

test('the first visit finds no settings of the app, and creates them', () => {
  const found: (AppSettings | undefined)[] = [];
  configs((settings) => found.push(settings));
  theStaticVars.init();
  configs((settings) => found.push(settings));
  expect(found).toEqual([undefined, { music: 0, sound: 0 }]);
});
