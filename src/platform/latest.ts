/** Wraps a callback, so that it does nothing if it is called too late. */
export type Wrap = <A extends unknown[]>(callback: (...args: A) => void) => (...args: A) => void;

/**
 * For requests that replace one another, such as those of a search: only the response to the latest one is processed.
 *
 *     private readonly latestSearch = latest();
 *
 *     const answered = this.latestSearch();
 *     fyn.api.find(text, answered((found) => this.show(found)), answered(onError()));
 */
export function latest(): () => Wrap {
  let last = 0;
  return () => {
    const mine = ++last;
    return (callback) =>
      (...args) => {
        if (mine === last) callback(...args);
      };
  };
}
