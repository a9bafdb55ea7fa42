/** Positions of the basic emotes in the picture "emotesBasic2". */

interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface EmoteFrame {
  frame: Box;
  rotated: boolean;
  trimmed: boolean;
  spriteSourceSize: Box;
  sourceSize: { w: number; h: number };
  pivot: { x: number; y: number };
}

const SIDE = 56;
const GAP = 2;
const ACROSS = 26;

const LARGE =
  `angel angry beer blank blush bug cake chicken confused cool corn cow cry dance devil dog flower fynpig girl
  goat grin guy hamburger heart-broken hearts hello lips martini metal metal-smile musicnotes nerd party pizza pouty
  puzzled sad sexy sheep shocked sick smile smiley strawberry thumbsdown thumbsup tongue water wiltedFlower wine
  wink`.split(/\s+/);

/** Small emotes, at the end of the second row. */
const SMALL: Record<string, Box> = {
  fyn: { x: 1450, y: 58, w: 20, h: 20 },
  heal: { x: 1472, y: 58, w: 20, h: 20 },
  pitchfork: { x: 1494, y: 58, w: 20, h: 20 },
  ninja: { x: 1450, y: 80, w: 24, h: 20 },
  swear: { x: 1476, y: 80, w: 24, h: 20 },
};

const large = LARGE.map((key, i): [string, Box] => {
  const pitch = SIDE + GAP;
  return [key, { x: (i % ACROSS) * pitch, y: Math.floor(i / ACROSS) * pitch, w: SIDE, h: SIDE }];
});

const described = (frame: Box): EmoteFrame => ({
  frame,
  rotated: false,
  trimmed: false,
  spriteSourceSize: { x: 0, y: 0, w: frame.w, h: frame.h },
  sourceSize: { w: frame.w, h: frame.h },
  pivot: { x: 0.5, y: 0.5 },
});

export const basicEmoteSpriteData = {
  frames: Object.fromEntries(
    [...large, ...Object.entries(SMALL)].map(([key, frame]) => [`${key}.png`, described(frame)]),
  ),
  meta: { image: 'emotes.png', format: 'RGBA8888', version: '1.0', scale: '1', size: { w: 1516, h: 116 } },
};
