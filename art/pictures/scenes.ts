/*
 * Assembles people, props and backgrounds into pictures, mostly by joining layers from back to
 * front, and collects them in a record for lookup by key. Small builders cover what recurs: rooms
 * differ in timber, posters in colours and objects, hearts in fill and outline, and one stranger
 * serves three avatar pictures. The record is built while the module loads, so the constants and
 * arrow functions it uses have to be defined above it. Repeating backgrounds need extra care,
 * because their left and right edges must meet.
 */
import { daisy, person, ruvarer, vorev } from '../characters/people.ts';
import { colour } from '../palette.ts';
import { rays } from '../shapes/light.ts';
import { crops, fence, field, sky } from '../shapes/scenery.ts';
import { thing } from '../shapes/thing.ts';
import { FROSTED, OAK, planks, post, type Timber } from '../shapes/wood.ts';
import { circle, type Drawing, draw, faded, group, lettering, line, oval, path, rect } from '../svg.ts';
import { farm } from './land.ts';
import { logo, wordmark } from './logo.ts';

/** People, and the backgrounds of single screens. */

const splash = draw(
  900,
  760,
  [
    farm(900, 760, 430),
    field(900, 520, 760),
    // An even number leaves room for the person in the middle.
    crops('ear-of-corn', 900, 530, 800, 3, 8),
    fence(900, 462, 74),
  ].join(''),
);

/** Draws a person at twice the size at which they are displayed. */
const standing = (body: string): Drawing => draw(680, 900, group(body, 0, 0, 2));

/** The default avatar. The hat hides everything but a smile. */
const stranger = [
  faded((fill) => rect(0, 0, 200, 200, fill), '#cfeefb', '#a9dc6b'),
  path('M14 204q0-56 86-56t86 56z', '#3f7d86') + path('M18 208q0-56 82-56t82 56z', '#59a3ad'),
  path('M82 134h36v24q-18 16-36 0z', '#b98657'),
  circle(100, 108, 46, '#b98657') + circle(100, 105, 46, '#dba772'),
  oval(70, 122, 10, 6, '#f0705a', 'opacity=".35"') + oval(130, 122, 10, 6, '#f0705a', 'opacity=".35"'),
  line('M84 127q16 16 32 0', colour.ink, 5) + line('M95 114q5 4 10 0', '#a06f42', 4),
  oval(100, 91, 88, 19, '#d99a2b') + oval(100, 86, 88, 18, '#f6cf6b'),
  path('M54 84q2-56 46-56t46 56q-46 16-92 0z', '#f9dc86'),
  path('M53 70q47 18 94 0v14q-47 16-94 0z', colour.berry),
].join('');

/**
 * Objects are 150 wide and start 180 apart, at 50, 230 and 410, so three fit the width and a
 * fourth would begin at 590, almost outside. They reach down to 760, which is 30 below the edge of
 * the floor, and so stand on it rather than against the wall.
 */
function room(timber: Timber, ...things: string[]): Drawing {
  // `floor` is the height at which the wall ends; the remaining 170 are boards.
  const [width, height, floor] = [600, 900, 730];
  // The dark veil covers the planks but comes before the posts and the beam, which therefore stand
  // out from the wall.
  return draw(
    width,
    height,
    [
      planks(width, floor, timber, 9),
      rect(0, 0, width, floor, timber.dark, 0, 'opacity=".25"'),
      post(40, 0, 34, floor, timber) + post(526, 0, 34, floor, timber),
      rect(0, 0, width, 44, timber.dark) + rect(0, 0, width, 34, timber.face),
      rect(0, floor, width, height - floor, timber.dark) + rect(0, floor, width, 12, timber.face),
      ...things.map((name, i) => thing(name, { x: 50 + i * 180, y: 610, size: 150 })),
    ].join(''),
  );
}

/**
 * Objects are spread in equal shares over the width, in the order of the arguments. The shift of
 * 120, -40 centres the 400-wide rays on a picture of 640 by 320.
 */
const poster = (top: string, face: string, ...things: string[]): Drawing => {
  // The share of each object between margins of 40. Three objects get about 186.7 each and are
  // drawn at 88 percent, about 164, with 6 percent free on either side; the second starts near
  // 238. Fewer objects grow: a single one would be about 493 high and exceed the 320 of the
  // picture.
  const size = 560 / things.length;
  return draw(
    640,
    320,
    [
      faded((fill) => rect(0, 0, 640, 320, fill), top, face),
      `<g opacity=".5" transform="translate(120 -40)">${rays(400, 0, '#ffffff', 0.35)}</g>`,
      ...things.map((name, i) =>
        thing(name, { x: 40 + i * size + size * 0.06, y: 160 - size * 0.46, size: size * 0.88 }),
      ),
    ].join(''),
  );
};

