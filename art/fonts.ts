/*
 * Holds the tables of fonts and licences, and a converter that provides the TTF form of a WOFF
 * font. woffToTtf() reads the table directory of the source, allocates the whole result at once,
 * and then writes the header, the directory and the unpacked tables in a single pass. It works in
 * memory and leaves its input unchanged.
 */
import { inflateSync } from 'node:zlib';

const NT = '/gc/kp/static/nt/';
const latin = (family: string, weight: number): string =>
  `@fontsource/${family}/files/${family}-latin-${weight}-normal.woff`;

/** The fonts by the addresses that the game requests. Each one is available as ".woff" and as ".ttf". */
export const FONTS: Record<string, string> = {
  [`${NT}londrinasolid-regular-webfont`]: latin('londrina-solid', 400),
  [`${NT}MaidenOrange-webfont`]: latin('maiden-orange', 400),
  [`${NT}architectsdaughter-webfont`]: latin('architects-daughter', 400),
  [`${NT}YanoneKaffeesatz-Bold-webfont`]: latin('yanone-kaffeesatz', 700),
  [`${NT}Bangers`]: latin('bangers', 400),
  [`${NT}tiza-webfont`]: latin('cabin-sketch', 400),
  [`${NT}oxygen-webfont`]: latin('oxygen', 400),
  [`${NT}oxygen-bold-webfont`]: latin('oxygen', 700),
  [`${NT}foundation-icons`]: 'foundation-icons/foundation-icons.woff',
  [`${NT}Hacen Saudi Arabia XL`]: '@fontsource/cairo/files/cairo-arabic-700-normal.woff',
  [`${NT}Hacen Saudi Arabia`]: '@fontsource/cairo/files/cairo-arabic-400-normal.woff',
  '/fyn5/fonts/PassionOne-Regular': latin('passion-one', 400),
};

/** The licences of third-party work in the build. */
export const LICENCES: Record<string, string> = {
  'Pictures and icons': './art/licences/mit.txt',
  'Socket.IO client': './node_modules/socket.io-client/LICENSE',
  'Engine.IO client': './node_modules/engine.io-client/LICENSE',
  'Socket.IO parser': './node_modules/socket.io-parser/LICENSE',
  'Engine.IO parser': './node_modules/engine.io-parser/LICENSE',
  'Socket.IO emitter': './node_modules/@socket.io/component-emitter/LICENSE',
  'noble-hashes': './node_modules/@noble/hashes/LICENSE',
  'Londrina Solid': '@fontsource/londrina-solid/LICENSE',
  'Maiden Orange': '@fontsource/maiden-orange/LICENSE',
  'Architects Daughter': '@fontsource/architects-daughter/LICENSE',
  'Yanone Kaffeesatz': '@fontsource/yanone-kaffeesatz/LICENSE',
  Bangers: '@fontsource/bangers/LICENSE',
  'Cabin Sketch': '@fontsource/cabin-sketch/LICENSE',
  Oxygen: '@fontsource/oxygen/LICENSE',
  'Passion One': '@fontsource/passion-one/LICENSE',
  Cairo: '@fontsource/cairo/LICENSE',
};

/**
 * Sizes in bytes of the file header and of one directory entry in each format.
 */
const WOFF = { header: 44, entry: 20 };
const TTF = { header: 12, entry: 16 };
/**
 * Rounds up to a multiple of four, as tables must start at such offsets: 5 becomes 8, and 8 stays
 * 8.
 */
const padded = (length: number): number => (length + 3) & ~3;

/** Converts a WOFF file to TTF by unpacking its tables. */
export function woffToTtf(woff: Buffer): Buffer {
  const count = woff.readUInt16BE(12);
  const entries = Array.from({ length: count }, (_, i) => WOFF.header + i * WOFF.entry);
  // The unpacked sizes are needed before anything is written, because they determine the length of
  // the result.
  const sizes = entries.map((at) => woff.readUInt32BE(at + 12));
  // Buffer.alloc fills the memory with zeros, so the gaps after the tables need no writing.
  const ttf = Buffer.alloc(sizes.reduce((sum, size) => sum + padded(size), TTF.header + count * TTF.entry));
  // The header describes a binary search over the directory. For 10 tables, the power is 3 and the
  // three fields are 128, 3 and 32.
  const power = Math.floor(Math.log2(count));
  woff.copy(ttf, 0, 4, 8);
  ttf.writeUInt16BE(count, 4);
  ttf.writeUInt16BE(16 * 2 ** power, 6);
  ttf.writeUInt16BE(power, 8);
  ttf.writeUInt16BE(16 * (count - 2 ** power), 10);
  let place = TTF.header + count * TTF.entry;
  entries.forEach((from, i) => {
    const to = TTF.header + i * TTF.entry;
    const start = woff.readUInt32BE(from + 4);
    const packed = woff.subarray(start, start + woff.readUInt32BE(from + 8));
    const size = sizes[i] ?? 0;
    woff.copy(ttf, to, from, from + 4);
    // The checksum is copied, not calculated, since it already refers to the unpacked table. It is
    // the last field in a WOFF entry but the second in a TTF entry.
    woff.copy(ttf, to + 4, from + 16, from + 20);
    ttf.writeUInt32BE(place, to + 8);
    ttf.writeUInt32BE(size, to + 12);
    // WOFF stores a table unpacked if compression does not make it smaller. Equal lengths
    // therefore mean plain bytes, which inflateSync would reject.
    ttf.set(packed.length < size ? inflateSync(packed) : packed, place);
    place += padded(size);
  });
  return ttf;
}
