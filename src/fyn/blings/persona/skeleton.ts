import { Core } from '../../../core/core.ts';
import { loadImage } from '../../../platform/images.ts';
import { http } from '../../../vod/http.ts';

/** A figure as its artists have exported it: bones, what hangs on them, and in which skins. Its y axis points up. */
export interface SkeletonData {
  bones: Bone[];
  /** From the back to the front. */
  slots: { name: string; bone: string; attachment?: string }[];
  /** Attachments by skin, slot and name. What a figure always wears is in "default". */
  skins: Record<string, Record<string, Record<string, Attachment>>>;
  animations?: Record<string, Animation>;
}

/** How bones move, each of its own accord, and how long until all of them stand again as at first. */
export interface Animation {
  duration: number;
  bones: Record<string, Motion>;
}

/** Ways and turns are added to how a bone stands, and scales multiply it. */
export type Motion = { [K in keyof Turned]?: [time: number, value: number][] };

export interface Turned {
  x?: number;
  y?: number;
  /** In degrees, to the left. */
  rotation?: number;
  scaleX?: number;
  scaleY?: number;
}

export interface Bone extends Turned {
  name: string;
  parent?: string;
}

export interface Attachment extends Turned {
  /** A piece of the atlas, where it has another name than the attachment. */
  path?: string;
  width?: number;
  height?: number;
  mesh?: Mesh;
}

/** A picture that bends with several bones. */
export interface Mesh {
  /** In threes. */
  triangles: number[];
  corners: Corner[];
}

export interface Corner {
  /** In shares of the picture's size, from its upper left. */
  u: number;
  v: number;
  /** Where each bone would have it, and how strong that bone is. All of them together are 1. */
  pulls: { bone: string; x: number; y: number; weight: number }[];
}

/** A piece of a page, as it was before the atlas cut off its empty edges and may have laid it on its side. */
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

/** Reads an export: the figure at its address, beside it the atlas, and the pages that the atlas names. */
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

/** The pieces of one page. Each begins with its name; what is said of it follows, further in. */
function regionsOf(lines: string[], page: HTMLImageElement): [name: string, Region][] {
  const pieces: { name: string; said: Record<string, string> }[] = [];
  for (const line of lines) {
    const [, key = '', value = ''] = /^\s+(\w+):\s*(.*)$/.exec(line) ?? [];
    if (key) Object.assign(pieces.at(-1)?.said ?? {}, { [key]: value });
    else if (!line.includes(':')) pieces.push({ name: line.trim(), said: {} });
  }
  return pieces.map(({ name, said }) => {
    const pair = (key: string, others = [0, 0]): number[] => said[key]?.split(',').map(Number) ?? others;
    const [x = 0, y = 0] = pair('xy');
    const size = pair('size');
    const [width = 0, height = 0] = size;
    const [wholeWidth = 0, wholeHeight = 0] = pair('orig', size);
    const [left = 0, bottom = 0] = pair('offset');
    const whole = { width: wholeWidth, height: wholeHeight, left, bottom };
    return [name, { page, x, y, width, height, turned: said.rotate === 'true', whole }];
  });
}
