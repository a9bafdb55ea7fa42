import { Store } from './cache.ts';

/** What the whole game remembers on this device, also after a sign-out. Each key is named beside the code that owns it. */
export interface StaticValues {
  /** The address on the maker's portal to which the player wants to return. */
  zelv: string;
}

export class StaticVars extends Store<unknown> {
  constructor() {
    super('static');
  }

  get<K extends keyof StaticValues>(key: K, callback: (value?: StaticValues[K]) => void): void {
    // Only `set` below writes here, which takes nothing else.
    callback((this.getFromCache(key) ?? undefined) as StaticValues[K] | undefined);
  }

  override set<K extends keyof StaticValues>(key: K, value: StaticValues[K]): this {
    return super.set(key, value);
  }

  protected override readEntry(value: unknown): unknown {
    return value;
  }
}
export const theStaticVars = new StaticVars().init();
