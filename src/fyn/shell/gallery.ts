import { GC } from '../../core/gc.ts';
import { isDown, tryAgainSoon } from '../../core/line.ts';
import type { Assets } from '../../kp/pictures.ts';
import { type Asset, ResourceLoader } from '../../kp/resourceLoader.ts';
import { files } from '../../platform/address.ts';
import { type LoadedImage, loadImage, resources } from '../../platform/images.ts';
import { locate, openPack, type PackName } from '../../platform/pack.ts';
import { Wait } from '../../widgets/wait.ts';
import { CONFIG } from '../config.ts';
import { getUrlPrefix } from '../host.ts';
import { trouble } from '../models/trouble.ts';
import { groupsOf, inTurn, withoutGroups } from '../pictureGroups.ts';
import { gameList } from '../pictureList.ts';

const SHOWN_BY_ADDRESS = /^(Trophy|emo_)/;

/** Opens one of the packs that the page names, once. The phone app has the pictures among its own files. */
export function openPackOf(name: PackName): void {
  const pack = document.querySelector<HTMLLinkElement>(`link[rel="${name}-pack"]`);
  if (!pack || GC.native.ready) return;
  pack.remove();
  openPack(pack.href);
}

/** All pictures of the game: those that the start loads, and those that wait for their screens. */
export class Gallery {
  private all: Assets = {};
  /** Groups that no screen has had yet. On the web only: the phone app has all files at hand. */
  private defer: Map<string, Assets> | undefined;
  /** What comes while the player looks at the first screen. */
  private later: Assets = {};
  /** Pictures that load when they are shown, trophies above all. */
  private mTrophies: Assets = {};

  /** What the start loads. The player's own pictures take the place of those with the same key. */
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
    // Markup may show them at any time; who needs them whole asks for their group.
    for (const group of this.defer.values()) Object.assign(resources.images, group);
    const [first, later] = inTurn(withoutGroups(this.all, this.defer), CONFIG.theme);
    this.later = later;
    // The farm that is on its way already names some of them.
    Object.assign(resources.images, later);
    return first;
  }

  /** Markup then has them from their pack, and draws those that it shows. Until then, each comes from its own address. */
  loadLater(): void {
    openPackOf('later');
    for (const [key, file] of withoutOwn(this.later)) {
      if (typeof file !== 'string') continue;
      locate(files.staticUrl(file), (source) => {
        resources.images[key] = source;
      });
    }
    this.later = {};
  }

  /** Where a picture lies, whether it has been loaded or not. */
  pathOf(key: string): string {
    return String(this.all[key] ?? '');
  }

  /** Loads the pictures of a group, once. When one of them cannot be had, the next call tries again. */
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
        tryAgainSoon(again, () => {
          if (isDown()) trouble.offerRetry({ unreachable: true }, again);
          else ResourceLoader.loadError(error);
        });
      },
    );
  }

  /** Makes the trophies known by their address. What the phone app lacks, its server has. */
  hang(): void {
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

/** The manifest names pictures only. */
const keep = (key: string, address: string | string[], loaded: Asset | Asset[]): void => {
  resources.images[key] = address;
  resources.$images[key] = loaded as LoadedImage;
};

/** What is there already is a carrier's own, which the start has loaded in place of ours. */
const withoutOwn = (pictures: Assets): [key: string, file: string | string[]][] =>
  Object.entries(pictures).filter(([key]) => !(key in resources.$images));

/** The pictures whose keys pass a test, and the others. */
function split(pictures: Assets, test: (key: string) => boolean): [chosen: Assets, others: Assets] {
  const entries = Object.entries(pictures);
  return [
    Object.fromEntries(entries.filter(([key]) => test(key))),
    Object.fromEntries(entries.filter(([key]) => !test(key))),
  ];
}
