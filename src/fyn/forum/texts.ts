import { addTexts } from '../../core/strings.ts';

/** What the forums say, beside what all games of the family say there. */
const texts = {
  labelMin: 'Min.',
  labelBySomeone: 'by {0}',
  labelPages: 'Pages',
  labelPage: 'Page {0}',
  bodyNoThreads: 'Nobody has written here yet. Be the first!',
  labelPostReply: 'Your reply',
  titleEditPost: 'Edit this post',
  hintPost: 'What do you want to say?',
  buttonEdit: 'edit',
  buttonCreate: 'Create',
  labelDuration: 'How long',
  labelReason: 'Reason',
  bodyNotBanned: 'This player could not be banned.',

  // Polls.
  buttonSurvey: 'Ask everybody',
  labelPostForumVote: 'Vote',
  bodyTotalVotes: 'Votes: {0}',
  bodyEndsIn: 'Ends in',
  bodyVotingEnded: 'This poll is over.',

  // The chart of the staff.
  labelPositive: 'Positive',
  labelMutated: 'Mutated',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
