import { api } from '../http.ts';
import type { User } from './user.ts';

/** The channel that knows the device, with what it knows. */
let told = '';

/** Tells the service where to push notices to this device: once, however often the phone app says it. */
export function setToken(me: User, token: string, app: string | undefined): void {
  const news = JSON.stringify([me.tubeId, token, app]);
  if (!me.loggedIn() || news === told) return;
  told = news;
  const failed = (): void => {
    if (told === news) told = '';
  };
  me.post(api`/tubes/${me.tubeId}`, { token, app }, () => {}, failed);
}
