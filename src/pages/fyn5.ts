import { boot } from '../fyn/shell/boot.ts';
import { isVisible } from '../platform/dom.ts';

const refusal = document.getElementById('tooOld');
// Whose browser is too old has been told so. What fails there is no news.
if (!refusal || !isVisible(refusal)) boot();
