import { serverText } from '../../core/strings.ts';
import type { ItemId, ItemRecord } from '../api/records.ts';

/** Everything that a card displays. */
export interface CardDetails {
  id: ItemId;
  name: string;
  energyRequired: number;
  /** Keys of the background picture and of the subject. */
  bg: string;
  fg: string;
  /** How many times the action is performed, if the card shows it. */
  strength?: number;
  /** True if the player chooses the target. */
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

/** Returns the translated name of an action, or the server's name if this client does not know it. */
const nameOf = (name: string): string => (NAMES.includes(name) ? serverText(`labelDerby${name}`) : name);
