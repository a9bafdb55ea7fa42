import { make, remove } from '../../platform/dom.ts';
import { type Html, html } from '../../platform/markup.ts';
import { fyn } from '../fyn.ts';
import type { Farm } from '../models/account.ts';
import { processUserInput } from '../ui/controls/userInput.ts';
import { drawNames } from '../ui/players/names.ts';
import { portraitOf, showPortraits } from '../ui/players/portrait.ts';
import { animateAndRemove } from '../ui/screen/flights.ts';
import type { FarmView } from './farmView.ts';

/** Milliseconds. */
const LIFE = 4000;

/** Shows a speech bubble at the farm's sign for a few seconds. It replaces the previous one. */
function showBubble(view: FarmView, content: Html): void {
  const row = view.element.querySelector('.firstRow');
  if (!row) return;
  const before = row.querySelector('.signBubble');
  if (before) remove(before);
  const bubble = make('div', 'signBubble', content);
  bubble.role = 'status';
  row.append(bubble);
  showPortraits(bubble);
  const frames = [{ opacity: 0 }, { opacity: 1, offset: 0.08 }, { opacity: 1, offset: 0.94 }, { opacity: 0 }];
  void animateAndRemove(bubble, frames, { duration: LIFE });
}

/** Shows visitors the owner's note. */
export function showNote(view: FarmView, { note }: Farm): void {
  if (note && !view.isOwn) showBubble(view, processUserInput(note));
}

/** Shows the latest comment on the farm. */
export function showNewComment(view: FarmView): void {
  fyn.api.getComments(
    view.userId,
    { offset: 0, size: 1 },
    ({ comments: [comment] }) => {
      if (!comment) return;
      const { userId, msg } = comment;
      drawNames(
        [userId],
        view.whileAlive(({ [userId]: name }) =>
          showBubble(view, html`${portraitOf(userId)}<span><b>${name}:</b> ${processUserInput(msg)}</span>`),
        ),
      );
    },
    () => {},
  );
}
