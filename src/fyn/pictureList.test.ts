/*
 * Tests the paths that are derived from picture keys, and that the picture groups fit the lists of
 * pictures.
 */
import { expect, test } from 'vitest';
import { GROUPS, groupsOf, UNDRAWN } from './pictureGroups.ts';
import { gameList, gamePath, shellList } from './pictureList.ts';

test('paths are derived from keys, including folders', () => {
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
  const manifest = { ...shellList(), ...gameList() };
  // Patterns are skipped, because they name no single key that could be absent.
  const named = [...Object.values(GROUPS), UNDRAWN].flatMap((rules) =>
    rules.flatMap((rule) => (typeof rule === 'string' ? rule.split(/\s+/) : [])),
  );
  expect(named.filter((key) => !(key in manifest))).toEqual([]);
  // Theme groups are named after the second part of a preview key: vipThemes_rose_farmSignSquare
  // leads to vipTheme_rose. The prefix also selects vipTheme_preview itself, so that group must
  // not be empty either.
  const themes = [...groupsOf(manifest)].filter(([name]) => name.startsWith('vipTheme_'));
  expect(themes.map(([name]) => name)).toContain('vipTheme_rose');
  expect(themes.filter(([, pictures]) => !Object.keys(pictures).length)).toEqual([]);
});
