/*
 * Draws backgrounds that can be repeated, and signs, fences, headings and counters in the same
 * style. Small functions take the colours and return a finished picture, and the record at the end
 * gives each result its name. Tiles keep their pattern within the edges or continue it across
 * them, and wide headings and strips are cut into left, middle and right slices. Positions that
 * look irregular are calculated from the index, so they are the same on each run.
 */
import { colour } from '../palette.ts';
import { circle, type Drawing, draw, emoji, lettering, line, path, rect } from '../svg.ts';

/** Wood, paper and other grounds that repeat, and the signs and boards made of them. */

export function planks(width: number, height: number, face: string, edge: string, count = 4): string {
  // The rows share the height equally, so a different count changes their thickness, not the
  // total: 256 with 4 rows gives 64 each.
  const high = height / count;
  const rows = Array.from({ length: count }, (_, i) => {
    const y = i * high;
    // Shifts the joint by 37% of the width per row and wraps around, so that joints of
    // neighbouring rows do not line up. For a width of 256 they are at about 51, 146, 241 and 79.
    const joint = ((i * 0.37 + 0.2) % 1) * width;
    return [
      rect(0, y, width, high, face),
      rect(0, y + high - 4, width, 4, edge, 0, 'opacity=".55"'),
      rect(joint, y, 4, high, edge, 0, 'opacity=".45"'),
      line(
        `M${width * 0.1} ${y + high * 0.35}h${width * 0.22}M${width * 0.55} ${y + high * 0.6}h${width * 0.3}`,
        edge,
        3,
        'opacity=".22"',
      ),
    ].join('');
  });
  return rows.join('');
}

/**
 * The four rows fill the square exactly, so repeated tiles continue the boards without a partial
 * row.
 */
const wood = (face: string, edge: string): Drawing => draw(256, 256, planks(256, 256, face, edge));

const dotted = (ground: string, dot: string, size = 128): Drawing => {
  // Remainders spread the spots over a tile of any size: spot 3 is at 31, 102 in a tile of 128,
  // and at 31, 38 in one of 64. The radius is 1.6, 2.6 or 3.6.
  const spots = Array.from({ length: 10 }, (_, i) =>
    circle((i * 53) % size, (i * 31 + 9) % size, 1.6 + (i % 3), dot, 'opacity=".5"'),
  );
  return draw(size, size, rect(0, 0, size, size, ground) + spots.join(''));
};

/**
 * The lines are 32 apart, and the first one of the next tile is at 128 + 30 = 158, 32 below the
 * last at 126. The spacing therefore stays even when the tile repeats.
 */
const ruled = draw(
  128,
  128,
  rect(0, 0, 128, 128, colour.paper) + line('M0 30h128M0 62h128M0 94h128M0 126h128', '#bcd9ea', 2),
);

const lawn = (ground: string, light: string, dark: string): Drawing => {
  const blades = Array.from({ length: 14 }, (_, i) => {
    // The remainder is taken of 236 instead of 256 because a tuft reaches up to 12 to the right
    // and 14 down. The furthest possible one ends at 247, 249, so no tuft is cut off at the edge
    // of a tile.
    const [x, y] = [(i * 71 + 12) % 236, (i * 47 + 20) % 236];
    return path(`M${x} ${y + 14}q2-10-4-14 8 2 8 12 2-8 8-12-4 8-2 14z`, i % 2 ? light : dark);
  });
  return draw(256, 256, rect(0, 0, 256, 256, ground) + blades.join(''));
};

