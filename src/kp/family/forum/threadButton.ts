/*
 * Builds the button that stands for one thread in a forum list, and asks for the profiles of
 * thread authors. The two are independent: the button takes the author's name as a plain string,
 * so a caller fetches the profiles first and passes the name on, or leaves it blank.
 */
import { string } from '../../../core/strings.ts';
import { make, partsOf } from '../../../platform/dom.ts';
import { createImage } from '../../../platform/images.ts';
import { html } from '../../../platform/markup.ts';
import type { Profile, Subject } from '../../../vod/records.ts';
import { profiles } from '../../../vod/user/profile.ts';
import { counted } from '../../forum/forums.ts';
import './texts.ts';

/** Fetches the profiles of the players who have started these threads. */
export const authorsOf = (threads: Subject[], found: (authors: Record<string, Profile>) => void): void =>
  profiles([...new Set(threads.map(({ userId }) => userId))], found);

/** Creates the list entry of a thread, with subject, counts, author and age. */
export function threadButton(
  { subject, views, blue, sticky, lock }: Subject,
  posts: string,
  author = '',
  age = '',
): HTMLButtonElement {
  const button = make(
    'button',
    `open ${blue ? 'blue' : ''}`,
    html`<b class="subject"><bdi>${subject}</bdi></b><span class="count">${posts}</span>
      <span class="poster">${string('labelBy')} <bdi>${author}</bdi> ${age}</span>
      <span class="count">${counted(views, 'labelView', 'labelViews')}</span>`,
  );
  // An unset flag leaves a non-string in the array, which the filter drops: with only `lock` set,
  // just 'flock' remains.
  const marks = [sticky && 'fsticky', lock && 'flock'].filter((key) => typeof key === 'string');
  partsOf(button, 'subject').subject.append(...marks.map((key) => createImage(key)));
  return button;
}
