import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import sharp from 'sharp';
import type { Drawing } from './svg.ts';

const CACHE = 'node_modules/.cache/furrowfen-art';
/** The version of the rendering. Increase it to invalidate all cached files. */
const VERSION = 5;
const FRAME_MS = 70;

/** Returns the file for a drawing, and caches it until the drawing changes. */
export async function renderCached(drawing: Pick<Drawing, 'frames'>, type: string): Promise<Buffer> {
  const hash = createHash('sha1').update(JSON.stringify([VERSION, drawing]));
  const kept = join(CACHE, hash.digest('hex') + type);
  const present = await readFile(kept).catch(() => undefined);
  if (present) return present;
  const content = await render(drawing, type);
  await mkdir(CACHE, { recursive: true });
  // Writes the complete file before renaming it, because other processes may be creating the same one.
  const draft = `${kept}.${randomUUID()}`;
  await writeFile(draft, content);
  await rename(draft, kept);
  return content;
}

/** Renders a picture as PNG, which is also what the real servers send. */
export const png = (picture: string): Promise<Buffer> => renderCached({ frames: [picture] }, '.png');

async function render({ frames }: Pick<Drawing, 'frames'>, type: string): Promise<Buffer> {
  const pictures = frames.map((frame) => Buffer.from(frame));
  if (type === '.svg') return Buffer.concat(pictures);
  if (pictures.length > 1) {
    return sharp(pictures, { join: { animated: true } })
      .gif({ delay: pictures.map(() => FRAME_MS), loop: 0 })
      .toBuffer();
  }
  const picture = sharp(pictures[0]);
  if (type === '.jpg')
    return picture.flatten({ background: '#ffffff' }).jpeg({ quality: 84, mozjpeg: true }).toBuffer();
  if (type === '.gif') return picture.gif().toBuffer();
  return picture.png({ palette: true, quality: 94, effort: 8, dither: 0 }).toBuffer();
}
