import { DAY, remember } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import type { Player } from './player.ts';

/** A single-use code that signs in a player, confirms an address, or opens the portal. */
export interface Ticket {
  purpose: 'sign-in' | 'confirm' | 'portal';
  player: Player;
  until: number;
  /** The address or phone number to confirm. */
  email?: string;
  phonenumber?: string;
}

const tickets = stateOf((_: World) => new Map<string, Ticket>());

export const createTicket = (world: World, ticket: Omit<Ticket, 'until'>, code?: string): string =>
  remember(tickets(world), { ...ticket, until: world.now() + DAY }, code);

export function redeem(world: World, purpose: Ticket['purpose'], code: string): Ticket | undefined {
  const ticket = tickets(world).get(code);
  if (ticket?.purpose !== purpose || ticket.until < world.now()) return undefined;
  tickets(world).delete(code);
  return ticket;
}

/** Returns the player's confirmations that are still pending. */
export const openTickets = (player: Player): Ticket[] =>
  [...tickets(player.world).values()].filter(
    (ticket) => ticket.purpose === 'confirm' && ticket.player === player && ticket.until > player.world.now(),
  );

/** Invalidates the codes for an address or phone number that was entered earlier. */
export function withdraw(player: Player, field: 'email' | 'phonenumber'): void {
  const all = tickets(player.world);
  for (const [code, ticket] of all) {
    if (ticket.purpose === 'confirm' && ticket.player === player && ticket[field]) all.delete(code);
  }
}
