import { BaseCache } from './cache.ts';

/**
 * Settings of the whole game that stay on this device, even after a sign-out. Each key is declared next to the code
 * that uses it.
 */
export interface StaticValues {
  /** The address on the publisher's portal to which the player wants to return. */
  zelv: string;
}

export class StaticVars extends BaseCache<unknown> {
  constructor() {
    super('static');
  }

  get<K extends keyof StaticValues>(key: K, callback: (value?: StaticValues[K]) => void): void {
    // Only `set` below writes here, so the type is right.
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
