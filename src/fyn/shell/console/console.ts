import { fyn } from '../../fyn.ts';
import { ErrorCodes } from '../../ui/screen/failures.ts';
import * as caches from './caches.ts';
import * as toolkit from './util.ts';

/** Makes caches and helpers available in the browser console, for developers. */
export async function openConsole(): Promise<void> {
  const [feedParser, { resetTutorial, showTutorial }] = await Promise.all([
    import('../../news/feedRows.ts'),
    import('../../tutorial/tutorial.ts'),
  ]);
  const Util = { ...toolkit, resetTutorial, showTutorial };
  Object.assign(fyn, caches);
  Object.assign(window, { Util, ErrorCodes, feedParser, theWallet: caches.theWallet });
}
