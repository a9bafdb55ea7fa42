import { string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { theGuilds } from '../models/guilds.ts';
import { fyn_userlist } from '../ui/players/userList.ts';
import './texts.ts';

/** Who is in the team, and who may join it. */
export function memberTab(_head: HTMLElement, place: HTMLElement): void {
  const { members = {}, invites = {} } = theGuilds.guild ?? {};
  place.append(fyn_userlist.on(make('div'), { userIds: Object.keys(members) }).element);
  const invited = Object.keys(invites);
  if (!invited.length) return;
  place.append(fyn_userlist.on(make('div'), { title: string('labelPending'), userIds: invited }).element);
}
