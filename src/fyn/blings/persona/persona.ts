import { GC } from '../../../core/gc.ts';
import { path } from '../../../core/path.ts';
import { make } from '../../../platform/dom.ts';
import { http } from '../../../vod/http.ts';
import { loadSkeleton, type Skeleton } from './skeleton.ts';
import { defaultify, type Theme, ThemeMeta } from './themes.ts';
import { VSpine } from './vspine.ts';

const EXPORT = '/assets/theme/persona_assets_export.json';
const SIZE = 400;
const FEET = { x: 200, y: 300 };
const SCALE = 0.3;
/** What the figure stands on in its own game. */
const FLOOR = 'Item_floor';

let figure: Promise<Skeleton> | undefined;
/** The latest theme: a figure whose player is not known wears it, too. */
let catTheme: Theme | undefined;

/** Draws a player's figure of the sister game over the picture in a box. Where it cannot be had, the picture stays alone. */
export function mewheistPersona(box: HTMLElement, mhId?: string): void {
  const picture = box.firstElementChild;
  figure ??= load();
  figure
    .then(async (skeleton) => {
      catTheme = defaultify((mhId && (await themeOf(mhId))) || (catTheme ?? ThemeMeta.preset));
      const spine = new VSpine(skeleton, catTheme);
      spine.empty([FLOOR]);
      const canvas = make('canvas', 'overlay');
      Object.assign(canvas, { id: 'MHPursona', width: SIZE, height: SIZE });
      const context = canvas.getContext('2d');
      if (context) spine.draw(context, FEET.x, FEET.y, SCALE);
      // A box that has been drawn anew meanwhile has asked again, or shows something else by now.
      if (picture?.isConnected) picture.after(canvas);
    })
    .catch(() => {
      figure = undefined;
    });
}

/** What all figures share. The next to ask tries again after a failure. */
async function load(): Promise<Skeleton> {
  await new Promise<void>((done, fail) => ThemeMeta.load(done, (status) => fail(new Error(String(status)))));
  return loadSkeleton(GC.native.ready ? `https://${GC.native.host}${EXPORT}` : EXPORT);
}

const themeOf = (mhId: string): Promise<Theme | undefined> =>
  new Promise((done) => http.get<Theme>(path`/mh/1/theme/${mhId}`, done, () => done(undefined)));
