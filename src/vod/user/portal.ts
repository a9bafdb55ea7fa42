/*
 * Sends the browser to the portal, with a session for the player where one can be had. `gotoZelv`
 * looks up the stored address, lets `portalAddress` fit it to the app, and adds the page to return
 * to. Players who came in `zelv` mode or are not signed in leave at once; for others,
 * `zelvSession` must answer first.
 */
import type { ApiError, Fail, Ok } from '../../core/http.ts';
import { withQuery } from '../../core/url.ts';
import { page, readUrl } from '../../platform/address.ts';
import { api } from '../http.ts';
import { theStaticVars } from '../staticVars.ts';
import { theUser } from '../users.ts';
import type { User } from './user.ts';

/** The publisher's games portal, from which the player may have come. */

interface PortalSession {
  _id: string;
  zelvId?: string;
}

export const zelvSession = (me: User, success: Ok<PortalSession>, fail: Fail): void =>
  void me.post(api`/zelv`, {}, success, fail);

export const gotoUrl = (url: string): void => page.go(url);

/** Opens the portal and signs the player in there. After a failure, `fail` gets the address of the portal. */
export function gotoZelv(
  me: User,
  app = '',
  fail: (status: number, error: ApiError, address: string) => void = () => {},
): void {
  theStaticVars.get('zelv', (stored) => {
    const address = withQuery(portalAddress(me, stored, app), { from: location.href });
    if (me.mode === 'zelv' || !me.loggedIn()) return gotoUrl(address);
    zelvSession(
      me,
      ({ _id, zelvId }) => {
        // Compared with the player at the time of the response, so a session for another linked
        // account is not used.
        if (zelvId !== theUser.get().zelvId)
          return fail(500, { msg: 'failed to create session token' }, address);
        gotoUrl(withQuery(address, { zelv: _id, uid: zelvId }));
      },
      (status, error) => fail(status, error, address),
    );
  });
}

function portalAddress(me: User, stored: string | undefined, app: string): string {
  const end = app && `/${app}`;
  if (!stored) return me.zelvHost + end;
  if (!app) return stored;
  const url = readUrl(stored);
  const first = url?.pathname.split('/')[1];
  return first ? `${url?.origin}/${first}${end}` : stored + end;
}