/** A lamp that hangs from a beam. The style sheet adds its light. */
const lamp = draw(
  160,
  150,
  [
    line('M80 0v46', colour.woodDark, 6),
    rect(66, 38, 28, 20, colour.leafDark, 6),
    circle(80, 112, 24, '#fff3c4') + circle(80, 110, 16, colour.white),
    path('M64 52h32q46 14 58 58H6q12-44 58-58z', colour.leafDark),
    faded((fill) => path('M66 52h28q40 14 52 52H14q12-38 52-52z', fill), colour.leafLight, colour.leaf),
    path(
      'M58 62q-22 12-30 32',
      'none',
      'stroke="#ffffff" stroke-width="6" stroke-linecap="round" opacity=".6"',
    ),
    rect(2, 104, 156, 10, colour.paper, 5),
  ].join(''),
);

/** Straw on the floor. It repeats horizontally. */
function straw(): Drawing {
  // The width is also the period of the pattern, so the positions, the wave and the wrapped stalks
  // below all use it.
  const [width, height] = [512, 96];
  // The outer ovals run past the left and right edges, so the heap leaves no gap where the picture
  // repeats.
  const heap =
    oval(70, 92, 110, 42, '#d99a2b') + oval(300, 96, 150, 50, '#d99a2b') + oval(480, 94, 90, 34, '#d99a2b');
  const stalks = Array.from({ length: 150 }, (_, i) => {
    // 83 and 512 have no common factor, so the 150 stalks all start at different positions,
    // scattered over the whole width.
    const x = (i * 83) % width;
    // The sine makes exactly two waves across the width and so has the same height at both ends.
    // Another factor than a multiple of 2π would leave a step at the seam.
    const y = 62 + ((i * 29) % 34) - 14 * Math.sin((x / width) * 4 * Math.PI);
    const [across, up] = [24 + ((i * 13) % 26), ((i * 37) % 36) - 18];
    const stalk = (at: number): string =>
      line(`M${at} ${y}l${across} ${up}`, ['#f6cf6b', '#e8b23f', '#ffe9a3', '#c98a1c'][i % 4] ?? '', 4);
    // A stalk that crosses the right edge is drawn again one width to the left, so its cut end
    // continues in the next repetition. Stalk 6 starts at 498 and is 24 long, which ends at 522,
    // so its copy starts at -14.
    return stalk(x) + (x + across > width ? stalk(x - width) : '');
  });
  return draw(width, height, heap + stalks.join(''));
}

/** The advertisement for the makers' other game, with a cat who steals at night. */
const banner = (words: string): Drawing =>
  draw(
    600,
    876,
    [
      faded((fill) => rect(0, 0, 600, 876, fill), '#7a66b0', '#463670'),
      `<g opacity=".5" transform="translate(-300 -210)">${rays(1200, 0, '#ffffff', 0.35)}</g>`,
      thing('crescent-moon', { x: 44, y: 176, size: 90 }),
      lettering('MEWHEIST', {
        x: 300,
        y: 130,
        size: 118,
        fill: colour.sun,
        stroke: '#2f2344',
        strokeWidth: 16,
      }),
      lettering('MEWHEIST', { x: 300, y: 130, size: 118, fill: colour.sun }),
      oval(300, 742, 260, 40, '#2f2344', 'opacity=".5"'),
      thing('money-bag', { x: 20, y: 540, size: 210 }),
      thing('mewheist-cat', { x: 70, y: 190, size: 570 }),
      thing('key', { x: 436, y: 640, size: 110 }),
      lettering(words, { x: 300, y: 834, size: 46, fill: '#ffffff' }),
    ].join(''),
  );

/**
 * `more` takes further attributes for the path, which lets one shape serve as a solid, a faint or
 * a dashed heart.
 */
const heart = (fill: string, more = ''): string =>
  path(
    'M100 176C40 134 16 106 16 70 16 42 36 24 60 24c18 0 32 10 40 26 8-16 22-26 40-26 24 0 44 18 44 46 0 36-24 64-84 106z',
    fill,
    more,
  );
/**
 * Half of the stroke lies outside the shape, and round joins keep the lower point from becoming a
 * long spike.
 */
const OUTLINE = 'stroke="#ffffff" stroke-width="9" stroke-linejoin="round"';

