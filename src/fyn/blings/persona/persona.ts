import { GC } from '../../../core/gc.ts';
import { path } from '../../../core/path.ts';
import { make } from '../../../platform/dom.ts';
import { http } from '../../../vod/http.ts';
import { Living } from '../../ui/screen/living.ts';
import { loadSkeleton, type Skeleton } from './skeleton.ts';
import { defaultify, type Theme, ThemeMeta } from './themes.ts';
import { VSpine } from './vspine.ts';

const EXPORT = '/assets/theme/persona_assets_export.json';
const SIZE = 400;
const FEET = { x: 200, y: 300 };
const SCALE = 0.3;
/** What the figure stands on in its own game. */
const FLOOR = 'Item_floor';

const FRAME = 50;
const REST = 25_000;

let figure: Promise<Skeleton> | undefined;
/** The latest theme: a figure whose player is not known wears it, too. */
let catTheme: Theme | undefined;

/** A figure that stands in its box. */
class Persona extends Living<{ spine: VSpine }> {
  protected override create(): void {
    super.create();
    this.draw();
    this.rest(REST);
  }

  protected override move(): void {
    const isOver = this.options.spine.advance(FRAME / 1000);
    this.draw();
    if (isOver) this.rest(REST);
    else this.later(() => this.move(), FRAME);
  }

  private draw(): void {
    if (!(this.element instanceof HTMLCanvasElement)) return;
    const context = this.element.getContext('2d');
    context?.clearRect(0, 0, SIZE, SIZE);
    if (context) this.options.spine.draw(context, FEET.x, FEET.y);
  }
}

/** Draws a player's figure of the sister game over the picture in a box. Where it cannot be had, the picture stays alone. */
export function mewheistPersona(box: HTMLElement, mhId?: string): void {
  const picture = box.firstElementChild;
  figure ??= load();
  figure
    .then(async (skeleton) => {
      catTheme = defaultify((mhId && (await themeOf(mhId))) || (catTheme ?? ThemeMeta.preset));
      // A box that has been drawn anew meanwhile has asked again, or shows something else by now.
      if (!picture?.isConnected) return;
      const spine = new VSpine(skeleton, catTheme);
      spine.empty([FLOOR]);
      spine.scale = SCALE;
      spine.meshScale = SCALE;
      const canvas = make('canvas', 'overlay');
      Object.assign(canvas, { id: 'MHPursona', width: SIZE, height: SIZE });
      picture.after(canvas);
      Persona.on(canvas, { spine });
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
