/*
 * Builds the shared objects of a page and wires them together through their constructors. The HTTP
 * client comes first, because the player object and many caches are built on it. Caches that
 * another object takes as arguments are made before that object. At the end, a group of caches is
 * registered with the player object as private. The module runs once per page, so whoever imports
 * from it works with the same instances.
 */
import { Pokes, VodBuds } from './buds.ts';
import { Categories, ForumSummary, Subjects, Topics } from './caches/forums.ts';
import { GameConfigs, Games } from './caches/games.ts';
import { FRequests, GMsgs, IMsgs, Messages } from './caches/messages.ts';
import { Countries, Languages } from './caches/names.ts';
import { GInvites, HiddenChats, LA } from './caches/own.ts';
import { Albums, Friends, GamerFlags, GameStats, Recents, ZelvFriends } from './caches/people.ts';
import { Presence, Profiles } from './caches/profiles.ts';
import { VodHttp } from './http.ts';
import { StaticVars } from './staticVars.ts';
import { Users } from './users.ts';

/** One of each for the whole page, made in the order in which they need one another. */
export const http = new VodHttp();
export const theUser = new Users(http).init();
export const theProfiles = new Profiles('default', http);
export const theDisplays = new Profiles('display', http);
export const theStatus = new Profiles('status', http);
export const thePresence = new Presence(http);
export const theAlbums = new Albums(http);
export const theGameConfigs = new GameConfigs(http);
export const theFriends = new Friends(http);
export const theRecents = new Recents(http);
export const theStats = new GameStats(http);
export const theMessages = new Messages();
export const theHiddenChats = new HiddenChats(theUser);
export const theFRequests = new FRequests();
export const theGInvites = new GInvites(http, theUser, theProfiles, theDisplays);
export const theIMsgs = new IMsgs();
export const theGMsgs = new GMsgs();
export const theLA = new LA();
export const theZelv = new ZelvFriends(http);
export const theGames = new Games(http);
export const theGamers = new GamerFlags(http);
export const theCountries = new Countries(http);
export const theLanguages = new Languages(http);
export const theForumSummary = new ForumSummary(http);
export const theCategories = new Categories(http);
export const theSubjects = new Subjects(http);
export const theTopics = new Topics(http);
export const theStaticVars = new StaticVars();
export const thePokes = new Pokes();
/**
 * A constant cannot be read before its declaration has run, so this line must stay below the four
 * caches it takes; above them, loading the module would throw.
 */
export const theBuds = new VodBuds(theFriends, theRecents, theDisplays, thePresence);

/** What must not outlast the player's session on this device. */
for (const cache of [theIMsgs, theGMsgs, theGames, theFRequests, theGInvites, theFriends, theLA]) {
  // Registration waits until here because it needs both the player object and the finished caches.
  // A new cache with private data takes part only if it is added to this list.
  theUser.addPrivate(cache);
}
