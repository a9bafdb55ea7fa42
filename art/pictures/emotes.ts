import { basicEmoteSpriteData } from '../../src/fyn/ui/controls/basicEmotes.ts';
import { thing } from '../shapes/thing.ts';
import { type Drawing, draw } from '../svg.ts';

/** The sprite sheets with the emotes for messages. */

const BASIC: Record<string, string> = {
  angel: 'smiling-face-with-halo',
  angry: 'angry-face',
  beer: 'beer-mug',
  blank: 'neutral-face',
  blush: 'smiling-face-with-smiling-eyes',
  bug: 'bug',
  cake: 'birthday-cake',
  chicken: 'chicken',
  confused: 'confused-face',
  cool: 'smiling-face-with-sunglasses',
  corn: 'ear-of-corn',
  cow: 'cow-face',
  cry: 'crying-face',
  dance: 'woman-dancing',
  devil: 'smiling-face-with-horns',
  dog: 'dog-face',
  flower: 'hibiscus',
  fyn: 'sunflower',
  fynpig: 'pig-face',
  girl: 'girl',
  goat: 'goat',
  grin: 'beaming-face-with-smiling-eyes',
  guy: 'man',
  hamburger: 'hamburger',
  heal: 'adhesive-bandage',
  'heart-broken': 'broken-heart',
  hearts: 'two-hearts',
  hello: 'waving-hand',
  lips: 'kiss-mark',
  martini: 'cocktail-glass',
  metal: 'sign-of-the-horns',
  'metal-smile': 'winking-face-with-tongue',
  musicnotes: 'musical-notes',
  nerd: 'nerd-face',
  ninja: 'ninja',
  party: 'partying-face',
  pitchfork: 'trident-emblem',
  pizza: 'pizza',
  pouty: 'pouting-face',
  puzzled: 'thinking-face',
  sad: 'frowning-face',
  sexy: 'smirking-face',
  sheep: 'ewe',
  shocked: 'astonished-face',
  sick: 'nauseated-face',
  smile: 'slightly-smiling-face',
  smiley: 'grinning-face-with-big-eyes',
  strawberry: 'strawberry',
  swear: 'face-with-symbols-on-mouth',
  thumbsdown: 'thumbs-down',
  thumbsup: 'thumbs-up',
  tongue: 'face-with-tongue',
  water: 'droplet',
  wiltedFlower: 'wilted-flower',
  wine: 'wine-glass',
  wink: 'winking-face',
};

function basic(): Drawing {
  const { frames, meta } = basicEmoteSpriteData;
  const cells = Object.entries(frames).map(([file, { frame }]) => {
    const key = file.replace('.png', '');
    const size = Math.min(frame.w, frame.h);
    return thing(BASIC[key] ?? key, { x: frame.x + (frame.w - size) / 2, y: frame.y, size });
  });
  return draw(meta.size.w, meta.size.h, cells.join(''));
}

/** In the order of the emoticons that players type for them: ":)", ":D", ":P" ... */
const TYPED =
  `slightly-smiling-face grinning-face-with-big-eyes face-with-tongue winking-face frowning-face-with-open-mouth
  frowning-face nauseated-face knocked-out-face angry-face neutral-face flushed-face broken-heart confused-face
  smiling-face-with-sunglasses smiling-face-with-horns red-heart rose wilted-flower dog-face crying-face`.split(
    /\s+/,
  );
const CELL = 32;

const typed = TYPED.map((name, i) =>
  thing(name, { x: (i % 5) * CELL + 1, y: Math.floor(i / 5) * CELL + 1, size: CELL - 2 }),
);

export const emotes: Record<string, Drawing> = {
  emote: draw(CELL * 5, CELL * 4, typed.join('')),
  emotesBasic: basic(),
  emotesBasic2: basic(),
};
