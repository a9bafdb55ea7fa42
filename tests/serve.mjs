// Serves the built game to the plays, or its sources: on a free port, and as long as whoever started it is there.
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
