import { kp_animate } from '../../../src/kp/family/effects/animate.ts';
import { kp_flash } from '../../../src/kp/family/effects/flash.ts';
import { kp_rank } from '../../../src/kp/family/effects/rank.ts';
import { Kp } from '../../../src/kp/kp/kp.ts';
import { ImageBuffer } from '../../../src/kp/media/imageBuffer.ts';
import { make, remove } from '../../../src/platform/dom.ts';
import { loadImage } from '../../../src/platform/images.ts';
import { sampleFriends } from '../sampleFriends.ts';

/** Renders a text as an image. */
async function renderText(text: string): Promise<HTMLImageElement> {
  const canvas = Object.assign(make('canvas'), { width: 800, height: 500 });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no canvas');
  Object.assign(context, { font: '440px londrina', textAlign: 'center', lineWidth: 40, lineJoin: 'round' });
  Object.assign(context, { strokeStyle: '#663d1b', fillStyle: '#ffc83a' });
  context.strokeText(text, 400, 410);
  context.fillText(text, 400, 410);
  const image = Object.assign(new Image(), { src: canvas.toDataURL() });
  await image.decode();
  return image;
}

/** Loads the emoticons that this family of games shares, in rows of five. */
function withFaces(size: number, show: (buffer: ImageBuffer) => void): void {
  loadImage('/gc/kp/static/images/emot2.png', (sheet) => {
    const buffer = new ImageBuffer(make('div'));
    buffer.add('faces', sheet, 4, 5, size);
    buffer.add('small', sheet, 4, 5, size / 3);
    buffer.create();
    show(buffer);
  });
}

function showRanking(count: number): void {
  const scores = Object.fromEntries(
    sampleFriends()
      .slice(0, count)
      .map((id, i) => [id, (count - i) * 1250]),
  );
  const $parent = make('div');
  $parent.style.cssText = 'position: fixed; inset: 0';
  document.body.append($parent);
  kp_rank.on(make('div'), { $parent, scores }).addCleanup(() => $parent.remove());
}

export const exhibits = {
  countdown: async () => {
    const images = await Promise.all(['3', '2', '1', 'Go!'].map(renderText));
    new Kp('fyn').countDown(images, () => {});
  },
  'flash of a sheet': () =>
    withFaces(160, (buffer) =>
      kp_flash.on(make('canvas'), { buffer, key: 'faces', row: 0, col: 0, count: 4 }),
    ),
  'frames with a still': () =>
    withFaces(96, (buffer) => {
      const canvas = Object.assign(make('canvas'), { width: 96, height: 96 });
      document.getElementById('main')?.prepend(canvas);
      const onEnd = (): void => void setTimeout(() => remove(canvas), 1000);
      kp_animate.on(canvas, { buffer, key: 'faces', still: 'small', count: 5, onEnd });
    }),
  ranking: () => showRanking(4),
  'ranking of two': () => showRanking(2),
};
