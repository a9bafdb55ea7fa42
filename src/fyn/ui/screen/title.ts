import { fyn } from '../../fyn.ts';

export interface TitleOptions {
  /** Uses a smaller font, for long titles. */
  shrink?: boolean;
  /** The title is the name of a VIP player (`vip`) or of any player (`isUsername`). */
  vip?: boolean;
  isUsername?: boolean;
  onTap?: () => void;
}

/** Shows the title of the current screen in the navigation bar. If there is no bar yet, the next one shows it. */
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
  // The CSS for names of VIP players draws the text a second time, from this attribute.
  view.dataset.text = vip ? title : '';
}
