import type { Fail } from '../../../core/http.ts';
import { path } from '../../../core/path.ts';
import { settings } from '../../../platform/settings.ts';
import { http } from '../../../vod/http.ts';
import { listed } from '../../../vod/shapes.ts';

/**
 * The outfit of a player's figure in the sister game. For each slot, it contains the name of a skin and, with the key
 * "#" plus the slot's name, a colour: either RRGGBBAA or the colour's id in the catalogue.
 */
export type Theme = Record<string, string | number>;

/** A slot of a theme, and the slots that change with it. */
export interface ThemeSlot {
  slot: string;
  /** The type of its colours. */
  color?: string;
  /** True if a figure does not need it. */
  optional?: boolean;
  /** Slots with the same skin. With `cset`, they also have the same colour. */
  set?: string[];
  cset?: boolean;
  /** Slots with the same skin in its original colours. */
  ncset?: string[];
  /** A slot on top of this one, with its own skin and colour, and the slots that change with it. */
  pattern?: string;
  pset?: string[];
}

interface Meta {
  slots?: ThemeSlot[];
  remove?: string[];
  preset?: Theme;
}

export interface CatalogueItem {
  id: number;
  type: string;
  /** The value of a colour, as RRGGBBAA. */
  color?: string;
  /** What a colour is used for. */
  slot?: string;
}

const COLOUR = /^[\dA-F]{8}$/i;

/** Maps the id of each colour to its value, and its value to the id. */
export const ThemeColors = new Map<number | string, number | string>();
/** Colours by their use. */
export const ThemeSlotColors = new Map<string, string[]>(
  ['fur', 'pat', 'nose', 'eye', 'item'].map((kind) => [kind, []]),
);
export const ThemeSkins = new Map<number, CatalogueItem>();

/** Data that all figures share: the slots of a theme, and the sister game's catalogue. */
export const ThemeMeta = {
  slots: [] as ThemeSlot[],
  /** Slots that a dressed figure does not show. */
  remove: ['Shadow_head'],
  preset: {} as Theme,
  catalogue: new Map<number, CatalogueItem>(),
  isAugmented: false,

  load(next: () => void, fail: Fail): void {
    http.get<Meta>(
      path`/assets/theme/meta.json`,
      ({ slots = [], remove = ThemeMeta.remove, preset = {} }) => {
        const named = slots.map((slot) => ({ ...slot, color: slot.color || 'fur' }));
        Object.assign(ThemeMeta, { slots: named, remove, preset });
        ThemeMeta.color(next, fail);
      },
      fail,
    );
  },

  color(next: () => void, fail: Fail): void {
    const isAtHome = location.hostname === settings.figureHost;
    const learn = listed((items: CatalogueItem[]) => {
      for (const item of items) take(item);
      next();
    });
    http.get<{ data?: CatalogueItem[] }>(
      isAtHome ? path`/assets/theme/cats.json` : path`/mh/1/cat/all/0`,
      ({ data = [] }) => learn(data),
      fail,
    );
  },

  get: (name: string): ThemeSlot | undefined => ThemeMeta.slots.find(({ slot }) => slot === name),
  cat: (id: number): CatalogueItem | null => ThemeMeta.catalogue.get(id) ?? null,
  cats: (): ReadonlyMap<number, CatalogueItem> => ThemeMeta.catalogue,

  /**
   * Lets slots with the suffix "_lock" show the skin of the slot without it. Runs only once, because all figures share
   * this data.
   */
  augment(names: string[]): void {
    if (ThemeMeta.isAugmented) return;
    ThemeMeta.isAugmented = true;
    for (const name of names) {
      const end = name.lastIndexOf('_lock');
      if (end <= 0) continue;
      const parent = ThemeMeta.get(name.slice(0, end));
      if (parent) parent.ncset = [...(parent.ncset ?? []), name];
      else console.debug('*** invalid augment', name);
    }
  },
};

function take(item: CatalogueItem): void {
  const { id, type, color, slot = 'fur' } = item;
  // A second attempt after a failure loads all items again.
  if (ThemeMeta.catalogue.has(id)) return;
  ThemeMeta.catalogue.set(id, item);
  if (type === 'skin') ThemeSkins.set(id, item);
  if (type !== 'color' || !color) return;
  ThemeColors.set(id, color).set(color, id);
  ThemeSlotColors.set(slot, [...(ThemeSlotColors.get(slot) ?? []), color]);
}

/** Completes a theme: replaces the ids of colours by their values, and adds the required slots from the preset. */
export function defaultify(theme: Theme): Theme {
  const whole: Theme = {};
  for (const [key, value] of Object.entries(theme)) {
    const colour = key.startsWith('#') && typeof value === 'number' ? ThemeColors.get(value) : value;
    if (colour !== undefined) whole[key] = colour;
  }
  for (const { slot, optional } of ThemeMeta.slots) {
    const skin = ThemeMeta.preset[slot];
    if (!Object.hasOwn(whole, slot) && !optional && skin !== undefined) whole[slot] = skin;
  }
  return whole;
}

/** Returns a colour for CSS; undefined if the value is not a colour. */
export const colourOf = (value: string | number | undefined): string | undefined =>
  typeof value === 'string' && COLOUR.test(value) ? `#${value}` : undefined;
