import { on, own } from './router.ts';

/** The players' credits. Buying them takes outside parties. */

on('GET', '/1/wallets/*', (call) => ({ points: own(call).points }));
on('GET', '/1/transactions/*', (call) => {
  own(call);
  return [];
});
on('GET', '/1/pricepoints/paypal/US', () => []);
/** The client adds to this address what the wall wants to know of the player. */
on('GET', '/1/walls/*', (call) => `/portal/wall/panel.php?uid=${own(call).userId}`);
