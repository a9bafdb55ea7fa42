/*
 * Sells packs of credits through a simulated carrier in two steps. A POST records a transaction
 * with response 202 and sends a PIN to the player's verified number; a PUT with that PIN schedules
 * completePayment. Meanwhile the client can poll the transaction by its GUID. The pins map links
 * the steps and is keyed by the transaction object itself, so that object must not be replaced by
 * a copy.
 */
import { PHONE } from '../people/credentials.ts';
import type { Player } from '../people/player.ts';
import { sendEmailOrSms } from '../server/notes.ts';
import { bodyFields, found, HttpError, network, page, requireOwner, text } from '../server/router.ts';
import { newId, newPin } from '../server/values.ts';
import { stateOf } from '../server/world.ts';
import { completePayment, type Transaction, transactions } from './credits.ts';
import { keyOf, PACKS, packOf, point } from './packs.ts';

/** Payments for credits by phone bill. The carrier asks for a PIN first. */

const CARRIER = 'Meadow Mobile';
const ASKS_FOR_PIN = 3019;
/** Milliseconds that the carrier takes to complete a payment. */
const DELAY = 3000;

const pins = stateOf((_: Player) => new Map<Transaction, string>());

network.on('GET', '/1/pricepoints/:owner', () =>
  PACKS.map((pack) => ({ ...point('MB', pack), carrier: CARRIER })),
);
network.on('GET', '/1/assets/:owner', () => ({
  locales: [{ lang: 'en', toc: `${CARRIER} puts the price on your phone bill.` }],
}));

network.on('GET', '/1/transactions/:owner', (call) => {
  const player = requireOwner(call);
  return call.query.has('guid')
    ? named(player, text(call.query.get('guid')))
    : page(call, transactions(player));
});
network.on('POST', '/1/transactions/:owner', (call) => {
  const player = requireOwner(call);
  const { phonenumber, verified } = player;
  // The verified field holds bit flags, so PHONE is tested with a mask.
  if (!phonenumber || !(verified & PHONE)) throw new HttpError(403, 'Please verify your phone number.');
  const pack = found(packOf('MB', bodyFields(call).purchaseKey));
  const transaction: Transaction = {
    guid: newId(),
    itemRef: keyOf('MB', pack),
    response: 202,
    action: ASKS_FOR_PIN,
    created: call.world.now(),
  };
  transactions(player).unshift(transaction);
  const pin = newPin();
  pins(player).set(transaction, pin);
  sendEmailOrSms(call.world, phonenumber, `Your PIN for ${pack.points} credits is ${pin}.`);
  return transaction;
});
network.on('PUT', '/1/transactions/:owner/:guid/pin', (call) => {
  const player = requireOwner(call);
  const transaction = named(player, call.params.guid);
  // Once used, the PIN is gone from the map, and undefined never equals a string. A repeated
  // request therefore fails here and cannot schedule a second completion.
  if (pins(player).get(transaction) !== text(call.body).trim()) throw new HttpError(406, 'The PIN is wrong.');
  pins(player).delete(transaction);
  delete transaction.action;
  const pack = found(packOf('MB', transaction.itemRef));
  call.world.scheduleAt(call.world.now() + DELAY, () => completePayment(player, pack, transaction));
  return {};
});

/**
 * Searches only this player's transactions, so another player's GUID does not match.
 */
const named = (player: Player, guid: string): Transaction =>
  found(transactions(player).find((one) => one.guid === guid));
