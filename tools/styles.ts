import { readdir, readFile } from 'node:fs/promises';
import { relative, resolve } from 'node:path';
import { transform } from 'lightningcss';
import type { Plugin } from 'vite';

/** The style sheets that pages ask for, each joined from those that lie beside the code of these folders. */
const SHEETS: Record<string, string[]> = {
  'gc/kp/static/css/fyn.css': ['src/platform', 'src/core', 'src/widgets', 'src/kp'],
  // What all screens share comes first, so that each can change it for itself.
  'fyn5/css/app.css': ['src/fyn/ui', 'src/fyn'],
  // For pages around the game that show its popups and have no look of their own.
  'gc/kp/static/css/popup.css': ['src/platform', 'src/widgets'],
};
/** What all other sheets take their values from. */
const FIRST = 'values.css';

/** Joins the style sheets of the rooms; the dev server reloads the page when one of them changes, comes or goes. */
export function styles(): Plugin {
  let root = '';
  return {
    name: 'furrowfen-styles',

    configResolved(config) {
      root = config.root;
    },

    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        const folders = SHEETS[(request.url ?? '').replace(/^\/|\?.*$/g, '')];
        if (!folders) return next();
        response.setHeader('Content-Type', 'text/css');
        response.end(await joined(root, folders));
      });
      server.watcher.on('all', (_, file) => {
        if (file.endsWith('.css')) server.ws.send({ type: 'full-reload' });
      });
    },

    async generateBundle() {
      for (const [fileName, folders] of Object.entries(SHEETS)) {
        const code = Buffer.from(await joined(root, folders));
        this.emitFile({
          type: 'asset',
          fileName,
          source: transform({ filename: fileName, code, minify: true }).code,
        });
      }
    },
  };
}

async function joined(root: string, folders: string[]): Promise<string> {
  const found = await Promise.all(folders.map((folder) => sheetsIn(resolve(root, folder))));
  const files = [...new Set(found.flat())].sort(
    (a, b) => Number(b.endsWith(FIRST)) - Number(a.endsWith(FIRST)),
  );
  const sheets = files.map(async (file) => `/* ${relative(root, file)} */\n${await readFile(file, 'utf8')}`);
  return (await Promise.all(sheets)).join('\n');
}

async function sheetsIn(folder: string): Promise<string[]> {
  const files = await readdir(folder, { recursive: true }).catch(() => []);
  return files
    .filter((file) => file.endsWith('.css'))
    .sort()
    .map((file) => resolve(folder, file));
}
