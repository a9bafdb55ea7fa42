import { on, Raw, Refusal } from './router.ts';

/** Outside parties, which cannot be reached from here: their requests fail, and their pages say what they are. */

export const unreachable = (): Refusal =>
  new Refusal(503, 'This belongs to an outside party, which cannot be reached here.');

const REQUESTS = [
  '/2/paypal/*',
  '/1/paypal/ec/reference/user/*',
  '/1/transactions/*',
  '/1/iab/*',
  '/1/facebook/requests/*',
  '/1/facebook/feeds/*',
  '/1/twitter/tweets/*',
];
for (const path of REQUESTS) {
  on('POST', path, () => {
    throw unreachable();
  });
}

const PAGES = {
  '/ejs/twitlogin': 'Twitter would ask you here whether the game may know your account.',
  '/ejs/twitcb': 'Twitter would send you back to the game from here.',
  '/ejs/facebook': 'Facebook would ask you here whether the game may know your account.',
  '/ejs/close': 'A payment would end here.',
  '/portal/games': 'The maker’s games portal would open here.',
  '/portal/games/*': 'The maker’s games portal would open another game here.',
  '/portal/wall/*': 'Offers of other companies would be listed here.',
};
for (const [path, words] of Object.entries(PAGES)) {
  // `page` has to be called inside the handler. It is a constant defined further down, so calling
  // it while this loop runs would throw a ReferenceError.
  on('GET', path, () => new Raw('text/html; charset=utf-8', page(words)));
}

const page = (words: string): string => `<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width">
<title>Stand-in</title>
<p>${words} This page only holds its place.</p>
<p><a href="/fyn5/">Back to the game</a></p>
</html>`;
