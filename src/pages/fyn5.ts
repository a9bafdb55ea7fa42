import { boot } from '../fyn/shell/boot.ts';

boot();
