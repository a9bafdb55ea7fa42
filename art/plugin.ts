/*
 * Connects the drawings with Vite. The function file() turns an address into content, and both the
 * development server and the build use it: the server on request, the build for the whole
 * catalogue. The build also makes packs first, whose names the page then receives as link tags.
 * Pictures of items take a separate path through items(), which also works in the preview server.
 */
import { createHash } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { createRequire } from 'node:module';
import { availableParallelism } from 'node:os';
import { extname } from 'node:path';
import type { Connect, Plugin } from 'vite';
import { catalogue } from './catalogue.ts';
import { CAT_FILES } from './characters/cat.ts';
import { FONTS, LICENCES, woffToTtf } from './fonts.ts';
import { itemAt } from './items.ts';
import { inline, joined, PACKS, TYPES } from './pack.ts';
import { png, renderCached } from './rendering.ts';
import type { Drawing } from './svg.ts';

/**
 * Also decides what the development server looks up: requests with other extensions go straight to
 * the next handler.
 */
const FILE_TYPES: Record<string, string> = {
  ...TYPES,
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.ttf': 'font/ttf',
  '.json': 'application/json',
  '.atlas': 'text/plain',
};

/**
 * Vite plugin that renders all pictures of the game, and provides them and the fonts at the addresses that the game
 * requests.
 */
export function art(): Plugin {
  // The slash at the end marks the path as a folder. Without it, the search for packages would
  // start in the parent folder.
  const require = createRequire(`${process.cwd()}/`);
  // Filled at the first use and then shared by the hooks, since file() and the page both need it.
  let drawings: Map<string, Drawing> | undefined;
  let dev = false;
  /** The files with the pictures for the start of the built game, by the name of the pack. */
  let packs: [name: string, file: string][] = [];

  const file = async (address: string): Promise<Buffer | undefined> => {
    const type = extname(address);
    // Fonts are listed without their extension, because one source file serves both formats: it is
    // stored as WOFF and converted for .ttf.
    const font = FONTS[address.slice(0, -type.length)];
    if (font) {
      const woff = await readFile(require.resolve(font));
      return type === '.ttf' ? woffToTtf(woff) : woff;
    }
    const text = CAT_FILES[address];
    if (text) return Buffer.from(text);
    drawings ??= catalogue();
    const drawing = drawings.get(address);
    return drawing && renderCached(drawing, type);
  };

  return {
    name: 'furrowfen-art',

    configResolved({ command }) {
      // Vite calls buildStart for the development server too, and this flag makes it return early
      // there.
      dev = command === 'serve';
    },

    // The void matters: Vite calls a function returned from this hook later, and use() returns the
    // middleware app, which is itself a function.
    configurePreviewServer: ({ middlewares }) => void middlewares.use(items),

    configureServer({ middlewares }) {
      middlewares.use(items);
      middlewares.use(async (request, response, next) => {
        try {
          // Malformed escapes make decodeURI throw. The try block passes that on to next(), since
          // a rejected promise would leave the request without an answer.
          const address = decodeURI((request.url ?? '').replace(/\?.*$/, ''));
          const type = FILE_TYPES[extname(address)];
          const content = type && (await file(address));
          if (!content) return next();
          response.setHeader('Content-Type', type);
          response.end(content);
        } catch (error) {
          next(error);
        }
      });
    },

    async buildStart() {
      if (dev) return;
      drawings = catalogue();
      const pictureAt = async (address: string): Promise<Buffer> => (await file(address)) ?? Buffer.alloc(0);
      const making = Object.entries(PACKS).map(async ([name, pictures]): Promise<(typeof packs)[number]> => {
        const source = await joined(pictures, catalogue(), pictureAt);
        // The name changes with the content, so browsers can keep a pack for long and still get a
        // new one.
        const hash = createHash('sha1').update(source).digest('hex').slice(0, 8);
        const fileName = `fyn5/assets/${name}-${hash}.pack`;
        this.emitFile({ type: 'asset', fileName, source });
        return [name, fileName];
      });
      // Keeps the order of PACKS, whichever finishes first. The tags of the page are made from
      // this list, which stays empty during development.
      packs = await Promise.all(making);
    },

    transformIndexHtml: {
      order: 'pre',
      handler(html) {
        drawings ??= catalogue();
        const drawn = (address: string): string => inline(drawings?.get(address)?.frames[0] ?? '');
        return {
          // The page itself contains the pictures of the first screen, so that it appears without further requests.
          html: html.replace(/\/fyn5\/(land\/\w+|img\/fyn_logo)\.png/g, drawn),
          tags: packs.map(([name, file]) => ({
            tag: 'link',
            attrs: { rel: `${name}-pack`, href: `/${file}` },
            injectTo: 'head',
          })),
        };
      },
    },

    async generateBundle() {
      const fonts = Object.keys(FONTS).flatMap((base) => [`${base}.woff`, `${base}.ttf`]);
      const addresses = [...catalogue().keys(), ...fonts, ...Object.keys(CAT_FILES)];
      const work = async (): Promise<void> => {
        // All workers take from one list. Nothing can interrupt pop(), so no address is handled
        // twice, and each worker ends when the list is empty.
        for (let address = addresses.pop(); address; address = addresses.pop()) {
          const source = await file(address);
          // Names of emitted files must be relative, so the leading slash is removed.
          if (source) this.emitFile({ type: 'asset', fileName: address.slice(1), source });
        }
      };
      await Promise.all(Array.from({ length: availableParallelism() }, work));
      this.emitFile({ type: 'asset', fileName: 'licences.txt', source: await licences(require) });
    },
  };
}

/**
 * Replaces the server with the pictures of items. They are rendered on request, because there are too many combinations
 * of states.
 */
async function items(
  request: Connect.IncomingMessage,
  response: ServerResponse,
  next: Connect.NextFunction,
): Promise<void> {
  try {
    const picture = itemAt(request.url ?? '');
    if (!picture) return next();
    const content = await png(picture);
    response.setHeader('Content-Type', 'image/png');
    response.setHeader('Cache-Control', 'max-age=3600');
    response.end(content);
  } catch (error) {
    next(error);
  }
}

async function licences(require: NodeRequire): Promise<string> {
  // A licence that cannot be read rejects the promise and stops the build, so the list is never
  // published incomplete.
  const parts = Object.entries(LICENCES).map(
    async ([name, licence]) => `${name}\n\n${await readFile(require.resolve(licence), 'utf8')}`,
  );
  return (await Promise.all(parts)).join('\n\n----------------------------------------\n\n');
}
