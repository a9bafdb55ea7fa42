/*
 * Serves uploaded photos as JPEG and draws an SVG face for any avatar id, with nothing stored for
 * the latter.
 */
import { createHash } from 'node:crypto';
import { on, Raw, Refusal } from './router.ts';

/** Faces for players who have uploaded none. */
const COLOURS = ['#e8a33d', '#8fbf5a', '#6db1d8', '#d9796b', '#a88bc9', '#5fb3a1'];

on('GET', '/im/im/profile/*/*/*/1/1/*', ({ world, parts }) => {
  const photo = world.photos.get(parts[0] ?? '');
  if (!photo) throw new Refusal(404, 'Not found');
  return new Raw('image/jpeg', photo);
});
// Drops the extension and an optional '_2', so 'ab12.jpg' and 'ab12_2.jpg' show the same face.
on(
  'GET',
  '/ZelvPlay/avatars/*',
  ({ parts }) => new Raw('image/svg+xml', avatar((parts[0] ?? '').replace(/(_2)?\.\w+$/, ''))),
);

function avatar(id: string): string {
  // The first three MD5 bytes choose hat, shirt and smile, so an id always gets the same face; a
  // first byte of 8 takes colour 8 % 6 = 2, '#6db1d8'.
  const [a = 0, b = 0, c = 0] = createHash('md5').update(id).digest();
  const hat = COLOURS[a % COLOURS.length];
  const shirt = COLOURS[b % COLOURS.length];
  const smile = 62 + (c % 8);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">
    <path fill="#cfeaf6" d="M0 0h100v100H0z"/>
    <path fill="${shirt}" d="M18 100c0-20 14-28 32-28s32 8 32 28z"/>
    <circle cx="50" cy="52" r="23" fill="#f6cfa3"/>
    <path fill="${hat}" d="M14 40c8-8 64-8 72 0 2 4-74 4-72 0zM30 36c0-26 40-26 40 0z"/>
    <circle cx="42" cy="52" r="3" fill="#43301d"/><circle cx="58" cy="52" r="3" fill="#43301d"/>
    <path d="M41 ${smile - 2}q9 8 18 0" fill="none" stroke="#43301d" stroke-width="3" stroke-linecap="round"/>
  </svg>`;
}
