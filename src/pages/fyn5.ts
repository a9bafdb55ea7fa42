import { boot } from '../fyn/shell/boot.ts';
import { isVisible } from '../platform/dom.ts';

const refusal = document.getElementById('tooOld');
// If the page shows that the browser is too old, the game does not start: it would only report errors.
if (!refusal || !isVisible(refusal)) boot();
