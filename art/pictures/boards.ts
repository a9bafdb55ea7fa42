/*
 * Draws the wooden and paper backgrounds of the game's interface and collects them in one table by
 * picture name. Small builders take a timber or colours and return a finished drawing, while
 * seasons() and slices() call such a builder several times and derive the names of the variants.
 * The table is filled once, when the module loads. The exported sign and fence builders can also
 * be called directly, for example to add a picture to the board.
 */
import { colour } from '../palette.ts';
import { garland, type Season } from '../shapes/garlands.ts';
import { thing } from '../shapes/thing.ts';
import { board, FROSTED, nail, OAK, post, snow, type Timber, WALNUT } from '../shapes/wood.ts';
import { type Drawing, draw, faded, line, oval, path, rect } from '../svg.ts';

/** Signs, headings, shelves and cards. */

const grass = (x: number, y: number, width: number): string =>
  Array.from({ length: Math.round(width / 16) }, (_, i) => {
    // One tuft for every 16 units of width, rounded: a width of 60 gives four tufts and 200 gives
    // 13.
    const at = x + i * 16;
    return path(`M${at} ${y}q2-14-5-22 12 5 12 17 1-14 10-19-4 12-2 24z`, i % 2 ? '#5db32f' : '#3f8f1f');
  }).join('');

/** The game places the owner's photo on it: 18% from the sides, 12% from the top, 64% wide and high. */
export const signSquare = (timber: Timber = OAK, name = '', season?: Season): Drawing =>
  draw(
    240,
    240,
    [
      post(52, 150, 20, 84, timber) + post(168, 150, 20, 84, timber),
      board(18, 8, 204, 194, timber, 22),
      rect(36, 24, 168, 162, timber.dark, 16, 'opacity=".45"'),
      nail(30, 22) + nail(210, 22) + nail(30, 184) + nail(210, 184),
      grass(34, 236, 60) + grass(150, 236, 60),
      name ? thing(name, { x: 158, y: 146, size: 78 }) : '',
      garland(season, 24, 12, 192),
    ].join(''),
  );

/** A long board that hangs on two ropes. */
export const signLong = (timber: Timber = OAK, name = '', height = 300, season?: Season): Drawing =>
  draw(
    720,
    height,
    [
      rect(110, 0, 12, 40, '#d8cbb4') + rect(598, 0, 12, 40, '#d8cbb4'),
      board(6, 24, 708, height - 28, timber, 30),
      nail(116, 46, 8) + nail(604, 46, 8),
      name ? thing(name, { x: 612, y: height - 116, size: 104 }) : '',
      garland(season, 22, 30, 676),
    ].join(''),
  );

/** A square tile with two slats. They are wide, because the fence is displayed at a small size. */
export function fence({ light, face, dark }: Timber, name = '', snowy = false): Drawing {
  // A slat is 48 wide and reaches the bottom of the tile. At 8 and 72 the slats leave 16 between
  // them and 8 at each edge, so the gaps stay equal when tiles are placed side by side.
  const slat = (x: number): string =>
    path(`M${x} 34l21-28q3-3 6 0l21 28v94H${x}z`, dark) +
    path(`M${x + 4} 36l18-24q2-2 4 0l14 19v97H${x + 4}z`, face) +
    path(`M${x + 4} 36l17-23v115H${x + 4}z`, light, 'opacity=".75"') +
    (snowy ? snow(x - 3, 20, 54, 14) : '');
  // Rails span the full tile, so they continue in the next one. The lighter front is 7 lower in
  // height than the dark bar, which leaves a shaded lower edge.
  const rail = (y: number): string =>
    rect(0, y, 128, 22, dark) + rect(0, y, 128, 15, face) + (snowy ? snow(0, y - 2, 128, 8) : '');
  // The slats must follow the rails to appear in front of them, and the optional picture covers
  // both.
  return draw(
    128,
    128,
    rail(46) + rail(90) + slat(8) + slat(72) + (name ? thing(name, { x: 36, y: 46, size: 56 }) : ''),
  );
}

/**
 * Pale timber for the plain fence, defined here because only that tile uses it.
 */
const PICKET: Timber = { light: '#fffaf0', face: '#f0dfba', dark: '#b18a52' };

/**
 * The left end, the middle and the right end of something that is put together from three
 * pictures.
 */
type Side = -1 | 0 | 1;

