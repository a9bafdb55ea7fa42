import type { Fail, Ok } from '../../core/http.ts';
import { api } from '../http.ts';
import type { User } from './user.ts';

const nothing = (): void => {};

/**
 * Registers this device for push notifications. The phone app may report its token repeatedly, but it is sent only
 * once.
 */
export function setToken(
  me: User,
  token: string,
  app: string | undefined,
  success: Ok<unknown> = nothing,
  fail: Fail = nothing,
): void {
  const registration = JSON.stringify([me.tubeId, token, app]);
  if (!me.loggedIn()) return fail(401, {});
  if (registration === me.device) return success({});
  me.device = registration;
  const failed: Fail = (...error) => {
    if (me.device === registration) me.device = '';
    fail(...error);
  };
  me.post(api`/tubes/${me.tubeId}`, { token, app }, success, failed);
}
