/*
 * Passes the strings of the trophy screens to `addTexts` when the module is imported, and merges
 * their keys into the `Texts` interface, so an import for the side effect alone is enough.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts of the trophies. */
const texts = {
  labelLevelN: 'Level {0}:',
  titleInProgress: 'Next trophies',
  titleCategories: 'All trophies',
  labelSearchTrophies: 'Search trophies',
  labelMainBling: 'On show at the farm',
  labelShowOnFarm: 'Show on my farm',
  bodyNoTrophies: 'No trophy yet. Harvest, feed and help to win one!',
  bodyFarmBlingInfo: 'Tap a trophy to show it on the farm.',
  labelNextReward: 'Next reward at level {0}',
  titleLevelReward: 'Rewards for your level',
};

declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
