// Serves the built game for the tests, or its sources with the argument "sources". It uses a free port, and exits
// together with the process that started it.
import { createServer, preview } from 'vite';
import { root } from '../tools/setup.mjs';

process.stdin.on('end', () => process.exit()).resume();

const common = { root, logLevel: 'warn' };
const anywhere = { port: 0, strictPort: false };
const server =
  process.argv[2] === 'sources'
    ? await createServer({ ...common, server: anywhere }).then((sources) => sources.listen())
    : await preview({ ...common, preview: anywhere });
console.log(`Port ${server.httpServer.address().port}`);
