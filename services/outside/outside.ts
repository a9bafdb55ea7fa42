/*
 * Registers the addresses of external services on the network router. Each listed request throws a
 * new 503 error from `unreachable`, and each listed page is a sentence wrapped by `page` when it
 * is asked for. Everything is registered when the module loads, so importing it is enough.
 */
import { HttpError, network } from '../server/router.ts';
import { page } from './page.ts';

/** External services that are not available locally. Their requests fail, and their pages show a placeholder. */

export const unreachable = (): HttpError =>
  new HttpError(503, 'This external service is not available locally.');

/**
 * `as const` keeps the method as the literal type 'POST' instead of a plain string when the pairs
 * are taken apart below.
 */
const REQUESTS = [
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
  '/sa/FYN/ClodDale/forwardToZelv': 'Your phone company would put credits on your phone bill here.',
  '/ejs/close': 'A payment would end here.',
  '/sa/fyn/': 'Your phone company would hand over here what you have paid with your phone bill.',
  '/sa/FYN/ClodDale/promoConfirm':
    'You would enter a code here, and what it brings would come into your barn.',
  '/u/:page': 'The maker’s other game, Mewheist, would tell you here what it offers to farmers.',
  '/portal/games': 'The maker’s games portal would open here.',
  '/portal/games/:game': 'The maker’s games portal would open another game here.',
  '/portal/wall/:page': 'Offers of other companies would be listed here.',
};
for (const [path, words] of Object.entries(PAGES)) {
  network.on('GET', path, () => page(words));
}
