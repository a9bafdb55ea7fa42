import { game } from '../game/service.ts';
import { own } from '../ground/router.ts';
import { inventory } from './barn.ts';

game.on('GET', '/1/user/:owner/inventory', (call) => inventory(own(call)));
