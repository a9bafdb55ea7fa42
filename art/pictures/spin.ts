/*
 * Builds the pictures of a slot machine from SVG shapes: the silo, what lies in front of the
 * reels, the knob and arm, counters, buttons and effects. Each helper joins shapes in the order of
 * painting, where later ones cover earlier ones, and passes them to draw() with a fixed size.
 * Helpers take colours or a number, so the variants of a part share one outline. The record at the
 * end calls them once, when the module is loaded, and nothing depends on chance, so the same
 * source gives the same drawings.
 */
import { BLUE, GREEN, knob, type Paint, plate, RED, SUN, WOOD } from '../shapes/buttons.ts';
import { rays, sparkle } from '../shapes/light.ts';
import { barn, cloud, hills, sky, sun, tree, tufts } from '../shapes/scenery.ts';
import { thing } from '../shapes/thing.ts';
import { circle, type Drawing, draw, faded, lettering, line, oval, path, rect } from '../svg.ts';

/**
 * The mascot's slot machine in a silo, by file name. The screen places its parts on the silo by coordinates of this
 * picture: the windows of the reels at 87, 198, the counter at 477, 210, the knob at 500, 320, the arm at 511, 433.
 */

const SILO = { width: 460, height: 760 };
/**
 * Fits the cream panel in silo(): from x 87, a width of 286 ends at 373, and the panel spans 82 to
 * 378. Change both together.
 */
const WINDOW = { width: 286, height: 130 };
/**
 * From y 320 on the silo, a height of 113 ends at 433, which is where the arm begins. A different
 * height opens a gap or an overlap there.
 */
const KNOB = { width: 75, height: 113 };

/**
 * The colours that differ between the two silos. The roof is a pair because silo() spreads it into
 * the last two arguments of faded().
 */
interface Tin {
  light: string;
  face: string;
  shade: string;
  roof: [string, string];
  roofEdge: string;
}
const STEEL: Tin = {
  light: '#f2f6f8',
  face: '#d3dde2',
  shade: '#a9b8c0',
  roof: ['#ff8b76', '#d8483a'],
  roofEdge: '#8e261d',
};
/**
 * Only colours change here, so the coordinates of the windows, counter and knob hold for this silo
 * too.
 */
const GOLDEN: Tin = {
  light: '#fff0b0',
  face: '#ffd257',
  shade: '#e0a21c',
  roof: ['#b684fb', '#7a45c8'],
  roofEdge: '#4a2391',
};

/**
 * Paints from back to front: body, side strips, ribs, roof, birds, and then the panels, which hide
 * the middle of what is behind them.
 */
function silo({ light, face, shade, roof, roofEdge }: Tin): Drawing {
  // The ribs cross the whole body, from x 45 to 415. Beside the reels they show only at the sides,
  // because the panel from 77 to 383 is painted over them.
  const ribs = [206, 330, 462, 594, 700].map((y) => rect(45, y, 370, 7, shade, 0, 'opacity=".7"'));
  return draw(
    SILO.width,
    SILO.height,
    [
      rect(45, 150, 370, 610, face),
      rect(45, 150, 70, 610, light) + rect(345, 150, 70, 610, shade, 0, 'opacity=".6"'),
      ...ribs,
      path('M20 186Q24 62 230 62t210 124q0 16-14 16H34q-14 0-14-16z', roofEdge),
      faded((fill) => path('M24 180Q30 68 230 68t206 112q0 12-12 12H36q-12 0-12-12z', fill), ...roof),
      line('M230 70v120M130 86q-34 40-40 104M330 86q34 40 40 104', roofEdge, 5, 'opacity=".35"'),
      // These birds sing when the player taps them. The screen's style sheet contains their positions.
      thing('baby-chick', { x: 66, y: 26, size: 82 }),
      thing('parrot', { x: 286, y: 6, size: 80 }),
      thing('owl', { x: 376, y: 52, size: 76 }),
      rect(77, 188, 306, 410, '#553114', 20),
      rect(82, 192, 296, 400, '#fff9ea', 16),
      rect(150, 630, 160, 64, '#553114', 20) + rect(158, 638, 144, 44, '#2b1a0c', 14),
    ].join(''),
  );
}

