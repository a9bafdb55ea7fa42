import { theUser } from '../vod/users.ts';
import { fyn } from './fyn.ts';
import type { PlotKey } from './models/gameEvents.ts';

/**
 * Ids and classes by which modules find elements that other modules have drawn. The code that draws such an element
 * takes the name from here as well, so that both always match.
 */
export const LANDMARKS = {
  /** Container of the screens. */
  main: 'main',
  /** The sign of a farm, which opens the summary. */
  farmSign: 'farmSummary',
  /** The comments of visitors, while they are open. */
  comments: 'comments',
  /** The dialog for one plot. `data-crd` and `data-kind` of its content identify the plot. */
  plotDialog: 'viewPlot',
  plotContent: 'viewPlotContainer',
  /** The weight of a contest plant in the plot dialog. */
  weight: 'weight',
  landDialog: 'farmBuyLand',
  /** The profile of a player. `data-id` identifies each action. */
  playerCard: 'profileModal',
} as const;

/** The buildings of a farm. The index is the number in their coordinates. */
export const BUILDINGS = ['farmHand', 'zedo', 'sanctuary', 'bling', 'mood'] as const;
export type Building = (typeof BUILDINGS)[number];
/** Returns the building at a coordinate; undefined for the plots of the grid. */
export const buildingOn = ({ plotType, s_crd }: Pick<PlotKey, 'plotType' | 's_crd'>): Building | undefined =>
  plotType === 'freehold' ? BUILDINGS[Number(s_crd.slice(2))] : undefined;

export const plotId = (crd: string): string => `s_${crd}`;
export const buildingId = (kind: Building | undefined): string => `freehold_${kind}`;

export const plotOnScreen = (crd = ''): HTMLElement | null => document.getElementById(plotId(crd));
export const buildingOnScreen = (kind: Building): HTMLElement | null =>
  document.getElementById(buildingId(kind));

/** Returns the picture of the player's barn: on their farm if it is visible, otherwise in the menu. */
export function barnOnScreen(): Element | null {
  const barn = fyn.currentFarm?.userId === theUser.userId ? buildingOnScreen('zedo') : null;
  const { top = 0 } = document.getElementById(LANDMARKS.main)?.getBoundingClientRect() ?? {};
  const isInSight = barn && barn.getBoundingClientRect().top >= top;
  return (
    (isInSight ? barn : document.querySelector('#menuBar > [data-id="zedo"]'))?.querySelector(
      '.itemImage, .bgImage',
    ) ?? null
  );
}
