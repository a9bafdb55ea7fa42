import type { ItemId } from '../../src/fyn/api/records.ts';
import type { Other } from './others.ts';

/** The actions that count towards a goal. */
export type Action = 'harvest' | 'sell' | 'water' | 'feed' | 'help' | 'plant';

/** An action of a player, with the item and the quantity. */
export interface CountedAction {
  action: Action;
  itemId: ItemId;
  count: number;
}

export interface TrophyQuest {
  action: Action;
  count: number;
  /** The string keys of the items that count. If they are missing, all items count. */
  items?: string[];
}

interface Trophy {
  key: string;
  icon: string;
  category: string;
  hidden?: true;
  quests: TrophyQuest[];
}

export const TROPHIES: Trophy[] = [
  {
    key: 'FirstFruits',
    icon: 'Trophy',
    category: 'Fields',
    quests: [
      { action: 'harvest', count: 5, items: ['Carrot'] },
      { action: 'harvest', count: 5, items: ['Corn'] },
    ],
  },
  {
    key: 'GreenThumb',
    icon: 'PottedPlant',
    category: 'Fields',
    quests: [
      { action: 'plant', count: 20 },
      { action: 'water', count: 30 },
    ],
  },
  {
    key: 'PumpkinKing',
    icon: 'Crown',
    category: 'Fields',
    quests: [{ action: 'harvest', count: 10, items: ['Pumpkin'] }],
  },
  {
    key: 'FruitBowl',
    icon: 'FruitBowl',
    category: 'Orchard',
    quests: [
      { action: 'harvest', count: 10, items: ['Apple'] },
      { action: 'harvest', count: 10, items: ['Cherry'] },
      { action: 'harvest', count: 10, items: ['Lemon'] },
    ],
  },
  {
    key: 'FullPail',
    icon: 'Bucket',
    category: 'Animals',
    quests: [
      { action: 'harvest', count: 5, items: ['Milk'] },
      { action: 'feed', count: 20 },
    ],
  },
  {
    key: 'Merchant',
    icon: 'MilitaryMedal',
    category: 'Trade',
    quests: [{ action: 'sell', count: 20, items: ['Egg', 'Milk', 'Wool'] }],
  },
  {
    key: 'GoodNeighbour',
    icon: 'HeartWithRibbon',
    category: 'Friends',
    quests: [{ action: 'help', count: 10 }],
  },
  {
    key: 'NightOwl',
    icon: 'GlowingStar',
    category: 'Friends',
    hidden: true,
    quests: [{ action: 'harvest', count: 3, items: ['Truffle'] }],
  },
];

const FIRST_TROPHY = 800;
const FIRST_QUEST = 830;
const FIRST_CATEGORY = 880;

const names = [...new Set(TROPHIES.map(({ category }) => category))];
/** Fixed IDs, because the client's tutorial refers to them. */
const KNOWN: Record<string, ItemId> = { Fields: 640, FirstFruits: 643 };
export const categoryId = (name: string): ItemId => KNOWN[name] ?? FIRST_CATEGORY + names.indexOf(name);
export const trophyId = (key: string): ItemId =>
  KNOWN[key] ?? FIRST_TROPHY + TROPHIES.findIndex((one) => one.key === key);

/** Returns the IDs of a trophy's quests. Each quest has its own entry in the catalogue. */
export const questIds = (key: string): ItemId[] => {
  const place = TROPHIES.findIndex((one) => one.key === key);
  const before = TROPHIES.slice(0, place).reduce((sum, { quests }) => sum + quests.length, 0);
  return (TROPHIES[place]?.quests ?? []).map((_, i) => FIRST_QUEST + before + i);
};

export const questKey = (key: string, i: number): string => `${key}Quest${i + 1}`;

/** Returns the quests for which an item counts, by action. */
export function questsFor(item: string): Record<string, ItemId[]> {
  const found: Record<string, ItemId[]> = {};
  for (const { key, quests } of TROPHIES) {
    const ids = questIds(key);
    quests.forEach(({ action, items }, i) => {
      if (items?.includes(item)) found[action] = [...(found[action] ?? []), ids[i] ?? 0];
    });
  }
  return found;
}

/** Returns the catalogue's entries for trophies, their quests and their categories. */
export function trophyItems(idOf: (key: string) => ItemId): Other[] {
  const fixed = { canNotSell: 1, doNotListInAuctionHouse: 1 } as const;
  return [
    ...names.map((name) => ({
      itemId: categoryId(name),
      key: `${name}Trophies`,
      kind: 'trophyCategory',
    })),
    ...TROPHIES.flatMap(({ key, icon, hidden, quests }) => {
      const trophy: Other = { itemId: trophyId(key), key, icon, kind: 'trophy', ...fixed };
      const ids = questIds(key);
      const tasks = quests.map(
        ({ action, count, items = [] }, i): Other => ({
          itemId: ids[i] ?? 0,
          key: questKey(key, i),
          icon,
          kind: 'trophyQuest',
          trophyId: trophy.itemId,
          trophyQuestRequirementItemIds: items.map(idOf),
          trophyQuestRequirementCount: count,
          trophyQuestStringTemplateId: action === 'sell' ? 2 : 1,
        }),
      );
      return [
        {
          ...trophy,
          ...(hidden ? { isHiddenTrophy: 1 as const, numQuests: ids.length } : { trophyQuests: ids }),
        },
        ...tasks,
      ];
    }),
  ];
}
