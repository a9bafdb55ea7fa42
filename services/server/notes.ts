import { network } from './router.ts';
import { stateOf, type World } from './world.ts';

const MAX_NOTES = 200;

/** Emails and text messages that would have been sent, errors reported by clients, and complaints about players. */
const notes = stateOf((_: World) => ({
  mails: [] as unknown[],
  bugs: [] as unknown[],
  reports: [] as unknown[],
}));

export function note(world: World, kind: 'mails' | 'bugs' | 'reports', entry: unknown): void {
  const list = notes(world)[kind];
  list.push(entry);
  if (list.length > MAX_NOTES) list.shift();
}

export const sendEmailOrSms = (world: World, to: string, text: string): void =>
  note(world, 'mails', { to, text });

network.on('GET', '/local/mails', ({ world }) => notes(world).mails);
network.on('GET', '/local/bugs', ({ world }) => notes(world).bugs);
network.on('GET', '/local/reports', ({ world }) => notes(world).reports);
