/*
 * Holds the wording of the derby and adds it to the shared texts as soon as the module is loaded.
 * Numbers in braces are the positions of the arguments, counted from 0. A text may use them in
 * another order or skip some: the start of a round names argument 1 before argument 0. Some keys
 * are put together at run time, such as those for the headings of the player statistics, so a
 * search for the full key does not find each use.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts of the fishing derby. */
const texts = {
  titleDerbyAdmission: 'Take a ticket',
  titleDerbyActiveGames: 'Derbies under way',
  titleDerbyGamesTier: 'Tier',
  labelSpectate: 'Watch',
  buttonPlay: 'Play',
  buttonComment: 'Comment',
  buttonBug: 'Report a bug',
  buttonAskFriends: 'Ask friends',
  buttonDerbyLeave: 'Leave',
  titleDerbyStartMeet: 'Meet the fishers',
  bodyDerbyStarting: 'Round {1} starts in {0}',

  // A round.
  labelMax: 'Max',
  labelLastLightIn: 'Last light in',
  labelLastLight: 'Last light! Energy comes twice as fast.',
  bodyYouAreEliminated: 'You are out, but you can stay and watch.',
  bodySelectDerbyTarget: 'Who should it hit? Tap a boat.',
  bodyDerbyInsuffEnergy: 'This needs more energy.',
  bodyDerbyActionStatus_blocked: 'A shield was in the way!',
  bodyDerbyActionStatus_noFish: 'There was no fish to take.',
  labelDerbyFish: 'Fish',
  labelDerbySteal: 'Steal',
  labelDerbyBlock: 'Shield',
  labelDerbyPoint: 'Point',
  labelDerbyReveal: 'Spy',
  labelDerbyPirateSharkAttack: 'Shark!',
  labelDerbyLoseCatch: 'Lost',
  bodyDerbyOffline: 'Connection lost. Reconnecting...',
  errorNotAuthorized: 'Please sign in again to fish.',
  errorDerbyClosed: 'This derby is over.',

  // Results.
  titleDerbyRoundSummary: 'After round {0}',
  bodyDerbyEnded: 'The derby is over!',
  titleFDFinalStandings: 'Final standings',
  buttonLogs: 'What happened?',
  titleDerbyLogs: 'Derby Logs',
  labelDerbyStart: 'The derby begins.',
  labelDerbyRoundEnd: 'A round is over, and the next one begins.',
  labelDerbyEnd: 'The derby is over.',
  labelActionFish: '{0} went fishing: {2} kg.',
  labelActionSteal: "{0} went for {1}'s fish: {2} kg.",
  labelActionBlock: '{0} put up a shield.',
  labelActionPoint: '{0} pointed at {1}.',
  labelActionReveal: "{0} took a look at {1}'s catch.",
  labelActionPirateSharkAttack: '{0} sent a pirate shark to all others.',
  labelActionLoseCatch: '{0} lost a catch.',
  labelFishWeight: '{0}: {1} kg',
  labelSmall: 'Small fish',
  labelMedium: 'Medium fish',
  labelBig: 'Big fish',
  titleFDPlayerStats: 'At this derby',
  titleFDPlayerStatsCatSteals: 'Stolen fish',
  titleFDPlayerStatsCatTopCatch: 'Own catch',
  titleFDPlayerStatsCatStolenMostFromMe: 'Worst thief',
  bodyFDStatPlayerSteals: '{0} in all: {1} big, {2} medium, {3} small',
  bodyFDStatPlayerTopCatch: 'Fish caught: {0}. The heaviest: {1} kg',
  bodyFDStatPlayerStolenMostFromMe: '{0} took {1}: {2} big, {3} medium, {4} small',
  labelMedals: 'Medals',
  bodyFDNoMedals: 'None this time',

  // Rewards.
  bodyDerbyRewardWaits: 'Your reward is waiting!',
  labelDerbyRewards: 'Derby rewards',
  labelChooseDerbyRewards: 'Choose your reward: {0}',
  buttonClaimReward: 'Take it',
  bodyRewardReceived: 'Your reward is in your barn!',
  bodyMustChoose: 'Please choose {0}.',
  bodyDerbyReceiveBoxes: 'Place {0}: boxes of your choice: {1}',
  bodyDerbyReceiveItems: 'Place {0}',

  labelDerbyPostComment: 'What do you think of derbies?',
  labelDerbyPostBugs: 'What went wrong?',
  errorDerby400: 'Please write something first.',
  errorDerby413: 'This is too long.',
};

/**
 * Merges the keys above into the shared interface, so a new text needs no second declaration. The
 * values have the type string and not their exact wording, so a text can be reworded without a
 * change to the types. This exists for the type checker only and registers nothing.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// Does at run time what the declaration does for the types. It has to run before one of these
// texts is looked up, which is why a module can import this one without using a name from it, as
// the tests of the rules do.
addTexts(texts);
