// `npm run derby` builds the derby without a screen, for programs that play it: see `src/fyn/derby/headless.ts`.
import { needPackages, root } from './setup.mjs';

needPackages();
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
console.log("Ready: import { Card, Derby } from 'furrowfen-client/derby'");
