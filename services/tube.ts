import type { ServerResponse } from 'node:http';
import type { TubeMessage } from '../src/vod/records.ts';
import { newId, type Player } from './player.ts';
import { me, on, Refusal, record, text } from './router.ts';
import type { Delivery, World } from './world.ts';

/** How long a poll is held open while there is nothing to tell. */
const HOLD = 25_000;
/** A client polls again before it has read the answer: so soon, the old mark says nothing of what has arrived. */
const READING = 1000;
const KEPT = 5000;

/** The request that waits for a player's next messages. */
export interface Poll {
  answer(messages: TubeMessage[]): void;
}

const lastAnswer = new WeakMap<Player, number>();

/** Sends a message to a player: at once when their client is listening, else with its next poll. */
export function send(world: World, player: Player, content: Partial<TubeMessage>): TubeMessage {
  const message = { msgId: newId(), created: world.date(), ...content };
  const waiting = world.messages.get(player.userId) ?? [];
  waiting.push({ message, time: world.now(), sent: false });
  world.messages.set(player.userId, waiting.slice(-KEPT));
  // What is sent in one go arrives in one go.
  setImmediate(() => deliver(world, player));
  return message;
}

function deliver(world: World, player: Player): void {
  const waiting = (world.messages.get(player.userId) ?? []).filter(({ sent }) => !sent);
  const poll = world.polls.get(player.tubeId);
  if (poll && waiting.length) poll.answer(waiting.map(({ message }) => message));
}

on('GET', '/1/tubes/*', (call) => {
  const { world, parts, query, response } = call;
  const player =
    world.find(({ former }) => former?.tubeId === parts[0] && former?.apiKey === call.apiKey) ?? me(call);
  const { apiKey, tubeId } = player;
  if (parts[0] !== tubeId) throw new Refusal(409, 'The channel has moved.', { tubeId, apiKey });
  player.seen = world.now();
  takeBack(world, player, Number(query.get('la') ?? 0));
  world.polls.get(tubeId)?.answer([]);
  return new Promise((done) => {
    const timer = setTimeout(() => poll.answer([]), HOLD);
    const end = (): void => {
      clearTimeout(timer);
      if (world.polls.get(tubeId) === poll) world.polls.delete(tubeId);
    };
    const poll: Poll = {
      answer(messages) {
        end();
        markWhenSent(world, player, messages, response);
        done(messages);
      },
    };
    response.on('close', end);
    world.polls.set(tubeId, poll);
    deliver(world, player);
  });
});

on('POST', '/1/tubes/*', (call) => {
  const player = me(call);
  const { unload, token, app } = record(call);
  if (unload) call.world.polls.get(player.tubeId)?.answer([]);
  else Object.assign(player, { token: text(token), app: text(app) });
  return {};
});

/** Messages from the mark on may not have arrived, even if an answer has carried them: they go out again. */
function takeBack(world: World, player: Player, mark: number): void {
  const reading = Date.now() - (lastAnswer.get(player) ?? 0) < READING;
  const kept = (world.messages.get(player.userId) ?? []).filter((one) => !one.sent || after(one, mark));
  if (!reading) for (const one of kept) one.sent = false;
  world.messages.set(player.userId, kept);
}

/** The mark is the time of a message, in whole seconds: others of the same second may still be on their way. */
const after = ({ time }: Delivery, mark: number): boolean => Math.floor(time / 1000) * 1000 >= mark;

function markWhenSent(world: World, player: Player, messages: TubeMessage[], response: ServerResponse): void {
  const carried = new Set(messages);
  response.on('finish', () => {
    lastAnswer.set(player, Date.now());
    for (const one of world.messages.get(player.userId) ?? []) if (carried.has(one.message)) one.sent = true;
  });
}
