type Parameters<P extends string> = P extends `${infer Segment}/${infer Rest}`
  ? Parameter<Segment> & Parameters<Rest>
  : Parameter<P>;
type Parameter<S extends string> = S extends `:${infer Name}` ? Record<Name, string> : unknown;
type Action = (parameters: Record<string, string>) => void;

/** Opens a screen for the part of the page's address after "#". */
export class Router {
  private readonly actions = new Map<string, Action>();
  private last: string | undefined;
  private readonly onHashChange = (): void => void this.dispatch();

  /** Adds a screen. A segment such as ":userId" matches any text, which is passed on without decoding. */
  map<P extends string>(pattern: P, action: (parameters: Parameters<P>) => void): this {
    // `match` returns exactly the parameters that the pattern names.
    this.actions.set(pattern, action as Action);
    return this;
  }

  /**
   * Opens the screen of the current address, and follows its changes. An unknown address is replaced by the root at
   * once and without an event: a later `hashchange` event would close dialogs that the startup has opened.
   */
  start(root: string): void {
    removeEventListener('hashchange', this.onHashChange);
    addEventListener('hashchange', this.onHashChange);
    if (this.dispatch()) return;
    history.replaceState(null, '', root);
    this.dispatch();
  }

  /** Stops following the address. After the next start, the same address opens its screen again. */
  stop(): void {
    removeEventListener('hashchange', this.onHashChange);
    this.last = undefined;
  }

  /** Opens the screen of the current address. Returns whether there is one. */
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

/** Returns the parameters that an address contains for a pattern, or undefined if it does not match. */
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
