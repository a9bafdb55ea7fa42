/*
 * Builds the tab strip shared by two pages, where a tap on the other tab changes the address.
 */
import { string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { fyn_tabs } from '../controls/tabs.ts';

/**
 * Must keep the order of the tabs below, as the index of a tab selects its address: 1 opens
 * `#/settings`.
 */
const ADDRESSES = ['#/profiles', '#/settings'];

/** Creates the tabs that switch between the player's profile and settings. */
export function settingsTabs(shown: 0 | 1): HTMLElement {
  const strip = make('div');
  const tabs = fyn_tabs.on(strip, {
    tabs: [
      { tabId: 'profile', tabName: string('labelProfile') },
      { tabId: 'settings', tabName: string('labelSettings') },
    ],
  });
  tabs.setActive(shown);
  tabs.open.addListener(({ index }) => {
    if (index !== shown) location.hash = ADDRESSES[index] ?? '';
  });
  return strip;
}
