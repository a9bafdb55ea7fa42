import { Answer } from '../game/answer.ts';
import { game } from '../game/service.ts';
import { itemNamed } from '../items/catalogue.ts';
import { contestActions, noteVisitor, PRIZES, quit } from './contest.ts';
import { notifyOwner } from './help.ts';
import { plotCall, plotResponse } from './plotCall.ts';

/** The endpoints for contestants, except for feeding them. */

game.on('POST', '/1/user/:owner/plot/:crd/rub', (call) => visitContestant(call, 'rubs'));
game.on('POST', '/1/user/:owner/plot/:crd/spy', (call) => visitContestant(call, 'spies'));

function visitContestant(call: Parameters<typeof plotCall>[0], list: 'rubs' | 'spies'): Answer {
  const at = plotCall(call);
  const { owner, plot, player, crd } = at;
  const action = list === 'rubs' ? 'rub' : 'spy';
  if (!contestActions(owner, plot, player)[action])
    return plotResponse(at, new Answer().problem('errorDoesNotNeedHelp'));
  noteVisitor(owner, plot, list, player);
  if (list === 'rubs') notifyOwner(owner, player, crd, action);
  return plotResponse(at);
}

game.on('GET', '/plot/:crd/quit', (call) => {
  const at = plotCall(call);
  quit(at.owner, at.plot);
  return plotResponse(at);
});

game.on('GET', '/contest/prizeList', () => {
  const prizes = (keys: string[]): object[] => keys.map((key) => ({ itemId: itemNamed(key).itemId }));
  return { winner: prizes(PRIZES.winner), runnerups: prizes(PRIZES.runnerups) };
});
