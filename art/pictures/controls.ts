import { colour } from '../palette.ts';
import { circle, type Drawing, draw, emoji, lettering, line, path, rect } from '../svg.ts';

/** Buttons, arrows, frames and everything else that is made of shapes. Buttons come in slices: see gc_ibutton. */

const HEIGHT = 96;

interface Paint {
  face: string;
  edge: string;
  light: string;
}

const GREEN: Paint = { face: colour.leaf, edge: colour.leafDark, light: '#7cc54f' };
const GREEN_PRESSED: Paint = { face: '#3f8323', edge: '#2b5d17', light: '#4d9a2c' };
const BLUE: Paint = { face: '#3d9fd1', edge: '#23749f', light: '#7cc9ee' };
const BLUE_PRESSED: Paint = { face: '#2f86b4', edge: '#1b5f84', light: '#3d9fd1' };
const TAN: Paint = { face: colour.wood, edge: colour.woodDark, light: colour.woodLight };
const TAN_PRESSED: Paint = { face: '#915f31', edge: '#5b3819', light: colour.wood };

/** A round button: both ends in one picture. */
function ends({ face, edge, light }: Paint): Drawing {
  const body = [
    rect(0, 0, HEIGHT, HEIGHT, edge, 48),
    rect(0, 0, HEIGHT, 86, face, 43),
    rect(12, 8, 72, 10, light, 5, 'opacity=".8"'),
  ];
  return draw(HEIGHT, HEIGHT, body.join(''));
}

function middle({ face, edge, light }: Paint): Drawing {
  const body = [
    rect(0, 0, 8, HEIGHT, edge),
    rect(0, 0, 8, 86, face),
    rect(0, 8, 8, 10, light, 0, 'opacity=".8"'),
  ];
  return draw(8, HEIGHT, body.join(''));
}

/** The back button points to where the player came from. */
function backEnd({ face, edge, light }: Paint): Drawing {
  const outline = (bottom: number): string => `M52 0 6 40q-8 8 0 16L52 ${bottom}z`;
  return draw(
    52,
    HEIGHT,
    path(outline(HEIGHT), edge) + path(outline(86), face) + path('M50 8 22 32h28z', light, 'opacity=".5"'),
  );
}

function backStart({ face, edge, light }: Paint): Drawing {
  const body = [
    path('M0 0h8q22 0 22 22v52q0 22-22 22H0z', edge),
    path('M0 0h8q22 0 22 22v42q0 22-22 22H0z', face),
  ];
  return draw(30, HEIGHT, body.join('') + rect(0, 8, 16, 10, light, 5, 'opacity=".8"'));
}

/** The outline of a meadow: a colour is poured into it. */
const GRASS_TOP =
  'M0 18q6-2 8-14 6 8 8 14 2-12 10-18 2 10 2 18 8-4 10-12 4 8 4 12 6 0 10-8 4 4 4 8 8-2 10-16 4 8 6 16 4-8 10-12 0 8 2 12 6-2 12-6v';
function grassEnds(fill: string): Drawing {
  const shape = `${GRASS_TOP}60q0 30-30 30H30Q0 96 0 66z`;
  return draw(HEIGHT, HEIGHT, path(shape, fill));
}

const ARROW = 'M30 16 62 48 30 80';
const arrow = (stroke: string, turn = 0): Drawing =>
  draw(HEIGHT, HEIGHT, `<g transform="rotate(${turn} 48 48)">${line(ARROW, stroke, 18)}</g>`);

function cross(size: number, face: string, edge: string): string {
  const arms = `M${size * 0.34} ${size * 0.34} L${size * 0.66} ${size * 0.66}M${size * 0.66} ${size * 0.34} L${size * 0.34} ${size * 0.66}`;
  return (
    circle(size / 2, size / 2, size * 0.46, edge) +
    circle(size / 2, size * 0.47, size * 0.42, face) +
    line(arms, colour.white, size * 0.11)
  );
}

/** A close cross and, beside it, the pressed one. */
function crossPair(): Drawing {
  const pressed = `<g transform="translate(${HEIGHT} 0)">${cross(HEIGHT, colour.berryDark, '#6d1812')}</g>`;
  return draw(HEIGHT * 2, HEIGHT, cross(HEIGHT, colour.berry, colour.berryDark) + pressed);
}

