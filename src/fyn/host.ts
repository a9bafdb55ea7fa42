import { type NativeRuntime, nativeRuntime } from '../platform/outside/native.ts';
import { settings } from '../platform/settings.ts';

/** The environment of the page. In the phone app, a field named after the platform is true as well. */
export interface Shell extends Partial<NativeRuntime> {
  isNative: boolean;
  /** Base URL of the game's own files in the phone app. */
  host: string;
  android?: true;
  ios?: true;
}

/** The page's head contains the same version, to load the game's style sheet early. */
export const FYN_VERSION = '1.0.0';

/** The startup code replaces this default. */
export const host = {
  nativeShell: { isNative: false, host: '' } as Shell,
};

/** Returns whether the page runs on a public server, not on a developer's machine. */
export const isProduction = (name = location.hostname): boolean =>
  !name.startsWith('192.168.') && !settings.devDomainSuffixes.some((suffix) => name.endsWith(suffix));

/** Detects the environment, with the help of the phone app's runtime if there is one. */
export function findShell(): Shell {
  const runtime = nativeRuntime();
  const server = `${location.origin}/fyn5cap`;
  return runtime?.isNative
    ? Object.assign(runtime, { host: server, [runtime.platform]: true })
    : { isNative: false, host: server };
}

/** Returns the prefix for URLs of the game's own files. With `whole`, it works on external pages, too. */
export function getUrlPrefix(whole = false): string {
  if (host.nativeShell.isNative) return host.nativeShell.host;
  return whole ? `${location.origin}/fyn5` : '/fyn5';
}