/** Returns one of the three slices of a dialog's heading. */
function heading(side: Side, { light, face, dark }: Timber, snowy = false): Drawing {
  // The ends have a fixed width of 56. The middle is a narrow strip without any detail along its
  // length, so it can be repeated or stretched.
  const width = side ? 56 : 16;
  // Drawn as the left end, with its straight edge at x 56. The outline is 96 high and the front
  // runs from 4 to 84, and the middle has to keep these heights to join without a step.
  const cap =
    path('M56 0H26Q4 0 4 20v56q0 20 22 20h30z', dark) +
    faded((fill) => path('M56 4H28Q8 4 8 22v44q0 18 20 18h28z', fill), light, face) +
    nail(27, 44, 6);
  // The front is one unit wider than the strip on both sides, so that its own edges never show at
  // the joints.
  const middle = rect(0, 0, 16, 96, dark) + faded((fill) => rect(-1, 4, 18, 80, fill), light, face);
  const body = side ? cap : middle;
  // Mirroring maps x to 56 - x, which moves the straight edge from 56 to 0, where the right end
  // meets the middle.
  const flipped = side > 0 ? `<g transform="translate(56 0) scale(-1 1)">${body}</g>` : body;
  // Snow is added after the mirroring and therefore needs its own position for each end. It runs 8
  // past the inner edge, where the picture cuts it off, so it seems to continue on the middle,
  // whose snow is a plain strip.
  const white = snowy ? (side ? snow(side < 0 ? 6 : -8, 2, 58, 13) : rect(0, 0, 16, 13, '#ffffff')) : '';
  return draw(width, 96, flipped + white);
}

/** Returns one of the three slices of a ribbon. */
function ribbon(side: Side, face: string, dark: string): Drawing {
  // The left end: a notched tail, the front that joins the middle at x 40, and a dark fold between
  // them. The front is 64 high there, as in the middle slice.
  const end =
    path('M40 10H4l12 31L4 72h36z', dark) +
    path('M40 0H22v64h18z', face) +
    path('M22 64h10L22 72z', '#43301d', 'opacity=".5"');
  if (!side)
    return draw(
      16,
      72,
      rect(0, 0, 16, 64, face) +
        rect(0, 4, 16, 3, '#ffffff', 0, 'opacity=".5"') +
        rect(0, 57, 16, 3, '#ffffff', 0, 'opacity=".5"'),
    );
  // The right end is the left one mirrored within its width of 40.
  return draw(40, 72, side < 0 ? end : `<g transform="translate(40 0) scale(-1 1)">${end}</g>`);
}

/**
 * The letter for the side goes between the prefix and the ending: "dialog_h" with "_winter" gives
 * "dialog_hl_winter", "dialog_hm_winter" and "dialog_hr_winter".
 */
const slices = (prefix: string, make: (side: Side) => Drawing, ending = ''): Record<string, Drawing> => ({
  [`${prefix}l${ending}`]: make(-1),
  [`${prefix}m${ending}`]: make(0),
  [`${prefix}r${ending}`]: make(1),
});

/** A shelf of the barn, for six stacks in a row. */
const shelf = (width: number, { light, face, dark }: Timber, season?: Season): Drawing =>
  draw(
    width,
    150,
    [
      rect(0, 0, width, 122, dark, 0, 'opacity=".28"'),
      rect(0, 122, width, 28, dark) + rect(0, 118, width, 18, face) + rect(0, 118, width, 5, light),
      rect(0, 136, width, 14, '#000000', 0, 'opacity=".18"'),
      garland(season, 0, season === 'winter' ? 118 : 4, width),
    ].join(''),
  );

/**
 * The rim is the dark rectangle that remains visible around the slightly smaller front. It is
 * wider at the bottom, 14 against 6 at the top, which makes the card look thick.
 */
const card = (top: string, face: string, dark: string, name: string): Drawing =>
  draw(
    300,
    400,
    [
      rect(0, 0, 300, 400, dark, 34),
      faded((fill) => rect(7, 6, 286, 380, fill, 28), top, face),
      rect(24, 24, 252, 344, 'none', 20, 'stroke="#ffffff" stroke-width="5" opacity=".45"'),
      thing(name, { x: 75, y: 82, size: 150 }),
    ].join(''),
  );

/**
 * These words become the endings of the picture names, so changing one renames the pictures.
 */
const SEASONS: Season[] = ['fall', 'spring', 'summer', 'winter'];
/**
 * Returns five drawings: the plain one under the key itself, made without a season, and one for
 * each season, such as "wooden_sign_fall". Winter replaces the given timber with the frosted one,
 * whatever `plain` is.
 */
const seasons = (
  key: string,
  plain: Timber,
  make: (timber: Timber, season?: Season) => Drawing,
): Record<string, Drawing> => ({
  [key]: make(plain),
  ...Object.fromEntries(
    SEASONS.map((season) => [`${key}_${season}`, make(season === 'winter' ? FROSTED : plain, season)]),
  ),
});

