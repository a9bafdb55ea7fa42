import { loadSkeleton } from '../../src/fyn/blings/persona/skeleton.ts';
import { ThemeMeta } from '../../src/fyn/blings/persona/themes.ts';
import { VSpine } from '../../src/fyn/blings/persona/vspine.ts';
import { showDailyReward, showSuperReward } from '../../src/fyn/luck/dailyReward.ts';
import { speak, welcome } from '../../src/fyn/luck/mascot.ts';
import { make } from '../../src/platform/dom.ts';

const SIZE = 180;

/** Shows cats of the sister game in random colours, with different animations. */
async function showCats(): Promise<void> {
  await new Promise<void>((done, fail) => ThemeMeta.load(done, fail));
  const skeleton = await loadSkeleton('/assets/theme/persona_assets_export.json');
  const cats = Array.from({ length: 8 }, (_, i) => {
    const spine = new VSpine(skeleton);
    spine.refresh(spine.randomize(), i < 4 ? { animation: i % 2 ? 'idle2' : 'idle' } : {});
    spine.scale = 0.16;
    spine.meshScale = 0.16;
    const canvas = Object.assign(make('canvas'), { width: SIZE, height: SIZE });
    return { spine, canvas };
  });
  document.getElementById('main')?.prepend(...cats.map(({ canvas }) => canvas));
  setInterval(() => {
    for (const { spine, canvas } of cats) {
      const context = canvas.getContext('2d');
      if (!context) continue;
      spine.advance(0.04);
      context.clearRect(0, 0, SIZE, SIZE);
      spine.draw(context, SIZE / 2, SIZE - 10);
    }
  }, 40);
}

export const exhibits = {
  'a daily spin': showDailyReward,
  'super spins': showSuperReward,
  'cats of the sister game': showCats,
  'the mascot welcomes': () => welcome(() => {}),
  'the mascot speaks': () => speak(['The hens are up.', 'Shall we have a look at the barn?'], () => {}),
};
