import { copyFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Connect, Plugin } from 'vite';

/**
 * The build's own files have a hash in their name, others have a version or build number in the query: the content at such
 * a URL never changes. A seed of up to three digits is a random number, with which the phone app requests the current
 * style sheet.
 */
const IMMUTABLE = /\/(js|assets)\/.*-[\w-]{8}\.\w+$|\?(seed=\d{4,}|v=\d+)$/;
const YEAR = 31_536_000;

/** Serves files like the production servers: browsers cache files that never change. */
export function serving(): Plugin {
  return {
    name: 'furrowfen-serving',
    configureServer: ({ middlewares }) => void middlewares.use(addSlash).use(openInMessenger),
    // The messenger opens the same page under another name.
    writeBundle: ({ dir = '' }) => copyFile(join(dir, 'fyn5/index.html'), join(dir, 'fyn5/index-kik.html')),
    configurePreviewServer({ middlewares }) {
      middlewares.use(addSlash);
      middlewares.use((request, response, next) => {
        if (IMMUTABLE.test(request.url ?? ''))
          response.setHeader('Cache-Control', `public, max-age=${YEAR}, immutable`);
        next();
      });
    },
  };
}

const openInMessenger: Connect.NextHandleFunction = (request, _, next) => {
  request.url = request.url?.replace(/^(\/fyn5\/index)-kik(?=\.html)/, '$1');
  next();
};

/** Adds a missing slash to the end of the game's address, which is a folder. */
const addSlash: Connect.NextHandleFunction = (request, response, next) => {
  const [, page, query = ''] = /^(\/fyn5(?:cap)?)(\?.*)?$/.exec(request.url ?? '') ?? [];
  if (!page) return next();
  response.writeHead(302, { Location: `${page}/${query}` }).end();
};
