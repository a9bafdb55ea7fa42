import { expect, test } from 'vitest';
import { groupsOf } from './deferred.ts';
import { gameList, gamePath, shellList } from './manifest.ts';

test('paths follow from keys, also where a key names folders', () => {
  const paths = {
    vipThemes_christmas1_fenceTile: '/fyn5/img/vipThemes/christmas1/fenceTile.gif',
    derby_finalStanding_medal_pirate: '/fyn5/img/derby/finalStanding/medal_pirate.png',
    derby_bg: '/fyn5/img/derby/bg.png',
    fish__go_m: '/fyn5/img/fish/_go_m.png',
    fish_bg: '/fyn5/img/fish/bg.jpg',
    online: '/fyn5/img/online.png',
  };
  for (const [key, path] of Object.entries(paths)) expect(gamePath(key)).toBe(path);
  expect(gameList().invite).toEqual([
    '/gc/kp/static/nt/images/dov/invite_active.png',
    '/gc/kp/static/nt/images/dov/invite_pressed.png',
  ]);
});

test('every group finds its pictures in the manifest', () => {
  const groups = groupsOf({ ...shellList(), ...gameList() });
  const sizes = Object.fromEntries([...groups].map(([name, group]) => [name, Object.keys(group).length]));
  expect(sizes).toMatchObject({
    spin: 25,
    team: 12,
    leader: 19,
    derby: 62,
    plotAction: 57,
    vipTheme_preview: 19,
  });
  expect([sizes.vipTheme_rose, sizes.vipTheme_peach, groups.size]).toEqual([4, 3, 43]);
  expect(new Set([...groups.values()].flatMap(Object.keys)).size).toBe(302);
});
