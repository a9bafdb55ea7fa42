import { addTexts } from '../../core/strings.ts';
import '../../kp/forum/texts.ts';

/** Texts of the forums, in addition to those that several games share. */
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

  // The staff's chart.
  labelPositive: 'Positive',
  labelMutated: 'Mutated',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
