import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import opentype, { type Font, type Path } from 'opentype.js';
import { recoloured, warmed } from './palette.ts';

const require = createRequire(`${process.cwd()}/`);
const EMOJI = 32;
const LETTERS = '@fontsource/londrina-solid/files/londrina-solid-latin-900-normal.woff';

interface Emoji {
  icons: Record<string, { body: string }>;
}

let loaded: Emoji['icons'] | undefined;
function emojis(): Emoji['icons'] {
  loaded ??= (require('@iconify-json/fluent-emoji-flat/icons.json') as Emoji).icons;
  return loaded;
}
export const isEmoji = (name: string): boolean => Object.hasOwn(emojis(), name);

/** A picture as SVG, before it is rendered to a file. */
export interface Drawing {
  width: number;
  height: number;
  /** One frame for a still picture, several for an animation. */
  frames: string[];
}

export const draw = (width: number, height: number, ...bodies: string[]): Drawing => ({
  width,
  height,
  frames: bodies.map((body) => svg(width, height, body)),
});

export const svg = (width: number, height: number, body: string): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${body}</svg>`;

export interface Place {
  x?: number;
  y?: number;
  size?: number;
  rotate?: number;
  flip?: boolean;
  opacity?: number;
  /** Replacements for some of its colours, for example for a variety, a young animal or a season. */
  colours?: Record<string, string>;
}

/** Draws a picture of the emoji set. */
export function emoji(
  name: string,
  { x = 0, y = 0, size = EMOJI, rotate = 0, flip = false, opacity = 1, colours = {} }: Place = {},
): string {
  const found = emojis()[name];
  if (!found) throw new Error(`Unknown emoji: "${name}".`);
  // Prefixes the IDs, so that different emojis in a picture do not share their definitions by mistake.
  const painted = warmed(recoloured(found.body, colours));
  const body = painted.replace(/(id="|url\(#|href="#)/g, `$1${name}-`);
  const mirror = flip ? `translate(${EMOJI} 0) scale(-1 1)` : '';
  const turn = `translate(${x} ${y}) scale(${size / EMOJI}) rotate(${rotate} ${EMOJI / 2} ${EMOJI / 2}) ${mirror}`;
  return `<g transform="${turn}" opacity="${opacity}">${body}</g>`;
}

/** Moves, scales and rotates shapes as one. */
export const group = (body: string, x: number, y: number, scale = 1, rotate = 0): string =>
  `<g transform="translate(${x} ${y}) scale(${scale}) rotate(${rotate})">${body}</g>`;

/** Draws a shape with a vertical gradient. */
export function faded(shape: (fill: string) => string, ...colours: [string, string, ...string[]]): string {
  const id = `fade-${colours.join('').replace(/\W/g, '')}`;
  const stops = colours.map(
    (colour, i) => `<stop offset="${i / (colours.length - 1)}" stop-color="${colour}"/>`,
  );
  return `<defs><linearGradient id="${id}" x2="0" y2="1">${stops.join('')}</linearGradient></defs>${shape(`url(#${id})`)}`;
}

interface Writing {
  x: number;
  /** The baseline of the text. */
  y: number;
  size: number;
  fill: string;
  stroke?: string;
  strokeWidth?: number;
}

/** Draws text as shapes, so that no machine needs the font. The text is centred on x. */
export function lettering(text: string, { x, y, size, fill, stroke, strokeWidth = 0 }: Writing): string {
  const face = typeface();
  const path = outline(face.getPath(text, x - face.getAdvanceWidth(text, size) / 2, y, size));
  const line = stroke ? ` stroke="${stroke}" stroke-width="${strokeWidth}" stroke-linejoin="round"` : '';
  return `<path d="${path}" fill="${fill}"${line}/>`;
}

/** Returns single letters as shapes, each with its width including kerning. */
export function lettersOf(
  text: string,
  size: number,
  spacing = 0,
): { letter: string; path: string; width: number }[] {
  const face = typeface();
  const scale = size / face.unitsPerEm;
  const glyphs = face.stringToGlyphs(text);
  return glyphs.map((glyph, i) => {
    const next = glyphs[i + 1];
    const kerning = next ? face.getKerningValue(glyph, next) : 0;
    return {
      letter: text[i] ?? '',
      path: outline(glyph.getPath(0, 0, size)),
      width: ((glyph.advanceWidth ?? 0) + kerning) * scale + spacing,
    };
  });
}

/** Converts a path to SVG. The font library's own conversion fails for numbers close to zero. */
function outline({ commands }: Path): string {
  const point = (x: number, y: number): string => `${x.toFixed(2)} ${y.toFixed(2)}`;
  return commands
    .map((step) => {
      if (step.type === 'Z') return 'Z';
      const end = point(step.x, step.y);
      if (step.type === 'Q') return `Q${point(step.x1, step.y1)} ${end}`;
      if (step.type === 'C') return `C${point(step.x1, step.y1)} ${point(step.x2, step.y2)} ${end}`;
      return step.type + end;
    })
    .join('');
}

let font: Font | undefined;
function typeface(): Font {
  if (font) return font;
  const bytes = readFileSync(require.resolve(LETTERS));
  font = opentype.parse(bytes.buffer.slice(bytes.byteOffset, bytes.byteOffset + bytes.byteLength));
  return font;
}

export const rect = (
  x: number,
  y: number,
  width: number,
  height: number,
  fill: string,
  round = 0,
  more = '',
): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}" ${more}/>`;
export const circle = (x: number, y: number, r: number, fill: string, more = ''): string =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" ${more}/>`;
export const oval = (x: number, y: number, rx: number, ry: number, fill: string, more = ''): string =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${more}/>`;
export const path = (d: string, fill: string, more = ''): string => `<path d="${d}" fill="${fill}" ${more}/>`;
export const line = (d: string, stroke: string, width: number, more = ''): string =>
  `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;
