// `npm start` builds the game and serves it with its local services; `npm run dev` serves it from its sources.
import { needPackages, root } from './setup.mjs';

needPackages();
const { build, createServer, preview } = await import('vite');
const port = Number(process.env.PORT ?? 8080);
const common = { root, logLevel: 'warn' };

if (process.argv.includes('--dev')) {
  const server = await createServer({ ...common, server: { port, strictPort: true } });
  await server.listen();
} else {
  console.log('Building the game ...');
  await build(common);
  await preview({ ...common, preview: { port, strictPort: true } });
}
console.log(`Furrowfen is ready at http://localhost:${port}/fyn5/`);
