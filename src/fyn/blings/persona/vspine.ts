import { drawMesh, tinted } from './brush.ts';
import { pose, turned } from './pose.ts';
import type { Attachment, Skeleton } from './skeleton.ts';
import { colourOf, type Theme, ThemeColors, ThemeMeta } from './themes.ts';

interface Slot {
  name: string;
  bone: string;
  /** The name under which all skins store their attachment for this slot. */
  attachment: string | undefined;
  shown: Attachment | undefined;
  /** Tint of the picture. */
  colour: string | undefined;
  /** The tinted picture. Created when it is first drawn. */
  picture?: HTMLCanvasElement;
}

interface Refresh {
  /** An animation to repeat. Without it, the figure idles. */
  animation?: string;
  /** If set, only these slots are dressed. The theme's other slots stay empty. */
  slots?: readonly string[];
}

const oneOf = <T>(list: readonly T[]): T | undefined => list[Math.floor(Math.random() * list.length)];

/** A figure from the sister game, dressed in a theme. `advance` animates it. */
export class VSpine {
  readonly slots: Slot[];
  scale = 1;
  /** Scale of the meshes. `scale` does not apply to their corners. */
  meshScale = 1;
  private readonly skeleton: Skeleton;
  private playing = '';
  private loops = false;
  private time = 0;

  constructor(skeleton: Skeleton, theme?: Theme) {
    this.skeleton = skeleton;
    this.slots = skeleton.slots.map((slot) => ({
      ...slot,
      attachment: slot.attachment,
      shown: skeleton.skins.default?.[slot.name]?.[slot.attachment ?? ''],
      colour: undefined,
    }));
    ThemeMeta.augment(this.slots.map(({ name }) => name));
    if (theme) this.refresh(theme);
  }

  /** Dresses the figure in a theme, and starts an animation. */
  refresh(theme: Theme, { animation, slots }: Refresh = {}): void {
    const { default: worn } = this.skeleton.skins;
    for (const slot of this.slots) {
      slot.colour = undefined;
      slot.picture = undefined;
      slot.shown = worn?.[slot.name]?.[slot.attachment ?? ''];
    }
    for (const { slot, set = [], cset, ncset = [], pattern, pset = [] } of ThemeMeta.slots) {
      if (slots && !slots.includes(slot)) {
        this.empty([slot]);
        continue;
      }
      const skin = theme[slot];
      const colour = theme[`#${slot}`];
      this.setSkin([slot], skin, colour);
      this.setSkin(set, skin, cset ? colour : undefined);
      this.setSkin(ncset, skin);
      if (pattern) this.setSkin([pattern, ...pset], theme[pattern], theme[`#${pattern}`]);
    }
    this.empty(ThemeMeta.remove);
    this.play(animation ?? 'idle', animation !== undefined);
  }

  /** Returns a random theme that the figure can wear. */
  randomize(): Theme {
    const colours = [...ThemeColors.keys()].filter((key) => colourOf(key));
    const theme: Theme = {};
    for (const { slot: name, optional } of ThemeMeta.slots) {
      if (optional && Math.random() < 0.5) continue;
      const own = this.slots.find((slot) => slot.name === name)?.attachment ?? '';
      const skins = Object.entries(this.skeleton.skins).flatMap(([skin, worn]) =>
        worn[name]?.[own] ? skin : [],
      );
      const skin = oneOf(skins);
      if (!skin) continue;
      theme[name] = skin;
      const colour = oneOf(colours);
      if (colour) theme[`#${name}`] = colour;
    }
    return theme;
  }

  /** Removes the attachments of some slots. */
  empty(names: readonly string[]): void {
    for (const slot of this.slots) if (names.includes(slot.name)) slot.shown = undefined;
  }

  /** Advances the animation by some seconds. Returns whether an idle animation has ended, and the next one begins. */
  advance(seconds: number): boolean {
    const duration = this.skeleton.animations?.[this.playing]?.duration;
    if (!duration) return true;
    this.time += seconds;
    if (this.time < duration) return false;
    this.time %= duration;
    if (this.loops) return false;
    this.onComplete();
    return true;
  }

  /** Draws the figure with its root at the given point. */
  draw(context: CanvasRenderingContext2D, x: number, y: number): void {
    const bones = pose(this.skeleton, this.skeleton.animations?.[this.playing], this.time);
    const ground = new DOMMatrix().translate(x, y);
    const upright = ground.scale(this.scale, -this.scale);
    for (const slot of this.slots) {
      const { name, bone, attachment, shown, colour } = slot;
      const region = shown && this.skeleton.regions.get(shown.path ?? attachment ?? name);
      const place = bones.get(bone);
      if (!region || !place) continue;
      slot.picture ??= tinted(region, colour);
      if (shown.mesh) {
        drawMesh(context, slot.picture, shown.mesh, ground.scale(this.meshScale, -this.meshScale), bones);
        continue;
      }
      const { width = region.whole.width, height = region.whole.height } = shown;
      context.setTransform(turned(upright.multiply(place), shown).scale(1, -1));
      context.drawImage(slot.picture, -width / 2, -height / 2, width, height);
    }
    context.resetTransform();
  }

  private play(animation: string, loops = false): void {
    this.playing = animation;
    this.loops = loops;
    this.time = 0;
  }

  /** Continues with a random idle animation. */
  private onComplete(): void {
    this.play(Math.random() < 0.5 ? 'idle' : 'idle2');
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
