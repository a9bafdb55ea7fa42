// `npm run derby` builds the derby without its user interface, for programs that play it: see
// `src/fyn/derby/headless.ts`.
import { installPackages, root, run } from './setup.mjs';

installPackages();
const { build } = await import('vite');
await build({
  root,
  configFile: false,
  publicDir: false,
  logLevel: 'warn',
  build: {
    ssr: true,
    outDir: 'build',
    target: 'node20',
    rolldownOptions: { input: { derby: 'src/fyn/derby/headless.ts' } },
  },
});
if (!run('npx', ['tsc', '--project', 'tools/derby.json'])) process.exit(1);
console.log("Ready: import { Card, Derby } from 'furrowfen-client/derby'");