export const round = (face: string, edge: string, inside: string, size = 96): Drawing =>
  draw(
    size,
    size,
    circle(size / 2, size * 0.52, size * 0.47, edge) +
      circle(size / 2, size * 0.48, size * 0.46, face) +
      inside,
  );

/** A bubble for speech, cut by style sheets into a border of 40 pixels. */
const bubble = draw(
  120,
  120,
  rect(4, 8, 112, 108, colour.paperEdge, 34) + rect(4, 4, 112, 108, colour.white, 34),
);

const tail = draw(
  64,
  48,
  path('M0 0h64Q52 40 8 48 26 28 0 0z', colour.paperEdge) +
    path('M2 0h58Q48 34 12 43 30 24 2 0z', colour.white),
);

/** Twelve turns of a thing make it spin. */
export function spinner(name: string, size: number): Drawing {
  const turns = Array.from({ length: 12 }, (_, i) =>
    emoji(name, { x: size * 0.08, y: size * 0.08, size: size * 0.84, rotate: i * 30 }),
  );
  return draw(size, size, ...turns);
}

/** A wave that repeats sideways: what is above it flows over what is below. */
const wave = (fill: string, edge: string): Drawing =>
  draw(
    96,
    48,
    path('M0 0h96v22q-12 20-24 20t-24-20-24-20T0 22z', edge) +
      path('M0 0h96v16q-12 20-24 20t-24-20-24-20T0 16z', fill),
  );

function meadow(width: number, height: number, fill: string, dark: string): Drawing {
  const blades = Array.from({ length: 8 }, (_, i) => {
    const x = (i * width) / 8;
    return path(
      `M${x} ${height}q4-${height * 0.8}-2-${height * 0.9} ${width / 14} ${height * 0.1} ${width / 9} ${height * 0.9}z`,
      i % 2 ? fill : dark,
    );
  });
  return draw(width, height, rect(0, height * 0.7, width, height * 0.3, fill) + blades.join(''));
}

const letterIcon = (letter: string): Drawing =>
  draw(96, 96, lettering(letter, { x: 48, y: 78, size: 88, fill: colour.white }));

const envelope = draw(
  96,
  96,
  rect(8, 22, 80, 54, colour.white, 8) + line('M12 28 48 54 84 28', colour.greyDark, 6),
);

const phone = draw(
  96,
  96,
  rect(26, 6, 44, 84, colour.white, 10) +
    rect(32, 18, 32, 52, colour.greyDark, 3) +
    circle(48, 80, 5, colour.greyDark),
);

const bird = draw(
  96,
  96,
  path(
    'M88 26q-8 4-10 8 2 40-34 48-20 4-36-6 14 0 22-8-14-2-16-14h8Q8 46 10 32l8 3q-10-8-4-20 14 16 32 17 0-20 18-22 8 0 13 6l11-4-7 8z',
    colour.white,
  ),
);

