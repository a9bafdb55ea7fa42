import { make } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { GamesId } from '../../api/records.ts';
import { drawNames } from '../players/names.ts';
import { fyn_portrait } from '../players/portrait.ts';
import { smokey } from './toast.ts';

let timer = 0;

/**
 * Shows a toast about what another player has done, with their photo. When the device wakes up, hundreds of such news
 * can arrive at once. Only the last one is drawn, since it would replace the others at once.
 */
export function smokeyPlayer(userId: GamesId, describe: (name: Html) => Html): void {
  clearTimeout(timer);
  timer = window.setTimeout(() =>
    drawNames([userId], ({ [userId]: name = html`` }) => {
      const face = make('canvas');
      smokey(make('span', 'pictureToast', face, make('span', '', describe(name))));
      fyn_portrait.on(face, { userId });
    }),
  );
}
