import { boot } from '../fyn/shell/boot.ts';
import { isVisible } from '../platform/dom.ts';

const notice = document.getElementById('tooOld');
// In an unsupported browser, the page shows a notice, and the game would only report errors.
if (!notice || !isVisible(notice)) boot();
