/*
 * Builds a standing figure as one string of SVG shapes, with the body drawn from paths and the
 * head and held things taken from emoji. Later shapes cover earlier ones, so the order of the list
 * in `character` decides what lies in front. Whether `left` or `right` is set controls three
 * things at once: the raised arm from `arm`, the thing itself, and a second hand painted over it.
 */
import { colour } from './palette.ts';
import { circle, emoji, group, line, oval, path, rect } from './svg.ts';

/** The people of the farm: heads of the emoji set on bodies of one cut, 300 wide and 420 high. */
export interface Character {
  head: string;
  fur: string;
  shirt: string;
  trousers: string;
  /**
   * Each name needs an entry in `hats`, where `character` looks it up.
   */
  hat?: 'straw' | 'flower' | 'cap';
  /** What the hands hold up. */
  left?: string;
  right?: string;
}

export const ruvarer: Character = {
  head: 'raccoon',
  fur: '#9b9b9b',
  shirt: '#e9573f',
  trousers: '#3b7fc4',
  hat: 'straw',
  left: 'watermelon',
  right: 'watermelon',
};

export const vorev: Character = {
  head: 'fox',
  fur: '#ff822d',
  shirt: '#fff3d6',
  trousers: '#4d9a2c',
  hat: 'flower',
  right: 'sunflower',
};

export function character({ head, fur, shirt, trousers, hat, left, right }: Character): string {
  // Translucent ink darkens the trousers whatever their colour, so a character needs no separate
  // shade.
  const shade = 'opacity=".16"';
  return [
    oval(150, 408, 112, 12, colour.ink, 'opacity=".18"'),
    // Legs and boots.
    path('M92 300h54v92H92zM154 300h54v92h-54z', trousers),
    path('M146 300h8v30h-8z', trousers),
    path('M84 386h62v22H84q-8-2-6-12 1-8 6-10zM154 386h62q6 2 7 10 1 10-7 12h-62z', colour.woodDark),
    // Arms, raised when there is something to show.
    arm(-1, Boolean(left), shirt, fur),
    arm(1, Boolean(right), shirt, fur),
    // Shirt and overalls.
    path('M88 232q0-44 62-44t62 44v40H88z', shirt),
    path('M100 236h100q10 0 10 10v66q0 10-10 10H100q-10 0-10-10v-66q0-10 10-10z', trousers),
    line('M106 240 L116 196M194 240 L184 196', trousers, 15),
    rect(124, 256, 52, 34, colour.ink, 8, shade),
    line('M124 268h52', colour.sun, 3, 'stroke-dasharray="5 6"'),
    circle(108, 246, 6, colour.sun),
    circle(192, 246, 6, colour.sun),
    path('M90 300h120v12q0 10-10 10H100q-10 0-10-10z', colour.ink, shade),
    emoji(head, { x: 62, y: 30, size: 176 }),
    hat ? group(hats[hat], 0, 14) : '',
    left ? emoji(left, { x: 4, y: 118, size: 78, rotate: -16, flip: true }) : '',
    right ? emoji(right, { x: 218, y: 118, size: 78, rotate: 16 }) : '',
    left ? circle(46, 204, 15, fur) : '',
    right ? circle(254, 204, 15, fur) : '',
  ].join('');
}

/**
 * Draws one sleeve and its hand. Offsets count outwards from the middle line at 150, so an offset
 * of 102 is 48 on the left and 252 on the right.
 */
function arm(side: -1 | 1, raised: boolean, shirt: string, fur: string): string {
  const x = (offset: number): number => 150 + side * offset;
  const way = raised
    ? `M${x(52)} 222 Q${x(84)} 262 ${x(102)} 214`
    : `M${x(52)} 222 Q${x(86)} 250 ${x(80)} 300`;
  // The raised hand is at 46 or 254, nearly where `character` repeats it in front of the held
  // thing. Move both together.
  const hand = raised ? circle(x(104), 206, 15, fur) : circle(x(80), 304, 15, fur);
  return line(way, shirt, 28) + hand;
}

/**
 * Hats use the coordinates of the whole figure, with 150 as the middle, and `character` lowers
 * them by 14.
 */
const hats = {
  straw: [
    oval(150, 74, 112, 20, colour.sunDark),
    oval(150, 69, 112, 19, '#f4c95d'),
    path('M92 66q4-54 58-54t58 54q-58 20-116 0z', '#f9d97c'),
    path('M90 56q60 20 120 0l1 12q-61 20-122 0z', colour.berry),
    line('M104 34q46 12 92 0M98 46q52 14 104 0', '#f0c04d', 3),
  ].join(''),
  flower: emoji('hibiscus', { x: 164, y: 34, size: 62, rotate: 18 }),
  cap: group(emoji('billed-cap'), 88, -14, 3.9),
};
