// `npm start` builds the game and serves it with its local services; `npm run dev` serves it from its sources.
import { createServer as createTcpServer } from 'node:net';
import { installPackages, root } from './setup.mjs';

const port = Number(process.env.PORT || 8080);
const isDev = process.argv.includes('--dev');
await checkPort(port);
installPackages();
const { build, createServer, preview } = await import('vite');
const common = { root, logLevel: 'warn' };

if (isDev) {
  const server = await createServer({ ...common, server: { port, strictPort: true } });
  await server.listen();
} else {
  console.log('Building the game ...');
  await build(common);
  await preview({ ...common, preview: { port, strictPort: true } });
}
console.log(`Furrowfen is ready at http://localhost:${port}/fyn5/`);

/** Checks that the port is free before the build starts, since the build takes some time. */
function checkPort(port) {
  if (!(Number.isInteger(port) && port > 0 && port < 65_536)) {
    console.error(`PORT must be a number from 1 to 65535, not "${process.env.PORT}".`);
    process.exit(1);
  }
  return new Promise((resolve) => {
    const probe = createTcpServer().once('error', ({ code }) => {
      console.error(
        `Port ${port} cannot be used (${code}). Choose another one: PORT=${port + 1} npm ${isDev ? 'run dev' : 'start'}`,
      );
      process.exit(1);
    });
    probe.listen(port, () => probe.close(resolve));
  });
}
