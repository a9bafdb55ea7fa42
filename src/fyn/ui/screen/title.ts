import { fyn } from '../../fyn.ts';

export interface TitleOptions {
  /** A long title in small letters. */
  shrink?: boolean;
  /** The title is the name of a member, or of any player. */
  vip?: boolean;
  isUsername?: boolean;
  onTap?: () => void;
}

/** Says in the navigation bar which screen is on show. Without a bar, the next one says it. */
export function updateCurrentView(title: string, options: TitleOptions = {}): void {
  fyn.currentView = { title, options };
  const view = document.querySelector<HTMLElement>('#nav .currentView');
  if (!view) return;
  const { shrink = false, vip = false, isUsername = false, onTap } = options;
  view.textContent = title;
  view.classList.toggle('small', shrink);
  view.classList.toggle('name', isUsername);
  view.classList.toggle('vipName', vip);
  view.classList.toggle('opens', Boolean(onTap));
  // The style of members draws the name a second time, from here.
  view.dataset.text = vip ? title : '';
}
