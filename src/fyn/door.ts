import { backSoon, whenBack } from '../core/line.ts';
import { string } from '../core/strings.ts';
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

/** What to do where a room is out of reach. What comes by itself waits with `whenBack`, and players are told of the rest. */
type Lost = (again: () => void) => void;

const offerRetry: Lost = (again) => trouble.offerRetry({ unreachable: true }, again);

async function bring<M>(load: () => Promise<M>, lost: Lost): Promise<M> {
  const room = await load().catch(async () => {
    if (await backSoon()) return bring(load, lost);
    // The line may have come back in this moment.
    if (await isRenewed()) return load();
    return new Promise<M>((done) => lost(() => done(bring(load, lost))));
  });
  rooms.set(load, room);
  return room;
}

/** Where the server still has the page, but not the room, the game has been renewed since. */
const isRenewed = (): Promise<boolean> =>
  fetch(location.pathname, { method: 'HEAD', cache: 'no-store' }).then(
    ({ ok }) => ok,
    () => false,
  );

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
  await bring(load, whenBack).catch(() => {});
}

/**
 * An operation of another room that happens wherever the player is by then, loaded when it is first called. The player
 * is told of a room that cannot be loaded, unless it comes by itself; its promise fails, for callers that have something
 * else to do then.
 */
export function door<M, K extends OperationsOf<M>>(
  load: () => Promise<M>,
  name: K,
  lost?: Lost,
): Opened<M[K]> {
  rooms.set(load, undefined);
  const open = (...args: never[]): Promise<unknown> =>
    enter(load, (room) => (room[name] as Operation)(...args), lost);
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
    return enter(load, show);
  };
  return open as Opened<M[K]>;
}

function enter<M>(load: () => Promise<M>, go: (room: M) => unknown, lost = offerRetry): Promise<unknown> {
  const room = rooms.get(load) as M | undefined;
  if (room) {
    const done = new Promise((end) => end(go(room)));
    done.catch(reportError);
    return done;
  }
  const loading = bring(load, lost);
  const done = loading.then(go);
  loading.then(
    () => done.catch(reportError),
    (error) => {
      console.warn(error);
      if (lost === offerRetry)
        ask({ title: string('titleError'), text: string('error500') }, () => location.reload());
    },
  );
  done.catch(() => {});
  return done;
}
