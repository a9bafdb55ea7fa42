/*
 * Answers the requests about money: the wallet reports its points, while the lists of transactions
 * and price points are empty. Payment and social posts are refused with 503, and the pages a
 * browser would be sent to hold one sentence each. The two loops at the end register these
 * addresses from tables, so another one needs only an entry there.
 */
import { me, on, Raw, Refusal } from './router.ts';
import { own } from './session.ts';

/** Money moves only through outside parties, which cannot be reached here. */
const NO_PAYMENTS = 'Payments belong to an outside party, which cannot be reached here.';

on('GET', '/1/wallets/*', (call) => ({ points: own(call).points }));
on('GET', '/1/transactions/*', (call) => {
  own(call);
  return [];
});
on('GET', '/1/pricepoints/paypal/US', () => []);
on('GET', '/1/walls/*', (call) => {
  me(call);
  // Leads to the placeholder registered below under `/portal/wall`.
  return '/portal/wall?panel.php';
});
for (const path of [
  '/2/paypal/*',
  '/1/iab/*',
  '/1/facebook/requests/*',
  '/1/facebook/feeds/*',
  '/1/twitter/tweets/*',
]) {
  on('POST', path, () => {
    throw new Refusal(503, NO_PAYMENTS);
  });
}

const PAGES: Record<string, string> = {
  '/ejs/twitlogin': 'Twitter would ask you here whether the game may know your account.',
  '/ejs/twitcb': 'Twitter would send you back to the game from here.',
  '/ejs/facebook': 'Facebook would ask you here whether the game may know your account.',
  '/ejs/close': 'Your payment would end here. You can close this page.',
  '/portal/games': 'The maker’s games portal would open here.',
  '/portal/wall': 'Offers of other companies would be listed here.',
};

for (const [path, words] of Object.entries(PAGES)) {
  on(
    'GET',
    path,
    () => new Raw('text/html; charset=utf-8', `<!doctype html><title>Stand-in</title><p>${words}</p>`),
  );
}
