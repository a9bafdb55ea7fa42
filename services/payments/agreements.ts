/*
 * Keeps the agreements of a world and moves them from PENDING to ACTIVE or CANCELED. A new one
 * starts as PENDING, and its owner is sent to a payment page whose two callbacks set the status.
 * From then on `chargeAgreement` can pay without asking, within the limit for each payment.
 * Cancelled agreements stay in the list with their status.
 */
import type { Player } from '../people/player.ts';
import { bodyFields, HttpError, network, requireOwner } from '../server/router.ts';
import { newId } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';
import { askForPayment } from './orders.ts';

/** Agreements that allow automatic payments to refill the wallet. */

interface Agreement {
  _id: string;
  owner: string;
  status: 'PENDING' | 'ACTIVE' | 'CANCELED';
  cur_payments: number;
  max_amount_per_payment: number;
}

const agreements = stateOf((_: World) => [] as Agreement[]);
function agreement(world: World, id: string): Agreement {
  const known = agreements(world).find(({ _id }) => _id === id);
  if (!known) throw new HttpError(404, 'PreApproval does not exist');
  return known;
}

/**
 * True only while the agreement that paid is still active; cancelling it makes the answer false
 * again unless another active one has paid.
 */
export const hasRefilled = ({ world, userId }: Player): boolean =>
  agreements(world).some(
    ({ owner, status, cur_payments }) => owner === userId && status === 'ACTIVE' && cur_payments > 0,
  );

/** Pays with the player's agreement. Throws if there is none, or if the amount exceeds its limit. */
export function chargeAgreement({ world, userId }: Player, dollars: number): void {
  // New agreements are put in front, so this takes the newest active one. An older one with a
  // higher limit is not tried: 30 dollars fail if the newest allows 20.
  const open = agreements(world).find(({ owner, status }) => owner === userId && status === 'ACTIVE');
  if (!open || dollars > open.max_amount_per_payment) {
    throw new HttpError(406, 'PreApproval does not exist', { stringKey: 'bodyInvalidSelection' });
  }
  // This count is what `hasRefilled` looks at, so it must change only for a payment that passed
  // the limit.
  open.cur_payments++;
}

network.on('GET', '/1/paypal/ec/reference/user/:owner', (call) => {
  const { userId } = requireOwner(call);
  return agreements(call.world).filter(({ owner, status }) => owner === userId && status !== 'CANCELED');
});
network.on('POST', '/1/paypal/ec/reference/user/:owner', (call) => {
  const { world, userId } = requireOwner(call);
  const max = Number(bodyFields(call).max ?? 0);
  const _id = newId();
  agreements(world).unshift({
    _id,
    owner: userId,
    status: 'PENDING',
    cur_payments: 0,
    max_amount_per_payment: max,
  });
  return { redirect: askForApproval(world, _id) };
});
network.on('GET', '/1/paypal/ec/reference/:agreement', ({ world, params }) =>
  agreement(world, params.agreement),
);
/** Redirects to the payment page again if the player has not decided there yet. */
network.on('PATCH', '/1/paypal/ec/reference/:agreement', ({ world, params }) => {
  const { status } = agreement(world, params.agreement);
  if (status === 'CANCELED') throw new HttpError(406, 'PreApproval has been canceled');
  return status === 'PENDING' ? { redirect: askForApproval(world, params.agreement) } : { status };
});
/** Needs no session, since the page after a cancelled payment has none. Only the owner knows the id. */
network.on('DELETE', '/1/paypal/ec/reference/:agreement', ({ world, params }) => {
  // The record stays, so a later PATCH can answer that it was cancelled instead of that it does
  // not exist.
  agreement(world, params.agreement).status = 'CANCELED';
  return {};
});

function askForApproval(world: World, id: string): string {
  const open = agreement(world, id);
  // Returns a callback instead of setting the status at once. It holds the stored record itself,
  // so the player's decision shows in every later lookup.
  const decide = (status: Agreement['status']) => () => {
    open.status = status;
  };
  return askForPayment(world, {
    what: 'refills of your wallet',
    price: `up to ${open.max_amount_per_payment} dollars each`,
    approve: decide('ACTIVE'),
    cancel: decide('CANCELED'),
  });
}
