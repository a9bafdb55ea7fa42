type Parameters<P extends string> = P extends `${infer Segment}/${infer Rest}`
  ? Parameter<Segment> & Parameters<Rest>
  : Parameter<P>;
type Parameter<S extends string> = S extends `:${infer Name}` ? Record<Name, string> : unknown;
type Action = (parameters: Record<string, string>) => void;

/** Opens a screen for each part of the page's address behind "#". */
export class Router {
  private readonly actions = new Map<string, Action>();
  private last: string | undefined;
  private readonly hear = (): void => void this.dispatch();

  /** A segment such as ":userId" stands for any one, and is handed over as it is written. */
  map<P extends string>(pattern: P, action: (parameters: Parameters<P>) => void): this {
    // What the pattern names, `match` finds.
    this.actions.set(pattern, action as Action);
    return this;
  }

  /**
   * Follows the address from now on. One that leads nowhere becomes the root: there is no screen yet that could stay. It
   * does so at once, as a change that is heard later would close what the start has told the player by then.
   */
  start(root: string): void {
    removeEventListener('hashchange', this.hear);
    addEventListener('hashchange', this.hear);
    if (this.dispatch()) return;
    history.replaceState(null, '', root);
    this.dispatch();
  }

  /** Forgets where the player is, so that the same address opens its screen anew. */
  stop(): void {
    removeEventListener('hashchange', this.hear);
    this.last = undefined;
  }

  /** Tells whether there is a screen for the address. */
  private dispatch(): boolean {
    const { hash } = location;
    if (hash === this.last) return true;
    this.last = hash;
    for (const [pattern, action] of this.actions) {
      const parameters = match(pattern, hash);
      if (!parameters) continue;
      action(parameters);
      return true;
    }
    return false;
  }
}

/** What the parameters of a pattern stand for in an address; nothing when it does not fit. */
export function match(pattern: string, hash: string): Record<string, string> | undefined {
  const names = pattern.split('/');
  const segments = hash.split('/');
  if (names.length !== segments.length) return undefined;
  const parameters: Record<string, string> = {};
  for (const [i, name] of names.entries()) {
    const segment = segments[i] ?? '';
    if (name.startsWith(':')) parameters[name.slice(1)] = segment;
    else if (name !== segment) return undefined;
  }
  return parameters;
}
