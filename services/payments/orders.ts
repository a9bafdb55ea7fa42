import { page } from '../outside/page.ts';
import { network } from '../server/router.ts';
import { newId } from '../server/values.ts';
import { stateOf, type World } from '../server/world.ts';

/**
 * Payments that the player has not confirmed yet. No real money is charged: the local services show their own page
 * instead of the payment service's.
 */

interface Order {
  what: string;
  price: string;
  approve: () => void;
  cancel?: () => void;
}

const orders = stateOf((_: World) => new Map<string, Order>());

/** Returns the URL of the page where the player pays or cancels. */
export function askForPayment(world: World, order: Order): string {
  const id = newId();
  orders(world).set(id, order);
  return `/portal/pay/${id}`;
}

network.on('GET', '/portal/pay/:order', ({ world, params }) => {
  const order = orders(world).get(params.order);
  if (!order) return page('This payment has already been confirmed or cancelled.');
  const form = (action: string, label: string): string =>
    `<form method="post" action="/portal/pay/${params.order}/${action}"><button>${label}</button></form>`;
  const text = `PayPal would ask you here to pay ${order.price} for ${order.what}.`;
  return page(text, form('approve', 'Pay') + form('cancel', 'Cancel'));
});

network.on('POST', '/portal/pay/:order/:decision', ({ world, params }) => {
  const order = orders(world).get(params.order);
  orders(world).delete(params.order);
  if (params.decision === 'approve') order?.approve();
  else order?.cancel?.();
  return page('Thank you. You can close this window.');
});
