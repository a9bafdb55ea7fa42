import { Utils } from '../core/language.ts';
import { path } from '../core/path.ts';

/** The payment provider comes back here once the player has agreed to something, or not. The page then closes itself. */

const OPEN = 5000;
/** Their purchases are completed elsewhere. */
const OTHERS = ['loot', 'vip'];
/** What the page says, in each language: of the dictionaries, the build takes only this line. */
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
