import { type NativeRuntime, nativeRuntime } from '../platform/outside/native.ts';
import { settings } from '../platform/settings.ts';

/** Where the page runs. In the phone app, a field named after the platform is true as well. */
export interface Shell extends Partial<NativeRuntime> {
  isNative: boolean;
  /** The server's address under which the app finds the game's own files. */
  host: string;
  android?: true;
  ios?: true;
}

/** The page's head names it, too, to have the game's style sheet early. */
export const FYN_VERSION = '1.0.0';

/** Replaced by the boot. */
export const host = {
  nativeShell: { isNative: false, host: '' } as Shell,
};

/** Players' servers, as opposed to the machines of those who work on the game. */
export const isProduction = (name = location.hostname): boolean =>
  !name.startsWith('192.168.') && !settings.devDomainSuffixes.some((suffix) => name.endsWith(suffix));

/** Asks the phone app's runtime, where there is one, what the page runs in. */
export function findShell(): Shell {
  const runtime = nativeRuntime();
  const server = `${location.origin}/fyn5cap`;
  return runtime?.isNative
    ? Object.assign(runtime, { host: server, [runtime.platform]: true })
    : { isNative: false, host: server };
}

/** What the addresses of the game's own files begin with. Outside pages need the whole of it. */
export function getUrlPrefix(whole = false): string {
  if (host.nativeShell.isNative) return host.nativeShell.host;
  return whole ? `${location.origin}/fyn5` : '/fyn5';
}
