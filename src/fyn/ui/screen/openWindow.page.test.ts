/*
 * Checks the exact address, window target and features passed to `window.open`, and the callback
 * on `exit`.
 */
import { expect, test, vi } from 'vitest';
import { User } from '../../../vod/user/user.ts';
import { openWindow } from './openWindow.ts';

test('a page of the game opens signed in and without its menu, and calls back when it is closed', () => {
  const opened = new EventTarget();
  const open = vi.spyOn(window, 'open').mockReturnValue(opened as Window);
  new User().user = { apiKey: 'k1' };
  const closed = vi.fn();
  openWindow('/FYN/redeem', closed);
  openWindow('/FYN/news?id=3&a=b', undefined, true);
  openWindow('https://shop.example/?id=3');
  // `noMenu=1` joins the target before escaping, with `?` or, if there is a query already, `&`.
  // The shop address does not contain `FYN`, so it gets no such parameter.
  const start = `${location.origin}/?app=fyn&apiKey=k1&from=`;
  expect(open.mock.calls).toEqual([
    [`${start}%2FFYN%2Fredeem%3FnoMenu%3D1`, '_blank', 'location=yes'],
    [`${start}%2FFYN%2Fnews%3Fid%3D3%26a%3Db%26noMenu%3D1`, '_system', 'location=yes'],
    [`${start}https%3A%2F%2Fshop.example%2F%3Fid%3D3`, '_blank', 'location=yes'],
  ]);
  opened.dispatchEvent(new Event('exit'));
  expect(closed).toHaveBeenCalledOnce();
});
