import type { Fail } from '../../../core/http.ts';
import { path } from '../../../core/path.ts';
import { settings } from '../../../platform/settings.ts';
import { http } from '../../../vod/http.ts';
import { listed } from '../../../vod/shapes.ts';

/**
 * How a player has dressed their figure in the sister game: for each slot the name of a skin, and behind "#" and the
 * slot's name a colour, as RRGGBBAA or by its number in the catalogue.
 */
export type Theme = Record<string, string | number>;

/** What belongs together in a theme. */
export interface ThemeSlot {
  slot: string;
  /** The kind of its colours. */
  color?: string;
  /** A figure can do without it. */
  optional?: boolean;
  /** Slots that show the same skin; in the same colour where `cset` says so. */
  set?: string[];
  cset?: boolean;
  /** Slots that show the same skin in its own colours. */
  ncset?: string[];
  /** A slot with a skin and a colour of its own on top of this one, and those that show the same. */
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
  /** Of a colour, as RRGGBBAA. */
  color?: string;
  /** What a colour is for. */
  slot?: string;
}

const COLOUR = /^[\dA-F]{8}$/i;

/** Each colour of the catalogue by its number, and its number by the colour. */
export const ThemeColors = new Map<number | string, number | string>();
/** The colours by what they are for. */
export const ThemeSlotColors = new Map<string, string[]>(
  ['fur', 'pat', 'nose', 'eye', 'item'].map((kind) => [kind, []]),
);
export const ThemeSkins = new Map<number, CatalogueItem>();

/** What all figures have in common: which slots a theme dresses, and the sister game's catalogue. */
export const ThemeMeta = {
  slots: [] as ThemeSlot[],
  /** What no dressed figure shows. */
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

  /** Slots that are named after another one and "_lock" show its skin. Once, for the figure of all players. */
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
  // A second try brings all of them again.
  if (ThemeMeta.catalogue.has(id)) return;
  ThemeMeta.catalogue.set(id, item);
  if (type === 'skin') ThemeSkins.set(id, item);
  if (type !== 'color' || !color) return;
  ThemeColors.set(id, color).set(color, id);
  ThemeSlotColors.set(slot, [...(ThemeSlotColors.get(slot) ?? []), color]);
}

/** Completes a theme: each colour by its own name, and from the preset what no figure can do without. */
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

/** Red, green, blue and how opaque, as a style sheet has them. What is no colour gives none. */
export const colourOf = (value: string | number | undefined): string | undefined =>
  typeof value === 'string' && COLOUR.test(value) ? `#${value}` : undefined;
