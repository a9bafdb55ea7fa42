/*
 * Registers the leaderboard texts when it is imported, and adds their keys to the shared `Texts`
 * type.
 */
import { addTexts } from '../../../core/strings.ts';

/** Texts of the leaderboards. */
const texts = {
  titleLeaders: 'Leaders',
  leader_friends: 'FRIENDS',
  leader_leadersD: 'DAILY',
  leader_leadersW: 'WEEKLY',
  leader_leaders: 'ALL-TIME',
};

declare module '../../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
