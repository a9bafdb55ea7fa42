/*
 * Shows the phone's store badge in the `download` element, or redirects at once.
 */
import { download } from './landing.ts';

download(document.getElementById('download'));
