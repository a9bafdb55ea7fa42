import { theUser } from '../vod/users.ts';
import { fyn } from './fyn.ts';
import type { PlotKey } from './models/news.ts';

/**
 * Ids and classes by which rooms find what others have drawn. Whoever draws one of them takes its name from here, so that
 * nobody looks for what has another name by now.
 */
export const LANDMARKS = {
  /** The place of the screens. */
  main: 'main',
  /** The sign of a farm, which leads to all about it. */
  farmSign: 'farmSummary',
  /** What visitors have written, while it is read. */
  comments: 'comments',
  /** One plot, large. Its content tells in `data-crd` and `data-kind` which. */
  plotDialog: 'viewPlot',
  plotContent: 'viewPlotContainer',
  /** The weight of a contestant in there. */
  weight: 'weight',
  landDialog: 'farmBuyLand',
  /** The card of a player. Its actions tell in `data-id` which they are. */
  playerCard: 'profileModal',
} as const;

/** The buildings of a farm by the number in their coordinates. */
export const BUILDINGS = ['farmHand', 'zedo', 'sanctuary', 'bling', 'mood'] as const;
export type Building = (typeof BUILDINGS)[number];
/** Which building stands there. On the fields, none does. */
export const buildingOn = ({ plotType, s_crd }: Pick<PlotKey, 'plotType' | 's_crd'>): Building | undefined =>
  plotType === 'freehold' ? BUILDINGS[Number(s_crd.slice(2))] : undefined;

export const plotId = (crd: string): string => `s_${crd}`;
export const buildingId = (kind: Building | undefined): string => `freehold_${kind}`;

export const plotOnScreen = (crd = ''): HTMLElement | null => document.getElementById(plotId(crd));
export const buildingOnScreen = (kind: Building): HTMLElement | null =>
  document.getElementById(buildingId(kind));

/** The picture of the player's barn: on their farm, where it is in sight, or else in the menu. */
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
