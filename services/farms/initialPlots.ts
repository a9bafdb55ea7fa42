import type { PlotCrd, PlotLock } from '../../src/fyn/api/records.ts';
import { itemNamed } from '../items/catalogue.ts';
import { gameConfig } from '../outside/configs.ts';
import { isSeeded, MASCOT, seededFriends } from '../people/initialPlayers.ts';
import type { Player } from '../people/player.ts';
import { villager } from '../people/villagers.ts';
import { DAY, HOUR } from '../server/values.ts';
import { seedGift } from './basket.ts';
import type { Plot } from './farm.ts';
import { createPlant, type Need, type Plant, satisfyNeed } from './growth.ts';

const ROWS = 7;
const COLUMNS = 5;

/** The initial locks of the lower rows. */
const LOCKS: Record<number, (column: number) => PlotLock> = {
  3: () => ({ bbs: 1 }),
  4: (column) => ({ level: column + 2 }),
  5: () => ({ fwb: 1 }),
  6: () => ({ rent1: 1 }),
};
const WILD = ['WildBush', 'WildStones', 'WildGrass', 'WildStump', 'WildLog'];
const LANDS: Record<PlotCrd, string> = { '1_4': 'FriendPlot', '2_4': 'StockingPlot' };
const MEADOW = 2;

type Begun = [key: string, need: Need, met: number, growsOn?: number];

/** The initial plants of Fern, Moss and Reed. Plot 0_3 is empty, and all of row 3 is locked. */
const BEGUN: Record<PlotCrd, Begun> = {
  // These four are ripe, thirsty, with bugs, and still growing.
  '0_0': ['Corn', 'water', 2],
  '0_1': ['Carrot', 'water', 0],
  '0_2': ['Tomato', 'water', 1],
  '0_4': ['Pumpkin', 'water', 1, HOUR],
  '2_0': ['Chicken', 'food', 0],
  '2_1': ['Cow', 'food', 3],
  '2_2': ['Apple', 'water', 1],
  '2_4': ['GiftBasket', 'build', 0],
};

/**
 * The initial plants of new players, who need something to do right away: a thirsty one, a ripe one, and one with bugs.
 */
const FIRST_STEPS: Record<PlotCrd, Begun> = {
  '0_0': ['Potato', 'water', 1],
  '0_1': ['Potato', 'water', 2],
  '0_2': ['Lettuce', 'water', 1],
};
const WITH_HEN: Record<PlotCrd, Begun> = { ...FIRST_STEPS, '2_0': ['Chicken', 'food', 1] };

/** Lands that players from the maker's portal have at the start. */
const PORTAL_LANDS: Record<PlotCrd, string> = { '1_0': 'RanchPlot', '1_1': 'FieldPlot', '1_2': 'CoopPlot' };

/** Returns the initial plants of all other players. They differ in number and kind between the villagers. */
function othersPlots({ userId, world }: Player): typeof BEGUN {
  const { number } = villager(userId) ?? {};
  if (number === undefined) return gameConfig(world).me ? FIRST_STEPS : WITH_HEN;
  return Object.fromEntries(
    Object.entries(BEGUN).filter(([crd], i) => crd !== '2_4' && (i + number) % (2 + (number % 3))),
  );
}

/** The plants on the guide's farm. It shows what a farm can become, so everything is in bloom and no plot is locked. */
const BLOOM: Record<string, string[]> = {
  DirtPlot: ['Sunflower', 'Tulip', 'Rose', 'Strawberry', 'Pumpkin', 'Watermelon', 'Pineapple'],
  MeadowPlot: ['Apple', 'Cherry', 'Peach', 'Orange'],
  FriendPlot: ['Strawberry'],
};
function inBloom(land: string, place: number): Begun | undefined {
  const keys = BLOOM[land] ?? [];
  const key = keys[place % keys.length];
  return key ? [key, 'water', 2, 7 * DAY] : undefined;
}

export function firstPlots(player: Player): Map<PlotCrd, Plot> {
  const { userId, world } = player;
  const plots = new Map<PlotCrd, Plot>();
  const isGuide = userId === MASCOT;
  const begun = isSeeded(userId) ? BEGUN : othersPlots(player);
  const lands = gameConfig(world).me && !isGuide ? { ...LANDS, ...PORTAL_LANDS } : LANDS;
  for (let row = 0; row < ROWS; row++) {
    for (let column = 0; column < COLUMNS; column++) {
      const crd = `${row}_${column}`;
      const land = lands[crd] ?? (row === MEADOW ? 'MeadowPlot' : 'DirtPlot');
      const start = isGuide ? inBloom(land, row * 3 + column) : begun[crd];
      const lock = isGuide ? undefined : LOCKS[row]?.(column);
      const wild = WILD[(row * 2 + column) % WILD.length] ?? '';
      plots.set(crd, { land, lock, wild, plant: start && grown(start, userId, world.now()) });
    }
  }
  const basket = plots.get('2_4')?.plant;
  if (basket) {
    const [giver = MASCOT] = seededFriends(userId);
    seedGift(basket, giver, itemNamed('Strawberry').itemId, 3);
    seedGift(basket, MASCOT, itemNamed('SuperFeed').itemId, 1);
  }
  return plots;
}

function grown([key, need, met, growsOn]: Begun, owner: string, now: number): Plant {
  const plant = createPlant(itemNamed(key), owner, now - HOUR);
  for (let i = 0; i < met; i++) satisfyNeed(plant, need, now - HOUR);
  if (growsOn) plant.restsUntil = now + growsOn;
  return plant;
}
