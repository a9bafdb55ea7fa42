// `npm run format` formats the code and mends what the linter can.
import { needPackages, run } from './setup.mjs';

needPackages();
if (!run('npx', ['biome', 'check', '--write'])) process.exit(1);
