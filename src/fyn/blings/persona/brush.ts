import { make } from '../../../platform/dom.ts';
import type { Corner, Mesh, Region } from './skeleton.ts';

/** Pixels by which triangles overlap. Otherwise, the background would be visible between them. */
const SEAM = 1.2;

/** Draws a picture on a mesh whose corners follow the bones. */
export function drawMesh(
  context: CanvasRenderingContext2D,
  picture: HTMLCanvasElement,
  { triangles, corners }: Mesh,
  ground: DOMMatrix,
  bones: ReadonlyMap<string, DOMMatrix>,
): void {
  const places = corners.map((corner) => ground.transformPoint(held(corner, bones)));
  const inPicture = corners.map(({ u, v }) => new DOMPoint(u * picture.width, v * picture.height));
  for (let i = 0; i < triangles.length; i += 3) {
    const three = triangles.slice(i, i + 3);
    const here = three.flatMap((corner) => places[corner] ?? []);
    const there = frame(three.flatMap((corner) => inPicture[corner] ?? []));
    const shape = frame(here);
    if (!there || !shape) continue;
    context.save();
    context.resetTransform();
    context.clip(widened(here));
    context.setTransform(shape.multiply(there.inverse()));
    context.drawImage(picture, 0, 0);
    context.restore();
  }
}

function held({ pulls }: Corner, bones: ReadonlyMap<string, DOMMatrix>): DOMPoint {
  const sum = new DOMPoint();
  for (const { bone, x, y, weight } of pulls) {
    const place = bones.get(bone)?.transformPoint({ x, y });
    sum.x += weight * (place?.x ?? 0);
    sum.y += weight * (place?.y ?? 0);
  }
  return sum;
}

/** Returns the matrix that maps the points (0, 0), (1, 0) and (0, 1) to the corners of a triangle. */
function frame([a, b, c]: DOMPoint[]): DOMMatrix | undefined {
  return a && b && c && new DOMMatrix([b.x - a.x, b.y - a.y, c.x - a.x, c.y - a.y, a.x, a.y]);
}

function widened(corners: DOMPoint[]): Path2D {
  const middle = (key: 'x' | 'y'): number => corners.reduce((sum, corner) => sum + corner[key], 0) / 3;
  const [x, y] = [middle('x'), middle('y')];
  const shape = new Path2D();
  for (const corner of corners) {
    const away = 1 + SEAM / (Math.hypot(corner.x - x, corner.y - y) || 1);
    shape.lineTo(x + away * (corner.x - x), y + away * (corner.y - y));
  }
  return shape;
}

/** Draws a region of the atlas on its own canvas, in original size and orientation, and tints it. */
export function tinted(
  { page, x, y, width, height, turned: lies, whole }: Region,
  colour?: string,
): HTMLCanvasElement {
  const canvas = Object.assign(make('canvas'), { width: whole.width, height: whole.height });
  const context = canvas.getContext('2d');
  if (!context) return canvas;
  const put = (): void => {
    context.save();
    context.translate(whole.left, whole.height - whole.bottom - height);
    if (lies) {
      context.translate(width, 0);
      context.rotate(Math.PI / 2);
    }
    const [w, h] = lies ? [height, width] : [width, height];
    context.drawImage(page, x, y, w, h, 0, 0, w, h);
    context.restore();
  };
  put();
  if (!colour) return canvas;
  context.globalCompositeOperation = 'multiply';
  context.fillStyle = colour.slice(0, 7);
  context.fillRect(0, 0, whole.width, whole.height);
  // The colour has also filled the transparent areas, which this restores.
  context.globalCompositeOperation = 'destination-in';
  context.globalAlpha = Number.parseInt(colour.slice(7), 16) / 255;
  put();
  return canvas;
}
