/*
 * Produces the layers of a landscape as SVG strings from the measures that the caller passes in.
 * Nothing here keeps state or uses chance, so the same arguments give the same picture. Several
 * layers reach past the given width or bottom on purpose, so the caller has to crop them or paint
 * over them. Layers have to be joined from far to near.
 */
import { colour } from '../palette.ts';
import { circle, emoji, faded, group, line, oval, path, rect } from '../svg.ts';
import { barnShape } from './places.ts';

/** Landscapes and weather, drawn to the width and height that a picture needs. */

export const sky = (width: number, height: number): string =>
  faded((fill) => rect(0, 0, width, height, fill), '#5fc0ec', '#a9e2f8', '#e6f8fd');

/**
 * The halos reach 1.7 times r, so a sun with r 50 needs 85 units of room on each side of its
 * centre.
 */
export function sun(x: number, y: number, r: number): string {
  return (
    circle(x, y, r * 1.7, '#fff3c4', 'opacity=".35"') +
    circle(x, y, r * 1.32, '#fff3c4', 'opacity=".5"') +
    circle(x, y, r, colour.sun)
  );
}

/**
 * The point x, y is the upper left corner of the cloud's box, not its centre. At size 100 the
 * puffs fill x 10 to 97 and y 0 to 56.
 */
export function cloud(x: number, y: number, size: number, opacity = 0.95): string {
  const s = size / 100;
  const puffs = [
    circle(30, 36, 20, '#fff'),
    circle(56, 26, 26, '#fff'),
    circle(80, 38, 17, '#fff'),
    rect(14, 36, 82, 20, '#fff', 10),
  ];
  // The opacity belongs to the group and not to the puffs, because overlapping puffs would
  // otherwise show as denser patches.
  return `<g transform="translate(${x} ${y}) scale(${s})" opacity="${opacity}">${puffs.join('')}</g>`;
}

/** Draws round hills behind one another, down to the bottom. */
export function hills(
  width: number,
  top: number,
  bottom: number,
  fill: string,
  count: number,
  phase = 0,
): string {
  // Two more hills than count are drawn, starting half a step outside the left edge. With width
  // 400, count 4 and phase 0 the centres run from -50 to 450. Each hill reaches 0.85 of a step to
  // both sides and so overlaps its neighbours.
  const step = width / count;
  const tops = Array.from({ length: count + 2 }, (_, i) => {
    // Varies the heights without chance. With phase 0 the values are 0, 0.37, 0.74, 0.11 and so
    // on, which lowers a hill by at most 35 percent.
    const low = (i * 0.37 + phase) % 1;
    return oval((i - 0.5 + phase) * step, bottom, step * 0.85, (bottom - top) * (1 - 0.35 * low), fill);
  });
  return tops.join('');
}

/** Draws ploughed rows that run towards the viewer. */
export function field(width: number, top: number, bottom: number): string {
  const rows: string[] = [];
  const count = 9;
  for (let i = 0; i < count; i++) {
    // The far ends lie between 0.2 and 0.8 of the width and the near ends between -0.5 and 1.5,
    // which gives the perspective. At width 900, row 0 runs from 180–213 at the top to -450 to
    // -340 at the bottom, outside the picture.
    const far = (x: number): number => width * (0.2 + (0.6 * x) / count);
    const near = (x: number): number => width * (-0.5 + (2 * x) / count);
    rows.push(
      path(
        `M${far(i)} ${top} L${far(i + 0.55)} ${top} L${near(i + 0.55)} ${bottom} L${near(i)} ${bottom}z`,
        '#8c5a30',
      ),
    );
  }
  return rect(0, top, width, bottom - top, '#a86f3e') + rows.join('');
}

export function fence(width: number, y: number, height: number): string {
  const posts: string[] = [];
  // The height sets the spacing of the posts as well as their size. It has to be above zero, since
  // gap is the step of the loop below and a step of zero would never reach width.
  const gap = height * 0.95;
  for (let x = gap / 3; x < width; x += gap) {
    posts.push(rect(x + 2, y, height * 0.2, height, colour.woodDark, 4, 'opacity=".5"'));
    posts.push(rect(x, y, height * 0.2, height, colour.woodLight, 4));
  }
  // The dark strip covers the lowest 0.04 of the rail's 0.15, as its lower edge.
  const rail = (at: number): string =>
    rect(0, y + height * at, width, height * 0.15, colour.wood) +
    rect(0, y + height * (at + 0.11), width, height * 0.04, colour.woodDark);
  return rail(0.24) + rail(0.6) + posts.join('');
}

