import { network, Raw, Refusal } from '../ground/router.ts';

/** Outside parties, which cannot be reached from here: their requests fail, and their pages say what they are. */

export const unreachable = (): Refusal =>
  new Refusal(503, 'This belongs to an outside party, which cannot be reached here.');

const REQUESTS = [
  ['POST', '/2/paypal/:id'],
  ['POST', '/1/paypal/ec/reference/user/:id'],
  ['PATCH', '/1/paypal/ec/reference/:key'],
  ['DELETE', '/1/paypal/ec/reference/:key'],
  ['POST', '/1/transactions/:id'],
  ['POST', '/1/iab/:id'],
  ['POST', '/1/facebook/requests/:id'],
  ['POST', '/1/facebook/feeds/:id'],
  ['POST', '/1/twitter/tweets/:id'],
] as const;
for (const [method, path] of REQUESTS) {
  network.on(method, path, () => {
    throw unreachable();
  });
}

const PAGES = {
  '/ejs/twitlogin': 'Twitter would ask you here whether the game may know your account.',
  '/ejs/twitcb': 'Twitter would send you back to the game from here.',
  '/ejs/facebook': 'Facebook would ask you here whether the game may know your account.',
  '/ejs/close': 'A payment would end here.',
  '/portal/games': 'The maker’s games portal would open here.',
  '/portal/games/:game': 'The maker’s games portal would open another game here.',
  '/portal/wall/:page': 'Offers of other companies would be listed here.',
};
for (const [path, words] of Object.entries(PAGES)) {
  network.on('GET', path, () => new Raw('text/html; charset=utf-8', page(words)));
}

const page = (words: string): string => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Outside the game - Furrowfen</title>
<link rel="icon" href="/fyn5/img/favicon.png">
<link rel="stylesheet" href="/gc/kp/static/css/fyn.css">
<main class="plainpage">
<p>${words} This page only holds its place.</p>
<p><a href="/fyn5/">Back to the game</a></p>
</main>
</html>`;