/** Draws what is in front of a reel: an open window, or one that is filled with water. */
function cover({ top, face, edge }: Paint, drowned: boolean): Drawing {
  // The frame and the water's rectangle are derived from this size, but the waves are not: they
  // end at x 246 and 192 whatever the width is.
  const { width, height } = WINDOW;
  // Two outlines in one path: the whole picture and, inside it, a rounded opening that the evenodd
  // rule leaves unpainted. With 286 by 130, the opening runs from 14, 12 to 272, 118, so the
  // border is 14 wide at the sides and 12 at the top and bottom.
  const hole = `M0 0h${width}v${height}H0zM14 22v${height - 44}q0 10 10 10h${width - 48}q10 0 10-10V22q0-10-10-10H24q-10 0-10 10z`;
  // The rectangle has the bounds of the opening but is translucent, so the reel stays visible
  // through it. In the waves, each "t" mirrors the previous curve, which makes crests and troughs
  // alternate.
  const water =
    rect(14, 12, width - 28, height - 24, '#3aa0d8', 10, 'opacity=".78"') +
    line(`M30 44q18-14 36 0t36 0 36 0 36 0 36 0 36 0`, '#d8f3fc', 5, 'opacity=".7"') +
    line(`M48 84q18-14 36 0t36 0 36 0 36 0`, '#d8f3fc', 5, 'opacity=".45"');
  // The water comes first, so that the frame and its edge line lie over its corners. Without water
  // the opening stays transparent.
  return draw(
    width,
    height,
    [
      drowned ? water : '',
      faded((fill) => path(hole, fill, 'fill-rule="evenodd"'), top, face),
      rect(13, 11, width - 26, height - 22, 'none', 11, `stroke="${edge}" stroke-width="4"`),
      line(`M6 5h${width - 12}`, '#ffffff', 3, 'opacity=".5"'),
    ].join(''),
  );
}

/**
 * Writes the digit twice: the plain white one covers any part of the thick outline that reaches
 * into the digit and would make it look thinner.
 */
const number = (digit: number): Drawing =>
  draw(
    60,
    90,
    lettering(String(digit), {
      x: 30,
      y: 77,
      size: 92,
      fill: '#ffffff',
      stroke: '#553114',
      strokeWidth: 11,
    }) + lettering(String(digit), { x: 30, y: 77, size: 92, fill: '#ffffff' }),
  );

/**
 * The lighter disc is smaller and sits 2 higher, which leaves a dark edge of 3 at the bottom (43
 * against 40).
 */
const mark = (reel: number): Drawing =>
  draw(
    44,
    44,
    circle(22, 23, 20, '#16506f') +
      circle(22, 21, 19, '#2787b5') +
      lettering(String(reel), { x: 22, y: 32, size: 34, fill: '#ffffff' }),
  );

/** Draws the knob with its stem, which continues in the arm. */
function handle(paint: Paint): Drawing {
  const { width, height } = KNOB;
  // The knob is painted last, to hide the upper end of the stem at y 60. The stem is 21 wide, like
  // the one in arm(), so that the two look like one rod.
  return draw(
    width,
    height,
    rect(27, 60, 21, height - 60, '#65727b', 4) +
      rect(30, 60, 8, height - 60, '#c3cdd4', 4) +
      knob(paint, '', width),
  );
}
/** The arm rotates around the point at three quarters of its height. */
const arm = (face: string, shade: string): Drawing =>
  draw(
    52,
    80,
    rect(15, 0, 21, 62, shade, 4) +
      rect(18, 0, 8, 62, face, 3) +
      circle(26, 60, 20, shade) +
      circle(26, 57, 18, face) +
      circle(26, 57, 7, shade),
  );

function hay(): Drawing {
  // Multiplying by 151 and 67 and taking the remainder scatters the straws without random numbers.
  // Straw 5 starts at x 755 % 640 = 115 and y 40 + 335 % 190 = 185. Random positions would change
  // the drawing, and with it the cached file, on each run.
  const straws = Array.from({ length: 46 }, (_, i) => {
    const [x, y] = [(i * 151) % 640, 40 + ((i * 67) % 190)];
    // The remainders vary the bend and the length, which is 46, 52, 58 or 64.
    return line(
      `M${x} ${y}q${20 + (i % 3) * 8} ${(i % 5) * 4 - 8} ${46 + (i % 4) * 6} 0`,
      i % 2 ? '#d99a2b' : '#fbe08c',
      5,
    );
  });
  // Painted twice, the second time 8 lower, so that a darker rim remains along the top of the
  // heap.
  const top = 'M0 46q60-40 130-22 60-34 140-14 70-22 130 8 60-26 130 0 50-14 110 24v198H0z';
  return draw(
    640,
    240,
    path(top, '#d99a2b') + path(top, '#f6c94f', 'transform="translate(0 8)"') + straws.join(''),
  );
}

