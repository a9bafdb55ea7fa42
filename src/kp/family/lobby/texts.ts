/*
 * Registers the lobby's English texts as a side effect of being imported, and adds their keys to
 * the shared `Texts` type. Words in braces are placeholders that callers fill by name, as `ask`
 * does with `name` and `game`. Chat lines such as `msgJoinGame` start in lower case because they
 * are posted under a player's id. Some keys are built at run time: `ping` turns status 404 into
 * `titleGame404`, so a search for the full key does not find each use.
 */
import { addTexts } from '../../../core/strings.ts';
import '../invite/texts.ts';

/** Texts of games for several players. */
const texts = {
  msgWelcomeGame:
    'Please click Ready! when you are ready to start. You can also click portraits for more options.',
  msgJoinGame: 'joined the game.',
  msgLeftGame: 'left the game.',
  msgReady: 'is ready!',
  msgOnline: 'is back.',
  msgOffline: 'is currently offline.',
  msgEnqueue: 'Your game is now opened to public.',
  msgDequeue: 'Your game is now closed to public.',
  msgNeedMorePlayers: 'The game needs more players.',
  msgGameInProgress: 'The game is in progress.',
  msgYouWin: 'You win!',
  msgWinsGame: 'wins the game!',
  msgTie: 'It is a tie!',
  msgAreYouAfk: 'Are you there?',
  msgPokeSent:
    "You poked {name}. If the player doesn't respond in a few seconds, the player will be booted from the game.",
  msgPokeSpam: 'You can poke once every one minute.',
  msgFriendAdded: 'You sent {name} a friend request.',
  msgFriendRequest: '{name} would like to be your friend. Do you wish to accept?',
  msgFriendRequestSuccess: '{name} is now your friend!',
  bodyInvite: '{name} has invited you to {game}. Do you wish to join?',
  bodyTurn: 'Hey, {name} took a turn in {game}. Do you wish to play it now?',
  emailInvite:
    'Hey, {name} wish to play a game of {game} with you. Follow the link here http://{host}/inv/{pin}',
  labelPlayed: 'Played',
  labelWin: 'Won',
  labelTie: 'Tied',
  labelLoss: 'Lost',
  waitCreateGame: 'Creating a new game...',
  waitJoinLounge: 'Joining a game, please wait...',
  waitPlayers: 'Finding an opponent, please wait...',
  waitInvite: 'Sending a game invite, please wait...',
  waitFetchStat: 'Getting player stats...',
  waitSubmitScore: 'Submitting your score...',
  loadingLevel: 'Loading level...',
  buttonJoin: 'Join',
  buttonReady: 'Ready',
  buttonLeave: 'Leave',
  buttonRestart: 'Restart',
  buttonResumeGame: 'Resume game',
  buttonAfkCheck: 'Poke player',
  buttonInviteFriend: 'Invite a friend',
  buttonAddFriend: 'Add to friends',
  titlePoke: 'Poke',
  titleTurn: 'Your turn!',
  titleSorry: 'Sorry!',
  titleGameOver: 'Game over',
  titleLastPerson: 'Last one standing',
  titleGame403: 'Access denied',
  titleGame404: 'Game not found',
  errorGame403: 'Sorry, you have been removed from the game.',
  errorGame404: 'Sorry, the game has expired and no longer exists.',
  errorIcode400: 'Sorry, the game is currently full.',
  errorIcode404: 'Sorry, the invite has expired.',
};

/**
 * Declaration merging keeps the type in step with the table: a key added to or removed from
 * `texts` changes `Texts` without a second list to maintain.
 */
declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
// This runs once, when the module is first loaded, so a module that shows these texts has to
// import it beforehand.
addTexts(texts);
