import { defineConfig } from 'vite';
import { art } from './art/plugin.ts';
import { localServices } from './services/plugin.ts';
import { scriptTarget, unsupportedBrowserNotice } from './tools/browsers.ts';
import { chunks } from './tools/chunks.ts';
import { clientCredential, credentialNotice } from './tools/clientCredential.ts';
import { serving } from './tools/serving.ts';
import { styles } from './tools/styles.ts';

/** The game itself, and the pages around it. */
const PAGES = ['index', 'dl', 'downloads', 'idownload', 'invitedownload', 'paypal-redirect'];

export default defineConfig({
  plugins: [serving(), localServices(), art(), styles(), unsupportedBrowserNotice(), credentialNotice()],
  define: {
    'import.meta.env.VITE_CLIENT_CREDENTIAL': JSON.stringify(clientCredential()),
    // A number for each build, so that browsers do not mix the files of two builds.
    'import.meta.env.VITE_REVISION': JSON.stringify(String(Date.now())),
  },
  build: {
    target: scriptTarget,
    // With so few files, browsers without support for preloading lose little.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: Object.fromEntries(PAGES.map((page) => [page, `fyn5/${page}.html`])),
      // Neither is a fault: the first build takes long because it draws the pictures, and some dynamic imports lead to
      // modules that are loaded already.
      checks: { bundlerTimings: false, ineffectiveDynamicImport: false },
      output: {
        entryFileNames: 'fyn5/js/[name]-[hash].js',
        chunkFileNames: 'fyn5/js/[name]-[hash].js',
        assetFileNames: 'fyn5/assets/[name]-[hash][extname]',
        codeSplitting: { groups: chunks(import.meta.dirname) },
      },
    },
  },
  server: { port: 8080, strictPort: true },
  preview: { port: 8080, strictPort: true },
});
