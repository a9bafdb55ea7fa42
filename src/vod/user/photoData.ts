import { settle } from '../../platform/promises.ts';

/** Pixels. Longest side of a square photo. */
const MAX_SQUARE = 300;
/** Pixels. Longest side of a photo that is not cropped. */
const MAX_SIDE = 500;

/** Creates a square JPEG from the middle of a picture that the player has chosen. */
export function getPhotoData(file: Blob, success: (data: string) => void, fail: () => void): void {
  // The browser corrects the orientation of the camera.
  settle(createImageBitmap(file).then(squareOf), success, fail);
}

/** Creates a small JPEG of the whole picture. */
export function getWholePhoto(file: Blob, success: (data: string) => void, fail: () => void): void {
  settle(createImageBitmap(file).then(wholeOf), success, fail);
}

function squareOf(picture: ImageBitmap): string {
  const { width, height } = picture;
  const room = Math.min(width, height);
  const side = Math.min(MAX_SQUARE, room);
  const margin = (length: number): number => Math.trunc((length - room) / 2);
  return jpegOf(picture, [margin(width), margin(height), room, room], [side, side]);
}

function wholeOf(picture: ImageBitmap): string {
  const { width, height } = picture;
  return jpegOf(picture, [0, 0, width, height], fitted(width, height));
}

/** Returns the size of a picture after scaling it down to the longest allowed side. */
export function fitted(width: number, height: number): [width: number, height: number] {
  const longest = Math.max(width, height);
  if (longest <= MAX_SIDE) return [width, height];
  const shrunk = (length: number): number => Math.max(Math.floor((length * MAX_SIDE) / longest), 1);
  return [shrunk(width), shrunk(height)];
}

type Part = [x: number, y: number, width: number, height: number];

function jpegOf(picture: ImageBitmap, part: Part, [width, height]: [number, number]): string {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const pen = canvas.getContext('2d', { alpha: false });
  if (!pen) throw new Error('This browser does not support 2D canvas.');
  pen.imageSmoothingQuality = 'high';
  // JPEG has no transparency.
  pen.fillStyle = 'white';
  pen.fillRect(0, 0, width, height);
  pen.drawImage(picture, ...part, 0, 0, width, height);
  picture.close();
  return canvas.toDataURL('image/jpeg');
}