/**
 * The turn is around 100, 100, the centre of the picture, so the outer ring stays within the
 * edges: its radius of 82 and half its stroke make 87.5.
 */
const stamped = draw(
  200,
  200,
  `<g transform="rotate(-14 100 100)" opacity=".9">${circle(100, 100, 82, 'none', 'stroke="#c8392f" stroke-width="11"')}${circle(100, 100, 66, 'none', 'stroke="#c8392f" stroke-width="4"')}${line('M62 102 90 130 142 72', '#c8392f', 19)}</g>`,
);

/**
 * The disc comes last and covers the centre, where the rays of both sets meet.
 */
const burst = draw(
  400,
  400,
  rays(400, 0, '#ffe27a', 0.9) +
    rays(400, 18, '#ffc83a', 0.5) +
    circle(200, 200, 96, '#fff6c9', 'opacity=".85"'),
);

/**
 * The silhouette of a distant farm on paper, which repeats horizontally. It is the background of screens with lists.
 */
const countryside = ((): Drawing => {
  const fill = '#8b5a2b';
  // The opacity belongs to the group, so overlapping shapes merge into one even tone. On the
  // single shapes it would add up and show darker patches where a crown meets its trunk or a tree
  // meets the hill.
  const shadow = (opacity: number, ...shapes: string[]): string =>
    `<g fill="${fill}" opacity="${opacity}">${shapes.join('')}</g>`;
  // `y` is the foot, and all measures are shares of `size`. The trunk reaches a tenth of the size
  // below the foot, which hides the joint with a sloping hill. With a size of 46 at 196, the main
  // circle is centred at 150.
  const tree = (x: number, y: number, size: number): string =>
    circle(x, y - size, size * 0.62, fill) +
    circle(x - size * 0.42, y - size * 0.66, size * 0.42, fill) +
    circle(x + size * 0.44, y - size * 0.64, size * 0.44, fill) +
    rect(x - size * 0.08, y - size * 0.6, size * 0.16, size * 0.7, fill);
  // The tip is twice the size above the foot, so a fir is taller than a tree of the same size. Its
  // base is as wide as the size.
  const fir = (x: number, y: number, size: number): string =>
    path(`M${x} ${y - size * 2}l${size * 0.5} ${size * 1.8}h-${size}z`, fill) +
    rect(x - size * 0.07, y - size * 0.3, size * 0.14, size * 0.4, fill);
  // Posts stand 34 apart, and one is added for the near end. From 420 to 590 there are 170 / 34 +
  // 1 = 6 posts, the last exactly at 590. A length that is no multiple of 34 would put the last
  // post short of the end or beyond it.
  const rails = (from: number, to: number, y: number): string =>
    rect(from - 8, y - 26, to - from + 16, 5, fill) +
    rect(from - 8, y - 13, to - from + 16, 5, fill) +
    Array.from({ length: Math.round((to - from) / 34) + 1 }, (_, i) =>
      rect(from + i * 34 - 3, y - 36, 7, 44, fill, 3),
    ).join('');
  // Unlike the trees, the house and its round-topped tower have fixed coordinates and stand at
  // 190, so a change to the nearer hill there has to move them too.
  const farmhouse =
    path('M690 190v-62l14-34 40-24 40 24 14 34v62z', fill) +
    path('M812 190v-100q0-18 18-18t18 18v100z', fill);
  // The distant hill starts and ends at a height of 150 and the nearer one at 206, so both
  // continue without a step when the picture repeats. Trees, fences and buildings keep away from
  // the two sides, where they would be cut. The distant group is fainter and comes first.
  return draw(
    1440,
    260,
    shadow(
      0.07,
      path('M0 150C130 150 190 78 340 78S560 150 700 142 930 60 1080 64 1310 150 1440 150V260H0z', fill),
      ...[150, 178, 1290, 1322].map((x, i) => fir(x, 134 + 10 * (i % 2), 26)),
      tree(420, 92, 24) + tree(1010, 74, 22) + tree(1140, 74, 28),
    ) +
      shadow(
        0.09,
        path(
          'M0 206C160 206 250 176 420 180S660 190 780 184 1060 214 1190 208 1340 206 1440 206V260H0z',
          fill,
        ),
        farmhouse,
        tree(250, 196, 46) + tree(330, 188, 34) + tree(620, 190, 30) + tree(920, 196, 40),
        fir(1230, 212, 44) + fir(1276, 214, 34),
        rails(420, 590, 192) + rails(980, 1150, 210),
      ),
  );
})();

