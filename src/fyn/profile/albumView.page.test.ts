/*
 * Opens the album at the middle one of three photos and turns it twice with the keyboard.
 */
import { expect, test, vi } from 'vitest';
import { theAlbums } from '../../vod/caches/people.ts';
import { User } from '../../vod/user/user.ts';
import { stage } from '../../widgets/testing.ts';
import { showAlbum } from './albumView.ts';

test('photos can be turned in quick succession, and the first one follows the last', async () => {
  stage();
  new User();
  theAlbums.add(
    'moss',
    ['one', 'two', 'three'].map((pid) => ({ pid, pending: 0 })),
  );
  showAlbum('moss', 'two');
  const album = document.getElementById('album');
  // Of the five frames, the one at index 2 is visible.
  const address = (): string | undefined => album?.querySelectorAll('img')[2]?.src;
  expect(address()).toContain('two');
  // Two steps from index 1 lead to 3, which wraps around to 0, the photo `one`.
  for (let time = 0; time < 2; time++) {
    album?.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight' }));
  }
  await vi.waitFor(() => expect(address()).toContain('one'));
});
