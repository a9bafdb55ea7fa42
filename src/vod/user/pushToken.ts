import type { Fail, Ok } from '../../core/http.ts';
import { api } from '../http.ts';
import type { User } from './user.ts';

const nothing = (): void => {};

/** Tells the service where to push notices to this device. */
export function setToken(
  me: User,
  token: string,
  app: string | undefined,
  success: Ok<unknown> = nothing,
  fail: Fail = nothing,
): void {
  me.post(api`/tubes/${me.tubeId}`, { token, app }, success, fail);
}
