import { serverText } from '../../core/strings.ts';
import type { ItemId, ItemRecord } from '../api/records.ts';

/** What a card says of itself. */
export interface CardDetails {
  id: ItemId;
  name: string;
  energyRequired: number;
  /** The keys of its ground and of its picture. */
  bg: string;
  fg: string;
  /** How often it does what it does, where it shows that. */
  strength?: number;
  /** The player chooses whom it hits. */
  choose: boolean;
}

export type CardItem = Pick<ItemRecord, 'itemId' | 'energyRequired' | 'actionCategory' | 'actionDetails'>;

export function detailsOf({
  itemId: id,
  energyRequired = 0,
  actionCategory = 'Fish',
  actionDetails,
}: CardItem): CardDetails {
  const { name = actionCategory, count, numCatches, size = 'random', target } = actionDetails ?? {};
  const strength = count ?? numCatches;
  const isFish = actionCategory === 'Fish';
  const fg = isFish ? `derby_fish_${size}` : `derby_card_${name}${strength ?? target?.type ?? ''}`;
  const common = { id, energyRequired, bg: `derby_cardbg_${actionCategory}`, fg };
  return {
    ...common,
    name: nameOf(name) + (target?.type === 'random' ? ' (R)' : ''),
    strength: isFish && strength && strength > 1 ? strength : undefined,
    choose: target?.type === 'choose',
  };
}

const NAMES = ['Fish', 'Steal', 'Block', 'Point', 'Reveal', 'PirateSharkAttack', 'LoseCatch'];

/** In the player's language, as far as this client knows the action. */
const nameOf = (name: string): string => (NAMES.includes(name) ? serverText(`labelDerby${name}`) : name);
