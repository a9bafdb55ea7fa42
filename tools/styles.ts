import { readdir, readFile } from 'node:fs/promises';
import { relative, resolve, sep } from 'node:path';
import { transform } from 'lightningcss';
import type { Plugin } from 'vite';
import { styleTarget } from './browsers.ts';

/** The style sheets that pages load. Each one joins the style sheets of these source folders. */
const SHEETS: Record<string, string[]> = {
  'gc/kp/static/css/fyn.css': ['src/platform', 'src/core', 'src/widgets', 'src/kp'],
  // This game never uses these styles, so its start does not load them.
  'gc/kp/static/css/family.css': ['src/kp/family'],
  // The shared styles come first, so that each screen can override them.
  'fyn5/css/app.css': ['src/fyn/ui', 'src/fyn'],
  // For pages around the game that show its popups and have no styles of their own.
  'gc/kp/static/css/popup.css': ['src/platform', 'src/widgets'],
};
/** Defines the values that all other style sheets use. */
const VALUES = 'src/platform/values.css';

/** Joins the style sheets. The dev server reloads the page when one of them is changed, added or removed. */
export function styles(): Plugin {
  let root = '';
  return {
    name: 'furrowfen-styles',

    configResolved(config) {
      root = config.root;
    },

    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        const sheet = (request.url ?? '').replace(/^\/|\?.*$/g, '');
        if (!(sheet in SHEETS)) return next();
        response.setHeader('Content-Type', 'text/css');
        response.end(await joined(root, sheet));
      });
      server.watcher.on('all', (_, file) => {
        if (file.endsWith('.css')) server.ws.send({ type: 'full-reload' });
      });
    },

    async generateBundle() {
      for (const fileName of Object.keys(SHEETS)) {
        const code = Buffer.from(await joined(root, fileName));
        this.emitFile({
          type: 'asset',
          fileName,
          source: transform({ filename: fileName, code, minify: true, targets: styleTarget }).code,
        });
      }
    },
  };
}

async function joined(root: string, sheet: string): Promise<string> {
  const folders = SHEETS[sheet] ?? [];
  const values = resolve(root, VALUES);
  const found = await Promise.all(folders.map((folder) => sheetsIn(resolve(root, folder))));
  // A folder inside one of these may belong to another style sheet.
  const others = Object.values(SHEETS)
    .flat()
    .filter((other) => folders.some((folder) => other.startsWith(`${folder}/`)) && !folders.includes(other));
  const files = [...new Set(found.flat())]
    .filter((file) => !others.some((folder) => file.startsWith(resolve(root, folder) + sep)))
    .sort((a, b) => Number(b === values) - Number(a === values));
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
