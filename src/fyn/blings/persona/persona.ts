import { GC } from '../../../core/gc.ts';
import { path } from '../../../core/path.ts';
import { make } from '../../../platform/dom.ts';
import { http } from '../../../vod/http.ts';
import { AnimatedWidget } from '../../ui/screen/animatedWidget.ts';
import { loadSkeleton, type Skeleton } from './skeleton.ts';
import { defaultify, type Theme, ThemeMeta } from './themes.ts';
import { VSpine } from './vspine.ts';

const EXPORT = '/assets/theme/persona_assets_export.json';
const SIZE = 400;
const FEET = { x: 200, y: 300 };
const SCALE = 0.3;
/** The slot of the figure's floor. Only the sister game shows it. */
const FLOOR = 'Item_floor';

const FRAME = 50;
const REST = 25_000;

let figure: Promise<Skeleton> | undefined;
/** The latest theme. A figure whose player is unknown wears it, too. */
let catTheme: Theme | undefined;

/** A figure on a canvas, which moves now and then. */
class Persona extends AnimatedWidget<{ spine: VSpine }> {
  protected override create(): void {
    super.create();
    this.draw();
    this.scheduleNext(REST);
  }

  protected override move(): void {
    const isOver = this.options.spine.advance(FRAME / 1000);
    this.draw();
    if (isOver) this.scheduleNext(REST);
    else this.later(() => this.move(), FRAME);
  }

  private draw(): void {
    if (!(this.element instanceof HTMLCanvasElement)) return;
    const context = this.element.getContext('2d');
    context?.clearRect(0, 0, SIZE, SIZE);
    if (context) this.options.spine.draw(context, FEET.x, FEET.y);
  }
}

/**
 * Draws a player's figure from the sister game over the picture in a box. If it cannot be loaded, the picture stays
 * alone.
 */
export function mewheistPersona(box: HTMLElement, mhId?: string): void {
  const picture = box.firstElementChild;
  figure ??= load();
  figure
    .then(async (skeleton) => {
      catTheme = defaultify((mhId && (await themeOf(mhId))) || (catTheme ?? ThemeMeta.preset));
      // The box has been redrawn meanwhile. If it still needs a figure, it has requested one again.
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

/** Loads the data that all figures share. After a failure, the next request tries again. */
async function load(): Promise<Skeleton> {
  await new Promise<void>((done, fail) => ThemeMeta.load(done, (status) => fail(new Error(String(status)))));
  return loadSkeleton(GC.native.ready ? `https://${GC.native.host}${EXPORT}` : EXPORT);
}

const themeOf = (mhId: string): Promise<Theme | undefined> =>
  new Promise((done) => http.get<Theme>(path`/mh/1/theme/${mhId}`, done, () => done(undefined)));
