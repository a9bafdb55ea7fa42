import { each_a, type Next } from '../core/flow.ts';
import type { Fail, Ok } from '../core/http.ts';
import { type Dictionary, translate } from '../core/strings.ts';
import { latest } from '../platform/latest.ts';
import { withPhrases } from './phrases.ts';
import type { User } from './user.ts';

/** Milliseconds before each retry for a dictionary that could not be loaded. */
const RETRY_DELAYS = [5000, 15_000, 60_000, 300_000];

const latestLanguage = latest();

const nothing = (): void => {};

/** Sends the requests of `loadDictionaries` early, so that it finds their responses. */
export function askForDictionaries(user: User, language: string, names: readonly string[]): void {
  for (const [index, name] of names.entries()) ask(user, language, name, index, nothing, nothing);
}

/**
 * Loads dictionaries, which replace the client's own texts; later ones in the list take precedence. The game does not
 * wait for a dictionary that fails: it is requested again, and used for everything drawn after that.
 */
export function loadDictionaries(
  user: User,
  language: string,
  names: readonly string[],
  next: Next,
  advance: () => void = () => {},
): void {
  const layers: Dictionary[] = names.map(() => ({}));
  const answered = latestLanguage();
  const apply = answered(() => translate(...layers));
  translate();
  const load = (name: string, index: number, [delay, ...laterDelays]: number[], done: () => void): void => {
    const take = (texts: Dictionary): void => {
      layers[index] = withPhrases(texts);
      apply();
      done();
    };
    ask(user, language, name, index, take, (status) => {
      const retry = answered(() => load(name, index, laterDelays, () => {}));
      // With 404, there is no such dictionary, so a retry would not help.
      if (delay && status !== 404) setTimeout(retry, delay);
      done();
    });
  };
  each_a(
    names,
    (name, done, index) =>
      load(name, index, RETRY_DELAYS, () => {
        advance();
        done();
      }),
    () => next(),
  );
}

/**
 * Later dictionaries contain only their own texts (`noMerge`), so that they do not replace others by English defaults.
 */
function ask(
  user: User,
  language: string,
  name: string,
  index: number,
  success: Ok<Dictionary>,
  fail: Fail,
): void {
  user.dictionaries(name, language, { noMerge: index > 0 }, success, fail);
}
