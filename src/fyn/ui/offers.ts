import { string } from '../../core/strings.ts';
import { buyMembership } from '../doors.ts';
import { confirm } from './confirm.ts';

/** What the player wants is for members. */
export const offerMembership = (): void =>
  void confirm({ title: string('msgFWBOnly') }, () => buyMembership());
