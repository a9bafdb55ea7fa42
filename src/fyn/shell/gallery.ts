import { GC } from '../../core/gc.ts';
import { ResourceLoader } from '../../kp/resourceLoader.ts';
import { resources } from '../../platform/images.ts';
import { Wait } from '../../widgets/wait.ts';
import { groupsOf } from '../deferred.ts';
import { getUrlPrefix } from '../host.ts';
import { gameList, type Pictures } from '../manifest.ts';

const SET_ASIDE = /^(Trophy|emo_)/;

/** All pictures of the game: those that the start loads, and those that wait for their screens. */
export class Gallery {
  private all: Pictures = {};
  /** Groups that no screen has asked for yet. On the web only: the phone app has all files at hand. */
  private groups: Map<string, Pictures> | undefined;
  /** Pictures that load when they are shown. */
  private setAside: Pictures = {};

  /** What the start loads. The player's own pictures take the place of those with the same key. */
  build(shell: Pictures, own: Pictures, native: (pictures: Pictures) => Pictures): Pictures {
    const { XbuttonBlue, fb, ...ofShell } = shell;
    const [aside, game] = split(gameList(), (key) => SET_ASIDE.test(key));
    this.setAside = aside;
    for (const [key, file] of Object.entries(own)) {
      const holder = [game, ofShell].find((pictures) => Object.hasOwn(pictures, key));
      if (holder) holder[key] = Array.isArray(file) ? [...file] : file;
    }
    this.all = { ...ofShell, fyn_logo: `${getUrlPrefix()}/img/fyn_logo.png`, ...native(game) };
    if (GC.native.ready) return this.all;
    this.groups ??= groupsOf(this.all);
    const waiting = new Set([...this.groups.values()].flatMap(Object.keys));
    return split(this.all, (key) => waiting.has(key))[1];
  }

  /** Where a picture lies, whether it has been loaded or not. */
  pathOf(key: string): string {
    return String(this.all[key] ?? '');
  }

  /** Loads the pictures of a group, once. When one of them cannot be had, the next call tries again. */
  load(name: string, overrides: Pictures, callback: () => void): void {
    const group = this.groups?.get(name);
    if (!group) return callback();
    Wait.start('');
    const missing = split({ ...group, ...overrides }, (key) => key in resources.images)[1];
    ResourceLoader.load(
      missing,
      (key, _, loaded) => {
        const file = missing[key];
        if (file) resources.images[key] = file;
        // The manifest names pictures only.
        resources.$images[key] = loaded as HTMLImageElement | HTMLImageElement[];
      },
      () => {
        Wait.stop();
        this.groups?.delete(name);
        callback();
      },
      (error) => {
        Wait.stop();
        ResourceLoader.loadError(error);
      },
    );
  }

  /** Makes the pictures that were set aside known by their address. What the phone app lacks, its server has. */
  hang(): void {
    for (const [key, file] of Object.entries(this.setAside)) {
      const path = String(file);
      resources.images[key] = GC.native.ready ? path.slice(1) : path;
      if (!GC.native.ready) continue;
      const probe = new Image();
      probe.onerror = () => {
        resources.images[key] = `https://${GC.native.host}${path}`;
      };
      probe.src = path.slice(1);
    }
    this.setAside = {};
  }
}

function split(pictures: Pictures, chosen: (key: string) => boolean): [Pictures, Pictures] {
  const entries = Object.entries(pictures);
  return [
    Object.fromEntries(entries.filter(([key]) => chosen(key))),
    Object.fromEntries(entries.filter(([key]) => !chosen(key))),
  ];
}
