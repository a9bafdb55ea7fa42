import type { Animation, Bone, Motion, SkeletonData, Turned } from './skeleton.ts';

/** Returns the transform of each bone, at rest or at a given time of an animation. */
export function pose({ bones }: SkeletonData, animation?: Animation, time = 0): Map<string, DOMMatrix> {
  const places = new Map<string, DOMMatrix>();
  // Parents come before their children.
  for (const bone of bones) {
    const parent = places.get(bone.parent ?? '') ?? new DOMMatrix();
    places.set(bone.name, turned(parent, moved(bone, animation?.bones[bone.name], time)));
  }
  return places;
}

export const turned = (
  place: DOMMatrix,
  { x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1 }: Turned,
): DOMMatrix => place.translate(x, y).rotate(rotation).scale(scaleX, scaleY);

function moved(bone: Bone, motion: Motion | undefined, time: number): Turned {
  if (!motion) return bone;
  const { x = 0, y = 0, rotation = 0, scaleX = 1, scaleY = 1 } = bone;
  return {
    x: x + at(motion.x, time, 0),
    y: y + at(motion.y, time, 0),
    rotation: rotation + at(motion.rotation, time, 0),
    scaleX: scaleX * at(motion.scaleX, time, 1),
    scaleY: scaleY * at(motion.scaleY, time, 1),
  };
}

/** Interpolates between two keyframes, with a smooth start and end. */
function at(keys: Motion[keyof Motion] = [], time: number, rest: number): number {
  const next = keys.findIndex(([moment]) => moment > time);
  const [from, before] = keys.at(next < 0 ? -1 : Math.max(next - 1, 0)) ?? [0, rest];
  const [to, after] = keys[next] ?? [from, before];
  if (to <= from || time <= from) return before;
  return before + ((after - before) * (1 - Math.cos((Math.PI * (time - from)) / (to - from)))) / 2;
}
