export type LoadedImage = HTMLImageElement | HTMLImageElement[];

/** The images that the start has loaded, by their key in the manifest. */
export const images: Record<string, LoadedImage> = Object.create(null);

/** A loaded image; of a list, its first. */
export function image(key: string): HTMLImageElement | undefined {
  const found = images[key];
  return Array.isArray(found) ? found[0] : found;
}