/** Draws a barn that stands on y. It is 200 wide and 184 high. */
export const barn = (x: number, y: number, scale = 1): string =>
  group(barnShape, x, y - 184 * scale, 2 * scale);

/**
 * Here x is the left side and y the ground: the body ends at 200 in its own units, so it is moved
 * up by 200 times the scale.
 */
export function silo(x: number, y: number, scale = 1): string {
  const body = [
    rect(8, 40, 64, 160, '#d9dde0'),
    rect(52, 40, 20, 160, '#b6bdc2'),
    path('M4 44q0-40 36-40t36 40z', '#7c98a8'),
    line('M8 80h64M8 120h64M8 160h64', '#a9b1b6', 4),
  ];
  return `<g transform="translate(${x} ${y - 200 * scale}) scale(${scale})">${body.join('')}</g>`;
}

/**
 * Unlike for the barn and the silo, x is the middle of the trunk's foot, not the left side.
 */
export const tree = (x: number, y: number, size: number, kind = 'deciduous-tree'): string =>
  oval(x, y - size * 0.03, size * 0.3, size * 0.05, colour.ink, 'opacity=".15"') +
  emoji(kind, { x: x - size / 2, y: y - size, size });

/** Draws plants in rows, the nearer ones larger. The picture contains their shape only once. */
export function crops(
  name: string,
  width: number,
  top: number,
  bottom: number,
  rows: number,
  across: number,
): string {
  // The id comes from the name alone, and the copies below find the shape through it.
  const plants = [`<defs><g id="crop-${name}">${emoji(name, { size: 100 })}</g></defs>`];
  for (let row = 0; row < rows; row++) {
    // With 4 rows this gives 0.15, 0.4, 0.65 and 0.9. The power of 1.4 then puts the rows at 0.07,
    // 0.28, 0.55 and 0.86 of the height, closer together in the distance.
    const near = (row + 0.6) / rows;
    const y = top + (bottom - top) * near ** 1.4;
    const size = (width / across) * (0.38 + 0.5 * near);
    // The spread exceeds the width once near passes about 0.63, so the front rows run out of the
    // picture at both sides.
    const spread = width * (0.62 + 0.6 * near);
    for (let i = 0; i < across; i++) {
      const x = width / 2 + ((i + 0.5) / across - 0.5) * spread;
      const place = `${Math.round(x - size / 2)} ${Math.round(y - size)}`;
      plants.push(
        `<use href="#crop-${name}" transform="translate(${place}) scale(${(size / 100).toFixed(2)})"/>`,
      );
    }
  }
  return plants.join('');
}

export const tufts = (width: number, y: number, gap: number, fill: string): string =>
  Array.from({ length: Math.ceil(width / gap) }, (_, i) => {
    // Moves each tuft by 0 to 16 units in a fixed pattern (0, 3, 6, 9 and so on), so the row looks
    // uneven yet stays the same each time.
    const x = i * gap + ((i * 37) % 17);
    return path(`M${x} ${y}q3-14-4-20 12 4 12 20 1-20 12-26-6 12-4 26z`, fill);
  }).join('');

/** Draws water with small waves, from the shore down. */
export function pond(width: number, height: number, shore: number, opacity = 1): string {
  // One wave for about 26000 square units: a width of 800 and a depth of 325 give 10.
  const waves = Array.from({ length: Math.round(((height - shore) * width) / 26000) }, (_, i) => {
    // The remainders scatter the waves in a fixed pattern. The depth below the shore has to be
    // more than 50, because a remainder by zero is NaN. With a depth of 325, waves start between
    // 30 and 304 below the shore.
    const [x, y] = [((i * 173) % width) - 30, shore + 30 + ((i * 97) % (height - shore - 50))];
    return line(`M${x} ${y}q16-12 32 0t32 0`, '#c9effb', 6, `opacity="${0.7 * opacity}"`);
  });
  return rect(0, shore, width, height - shore, '#58b7de', 0, `opacity="${opacity}"`) + waves.join('');
}
