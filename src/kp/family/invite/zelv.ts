import type { Fail, Ok } from '../../../core/http.ts';
import { string } from '../../../core/strings.ts';
import { zelv } from '../../../vod/user/contacts.ts';
import { User } from '../../../vod/user/user.ts';
import { type Invitee, type InviteOptions, kp_invite } from './invite.ts';

/** The same screen for friends on the publisher's portal, who may have no account here yet. */
export class kp_zelv<O extends InviteOptions = InviteOptions> extends kp_invite<O> {
  static override defaults = { ...kp_invite.defaults, externalInvite: false };

  protected override initTabs(): void {
    super.initTabs();
    const [first] = this.tabs;
    if (first) first.textContent = string('labelZelv');
  }

  protected override initList(_tab: number, success: Ok<Invitee[]>, fail: Fail): void {
    zelv(User.instance, success, fail);
  }
}
