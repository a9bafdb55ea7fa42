import { isConnectionDown, retryAfterOutage } from '../../core/connection.ts';
import { GC } from '../../core/gc.ts';
import type { Assets } from '../../kp/pictures.ts';
import { type Asset, ResourceLoader } from '../../kp/resourceLoader.ts';
import { files } from '../../platform/address.ts';
import { type LoadedImage, loadImage, resources } from '../../platform/images.ts';
import { findInPacks, openPack, type PackName } from '../../platform/picturePack.ts';
import { Wait } from '../../widgets/wait.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';
import { loadErrors } from '../models/loadErrors.ts';
import { groupsOf, splitStartupPictures, withoutGroups } from '../pictureGroups.ts';
import { gameList } from '../pictureList.ts';

const SHOWN_BY_ADDRESS = /^(Trophy|emo_)/;

/** Opens one of the picture packs that the page links to, once. The phone app contains the pictures as files. */
export function openPackOf(name: PackName): void {
  const pack = document.querySelector<HTMLLinkElement>(`link[rel="${name}-pack"]`);
  if (!pack || GC.native.ready) return;
  pack.remove();
  openPack(pack.href);
}

/** All pictures of the game: those that load at startup, and those that load with their screens. */
export class Gallery {
  private all: Assets = {};
  /** Groups of pictures that no screen has loaded yet. Only on the web, as the phone app contains all files. */
  private defer: Map<string, Assets> | undefined;
  /** Pictures that load while the player looks at the first screen. */
  private later: Assets = {};
  /** Pictures that load when they are displayed, mostly trophies. */
  private mTrophies: Assets = {};

  /** Returns the pictures to load at startup. The ones in `own` replace those with the same key. */
  build(shell: Assets, own: Assets, native: (pictures: Assets) => Assets): Assets {
    const { XbuttonBlue, fb, ...ofShell } = shell;
    ofShell.fyn_logo = `${getUrlPrefix()}/img/fyn_logo.png`;
    const [trophies, ofGame] = split(gameList(), (key) => SHOWN_BY_ADDRESS.test(key));
    this.mTrophies = trophies;
    for (const [key, file] of Object.entries(own)) {
      const holder = [ofGame, ofShell].find((pictures) => Object.hasOwn(pictures, key));
      if (holder) holder[key] = file;
    }
    this.all = { ...ofShell, ...native(ofGame) };
    if (GC.native.ready) return this.all;
    this.defer ??= groupsOf(this.all);
    // Markup may show single pictures of a group at any time. A screen that needs all of them loads the group.
    for (const group of this.defer.values()) Object.assign(resources.images, group);
    const [first, later] = splitStartupPictures(withoutGroups(this.all, this.defer), CONFIG.theme);
    this.later = later;
    // The farm, which is already loading, uses some of them.
    Object.assign(resources.images, later);
    return first;
  }

  /** Makes the later pictures available from their pack. Until then, each loads from its own address. */
  loadLater(): void {
    openPackOf('later');
    for (const [key, file] of withoutOwn(this.later)) {
      if (typeof file !== 'string') continue;
      findInPacks(files.staticUrl(file), (source) => {
        resources.images[key] = source;
      });
    }
    this.later = {};
  }

  /** Returns the path of a picture, whether it is loaded or not. */
  pathOf(key: string): string {
    return String(this.all[key] ?? '');
  }

  /** Loads a group of pictures, once. If a picture fails to load, the next call tries again. */
  load(name: string, overrides: Assets, callback: () => void): void {
    const group = this.defer?.get(name);
    if (!group) return callback();
    Wait.start('');
    const [missing] = split({ ...group, ...overrides }, (key) => !(key in resources.$images));
    ResourceLoader.load(
      missing,
      (key, address, loaded) => keep(key, missing[key] ?? address, loaded),
      () => {
        Wait.stop();
        this.defer?.delete(name);
        callback();
      },
      (error) => {
        Wait.stop();
        const again = (): void => this.load(name, overrides, callback);
        retryAfterOutage(again, () => {
          if (isConnectionDown()) loadErrors.offerRetry({ unreachable: true }, again);
          else ResourceLoader.loadError(error);
        });
      },
    );
  }

  /** Registers the addresses of the trophies. Pictures that the phone app lacks come from its server. */
  registerTrophies(): void {
    for (const [key, file] of withoutOwn(this.mTrophies)) {
      const path = String(file);
      resources.images[key] = GC.native.ready ? path.slice(1) : path;
      if (!GC.native.ready) continue;
      loadImage(path.slice(1), undefined, () => {
        resources.images[key] = `https://${GC.native.host}${path}`;
      });
    }
    this.mTrophies = {};
  }
}

/** The manifest contains only pictures, so the type assertion is safe. */
const keep = (key: string, address: string | string[], loaded: Asset | Asset[]): void => {
  resources.images[key] = address;
  resources.$images[key] = loaded as LoadedImage;
};

/** Skips loaded pictures: these are a carrier's own, which replace the game's. */
const withoutOwn = (pictures: Assets): [key: string, file: string | string[]][] =>
  Object.entries(pictures).filter(([key]) => !(key in resources.$images));

/** Splits pictures into those whose keys pass a test, and the others. */
function split(pictures: Assets, test: (key: string) => boolean): [chosen: Assets, others: Assets] {
  const entries = Object.entries(pictures);
  return [
    Object.fromEntries(entries.filter(([key]) => test(key))),
    Object.fromEntries(entries.filter(([key]) => !test(key))),
  ];
}