/** A board on which something is written: with posts, or hung up. */
function board(
  width: number,
  height: number,
  posts: number,
  face: string = colour.wood,
  edge: string = colour.woodDark,
  thing = '',
): Drawing {
  // The height of the board itself. The posts take their part from the total, so a sign of 200
  // with posts of 40 has a board of 160.
  const high = height - posts;
  // The legs start behind the middle of the board, which is painted over them, so no gap can show
  // below it. Subtracting their width of 22 places the right leg as far from its edge as the left
  // one. With 0 there are no legs, and the board fills the picture.
  const legs = posts
    ? rect(width * 0.2, high * 0.5, 22, height - high * 0.5, edge, 6) +
      rect(width * 0.8 - 22, high * 0.5, 22, height - high * 0.5, edge, 6)
    : '';
  // The darker shape ends at the full height and the face 8 above it, which gives the board a
  // thick lower edge.
  const plate = [
    rect(2, 8, width - 4, high - 8, edge, 18),
    rect(2, 2, width - 4, high - 10, face, 18),
    rect(14, 10, width - 28, 8, '#fff', 4, 'opacity=".25"'),
    line(
      `M24 ${high * 0.45}h${width * 0.3}M${width * 0.5} ${high * 0.68}h${width * 0.36}`,
      edge,
      4,
      'opacity=".25"',
    ),
  ];
  // Size and position follow the height of the board, so wide and narrow signs of one height get
  // equal pictures. An empty name draws none.
  const corner = thing ? emoji(thing, { x: width - high * 0.42, y: high * 0.5, size: high * 0.4 }) : '';
  return draw(width, height, legs + plate.join('') + corner);
}

export function fenceTile(face: string, edge: string, thing = '', snow = false): Drawing {
  // A post is 28 wide and has its tip at y 8. The snow overhangs it by 2 on both sides and is
  // painted last, to cover the tip.
  const post = (x: number): string =>
    path(`M${x} 24l14-16 14 16v104h-28z`, face) +
    path(`M${x + 22} 18l6 6v104h-6z`, edge, 'opacity=".5"') +
    (snow ? path(`M${x - 2} 24l16-18 16 18q-8 8-16 2-8 6-16-2z`, '#fff') : '');
  // Rails run across the full 128, so that they join those of the next tile.
  const rail = (y: number): string =>
    rect(0, y, 128, 16, face) +
    rect(0, y + 12, 128, 4, edge, 0, 'opacity=".6"') +
    (snow ? rect(0, y - 4, 128, 7, '#fff', 3) : '');
  // Rails come before posts, which therefore stand in front. Gaps between posts are 14, and 16
  // across the border of two tiles, so the fence looks continuous.
  const body = rail(46) + rail(88) + post(8) + post(50) + post(92);
  return draw(128, 128, body + (thing ? emoji(thing, { x: 42, y: 50, size: 44 }) : ''));
}

/**
 * Missing or undefined arguments get the defaults of board(). That is why the entries below pass
 * undefined for the colours when they only choose a picture.
 */
export const farmSign = (square: boolean, face?: string, edge?: string, thing?: string): Drawing =>
  square ? board(200, 200, 40, face, edge, thing) : board(360, 150, 40, face, edge, thing);

/** The heading of a dialog in three slices. */
function heading(side: -1 | 0 | 1, face: string, edge: string, snow = false): Drawing {
  // The ends have a fixed width for the rounded corner. The middle looks the same at each x, so it
  // can be repeated to any length.
  const width = side ? 48 : 16;
  // Multiplying by the side mirrors the corner: for -1 the curve goes from 24 to 0, for 1 from 24
  // to 48. The straight edge is where the middle joins.
  const shape = side
    ? `M${side < 0 ? 48 : 0} 0H${side < 0 ? 24 : 24}q${side * 24} 0 ${side * 24} 24v64h${-side * 48}z`
    : 'M0 0h16v88H0z';
  // The snow leaves 12 free at the outer corner, and reaches the inner edge, where the middle
  // slice continues it.
  const top = snow ? rect(side < 0 ? 12 : 0, 0, side ? 36 : 16, 14, '#fff', side ? 7 : 0) : '';
  // The face is the same shape at 93% of its height, about 82 of 88, so 6 of the edge colour
  // remain visible below it.
  return draw(width, 96, path(shape, edge) + path(shape, face, 'transform="scale(1 .93)"') + top);
}

