import { make } from '../../../platform/dom.ts';
import { type Html, html } from '../../../platform/markup.ts';
import type { GamesId } from '../../api/records.ts';
import { drawNames } from '../players/names.ts';
import { fyn_portrait } from '../players/portrait.ts';
import { smokey } from './toast.ts';

/** Shows a toast about what another player has done, with their photo. */
export function smokeyPlayer(userId: GamesId, describe: (name: Html) => Html): void {
  drawNames([userId], ({ [userId]: name = html`` }) => {
    const face = make('canvas');
    smokey(make('span', 'pictureToast', face, make('span', '', describe(name))));
    fyn_portrait.on(face, { userId });
  });
}
