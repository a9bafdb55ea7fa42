/** Wraps a callback. */
export type Wrap = <A extends unknown[]>(callback: (...args: A) => void) => (...args: A) => void;

/** A callback that is ignored if it is called too late, for example after its dialog has closed. */
export type Droppable<A extends unknown[]> = ((...args: A) => void) & { readonly isDroppable?: true };

/**
 * A callback that is never ignored. Requests that change data require it. Otherwise, the player would not learn that a
 * change has failed after they have closed its dialog.
 */
export type Reliable<F> = F & { readonly isDroppable?: undefined };

/** Wraps a callback, so that it does nothing if it is called too late. */
export type DroppingWrap = <A extends unknown[]>(callback: (...args: A) => void) => Droppable<A>;

/**
 * For requests that replace one another, such as those of a search: only the response to the latest one is processed.
 *
 *     private readonly latestSearch = latest();
 *
 *     const answered = this.latestSearch();
 *     fyn.api.find(text, answered((found) => this.show(found)), answered(onError()));
 */
export function latest(): () => DroppingWrap {
  let last = 0;
  return () => {
    const mine = ++last;
    return (callback) =>
      (...args) => {
        if (mine === last) callback(...args);
      };
  };
}