/**
 * Must stay a tuple: TypeScript does not accept spreading an array of unknown length into the two
 * colour parameters of heading().
 */
const WINTER = ['#7fb6d1', '#4c88a6'] as const;

/** A strip of cloth or paper in three slices. */
const strip = (side: -1 | 0 | 1, fill: string, edge: string): Drawing =>
  draw(
    side ? 32 : 16,
    72,
    side
      ? path(side < 0 ? 'M32 0H4l10 36L4 72h28z' : 'M0 0h28L18 36l10 36H0z', edge) +
          path(side < 0 ? 'M32 4H10l8 32-8 32h22z' : 'M0 4h22l-8 32 8 32H0z', fill)
      : rect(0, 0, 16, 72, edge) + rect(0, 4, 16, 64, fill),
  );

/**
 * Puts the name together from prefix, slice and ending: "dialog_h", "l" and "_winter" give
 * dialog_hl_winter. The labels must be in the order left, middle, right, and differ, because equal
 * names would overwrite each other.
 */
const slices = (
  prefix: string,
  make: (side: -1 | 0 | 1) => Drawing,
  [left = '', middle = '', right = '']: string[],
  ending = '',
) => ({
  [prefix + left + ending]: make(-1),
  [prefix + middle + ending]: make(0),
  [prefix + right + ending]: make(1),
});

/**
 * The translucent shape ends at 96 and the face at 88, which leaves a shadow of 8 below.
 */
const counter = (fill: string, text: string): Drawing =>
  draw(
    160,
    96,
    rect(0, 6, 160, 90, colour.ink, 24, 'opacity=".3"') +
      rect(0, 0, 160, 88, fill, 24) +
      lettering(text, { x: 80, y: 62, size: 52, fill: '#fff' }),
  );

/**
 * Slices that are spread in replace earlier entries of the same name without an error. The three
 * sets with the prefix "dialog_h" stay apart only by their endings.
 */
