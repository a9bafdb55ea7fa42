import { backSoon } from '../core/line.ts';
import { string } from '../core/strings.ts';
import { Alert } from '../widgets/alert.ts';
import { trouble } from './models/trouble.ts';
import { ask } from './ui/dialogs/ask.ts';
import { opening } from './ui/screen/opening.ts';
import { mainArea, openWhereAwaited, waitPanel } from './ui/screen/screen.ts';

/** In milliseconds, where the browser does not tell when it is idle. */
const PAUSE = 200;

type Operation = (...args: never[]) => unknown;
type OperationsOf<M> = { [K in keyof M]: M[K] extends Operation ? K : never }[keyof M];
type Opened<F> = F extends (...args: infer A) => infer R ? (...args: A) => Promise<Awaited<R>> : never;

/** What lies behind each door, once it has been loaded. Such a room opens within the next frame. */
const rooms = new Map<() => Promise<unknown>, unknown>();

async function bring<M>(load: () => Promise<M>): Promise<M> {
  const room = await load().catch(async (error) => {
    if (await backSoon()) return load();
    throw error;
  });
  rooms.set(load, room);
  return room;
}

const idle = (): Promise<unknown> =>
  new Promise((done) =>
    'requestIdleCallback' in window ? requestIdleCallback(done) : setTimeout(done, PAUSE),
  );

/** Loads some rooms together, once the player sees the screen that is there now. */
export async function loadAhead(loads: readonly (() => Promise<unknown>)[]): Promise<void> {
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
  await Promise.all(loads.map(bringAhead));
}

/** Loads all rooms one after the other, whenever the page has nothing else to do: then none keeps the player waiting. */
export async function loadRooms(): Promise<void> {
  for (const load of rooms.keys()) {
    await idle();
    await bringAhead(load);
  }
}

/** Who opens a room that cannot be had hears so then. */
async function bringAhead(load: () => Promise<unknown>): Promise<void> {
  if (navigator.onLine) await bring(load).catch(() => {});
}

/**
 * An operation of another room that happens wherever the player is by then, loaded when it is first called. The player
 * is told of a room that cannot be loaded, unless it comes by itself; its promise fails, for callers that have something
 * else to do then.
 */
export function door<M, K extends OperationsOf<M>>(
  load: () => Promise<M>,
  name: K,
  tell: () => void = tellTrouble,
): Opened<M[K]> {
  rooms.set(load, undefined);
  const open = (...args: never[]): Promise<unknown> =>
    enter(load, (room) => (room[name] as Operation)(...args), tell);
  return open as Opened<M[K]>;
}

/** The door of what a tap opens over the game. Where the player has gone elsewhere before it is loaded, it stays closed. */
export function layerDoor<M, K extends OperationsOf<M>>(load: () => Promise<M>, name: K): Opened<M[K]> {
  rooms.set(load, undefined);
  const open = (...args: never[]): Promise<unknown> => {
    if (rooms.get(load)) return enter(load, (room) => (room[name] as Operation)(...args));
    const answered = opening();
    return enter(load, (room) => {
      let opened: unknown;
      answered(() => {
        opened = (room[name] as Operation)(...args);
      })();
      return opened;
    });
  };
  return open as Opened<M[K]>;
}

/**
 * The door of a room that fills the main area. Where the player has gone elsewhere before the room is loaded, it stays
 * closed.
 */
export function screenDoor<M, K extends OperationsOf<M>>(load: () => Promise<M>, name: K): Opened<M[K]> {
  rooms.set(load, undefined);
  const open = (...args: never[]): Promise<unknown> => {
    // A room that is there takes the place itself. It may keep some of what stands in it.
    if (rooms.get(load)) return enter(load, (room) => (room[name] as Operation)(...args));
    const place = mainArea();
    place.append(waitPanel());
    const show = (room: M): unknown =>
      place.isConnected && openWhereAwaited(place, () => (room[name] as Operation)(...args));
    return enter(load, show, () => tellTrouble({ place, fill: () => place.isConnected && open(...args) }));
  };
  return open as Opened<M[K]>;
}

/** Where a screen should be, and what brings it. Nothing else would, as its address is there already. */
interface Vacancy {
  place: HTMLElement;
  fill: () => void;
}

function enter<M>(
  load: () => Promise<M>,
  go: (room: M) => unknown,
  tell: () => void = tellTrouble,
): Promise<unknown> {
  const room = rooms.get(load) as M | undefined;
  if (room) {
    const done = new Promise((end) => end(go(room)));
    done.catch(reportError);
    return done;
  }
  const loading = bring(load);
  const done = loading.then(go);
  loading.then(
    () => done.catch(reportError),
    (error) => {
      console.warn(error);
      tell();
    },
  );
  done.catch(() => {});
  return done;
}

/** Where the server still has the page, but not the room, the game has been renewed since. */
async function tellTrouble(vacancy?: Vacancy): Promise<void> {
  const page = fetch(location.pathname, { method: 'HEAD', cache: 'no-store' });
  const isRenewed = await page.then(
    ({ ok }) => ok,
    () => false,
  );
  if (isRenewed) ask({ title: string('titleError'), text: string('error500') }, () => location.reload());
  else if (vacancy?.place.isConnected) trouble.offerRetry({ unreachable: true }, vacancy.fill);
  else Alert.start(string('titleError'), string('errorNetwork'));
}
