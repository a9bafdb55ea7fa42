import { make } from '../../../platform/dom.ts';
import type { Attachment, Bone, Region, Skeleton } from './skeleton.ts';
import { colourOf, type Theme, ThemeMeta } from './themes.ts';

interface Slot {
  name: string;
  bone: string;
  /** The name under which all skins keep what they have for this slot. */
  attachment: string | undefined;
  shown: Attachment | undefined;
  /** The picture is tinted in it. */
  colour: string | undefined;
}

/** A figure of the sister game, dressed in a theme and drawn as it stands. */
export class VSpine {
  readonly slots: Slot[];
  private readonly skeleton: Skeleton;

  constructor(skeleton: Skeleton, theme: Theme) {
    this.skeleton = skeleton;
    this.slots = skeleton.slots.map((slot) => ({
      ...slot,
      attachment: slot.attachment,
      shown: undefined,
      colour: undefined,
    }));
    ThemeMeta.augment(this.slots.map(({ name }) => name));
    this.refresh(theme);
  }

  /** Dresses the figure anew. */
  refresh(theme: Theme): void {
    const { default: worn } = this.skeleton.skins;
    for (const slot of this.slots) {
      slot.colour = undefined;
      slot.shown = worn?.[slot.name]?.[slot.attachment ?? ''];
    }
    for (const { slot, set = [], cset, ncset = [], pattern, pset = [] } of ThemeMeta.slots) {
      const skin = theme[slot];
      const colour = theme[`#${slot}`];
      this.setSkin([slot], skin, colour);
      this.setSkin(set, skin, cset ? colour : undefined);
      this.setSkin(ncset, skin);
      if (pattern) this.setSkin([pattern, ...pset], theme[pattern], theme[`#${pattern}`]);
    }
    this.empty(ThemeMeta.remove);
  }

  /** Takes away what some slots show. */
  empty(names: string[]): void {
    for (const slot of this.slots) if (names.includes(slot.name)) slot.shown = undefined;
  }

  /** Draws the figure with its root at a point, in a scale of its own size. */
  draw(context: CanvasRenderingContext2D, x: number, y: number, scale: number): void {
    const bones = new Map<string, DOMMatrix>();
    const ground = new DOMMatrix().translate(x, y).scale(scale, -scale);
    // Parents stand before their children.
    for (const bone of this.skeleton.bones) {
      bones.set(bone.name, turned(bones.get(bone.parent ?? '') ?? ground, bone));
    }
    for (const { name, bone, attachment, shown, colour } of this.slots) {
      const region = shown && this.skeleton.regions.get(shown.path ?? attachment ?? name);
      const place = bones.get(bone);
      if (!region || !place) continue;
      const { width = region.whole.width, height = region.whole.height } = shown;
      context.setTransform(turned(place, shown).scale(1, -1));
      context.drawImage(tinted(region, colour), -width / 2, -height / 2, width, height);
    }
    context.resetTransform();
  }

  private setSkin(names: string[], skin: Theme[string] | undefined, colour?: Theme[string]): void {
    const worn = this.skeleton.skins[skin ?? ''];
    for (const slot of this.slots) {
      const attachment = names.includes(slot.name) && worn?.[slot.name]?.[slot.attachment ?? ''];
      if (!attachment) continue;
      slot.shown = attachment;
      slot.colour = colourOf(colour) ?? slot.colour;
    }
  }
}

const turned = (
  place: DOMMatrix,
  { x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1 }: Partial<Bone>,
): DOMMatrix => place.translate(x, y).rotate(rotation).scale(scaleX, scaleY);

/** A piece of the atlas by itself, whole and upright, its light and shade in one colour. */
function tinted(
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
  // The colour has filled the empty places, too.
  context.globalCompositeOperation = 'destination-in';
  context.globalAlpha = Number.parseInt(colour.slice(7), 16) / 255;
  put();
  return canvas;
}
