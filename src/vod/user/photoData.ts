import { settle } from '../../platform/promises.ts';

const LARGEST = 300;

/** Makes a square JPEG of the middle of a picture that the player has chosen. */
export function getPhotoData(file: Blob, success: (data: string) => void, fail: () => void): void {
  // The browser turns the picture as the camera was held.
  settle(createImageBitmap(file, { imageOrientation: 'from-image' }).then(squareOf), success, fail);
}

function squareOf(picture: ImageBitmap): string {
  const { width, height } = picture;
  const room = Math.min(width, height);
  const side = Math.min(LARGEST, room);
  const canvas = Object.assign(document.createElement('canvas'), { width: side, height: side });
  const margin = (length: number): number => Math.trunc((length - room) / 2);
  canvas.getContext('2d')?.drawImage(picture, margin(width), margin(height), room, room, 0, 0, side, side);
  picture.close();
  return canvas.toDataURL('image/jpeg');
}
