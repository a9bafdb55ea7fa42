import type { AllowedActions, PlotCrd } from '../../src/fyn/api/records.ts';
import { addBarn } from '../barn/barn.ts';
import { Answer } from '../game/answer.ts';
import { countAction } from '../goals/countAction.ts';
import type { Action } from '../items/trophies.ts';
import { addMoney } from '../money/purse.ts';
import type { Player } from '../people/player.ts';
import { type Call, currentPlayer, found, HttpError } from '../server/router.ts';
import { farmOf, farmOwner, type Plot, plantOn, relationship } from './farm.ts';
import { type Plant, recordHelper } from './growth.ts';
import { rewardHelper } from './help.ts';
import { allowed } from './rights.ts';
import { addPlot } from './view.ts';

/** A request in which a player acts on a plot. */
export interface PlotCall {
  player: Player;
  owner: Player;
  crd: PlotCrd;
  plot: Plot;
  now: number;
}

export function plotCall(call: Call<{ owner?: string; crd: string }>): PlotCall {
  const player = currentPlayer(call);
  const { owner: id = player.userId, crd } = call.params;
  const owner = farmOwner(call.world, id);
  return { player, owner, crd, plot: found(farmOf(owner).plots.get(crd)), now: call.world.now() };
}

/** Adds the current state of the plot, the barn and the money to the response. */
export function plotResponse({ owner, crd, plot, player }: PlotCall, answer = new Answer()): Answer {
  addPlot(answer, owner, crd, plot, player);
  return addBarn(addMoney(answer, player), player);
}

/** The actions that count for a player's goals. */
const COUNTED: Partial<Record<keyof AllowedActions, Action>> = { water: 'water', input: 'feed' };

/** The actions that are refused with an error status, and the field of the error that contains the current plot. */
const REFUSED: Partial<Record<keyof AllowedActions, 'Accounts' | 'accounts' | 'sector'>> = {
  harvest: 'Accounts',
  killsBugs: 'accounts',
  fertilize: 'sector',
};

function refuse(at: PlotCall, action: keyof AllowedActions, refusalKey: string): Answer {
  const answer = plotResponse(at, new Answer().problem(refusalKey));
  const name = REFUSED[action];
  if (!name) return answer;
  const { Accounts } = answer;
  const current = name === 'sector' ? Accounts[at.owner.userId]?.sectors?.[`sector_${at.crd}`] : Accounts;
  throw new HttpError(406, 'There is nothing to do.', { stringKey: 'bodyDoesNotNeedHelp', [name]: current });
}

/**
 * Runs an action if the plot currently allows it. Otherwise, the response says that it is not needed, and contains the
 * plot.
 */
export function performIfAllowed(
  at: PlotCall,
  action: keyof AllowedActions,
  perform: (plant: Plant, answer: Answer) => void,
  refusalKey = 'errorDoesNotNeedHelp',
): Answer {
  const { owner, plot, player, now, crd } = at;
  const strangers = action === 'fertilize' || action === 'wands';
  if (relationship(owner, player) === 'stranger' && !strangers) {
    throw new HttpError(442, 'Only friends can do this.', { data: { userId: owner.userId } });
  }
  const plant = plantOn(plot, owner.world);
  if (!plant || !allowed(owner, plot, player)[action]) return refuse(at, action, refusalKey);
  const answer = new Answer();
  perform(plant, answer);
  if (action !== 'harvest')
    recordHelper(plant, player.userId, action === 'wands' ? 'wand' : String(action), now);
  const counted = COUNTED[action];
  if (counted) countAction(answer, player, { action: counted, itemId: plant.item.itemId, count: 1 });
  if (owner !== player) rewardHelper(answer, owner, player, crd, String(action));
  return plotResponse(at, answer);
}