export const surfaces: Record<string, Drawing> = {
  greenBg: lawn('#a9dc6b', '#bde786', '#97cf58'),
  tile_grass: lawn('#8fce55', '#a6dc70', '#7dbf43'),
  tile: lawn('#a9dc6b', '#bde786', '#97cf58'),
  tile_fall: lawn('#d9b45c', '#e7c777', '#c49c42'),
  tile_snow: lawn('#eef7fb', '#ffffff', '#d5e9f2'),
  tile_winter: lawn('#dcedf5', '#eef7fb', '#c3dde9'),
  mahogany: wood('#8a4b33', '#5c2c1b'),
  oak: wood('#c9975c', '#94683a'),
  retina_wood: wood(colour.wood, colour.woodDark),
  derby_wood_bg: wood('#b5834d', '#7d5429'),
  woodBtnBg: wood(colour.woodLight, colour.wood),
  woodBtnBg_winter: wood('#b5d9ea', '#86bdd6'),
  englishPaper: dotted(colour.paper, colour.paperEdge),
  dialog_bg_repeat: dotted(colour.paper, colour.paperShade),
  grip: dotted('#5a4936', '#43301d', 64),
  linedpaper: ruled,
  crayonLine: draw(256, 16, line('M6 9q40-6 80 0t80 0 84-2', colour.skyDeep, 7)),
  store_stripe: draw(
    96,
    48,
    rect(0, 0, 48, 48, colour.berry) +
      rect(48, 0, 48, 48, colour.white) +
      circle(24, 44, 24, colour.berry) +
      circle(72, 44, 24, colour.white),
  ),
  fenceTile: fenceTile(colour.woodLight, colour.wood),
  tileFenceSnow: fenceTile(colour.woodLight, colour.wood, '', true),
  farmSignSquare: farmSign(true),
  farmSignSquare_spring: farmSign(true, undefined, undefined, 'tulip'),
  farmSignSquare_summer: farmSign(true, undefined, undefined, 'sunflower'),
  farmSignSquare_winter: farmSign(true, undefined, undefined, 'snowflake'),
  wooden_sign: board(360, 120, 0),
  wooden_sign_fall: board(360, 120, 0, undefined, undefined, 'maple-leaf'),
  wooden_sign_spring: board(360, 120, 0, undefined, undefined, 'tulip'),
  wooden_sign_summer: board(360, 120, 0, undefined, undefined, 'sunflower'),
  wooden_sign_winter: board(360, 120, 0, undefined, undefined, 'snowflake'),
  wooden_sign_tall: board(300, 300, 0),
  wooden_sign_tall_fall: board(300, 300, 0, undefined, undefined, 'maple-leaf'),
  wooden_sign_tall_spring: board(300, 300, 0, undefined, undefined, 'tulip'),
  wooden_sign_tall_summer: board(300, 300, 0, undefined, undefined, 'sunflower'),
  wooden_sign_tall_winter: board(300, 300, 0, undefined, undefined, 'snowflake'),
  post_board_short: board(360, 120, 0),
  post_stand: draw(60, 160, rect(16, 0, 28, 160, colour.woodDark, 6)),
  postwithStand: board(360, 240, 100),
  welcome_board_bg: board(600, 400, 0, colour.paper, colour.wood),
  header_m: draw(16, 96, rect(0, 0, 16, 96, colour.woodDark) + rect(0, 0, 16, 88, colour.wood)),
  header_s: draw(96, 96, rect(0, 0, 96, 96, colour.woodDark, 24) + rect(0, 0, 96, 88, colour.wood, 24)),
  ...slices('dialog_h', (side) => heading(side, colour.wood, colour.woodDark), ['l', 'm', 'r']),
  ...slices('dialog_h', (side) => heading(side, ...WINTER), ['l', 'm', 'r'], '_winter'),
  ...slices('dialog_h', (side) => heading(side, ...WINTER, true), ['l', 'm', 'r'], '_winter_2'),
  ...slices('dialog_st_', (side) => strip(side, colour.leafLight, colour.leaf), ['l', 'm', 'r']),
  ...slices('dialog_sty_', (side) => strip(side, '#ffe08a', colour.sun), ['l', 'm', 'r']),
  ...slices('dialog_tape_', (side) => strip(side, '#fdf3cf', '#e9d79f'), ['l', 'm', 'r']),
  selection_glow: draw(
    200,
    200,
    rect(8, 8, 184, 184, 'none', 30, `stroke="${colour.skyDeep}" stroke-width="12" opacity=".8"`),
  ),
  selection_glow_gold: draw(
    200,
    200,
    rect(8, 8, 184, 184, 'none', 30, `stroke="${colour.sun}" stroke-width="12" opacity=".9"`),
  ),
  dot1: draw(32, 32, circle(16, 16, 14, colour.leaf)),
  dot3: draw(32, 32, circle(16, 16, 14, colour.sun)),
  dotGrey: draw(32, 32, circle(16, 16, 14, colour.grey)),
  dotPink: draw(32, 32, circle(16, 16, 14, '#f08fb0')),
  workshop_cards_bronze: counter('#b0743c', '?'),
  workshop_cards_gold: counter('#dda520', '?'),
  workshop_timer_bg: counter(colour.woodDark, ''),
  derby_powerBar: draw(
    360,
    48,
    rect(0, 0, 360, 48, colour.woodDark, 24) + rect(6, 6, 348, 36, '#7cc9ee', 18),
  ),
  derby_wormbar: draw(360, 48, rect(0, 0, 360, 48, colour.woodDark, 24) + rect(6, 6, 348, 36, '#f2b6c6', 18)),
  fish_floatBg: draw(48, 360, rect(0, 0, 48, 360, colour.woodDark, 24) + rect(6, 6, 36, 348, '#d8f3fc', 18)),
  fish_floatFg: draw(48, 360, rect(6, 6, 36, 348, colour.skyDeep, 18)),
};
