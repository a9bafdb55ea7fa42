import { Core } from '../../../core/core.ts';
import { loadImage } from '../../../platform/images.ts';
import { http } from '../../../vod/http.ts';

/** The exported data of a figure: its bones, their attachments, and skins. The y axis points up. */
export interface SkeletonData {
  bones: Bone[];
  /** From back to front. */
  slots: { name: string; bone: string; attachment?: string }[];
  /** Attachments by skin, slot and name. Those of the skin "default" are always worn. */
  skins: Record<string, Record<string, Record<string, Attachment>>>;
  animations?: Record<string, Animation>;
}

/** The movements of the bones. After `duration` seconds, all of them are back in their first position. */
export interface Animation {
  duration: number;
  bones: Record<string, Motion>;
}

/** Keyframes. Positions and rotations are added to those of the bone, scales are multiplied. */
export type Motion = { [K in keyof Turned]?: [time: number, value: number][] };

export interface Turned {
  x?: number;
  y?: number;
  /** Degrees, counterclockwise. */
  rotation?: number;
  scaleX?: number;
  scaleY?: number;
}

export interface Bone extends Turned {
  name: string;
  parent?: string;
}

export interface Attachment extends Turned {
  /** Name of the atlas region, if it differs from that of the attachment. */
  path?: string;
  width?: number;
  height?: number;
  mesh?: Mesh;
}

/** A picture that several bones deform. */
export interface Mesh {
  /** Indexes of the corners, three for each triangle. */
  triangles: number[];
  corners: Corner[];
}

export interface Corner {
  /** Position in the picture, as fractions of its size, from the upper left corner. */
  u: number;
  v: number;
  /** The position relative to each bone, and the bone's influence. The weights add up to 1. */
  pulls: { bone: string; x: number; y: number; weight: number }[];
}

/**
 * A region of an atlas page. `whole` describes it before its empty edges were cut off. `turned` regions are stored
 * rotated by 90 degrees.
 */
export interface Region {
  page: HTMLImageElement;
  x: number;
  y: number;
  width: number;
  height: number;
  turned: boolean;
  whole: { width: number; height: number; left: number; bottom: number };
}

export interface Skeleton extends SkeletonData {
  regions: Map<string, Region>;
}

/** Loads an export: the figure itself, the atlas beside it, and the pages that the atlas names. */
export async function loadSkeleton(address: string): Promise<Skeleton> {
  const version = `?_v=${Core.revision()}`;
  const [data, atlas] = await Promise.all([
    read(address),
    read(address.replace(/\.json$/, '.atlas') + version),
  ]);
  const folder = address.slice(0, address.lastIndexOf('/') + 1);
  const pageAt = (file: string): Promise<HTMLImageElement> =>
    new Promise((done, fail) =>
      loadImage(`${folder}${file.replace(/\.\w+$/, '')}.png${version}`, done, () => fail(new Error(file))),
    );
  const regions = await Promise.all(
    atlas
      .trim()
      .split(/\n\s*\n/)
      .map(async (text) => {
        const [file = '', ...lines] = text.trim().split('\n');
        return regionsOf(lines, await pageAt(file));
      }),
  );
  return { ...(JSON.parse(data) as SkeletonData), regions: new Map(regions.flat()) };
}

const read = (address: string): Promise<string> =>
  new Promise((done, fail) => http.fetch(address, {}, done, (_, { msg }) => fail(new Error(msg || address))));

/** Parses the regions of one page. Each begins with its name, followed by indented properties. */
function regionsOf(lines: string[], page: HTMLImageElement): [name: string, Region][] {
  const pieces: { name: string; properties: Record<string, string> }[] = [];
  for (const line of lines) {
    const [, key = '', value = ''] = /^\s+(\w+):\s*(.*)$/.exec(line) ?? [];
    if (key) Object.assign(pieces.at(-1)?.properties ?? {}, { [key]: value });
    else if (!line.includes(':')) pieces.push({ name: line.trim(), properties: {} });
  }
  return pieces.map(({ name, properties }) => {
    const pair = (key: string, others = [0, 0]): number[] =>
      properties[key]?.split(',').map(Number) ?? others;
    const [x = 0, y = 0] = pair('xy');
    const size = pair('size');
    const [width = 0, height = 0] = size;
    const [wholeWidth = 0, wholeHeight = 0] = pair('orig', size);
    const [left = 0, bottom = 0] = pair('offset');
    const whole = { width: wholeWidth, height: wholeHeight, left, bottom };
    return [name, { page, x, y, width, height, turned: properties.rotate === 'true', whole }];
  });
}
