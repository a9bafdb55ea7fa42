import type { Next } from '../../core/flow.ts';
import { GC } from '../../core/gc.ts';
import { string } from '../../core/strings.ts';
import { openOutside, storeUrl } from '../../platform/address.ts';
import { callExternal } from '../../platform/outside/callExternal.ts';
import { nativeCall } from '../../platform/outside/native.ts';
import type { GameConfig } from '../../vod/records.ts';
import { id, mark, record, text } from '../../vod/shapes.ts';
import { CONFIG, type Platform, readAbilities, versionNumber } from '../config.ts';
import { ask } from '../ui/dialogs/ask.ts';

/** The version of the phone app. */

function _version(success: (version?: string) => void, fail: () => void): void {
  callExternal((answered) => {
    const take = answered((version?: unknown) => success(id(version)));
    const refused = answered(fail);
    if (window.GVod) return window.GVod.version(take);
    const call = nativeCall();
    if (!call) return refused();
    call(take, refused, 'Vod', 'version', []);
  }, fail);
}

interface Update {
  version?: string;
  /** The player cannot decline the update. */
  force?: 1;
  url?: string;
}
const updateShape = record<Update>({}, { version: id, force: mark, url: text });

/** Finds out which features the phone app has, and offers its update. */
export function checkVersion(game: GameConfig, next: Next): void {
  const take = (version?: string): void => {
    if (!version) return next();
    GC.native.version = version;
    const platform: Platform = GC.android ? 'android' : GC.apple ? 'ios' : 'other';
    const update = updateShape(game[platform]);
    const number = versionNumber(version);
    if (!number || !update?.version) return next();
    Object.assign(CONFIG, readAbilities(version, platform));
    if (number < (versionNumber(update.version) ?? 0)) offer(update, next);
    else next();
  };
  _version(take, () => next());
}

/**
 * Offers an update. Asks again after the player has agreed, as the store may fail to open, or the player may return
 * without the update.
 */
function offer(update: Update, next: Next): void {
  const { force, url } = update;
  const question = string(force ? 'msgUpgradeForce' : 'msgUpgrade');
  const open = (): void => {
    if (!force && !storeUrl(url)) return next();
    openOutside(url, '_system')?.addEventListener('exit', () => location.reload());
    offer(update, next);
  };
  ask({ title: string('titleUpgrade'), text: question, nocancel: Boolean(force) }, open, next);
}
