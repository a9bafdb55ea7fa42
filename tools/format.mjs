// `npm run format` formats the code and fixes what the linter can fix.
import { needPackages, run } from './setup.mjs';

needPackages();
if (!run('npx', ['biome', 'check', '--write'])) process.exit(1);
