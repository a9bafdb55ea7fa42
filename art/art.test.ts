/*
 * Checks the generated pictures and fonts against the places that use them: the style sheet, the
 * catalogue of addresses, the converted font files and the item pictures. The path of the style
 * sheet is relative to the working directory, so the tests have to run from the project root.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import opentype from 'opentype.js';
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { catalogue } from './catalogue.ts';
import { FONTS, woffToTtf } from './fonts.ts';
import { itemPicture } from './items.ts';
import { colour } from './palette.ts';

test('pictures and style sheets use the same colours', () => {
  const css = readFileSync('src/platform/values.css', 'utf8');
  for (const [name, value] of Object.entries(colour)) {
    // Turns a camel case name into a CSS property, so `sunDark` becomes `--sun-dark`.
    const property = `--${name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`)}`;
    const found = new RegExp(`${property}: (#\\w+);`).exec(css)?.[1];
    // Colours that the style sheet does not define are skipped. The name is compared too, so that
    // a failure shows which colour differs.
    if (found) expect([name, found]).toEqual([name, value]);
  }
});

test('every address has a drawing without invalid numbers', () => {
  const broken = [...catalogue()].filter(([, { frames }]) =>
    frames.some((frame) => /NaN|undefined|Infinity/.test(frame)),
  );
  expect(broken.map(([address]) => address)).toEqual([]);
});

test('fonts converted from WOFF can be read', () => {
  const require = createRequire(import.meta.url);
  for (const file of Object.values(FONTS)) {
    const font = woffToTtf(readFileSync(require.resolve(file)));
    // A Node buffer can be a view into a larger block of memory, so only its own range is copied
    // out.
    const bytes = font.buffer.slice(font.byteOffset, font.byteOffset + font.length) as ArrayBuffer;
    expect(opentype.parse(bytes).glyphs.length).toBeGreaterThan(200);
  }
});

test('items have a picture in every state, and so do unknown names', async () => {
  // `constructor` and `__proto__` exist on every ordinary object, so a plain lookup would find
  // something that is not a picture.
  const keys = ['Corn_harvest', 'FriendCow_onLand', 'dirtPlot', 'HotPepper', 'constructor', '__proto__', ''];
  for (const key of keys) {
    const { width } = await sharp(
      Buffer.from(itemPicture(key, ['Apple_water', 'farmHandStatus_locked'])),
    ).metadata();
    expect([key, width]).toEqual([key, 200]);
  }
});
