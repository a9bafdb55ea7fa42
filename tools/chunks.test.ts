import { expect, test } from 'vitest';
import { chunks } from './chunks.ts';

test('a folder named "src" above the project does not change the files of the build', () => {
  const root = '/usr/src/game';
  const context = { getModuleInfo: () => null };
  const chunkOf = (module: string): string | undefined =>
    chunks(root)
      .map(({ name }) => (typeof name === 'function' ? name(`${root}/${module}`, context) : name))
      .find((name) => typeof name === 'string');
  // In a shared file, the script of one page would also run on the others.
  expect(chunkOf('src/pages/dl.ts')).toBeUndefined();
  expect(chunkOf('node_modules/package/index.js')).toBeUndefined();
  expect(chunkOf('src/core/http.ts')).toBe('shared');
  expect(chunkOf('src/fyn/store/storeView.ts')).toBe('store');
});