/** By the key of the manifest, or by the file where no key names it. */
export const controls: Record<string, Drawing> = {
  buttonSide: ends(GREEN),
  buttonMid: middle(GREEN),
  _buttonSide: ends(GREEN_PRESSED),
  _buttonMid: middle(GREEN_PRESSED),
  bluebtn_s: ends(BLUE),
  bluebtn_m: middle(BLUE),
  bluebtn_s2: ends(BLUE_PRESSED),
  bluebtn_m2: middle(BLUE_PRESSED),
  fish_button_side: ends(BLUE),
  fish_button_m: middle(BLUE),
  fish_button_side2: ends(BLUE_PRESSED),
  fish_button_m2: middle(BLUE_PRESSED),
  fish_go_s: ends(GREEN),
  fish_go_m: middle(GREEN),
  fish__go_s: ends(GREEN_PRESSED),
  fish__go_m: middle(GREEN_PRESSED),
  backL: backEnd(TAN),
  backM: middle(TAN),
  backR: backStart(TAN),
  _backL: backEnd(TAN_PRESSED),
  _backM: middle(TAN_PRESSED),
  _backR: backStart(TAN_PRESSED),
  grassSide: grassEnds(colour.leaf),
  grassMid: draw(8, HEIGHT, rect(0, 18, 8, 78, colour.leaf)),
  _grassSide: grassEnds(colour.leafDark),
  _grassMid: draw(8, HEIGHT, rect(0, 18, 8, 78, colour.leafDark)),
  rightArrow: arrow(colour.white),
  rightArrowG: arrow(colour.leaf),
  leftArrowG: arrow(colour.leaf, 180),
  downArrow: arrow(colour.woodLight, 90),
  arrowRight: arrow(colour.wood),
  arrowLeft: arrow(colour.wood, 180),
  arrowRight_winter: arrow(colour.skyDeep),
  arrowLeft_winter: arrow(colour.skyDeep, 180),
  triangle_down_16_brown: draw(32, 32, path('M4 10h24L16 26z', colour.woodDark)),
  tutorial_arrow: draw(
    96,
    120,
    path('M30 0h36v62h24L48 116 6 62h24z', colour.berryDark) +
      path('M34 4h28v62h18L48 106 16 66h18z', colour.sun),
  ),
  arrowCross: draw(96, 96, line('M14 48h68M48 14v68', colour.woodDark, 8)),
  xclose: crossPair(),
  close: draw(96, 96, cross(96, colour.berry, colour.berryDark)),
  cross: draw(96, 96, line('M26 26 70 70M70 26 26 70', colour.berry, 14)),
  delete_icon: draw(96, 96, cross(96, colour.berry, colour.berryDark)),
  delete_icon_winter: draw(96, 96, cross(96, '#3d9fd1', '#23749f')),
  x_blue: draw(96, 96, cross(96, '#3d9fd1', '#23749f')),
  XbuttonBlue: draw(96, 96, cross(96, '#3d9fd1', '#23749f')),
  Xbutton: draw(96, 96, cross(96, colour.berry, colour.berryDark)),
  fb: round('#4267a8', '#2c4a80', lettering('f', { x: 48, y: 74, size: 72, fill: colour.white })),
  invite: round(colour.leaf, colour.leafDark, lettering('+', { x: 48, y: 74, size: 88, fill: colour.white })),
  dialog_btn_close: draw(96, 96, cross(96, colour.berry, colour.berryDark)),
  dialog_btn_arrow: round(
    colour.wood,
    colour.woodDark,
    `<g transform="translate(6 -2) scale(.9)">${line(ARROW, colour.white, 16)}</g>`,
  ),
  derby_finalStanding_close_button: draw(96, 96, cross(96, colour.berry, colour.berryDark)),
  derby_finalStanding_next_button: round(
    colour.leaf,
    colour.leafDark,
    `<g transform="translate(6 -2) scale(.9)">${line(ARROW, colour.white, 16)}</g>`,
  ),
  bubble,
  bubbleDialogue: bubble,
  bubbleTail: tail,
  bubbleTail2: tail,
  talkingbubble_tail: tail,
  bubbleCorner: draw(24, 24, path('M24 0v24H0Q0 0 24 0z', colour.white)),
  bubbleTop: draw(8, 24, rect(0, 0, 8, 24, colour.white)),
  bubbleBottom: draw(8, 24, rect(0, 0, 8, 24, colour.white)),
  bubbleLeft: draw(24, 8, rect(0, 0, 24, 8, colour.white)),
  bubbleRight: draw(24, 8, rect(0, 0, 24, 8, colour.white)),
  wave: wave(colour.paper, colour.paperEdge),
  wave_snow: wave(colour.white, '#cfe6f2'),
  wave_winter: wave('#eaf6fb', '#b5d9ea'),
  tile_wave: wave(colour.paper, colour.paperEdge),
  tile_wave_winter: wave('#eaf6fb', '#b5d9ea'),
  tile_wave_trim: wave(colour.woodLight, colour.wood),
  tile_wave_trim_winter: wave('#b5d9ea', '#86bdd6'),
  tileModal: meadow(160, 40, colour.leafLight, colour.leaf),
  iconFB: letterIcon('f'),
  iconZelv: letterIcon('Z'),
  iconTW: bird,
  iconEmail: envelope,
  iconinvSms: phone,
  invSms: phone,
  invEmail: envelope,
  invFB: letterIcon('f'),
  loading: spinner('sunflower', 120),
  ajaxLoader: spinner('sunflower', 64),
  turnipLoading: spinner('carrot', 120),
  settingToggle: draw(
    240,
    72,
    rect(0, 4, 112, 64, colour.leaf, 32) +
      circle(80, 36, 26, colour.white) +
      rect(128, 4, 112, 64, colour.grey, 32) +
      circle(160, 36, 26, colour.white),
  ),
  white: draw(8, 8, rect(0, 0, 8, 8, colour.white)),
  transparent: draw(8, 8, ''),
};
