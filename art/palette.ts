/** The colours of all pictures. They are the same as in the style sheets (values.css). */
export const colour = {
  paper: '#fff9ea',
  paperShade: '#f3e4bf',
  paperEdge: '#dcc48f',
  ink: '#43301d',
  inkSoft: '#69523a',
  white: '#ffffff',
  wood: '#96602f',
  woodDark: '#663d1b',
  woodLight: '#d7a468',
  leaf: '#3c8520',
  leafDark: '#2b6114',
  leafLight: '#8fce55',
  grass: '#a9dc6b',
  sky: '#bfe9fb',
  skyDeep: '#59b4e0',
  skyDark: '#22729c',
  sun: '#ffc83a',
  sunDark: '#d98a05',
  berry: '#c8392f',
  berryDark: '#96231b',
  grey: '#b9b2a5',
  greyDark: '#877f71',
} as const;

/** Mixes two colours, both written as "#rrggbb". `share` is the fraction of the second one. */
export function mixed(a: string, b: string, share = 0.5): string {
  const part = (at: number): string => {
    const read = (hex: string): number => Number.parseInt(hex.slice(at, at + 2), 16);
    const sum = read(a) * (1 - share) + read(b) * share;
    return Math.round(sum).toString(16).padStart(2, '0');
  };
  return `#${part(1)}${part(3)}${part(5)}`;
}

/** Cold colours of the emoji set, and the game's warm colours that replace them. */
const WARMER: Record<string, string> = {
  '#00d26a': '#5db32f',
  '#00f397': '#7cc94a',
  '#008463': '#2f7a2c',
  '#f8312f': '#ec4a38',
  '#cdc4d6': '#efe4d0',
  '#b4acbc': '#cdbd9f',
  '#f3eef8': '#fffaf0',
  '#e6e6e6': '#f2ebdd',
  '#d3d3d3': '#e0d8c8',
  '#9b9b9b': '#a89e8e',
  '#636363': '#6b6056',
  '#212121': '#33261d',
  '#1c1c1c': '#33261d',
};

export const warmed = (shapes: string): string => recoloured(shapes, WARMER);

/** Replaces colours in a drawing. The keys must be in lower case. */
export const recoloured = (shapes: string, colours: Record<string, string>): string =>
  shapes.replace(/#[\da-f]{6}\b/gi, (found) => colours[found.toLowerCase()] ?? found);
