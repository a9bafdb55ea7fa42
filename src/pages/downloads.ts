/*
 * Redirects to the store or game at once, as no badge place is passed.
 */
import { download } from './landing.ts';

download();
