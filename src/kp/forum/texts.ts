/*
 * Supplies the wording of the forum screens under keys that other modules look up. Registration is
 * a side effect of the first import, so a module that needs these keys imports this one without
 * taking a name from it.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts for the forums of all games. */
const texts = {
  labelPost: 'post',
  labelView: 'view',
  labelViews: 'views',
  labelReplies: 'replies',
  labelReply: 'reply',
  textSubject: 'Enter subject here',
  buttonReply: 'Reply',
  titleSubject: 'New thread',
  titleConfirm: 'Confirm',
  buttonThread: 'Create a thread',
  errorSubject400: 'Subject cannot be empty!',
  errorForum400: 'Forum post cannot be empty!',
  errorForum403: 'Sorry only the moderator can perform this action',
  errorForum404: 'Requested forum no longer exists.',
  errorForum405: 'You do not meet the requirements.',
  errorForum413: 'Content is too long.',
  errorForum406: 'Sorry the thread is locked.',
  confirmDeleteThread: 'Are you sure you wish to delete this thread?',
  confirmDeletePost: 'Are you sure you wish to delete this post?',
  confirmReportPost: 'Are you sure you wish to report this post?',
  buttonUnsticky: 'unsticky',
  buttonSticky: 'sticky',
  buttonLock: 'lock',
  buttonUnlock: 'unlock',
  buttonDelete: 'delete',
  labelBan: 'Also ban {name} from posting another message for (in minutes):',
  labelBan0: 'Set duration to 0 minutes to bans a user permanently.',
  banViolation: 'In violation of Zelv Terms and Conditions',
  msgPostReported: 'We have submitted your complaint. Thank you.',
  labelPages: 'Pages',
  labelPage: 'Page {0}',
  labelReason: 'Reason',
  bodyNotBanned: 'This player could not be banned.',
  bodyNoThreads: 'Nobody has written here yet. Be the first!',
  hintPost: 'What do you want to say?',
};

/**
 * Merges the keys into the interface of the strings module. They are derived from the object
 * above, so a new entry needs no second declaration.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// The merged types vanish at run time; this call is what hands over the texts, and it has to run
// before a key is looked up.
addTexts(texts);