/** The game places a form on it: 16% from the top, 30% from the bottom and 8% from the sides. */
const welcome = draw(
  700,
  860,
  [
    post(130, 560, 46, 290, WALNUT) + post(524, 560, 46, 290, WALNUT),
    board(6, 60, 688, 600, WALNUT, 40),
    rect(34, 92, 632, 528, colour.paperEdge, 22),
    rect(34, 88, 632, 526, colour.paper, 22),
    board(210, 20, 280, 84, OAK, 24),
    thing('sunflower', { x: 318, y: 14, size: 72 }),
    nail(58, 84, 8) + nail(642, 84, 8) + nail(58, 632, 8) + nail(642, 632, 8),
    oval(350, 846, 330, 14, '#2b6114', 'opacity=".3"'),
    grass(70, 852, 200) + grass(440, 852, 200),
  ].join(''),
);

/** The note that names the player who has planted something. */
const note = draw(
  200,
  230,
  rect(4, 16, 192, 210, '#8f5f2e', 16) +
    rect(4, 12, 192, 208, '#ffedc2', 16) +
    rect(14, 22, 172, 188, 'none', 10, 'stroke="#dcc48f" stroke-width="3" stroke-dasharray="9 7"') +
    thing('pushpin', { x: 78, y: -6, size: 46 }),
);

/**
 * The ends come first, because the band covers their inner 30 units. The two dark triangles join
 * the band's lower edge at 112 to the bottom of the ends at 138, like folded cloth.
 */
const scroll = draw(
  640,
  150,
  path('M10 46h90v92H10l30-46zM630 46h-90v92h90l-30-46z', '#7d1c15') +
    path('M70 112h50v26zM570 112h-50v26z', '#43180f') +
    rect(70, 12, 500, 100, '#a83224', 14) +
    rect(70, 8, 500, 96, '#ef5b45', 14) +
    line('M92 20h456M92 92h456', '#ffe3b0', 3, 'stroke-dasharray="10 9"'),
);

/**
 * Keys must be unique across the spreads too, since a later entry silently replaces an earlier one
 * with the same name. Both names of the scroll refer to the same drawing object.
 */
export const boards: Record<string, Drawing> = {
  fenceTile: fence(PICKET),
  tileFenceSnow: fence(OAK, '', true),
  ...seasons('farmSignSquare', OAK, (timber, season) => signSquare(timber, '', season)),
  ...seasons('wooden_sign', WALNUT, (timber, season) => signLong(timber, '', 300, season)),
  ...seasons('wooden_sign_tall', WALNUT, (timber, season) => signLong(timber, '', 640, season)),
  ...seasons('zedoLevels_2', OAK, (timber, season) => shelf(720, timber, season)),
  ...seasons('zedoLevelSingle', OAK, (timber, season) => shelf(360, timber, season)),
  post_board_short: draw(360, 110, board(2, 2, 356, 106, OAK, 22)),
  post_stand: draw(48, 160, post(8, 0, 32, 160, WALNUT)),
  postwithStand: draw(
    400,
    170,
    post(88, 90, 26, 78, WALNUT) +
      post(286, 90, 26, 78, WALNUT) +
      board(2, 2, 396, 120, OAK, 24) +
      nail(20, 20) +
      nail(380, 20),
  ),
  welcome_board_bg: welcome,
  plantedBy: note,
  farmFriends: draw(
    420,
    110,
    board(2, 14, 416, 92, OAK, 26) +
      thing('friends', { x: 162, y: 0, size: 100 }) +
      thing('red-heart', { x: 70, y: 32, size: 48 }) +
      thing('red-heart', { x: 302, y: 32, size: 48 }),
  ),
  ...slices('dialog_h', (side) => heading(side, WALNUT)),
  ...slices('dialog_h', (side) => heading(side, FROSTED), '_winter'),
  ...slices('dialog_h', (side) => heading(side, FROSTED, true), '_winter_2'),
  ...slices('dialog_st_', (side) => ribbon(side, '#5db32f', '#2b6114')),
  ...slices('dialog_sty_', (side) => ribbon(side, '#fbb91f', '#b06c05')),
  ...slices('dialog_tape_', (side) => ribbon(side, '#ef5b45', '#96231b')),
  derby_finalStanding_title_scroll: scroll,
  derby_finalStanding_title_scroll2: scroll,
  workshop_cards_bronze: card('#e0a56b', '#b0743c', '#6f431c', 'hammer-and-wrench'),
  workshop_cards_gold: card('#ffe27a', '#f2a91c', '#a05f05', 'crown'),
  workshop_timer_bg: draw(
    300,
    120,
    board(2, 2, 296, 116, WALNUT, 24) + rect(16, 16, 268, 76, '#5f3a1a', 14, 'opacity=".55"'),
  ),
  item_missing: draw(
    160,
    160,
    rect(18, 18, 124, 124, '#ffffff', 24, 'opacity=".16"') +
      rect(
        18,
        18,
        124,
        124,
        'none',
        24,
        'stroke="#ffffff" stroke-width="5" stroke-dasharray="14 11" opacity=".4"',
      ),
  ),
};
