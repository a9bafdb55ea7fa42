import { retryWhenOnline, waitForConnection } from '../core/connection.ts';
import { string } from '../core/strings.ts';
import { loadErrors } from './models/loadErrors.ts';
import { ask } from './ui/dialogs/ask.ts';
import { opening } from './ui/screen/opening.ts';
import { mainArea, openInLoadingElement, waitPanel } from './ui/screen/screen.ts';

/** Milliseconds. Used if the browser has no `requestIdleCallback`. */
const PAUSE = 200;

type Operation = (...args: never[]) => unknown;
type OperationsOf<M> = { [K in keyof M]: M[K] extends Operation ? K : never }[keyof M];
type Opened<F> = F extends (...args: infer A) => infer R ? (...args: A) => Promise<Awaited<R>> : never;

/** Lazily loaded modules by their import function; undefined until they are loaded. A loaded module opens at once. */
const lazyModules = new Map<() => Promise<unknown>, unknown>();

/**
 * Called when a module cannot be loaded, with a function that tries again. Modules that load in the background pass
 * `retryWhenOnline`. For all others, the player gets an error message with a retry.
 */
type OnLoadError = (again: () => void) => void;

const offerRetry: OnLoadError = (again) => loadErrors.offerRetry({ unreachable: true }, again);

async function loadModule<M>(load: () => Promise<M>, onLoadError: OnLoadError): Promise<M> {
  const module = await load().catch(async () => {
    if (await waitForConnection()) return loadModule(load, onLoadError);
    // The server is available. Try once more, because the connection may have just come back.
    if (await isPageAvailable()) return load();
    return new Promise<M>((done) => onLoadError(() => done(loadModule(load, onLoadError))));
  });
  lazyModules.set(load, module);
  return module;
}

/**
 * Returns whether the server still has the page. If it has the page but not the module, there is a new version of the
 * game.
 */
const isPageAvailable = (): Promise<boolean> =>
  fetch(location.pathname, { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  );

const idle = (): Promise<unknown> =>
  new Promise((done) =>
    'requestIdleCallback' in window ? requestIdleCallback(done) : setTimeout(done, PAUSE),
  );

/** Loads several modules in parallel, as soon as the current screen has been painted. */
export async function preloadModules(loads: readonly (() => Promise<unknown>)[]): Promise<void> {
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
  await Promise.all(loads.map(preload));
}

/**
 * Loads all modules one after the other while the page is idle, so that the player does not have to wait for them
 * later.
 */
export async function preloadAllModules(): Promise<void> {
  for (const load of lazyModules.keys()) {
    await idle();
    await preload(load);
  }
}

/** Ignores errors. If a module cannot be loaded, the player gets a message when they open it. */
async function preload(load: () => Promise<unknown>): Promise<void> {
  await loadModule(load, retryWhenOnline).catch(() => {});
}

/**
 * Returns a function that calls an operation of another module, and loads the module at the first call. The operation
 * runs even if the player has opened another screen meanwhile. If the module cannot be loaded, the player gets an error
 * message, unless `onLoadError` handles it. The promise then rejects, for callers with an alternative.
 */
export function lazyOperation<M, K extends OperationsOf<M>>(
  load: () => Promise<M>,
  name: K,
  onLoadError?: OnLoadError,
): Opened<M[K]> {
  lazyModules.set(load, undefined);
  const open = (...args: never[]): Promise<unknown> =>
    callModule(load, (module) => (module[name] as Operation)(...args), onLoadError);
  return open as Opened<M[K]>;
}

/** The same for dialogs. A dialog does not open if the player has gone elsewhere before the module is loaded. */
export function lazyDialog<M, K extends OperationsOf<M>>(load: () => Promise<M>, name: K): Opened<M[K]> {
  lazyModules.set(load, undefined);
  const open = (...args: never[]): Promise<unknown> => {
    if (lazyModules.get(load)) return callModule(load, (module) => (module[name] as Operation)(...args));
    const answered = opening();
    return callModule(load, (module) => {
      let opened: unknown;
      answered(() => {
        opened = (module[name] as Operation)(...args);
      })();
      return opened;
    });
  };
  return open as Opened<M[K]>;
}

/**
 * The same for screens that fill the main area. A screen does not open if the player has gone elsewhere before the
 * module is loaded.
 */
export function lazyScreen<M, K extends OperationsOf<M>>(load: () => Promise<M>, name: K): Opened<M[K]> {
  lazyModules.set(load, undefined);
  const open = (...args: never[]): Promise<unknown> => {
    // A loaded module fills the main area itself, and may keep some of its content.
    if (lazyModules.get(load)) return callModule(load, (module) => (module[name] as Operation)(...args));
    const place = mainArea();
    place.append(waitPanel());
    const show = (module: M): unknown =>
      place.isConnected && openInLoadingElement(place, () => (module[name] as Operation)(...args));
    return callModule(load, show);
  };
  return open as Opened<M[K]>;
}

function callModule<M>(
  load: () => Promise<M>,
  go: (module: M) => unknown,
  onLoadError = offerRetry,
): Promise<unknown> {
  const module = lazyModules.get(load) as M | undefined;
  if (module) {
    const done = new Promise((end) => end(go(module)));
    done.catch(reportError);
    return done;
  }
  const loading = loadModule(load, onLoadError);
  const done = loading.then(go);
  loading.then(
    () => done.catch(reportError),
    (error) => {
      console.warn(error);
      if (onLoadError === offerRetry)
        ask({ title: string('titleError'), text: string('error500') }, () => location.reload());
    },
  );
  done.catch(() => {});
  return done;
}
