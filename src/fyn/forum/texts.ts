import { addTexts } from '../../core/strings.ts';
import '../../kp/forum/texts.ts';

/** What the forums say, beside what all games of the family say there. */
const texts = {
  labelMin: 'Min.',
  labelBySomeone: 'by {0}',
  labelPostReply: 'Your reply',
  titleEditPost: 'Edit this post',
  buttonEdit: 'edit',
  buttonCreate: 'Create',
  labelDuration: 'How long',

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
