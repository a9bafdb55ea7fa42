import { colour } from '../palette.ts';
import { flower } from '../shapes/plants.ts';
import { FROSTED, MAHOGANY, OAK, planks, type Timber, WALNUT } from '../shapes/wood.ts';
import { circle, type Drawing, draw, group, line, oval, path, rect } from '../svg.ts';

/** Repeating backgrounds, and the waves and meadows along their upper edges. */

interface Soil {
  ground: string;
  light: string;
  dark: string;
}
const MEADOW: Soil = { ground: colour.grass, light: '#bfe888', dark: '#86c447' };
const FALL: Soil = { ground: '#dcbb62', light: '#ecd083', dark: '#c49f45' };
const SNOW: Soil = { ground: '#eef7fb', light: '#ffffff', dark: '#d3e6ef' };
const WINTER: Soil = { ground: '#dcedf5', light: '#f1f9fc', dark: '#c0dbe7' };

const SIDE = 256;

function lawn({ ground, light, dark }: Soil, flowers: string[] = []): Drawing {
  const tuft = (i: number): string => {
    const [x, y] = [(i * 71 + 12) % 228, (i * 47 + 20) % 226];
    return path(`M${x} ${y + 14}q1-10-5-15 9 3 10 12 1-10 8-14-3 9-1 17z`, i % 3 ? dark : light);
  };
  const spots = [
    [60, 70, 46],
    [190, 40, 34],
    [150, 180, 52],
    [40, 200, 30],
  ].map(([x = 0, y = 0, r = 0]) => oval(x, y, r, r * 0.62, light, 'opacity=".35"'));
  const blossoms = flowers.map((petals, i) =>
    flower(18 + ((i * 97) % 220), 18 + ((i * 61) % 220), petals, 4.5),
  );
  const shapes = [
    rect(0, 0, SIDE, SIDE, ground),
    ...spots,
    ...Array.from({ length: 11 }, (_, i) => tuft(i)),
    ...blossoms,
  ];
  // Pages display it at half its size, because phone screens have more than one physical pixel per CSS pixel.
  return draw(2 * SIDE, 2 * SIDE, group(shapes.join(''), 0, 0, 2));
}

/** Draws the upper edge of a background. If it is flipped vertically, it can be a lower edge. */
const wave = ({ ground, light, dark }: Soil): Drawing =>
  draw(
    96,
    48,
    path('M0 22Q24-12 48 22T96 22V48H0z', dark) +
      path('M0 26Q24-8 48 26T96 26V48H0z', light) +
      path('M0 31Q24-3 48 31T96 31V48H0z', ground),
  );

/** Large, because it covers whole walls on phones with three physical pixels per CSS pixel. */
const wooden = (timber: Timber): Drawing =>
  draw(4 * SIDE, 4 * SIDE, group(planks(SIDE, SIDE, timber), 0, 0, 4));

function speckled(width: number, height: number, ground: string, dot: string): Drawing {
  const spots = Array.from({ length: Math.round((width * height) / 900) }, (_, i) =>
    circle((i * 53 + 7) % width, (i * 89 + 9) % height, 1 + (i % 3) * 0.7, dot, 'opacity=".55"'),
  );
  return draw(width, height, rect(0, 0, width, height, ground) + spots.join(''));
}

/** Dots on a transparent background. */
const dotted = (fill: string): Drawing =>
  draw(48, 48, [circle(12, 12, 8, fill), circle(36, 36, 8, fill)].join(''));

function meadow(): string {
  const blade = (x: number, high: number, lean: number, fill: string): string =>
    path(
      `M${x} 48Q${x + 2} ${48 - high * 0.6} ${x + lean} ${48 - high}Q${x + 12} ${48 - high * 0.5} ${x + 14} 48z`,
      fill,
    );
  return Array.from({ length: 16 }, (_, i) => {
    const x = i * 12 - 4;
    return blade(x, 24 + ((i * 7) % 18), i % 2 ? 10 : 2, ['#5db32f', '#3f8f1f', '#7cc94a'][i % 3] ?? '');
  }).join('');
}

const stripe = (x: number, fill: string, shade: string): string =>
  rect(x, 0, 48, 36, fill) +
  path(`M${x} 34h48v6a24 20 0 0 1-48 0z`, shade) +
  path(`M${x} 30h48v6a24 20 0 0 1-48 0z`, fill);

export const grounds: Record<string, Drawing> = {
  greenBg: lawn(MEADOW, ['#ffffff', '#ffe9a3', '#ffffff', '#ffd0dc']),
  // Plots lie on these backgrounds, and would cover one half of a flower or of high grass.
  tile: lawn({ ...MEADOW, dark: '#99d259' }),
  tile_grass: lawn({ ground: '#8fce55', light: '#a8de70', dark: '#78b83f' }),
  tile_fall: lawn(FALL),
  tile_snow: lawn(SNOW),
  tile_winter: lawn(WINTER),
  wave: wave(MEADOW),
  wave_snow: wave(SNOW),
  wave_winter: wave(WINTER),
  tile_wave: wave({ ground: colour.paper, light: '#ffffff', dark: colour.paperEdge }),
  tile_wave_winter: wave({ ground: '#f1f9fc', light: '#ffffff', dark: '#b5d9ea' }),
  tile_wave_trim: wave({ ground: '#c08a4c', light: '#d9a566', dark: '#8f5f2e' }),
  tile_wave_trim_winter: wave({ ground: '#9fc8da', light: '#c4e2ee', dark: '#6b9db4' }),
  tileModal: draw(192, 48, rect(0, 40, 192, 8, '#3f8f1f') + meadow()),
  mahogany: wooden(MAHOGANY),
  oak: wooden(OAK),
  retina_wood: wooden(WALNUT),
  derby_wood_bg: wooden(WALNUT),
  woodBtnBg: wooden(OAK),
  woodBtnBg_winter: wooden(FROSTED),
  englishPaper: speckled(SIDE, SIDE, colour.paper, colour.paperEdge),
  dialog_bg_repeat: speckled(600, 180, colour.paper, colour.paperShade),
  linedpaper: draw(
    128,
    128,
    rect(0, 0, 128, 128, colour.paper) + line('M0 30h128M0 62h128M0 94h128M0 126h128', '#bcd9ea', 2),
  ),
  crayonLine: draw(256, 16, line('M6 9q40-6 80 0t80 0 84-2', colour.skyDeep, 7)),
  store_stripe: draw(96, 60, stripe(0, '#ef5b45', '#b93425') + stripe(48, '#fffaf0', '#dccfb6')),
  dot1: dotted('#ffe08a'),
  dot3: dotted('#c9ecfa'),
  dotGrey: dotted('#ddd6c8'),
  dotPink: dotted('#ffd0dc'),
  white: draw(8, 8, rect(0, 0, 8, 8, colour.white)),
  transparent: draw(8, 8, ''),
};
