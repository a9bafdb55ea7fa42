import type { EmoteRecord } from '../../src/fyn/api/records.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import { PREMIUM_EMOTES } from '../items/others.ts';

/** What players type for some of the default emotes. The others are typed as their name in parentheses. */
const ALIASES: Record<string, string> = {
  smile: ':)',
  grin: ':D',
  sad: ':(',
  wink: ';)',
  tongue: ':P',
  blank: ':|',
  shocked: ':O',
  cry: ":'(",
  cool: 'B-)',
  hearts: '<3',
  'heart-broken': '</3',
  thumbsup: '(y)',
  thumbsdown: '(n)',
};

const DEFAULT_EMOTES =
  `smile grin sad wink tongue blank shocked cry cool hearts heart-broken thumbsup thumbsdown angel angry
  beer blush bug cake chicken confused corn cow dance devil dog flower fynpig girl goat guy hamburger hello lips martini
  metal metal-smile musicnotes nerd party pizza pouty puzzled sexy sheep sick smiley strawberry water wiltedFlower wine
  fyn heal pitchfork ninja swear`.split(/\s+/);

game.on(
  'GET',
  '/2/emotes',
  (): Record<'default' | 'premium', EmoteRecord[]> => ({
    default: DEFAULT_EMOTES.map((key, i) => ({
      id: i + 1,
      key,
      icon: key,
      alias: ALIASES[key] ?? `(${key})`,
    })),
    premium: PREMIUM_EMOTES.map((key) => ({ id: itemNamed(key).itemId, key, icon: key })),
  }),
);
