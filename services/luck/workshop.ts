/*
 * Sells spins for random prizes while the workshop is open. `moment` turns the world's clock into
 * a position in the current cycle, and both routes compare it with `OPEN`, so the announced hours
 * and the refusals agree. A spin picks its card, then a prize from the table that the card's
 * `legend` names, and is paid with an elf or through `sellTo`.
 */
import { addBarn, addToBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import { addMoney, coinsOrCredits, sellTo } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { currentPlayer, found, HttpError } from '../server/router.ts';
import { between } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';

/**
 * The workshop. From the first visit in a world on, it is open for three out of every four hours. Its cards cost elves
 * or coins.
 */

const HOUR = 3600;
/**
 * All these durations are in seconds. At 15,000 seconds after the opening, `moment` gives 600,
 * early in the second cycle.
 */
const CYCLE = 4 * HOUR;
const OPEN = 3 * HOUR;

/**
 * The order matters: a spin reports the last prize of a list as rare, so new ordinary prizes
 * belong before it.
 */
const PRIZES = {
  items: [
    ['Fertilizer', 1],
    ['Hay', 5],
    ['Wheat', 5],
    ['BugSpray', 2],
  ],
  premiumItems: [
    ['MagicWand', 1],
    ['SuperFeed', 5],
    ['GoldenCorn', 1],
  ],
} satisfies Record<string, [string, number][]>;

const CARDS = [
  { type: 'helper', payType: 'helper', cost: 1, legend: 'items' },
  { type: 'coin', payType: 'fc', cost: 1, legend: 'items' },
  { type: 'gold', payType: 'fc', cost: 3, legend: 'premiumItems' },
] as const;

const elves = stateOf((_: Player) => ({ count: 3 }));

const opening = stateOf((world: World) => world.now());

/** Returns the seconds since the current cycle began. */
const moment = (world: World): number => Math.floor((world.now() - opening(world)) / 1000) % CYCLE;

const legend = (name: keyof typeof PRIZES): object[] =>
  PRIZES[name].map(([key, quantity]) => ({ itemId: itemNamed(key).itemId, quantity }));

game.on('GET', '/1/workshop/info', (call) => {
  // At 4,000 seconds the workshop closes in 6,800, and at 11,000 it is closed and opens in 3,400.
  const at = moment(call.world);
  const isOpen = at < OPEN;
  return {
    isOpen,
    ...(isOpen ? { closingIn: OPEN - at } : { openingIn: CYCLE - at }),
    numGremlins: elves(currentPlayer(call)).count,
    spinTypes: CARDS,
    legend: { items: legend('items'), premiumItems: legend('premiumItems') },
  };
});

game.on('GET', '/1/workshop/spin', (call) => {
  const player = currentPlayer(call);
  const card = found(CARDS.find(({ type }) => type === call.query.get('type')));
  if (moment(call.world) >= OPEN) throw new HttpError(406, 'It is closed.', { stringKey: 'labelClosed' });
  const mine = elves(player);
  if (card.type === 'helper' && !mine.count) {
    throw new HttpError(406, 'There are no elves left.', { stringKey: 'titleNeedMoreHelpers' });
  }
  const prizes = PRIZES[card.legend];
  const place = between(0, prizes.length - 1);
  const [key = 'Hay', quantity = 1] = prizes[place] ?? [];
  const { itemId } = itemNamed(key);
  // Wrapped in a function so that `sellTo` can run it as part of the sale, while an elf's spin
  // calls it directly.
  const give = (): void => addToBarn(player, itemId, quantity);
  if (card.type === 'helper') {
    give();
    // The elf is used up after the prize is stored, so an error in the barn does not cost one.
    mine.count--;
  } else sellTo(player, coinsOrCredits(player, card.cost), card.cost, give);
  const isRare = place === prizes.length - 1;
  // `numGremlins` is read after the spin, so it already lacks the elf that was just used.
  const answer = new Answer().misc({ workshopPrize: { itemId, quantity, isRare, numGremlins: mine.count } });
  return addBarn(addMoney(answer, player), player);
});
