/*
 * Loads pictures through loadImage while packs built in memory are open, and compares the source
 * that each one ends up with.
 */
import { expect, test } from 'vitest';
import { loadImage } from './images.ts';
import { openPack } from './picturePack.ts';

const DOT = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
/**
 * The empty last item adds a final newline, without which the reader would treat the last line as
 * incomplete.
 */
const pack = (table: string[][], ...lines: string[]): string =>
  URL.createObjectURL(new Blob([[JSON.stringify(table), ...lines, ''].join('\n')]));
const load = (address: string): Promise<string> =>
  new Promise((done) =>
    loadImage(
      address,
      ({ src }) => done(src),
      () => done('missing'),
    ),
  );

test('pictures come from the pack, or from their own address if the pack lacks them, is broken or incomplete', async () => {
  const own = `${DOT}#own`;
  // DOT serves two addresses, `own` gets a broken picture, and no line follows for /late.png.
  openPack(pack([['/a.png', '/b.png'], [own], ['/late.png']], DOT, 'data:image/png,broken'));
  const found = await Promise.all(['/a.png', '/b.png', own, '/late.png', '/other.png'].map(load));
  expect(found).toEqual([`${DOT}#/a.png`, `${DOT}#/b.png`, own, 'missing', 'missing']);
  openPack('/no.pack');
  expect(await load(DOT)).toBe(DOT);
});
