/*
 * Adds the English texts of fishing to the shared texts as soon as the module is loaded, so an
 * import without names is enough.
 */
import { addTexts } from '../../core/strings.ts';

/** Texts of the fishing pond. */
const texts = {
  titleFish: 'A bite!',
  titleBait: 'Choose your bait',
  buttonFishNow: 'Fish',
  bodyNoBait: 'There is nothing in your barn that fish like.',
  labelPond: 'The pond: strike when the float is there',
  labelFish: 'Fish',
  msgNoFish: 'Patience! Strike when the float is on the water.',
  msgStrike: 'Tap the water to pull in your line!',
  msgCaught: 'You have caught: {0}, {1} kg!',
  errorFish400: 'Fish do not like this bait.',
  errorFish403: 'Only teams can fish here. Join one or start your own!',
  errorFish404: 'You have fished enough for today. Come back tomorrow!',
  errorFish410: 'Your barn is full. Make some room for the fish first.',
  errorFish501: 'There is no fishing today.',
};

/**
 * Merges the keys into the shared interface, so a text added to the object above is known to the
 * compiler without a second list.
 */
declare module '../../core/strings.ts' {
  interface Texts extends Readonly<typeof texts> {}
}
addTexts(texts);