/** Two pictures side by side: the normal one and the highlighted one. */
function hint(): Drawing {
  // Two chevrons, one 24 below the other, from x + 16 to x + 64. That centres them in a half of
  // 80, so the second arrow needs an offset of exactly 80.
  const arrow = (x: number, fill: string): string =>
    line(`M${x + 16} 22l24 24 24-24M${x + 16} 46l24 24 24-24`, fill, 12);
  return draw(160, 90, arrow(0, 'rgb(255 255 255 / .35)') + arrow(80, '#ffd23f'));
}

/**
 * Has the same size as the pictures of opened(), so one can replace the other in place.
 */
const loot = (name: string): Drawing => draw(180, 180, thing(name, { x: 4, y: 4, size: 172 }));
/** Draws an open bag with rays behind it. */
const opened = (name: string): Drawing =>
  draw(
    180,
    180,
    rays(180, 0, '#ffe27a') +
      thing(name, { x: 18, y: 18, size: 144 }) +
      thing('sparkles', { x: 112, y: 6, size: 62 }),
  );

/**
 * The factor moves six circles away from the centre but does not enlarge them, so the cloud
 * loosens as it grows. The larger circle in the middle closes the gap between them. At 1.15, the
 * largest factor used, they still fit into 160.
 */
const puff = (reach: number): Drawing =>
  draw(
    160,
    160,
    [0, 1, 2, 3, 4, 5]
      .map((i) => {
        // In radians, about a sixth of a full turn (6.28 / 6 = 1.047).
        const turn = i * 1.05;
        return circle(
          80 + Math.cos(turn) * 34 * reach,
          80 + Math.sin(turn) * 30 * reach,
          26 + (i % 3) * 5,
          '#ffffff',
          'opacity=".92"',
        );
      })
      .join('') + circle(80, 78, 38, '#ffffff'),
  );

/** A light that grows in four steps. */
const twinkling = [24, 53, 77, 96].map((size, i) => sparkle(i * 96 + 48, 48, size)).join('');

/** On an upright phone, only the middle is visible. */
function farm(): Drawing {
  // The middle value is an offset, not a centre: a part 640 wide that starts at 680 leaves 680 on
  // either side of it. Clouds, sun, trees and barns are placed relative to it, while sky, hills
  // and grass span the full width.
  const [width, height, middle] = [2000, 1140, 680];
  const clouds = [
    [-590, 330, 190],
    [-360, 130, 150],
    [-150, 270, 120],
    [50, 110, 170],
    [330, 250, 130],
    [420, 30, 110],
    [760, 290, 180],
    [1010, 120, 140],
    [1180, 360, 110],
  ].map(([x = 0, y = 0, size = 0]) => cloud(middle + x, y, size));
  // From far to near. The meadow from 840 down covers the feet of the hills, so it must come after
  // them and before the trees and barns.
  return draw(
    width,
    height,
    [
      sky(width, height),
      sun(middle + 520, 150, 50),
      ...clouds,
      hills(width, 640, 840, '#b9e58a', 9, 0.3),
      hills(width, 730, 860, '#9bd65c', 12, 0.7),
      rect(0, 840, width, height - 840, '#8fce55'),
      tree(middle - 560, 860, 210) + tree(middle - 400, 880, 150) + tree(middle - 130, 850, 120),
      barn(middle + 20, 860, 0.9),
      tree(middle + 560, 870, 170) + tree(middle + 830, 850, 130),
      barn(middle + 960, 870, 0.7) + tree(middle + 1180, 890, 230),
      tufts(width, 930, 70, '#7cbf43') + tufts(width, 1010, 95, '#7cbf43'),
    ].join(''),
  );
}

