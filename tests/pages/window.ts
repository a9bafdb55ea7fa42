/*
 * Records the height of the game's element in `heights` whenever `Fullscreen` calls back or the
 * window reports `resized`.
 */
import { listen } from '../../src/platform/events.ts';
import { Fullscreen } from '../../src/widgets/fullscreen.ts';

const main = document.getElementById('game') ?? document.body;
const heights: number[] = [];
const note = (): void => void heights.push(main.offsetHeight);

Object.assign(window, { heights });
Fullscreen.hideAddressBar('game', false, note);
listen(window, 'resized', note);
