import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Plugin } from 'vite';
import { string } from '../src/core/strings.ts';
import '../src/fyn/shell/texts.ts';

/**
 * The oldest browsers that can run the game. Scripts, style sheets and pages are all built for them, and
 * `oldChromium.mjs` provides the first one for the end-to-end tests.
 */
const OLDEST = { chrome: 111, safari: 16, ios: 16 };
/** CSS features that older versions lack: Safari the first one, Chrome and Android's web view the second one. */
const REQUIRED_CSS = '(container-type: size) and (width: calc(1px * sin(1)))';

export const scriptTarget = Object.entries(OLDEST).map(([name, version]) => name + version);
export const styleTarget = {
  chrome: OLDEST.chrome << 16,
  safari: OLDEST.safari << 16,
  ios_saf: OLDEST.ios << 16,
};

/** The notice covers the page, and uses only CSS that browsers of any age support. */
const STYLE = `#tooOld {
  position: fixed;
  top: 0;
  left: 0;
  z-index: 1;
  box-sizing: border-box;
  width: 100%;
  height: 100%;
  margin: 0;
  padding: 35vh 10% 0;
  color: #43301d;
  background: #bfe9fb;
  font: 20px/1.4 sans-serif;
  text-align: center;
}
@supports ${REQUIRED_CSS} {
  #tooOld {
    display: none;
  }
}`;

const DICTIONARIES = join(import.meta.dirname, '../services/dictionaries');

/** Returns the notice in all languages of the game except English. */
const translations = (): Record<string, string> =>
  Object.fromEntries(
    readdirSync(DICTIONARIES).flatMap((file) => {
      const language = /^fyn\.(\w+)\.json$/.exec(file)?.[1];
      const text = language && JSON.parse(readFileSync(join(DICTIONARIES, file), 'utf8')).errorBrowser;
      return text ? [[language, text]] : [];
    }),
  );

/** Returns a script that translates the notice to the browser's language. Any browser can run it. */
const translationScript = (): string => `(function (texts) {
  var notice = document.getElementById('tooOld');
  var language = String(navigator.language).slice(0, 2);
  if (!texts[language]) return;
  notice.lang = language;
  notice.innerHTML = texts[language];
})(${JSON.stringify(translations())});`;

/**
 * Adds a notice to the pages that the browser is too old for the game. Such a browser may not even be able to parse the
 * game's script.
 */
export const unsupportedBrowserNotice = (): Plugin => ({
  name: 'furrowfen-unsupported-browser',
  transformIndexHtml: () => [
    { tag: 'style', children: STYLE, injectTo: 'head' },
    {
      tag: 'p',
      attrs: { id: 'tooOld', dir: 'auto' },
      children: string('errorBrowser'),
      injectTo: 'body-prepend',
    },
    { tag: 'script', children: translationScript(), injectTo: 'body-prepend' },
  ],
});