/** The mascot as an auctioneer, with a raised hammer. */
const auctioneer = draw(
  420,
  450,
  [
    thing('mallet', { x: 270, y: 122, size: 140 }),
    person(ruvarer, { mood: 'talking', arms: { right: 'waving' }, tilt: -4 }),
    oval(172, 442, 150, 8, '#43301d', 'opacity=".25"'),
    rect(66, 330, 212, 112, '#8a5a2c', 8),
    ...[70, 123, 176, 229].map((x) => rect(x, 340, 45, 98, '#b57a42', 4)),
    rect(46, 316, 252, 26, '#6b4320', 8) + rect(46, 312, 252, 22, '#c98f52', 8),
    thing('sunflower', { x: 134, y: 352, size: 76 }),
  ].join(''),
);

/** By their key in the manifest. */
export const scenes: Record<string, Drawing> = {
  title: wordmark(),
  fyn_logo: logo(),
  header_logo: wordmark(),
  splash,
  profile: draw(200, 200, stranger),
  no_avatar: draw(200, 200, stranger),
  BlockedProfilePic: draw(
    200,
    200,
    stranger + rect(0, 0, 200, 200, '#ffffff', 0, 'opacity=".45"') + thing('no', { x: 50, y: 50, size: 100 }),
  ),
  splashDov: standing(person(ruvarer, { left: 'watermelon', right: 'watermelon' })),
  mike_melons: standing(person(daisy, { left: 'watermelon', right: 'watermelon' })),
  tutorial_ruvarer: draw(340, 450, person(ruvarer, { mood: 'talking' })),
  tutorial_vorev: draw(340, 450, person(vorev, { mood: 'talking', right: 'sunflower' })),
  lonelyfarmer: draw(
    400,
    460,
    oval(200, 436, 180, 20, '#8fce55') + group(person(ruvarer, { mood: 'lonely' }), 30, 0),
  ),
  auctioneer,
  barn_lamp: lamp,
  barn_straw: straw(),
  countryside,
  zedoBackground: room(OAK),
  zedoBackground_winter: room(FROSTED),
  zedoBgNoSide: draw(600, 600, planks(600, 600, OAK, 8)),
  zedoBgNoSide_winter: draw(600, 600, planks(600, 600, FROSTED, 8)),
  workshop_premium_bg: draw(
    200,
    60,
    faded((fill) => path('M0 0h200l-20 30 20 30H0z', fill), '#ffe27a', '#f2a91c'),
  ),
  /** The game displays an item in the middle. */
  timeMachineBg: draw(
    240,
    240,
    circle(120, 122, 112, '#2a3a52') +
      circle(120, 118, 112, '#5a6f8c') +
      circle(120, 118, 92, '#ffffff') +
      thing('gear', { x: -4, y: 150, size: 90 }) +
      thing('gear', { x: 166, y: 8, size: 70 }),
  ),
  breederheart: draw(200, 200, heart('#ef5b6b', OUTLINE)),
  breederheart2: draw(
    200,
    200,
    heart('#ffffff', 'opacity=".55"') +
      heart('none', 'stroke="#ef5b6b" stroke-width="8" stroke-dasharray="16 12"') +
      thing('plus', { x: 65, y: 54, size: 70 }),
  ),
  breederheart3: draw(200, 200, heart('#ffb3bd', OUTLINE)),
  burstTrans: burst,
  stamped,
  mewheist_bg: poster('#7a66b0', '#463670', 'mewheist-cat', 'night-with-stars', 'key'),
  mewheist_fynbg: poster('#7fd45e', '#3f8f1f', 'sunflower', 'mewheist-cat', 'tractor'),
  mewheist_plot: draw(
    200,
    200,
    rect(4, 10, 192, 186, '#5f3a1a', 28) +
      rect(4, 4, 192, 184, '#b57a42', 28) +
      rect(18, 18, 164, 156, '#7a66b0', 18) +
      path('M18 130h164v26a18 18 0 0 1-18 18H36a18 18 0 0 1-18-18z', '#5c4a8f') +
      oval(100, 152, 66, 17, '#463670') +
      oval(100, 147, 66, 17, '#ef8a9a'),
  ),
  mewheist_bannerEn: banner('Your cats are up to something'),
  mewheist_bannerEs: banner('Tus gatos traman algo'),
  invSuper: poster('#ff9a86', '#c8392f', 'silo', 'friends', 'surprise'),
  invDaily: poster('#8fdcf7', '#3aa0d8', 'silo', 'droplet', 'seeds'),
};

/** The background of the first message to a new player. */
export const intro = draw(800, 800, sky(800, 800) + farm(800, 800, 560));
