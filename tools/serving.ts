import { copyFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Connect, Plugin } from 'vite';

/** A hash in the name, or a version in the query: other content would have another address. */
const LASTING = /-[\w-]{8}\.\w+$|\?(seed|v)=\d+$/;
const YEAR = 31_536_000;

/** Serves files as players' servers do: what never changes stays in the browser. */
export function serving(): Plugin {
  return {
    name: 'furrowfen-serving',
    configureServer: ({ middlewares }) => void middlewares.use(addSlash).use(openInMessenger),
    // A messenger opens the same page under a name of its own.
    writeBundle: ({ dir = '' }) => copyFile(join(dir, 'fyn5/index.html'), join(dir, 'fyn5/index-kik.html')),
    configurePreviewServer({ middlewares }) {
      middlewares.use(addSlash);
      middlewares.use((request, response, next) => {
        if (LASTING.test(request.url ?? ''))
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

/** The game's address is a folder, also for who forgets the last slash. */
const addSlash: Connect.NextHandleFunction = (request, response, next) => {
  const [, page, query = ''] = /^(\/fyn5(?:cap)?)(\?.*)?$/.exec(request.url ?? '') ?? [];
  if (!page) return next();
  response.writeHead(302, { Location: `${page}/${query}` }).end();
};