const tag = draw(
  160,
  160,
  circle(80, 84, 72, '#553114') + circle(80, 78, 72, '#c98f52') + circle(80, 78, 60, '#fff3d6'),
);

/**
 * Each row of this picture looks the same, so its height can be cut or stretched without a visible
 * change.
 */
const meter = (face: string, light: string): Drawing =>
  draw(44, 64, rect(0, 0, 44, 64, face) + rect(5, 0, 8, 64, light, 0, 'opacity=".6"'));

/**
 * The digits get the keys "0" to "9". States of one button have equal sizes here, and should keep
 * them so that nothing jumps when they are exchanged.
 */
export const spin: Record<string, Drawing> = {
  ...Object.fromEntries(Array.from({ length: 10 }, (_, digit) => [String(digit), number(digit)])),
  background: farm(),
  bg_hay: hay(),
  silo_background: silo(STEEL),
  silo_super: silo(GOLDEN),
  meter_1: mark(1),
  meter_2: mark(2),
  meter_3: mark(3),
  meter_bracket: draw(20, 28, rect(0, 4, 20, 20, '#65727b', 3) + rect(0, 4, 20, 7, '#a9b8c0', 3)),
  arm_normal: arm('#c3cdd4', '#65727b'),
  arm_superspin: arm('#ffd257', '#b06c05'),
  knob_normal: handle(RED),
  knob_superspin: handle(SUN),
  meter_fill: meter('#e4edf1', '#ffffff'),
  meter_fill_water: meter('#3aa0d8', '#9bdcf5'),
  nextspin_frame: draw(
    104,
    58,
    rect(0, 0, 104, 58, '#553114', 14) + rect(4, 3, 96, 49, '#c98f52', 12) + rect(9, 8, 86, 39, '#fff9ea', 8),
  ),
  reel_normal: cover(WOOD, false),
  reel_disable: cover({ top: '#b9b2a5', face: '#8f877a', edge: '#5c554a' }, true),
  reel_superspin: cover(SUN, false),
  reel_superdisable: cover({ top: '#d6c79a', face: '#b09d66', edge: '#77683a' }, true),
  icon_animal: loot('animals'),
  icon_misc: loot('surprise'),
  icon_seeds: loot('seeds'),
  icon_bbs: loot('barnbuck'),
  icon_animal2: opened('animals-open'),
  icon_misc2: opened('unwrapped'),
  icon_seeds2: opened('seeds-open'),
  icon_bbs2: opened('barnbucks-open'),
  invite_active: plate(
    200,
    104,
    GREEN,
    thing('friends', { x: 30, y: 10, size: 84 }) + thing('plus', { x: 116, y: 24, size: 56 }),
  ),
  invite_pressed: plate(
    200,
    104,
    GREEN,
    thing('friends', { x: 30, y: 10, size: 84 }) + thing('plus', { x: 116, y: 24, size: 56 }),
    'down',
  ),
  sscounter_active: plate(104, 104, SUN, ''),
  sscounter_inactive: plate(104, 104, { top: '#d9d2c4', face: '#b9b2a5', edge: '#877f71' }, ''),
  superspin_active: plate(240, 104, BLUE, thing('glowing-star', { x: 78, y: 10, size: 84 })),
  superspin_pressed: plate(240, 104, RED, thing('glowing-star', { x: 78, y: 10, size: 84 }), 'down'),
  paytable_active: plate(260, 96, BLUE, ''),
  paytable_pressed: plate(260, 96, BLUE, '', 'down'),
  tug: hint(),
  day: tag,
  puff_1: puff(0.8),
  puff_2: puff(1),
  puff_3: puff(1.15),
  shine_1: draw(400, 400, rays(400, 0, '#ffe27a')),
  shine_2: draw(400, 400, rays(400, 18, '#fff6c9')),
  water: draw(
    200,
    200,
    rect(0, 0, 200, 200, '#3aa0d8', 0, 'opacity=".85"') +
      line('M0 40q25-18 50 0t50 0 50 0 50 0M0 140q25-18 50 0t50 0 50 0 50 0', '#9bdcf5', 8, 'opacity=".8"') +
      oval(60, 90, 7, 7, '#d8f3fc') +
      oval(150, 186, 5, 5, '#d8f3fc'),
  ),
  sparkle: draw(384, 96, twinkling),
};
