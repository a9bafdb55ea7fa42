import type { Html } from '../../../platform/markup.ts';
import { picture } from '../../pictures.ts';

const ICONS: Record<string, string> = {
  sell: 'icon_barnbucks',
  grow: 'livestock_40',
  feed: 'status_food',
  harvest: 'status_harvest',
  water: 'status_water',
  killbug: 'status_bugs',
  help: 'friend_plot',
};

/** Returns the icon of an action that a quest requires. */
export const actionIcon = (action: string): Html => picture(ICONS[action] ?? '', 'action');
