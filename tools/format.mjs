// `npm run format` formats the code and fixes what the linter can fix.
import { installPackages, run } from './setup.mjs';

installPackages();
if (!run('npx', ['biome', 'check', '--write'])) process.exit(1);
