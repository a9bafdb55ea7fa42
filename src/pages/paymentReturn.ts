import { Utils } from '../core/language.ts';
import { path } from '../core/path.ts';

/**
 * The payment provider redirects here after the player has agreed or cancelled. The page reports the result to the
 * server, and then closes itself.
 */

const CLOSE_DELAY = 5000;
/** Groups of payments that are completed elsewhere. */
const OTHER_GROUPS = ['loot', 'vip'];
/** The text of the page in each language. The build includes only this entry of each dictionary. */
const TEXTS = import.meta.glob<string>('/services/dictionaries/fyn.*.json', {
  import: 'msgClosing',
  eager: true,
});
const language = Utils.languageId();
const text = TEXTS[`/services/dictionaries/fyn.${language}.json`];
if (text) {
  document.documentElement.lang = language;
  document.querySelector('h1')?.replaceChildren(text);
}

const query = new URLSearchParams(location.search);
const token = query.get('token');
if (token && !OTHER_GROUPS.includes(query.get('group') ?? '')) {
  const method = query.get('cancel') ? 'DELETE' : 'PATCH';
  fetch(path`/1/paypal/ec/reference/${token}`, { method, keepalive: true }).catch(() => {});
}
setTimeout(() => window.close(), CLOSE_DELAY);
