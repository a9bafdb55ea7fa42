import { Utils } from '../core/language.ts';
import { path } from '../core/path.ts';

/**
 * The payment provider redirects here after the player has agreed or cancelled. The page reports the result to the
 * server, and then closes itself.
 */

const OPEN = 5000;
/** Groups of payments that are completed elsewhere. */
const OTHERS = ['loot', 'vip'];
/** The text of the page in each language. The build includes only this entry of each dictionary. */
const LINES = import.meta.glob<string>('/services/dictionaries/fyn.*.json', {
  import: 'msgClosing',
  eager: true,
});
const language = Utils.languageId();
const line = LINES[`/services/dictionaries/fyn.${language}.json`];
if (line) {
  document.documentElement.lang = language;
  document.querySelector('h1')?.replaceChildren(line);
}

const query = new URLSearchParams(location.search);
const token = query.get('token');
if (token && !OTHERS.includes(query.get('group') ?? '')) {
  const method = query.get('cancel') ? 'DELETE' : 'PATCH';
  fetch(path`/1/paypal/ec/reference/${token}`, { method, keepalive: true }).catch(() => {});
}
setTimeout(() => window.close(), OPEN);
