/*
 * Registers the English wording of the tutorials as soon as the module is loaded, so an import
 * without names is enough, as in the sign-in bar. One table feeds both the type of the known keys
 * and the texts at run time.
 */
import { addTexts } from '../../core/strings.ts';

/**
 * Keys with the prefix 'tutorial' end in the name of a step. The texts with {icon} belong to
 * exactly the steps that have an entry in ICONS, so change both together. The page tests look for
 * words such as 'thirsty', 'Ripe' and 'more to find' in the hints.
 */
const texts = {
  titleLanding0: 'Grow your farm',
  titleLanding1: 'Trade with friends',
  titleLanding2: 'Play as a team',
  buttonStart: 'Start',
  buttonShowMe: 'Do it',
  buttonSkipStep: 'Not now',
  tutorialWelcome: 'Welcome to {0}',
  bodyIntroRuvarer: 'I am Ruvarer. This farm is yours now! I will show you around, one step at a time.',
  clickContinue: 'Let us start!',
  tutorialWater: 'This one is thirsty. Tap it to water it {icon}',
  tutorialHarvest: 'Ripe! Tap it to harvest {icon}',
  tutorialHarvest2: 'Bring it into the barn {icon}',
  tutorialDebug: 'There are bugs on it. Tap to chase them away {icon}',
  tutorialFeedZedo: 'Somebody is hungry here {icon}',
  tutorialFeedZedo2: 'Give it something from your barn {icon}',
  tutorialFeedZedo3: 'Choose what it gets.',
  tutorialSellZedo: 'Your harvest waits in the barn. Tap it!',
  tutorialSellZedo2: 'Sell it, and earn barn bucks.',
  tutorialBackToFarm: 'Well done! Back to the farm {icon}',
  tutorialGoToEmptyPlot: 'Something new can grow here. Tap the empty plot.',
  tutorialBuyAndUseBasic: 'The store has seeds for it {icon}',
  tutorialBuyAndUseBasic2: 'Potatoes grow fast. Plant some {icon}',
  tutorialFriendPlot: 'This plot is for a friend {icon} They plant, and both of you have something from it.',
  tutorialAskForHelp: 'Friends can help, too. Ask them {icon}',
  tutorialVorevIntro: 'Hi, I am Vorev! Come to my farm whenever you would like to see how things can look.',
  tutorialShowOnlineUsers: 'There is more to find here.',
  tutorialShowOnlineUsers2: 'See who else is farming now {icon}',
  tutorialShowOnlineUsers3: 'Tap a farmer to get to know them.',
  tutorialShowOnlineUsers4: 'Friends help each other. Ask this one!',
  tutorialFertilize: 'With fertilizer it grows faster {icon}',
  tutorialFertilize2: 'Choose one.',
  tutorialGoToZedo: 'What you have harvested lies in the barn {icon}',
  tutorialSpin: 'A spin a day brings something nice {icon}',
  tutorialStamp: 'And each day has a stamp for you {icon}',
  tutorialVisitFriend: 'Tap a friend to see their farm.',
  tutorialComment: 'Say hello! The sign has room for a few words {icon}',
  tutorialLevelUp: 'A new level!',
  tutorialIntro: 'Welcome!',
  tutorialInvite: 'Farming is more fun with friends. Invite some!',
};

/**
 * Merges the keys into the shared interface. It is derived from the table, so a new text needs no
 * second declaration.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// The declaration above exists only for the type checker. This call supplies the texts themselves.
addTexts(texts);
