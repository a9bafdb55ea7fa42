import { each_a, type Next } from '../core/flow.ts';
import type { Fail, Ok } from '../core/http.ts';
import { type Dictionary, translate } from '../core/strings.ts';
import { latest } from '../platform/latest.ts';
import { withPhrases } from './phrases.ts';
import type { User } from './user.ts';

/** Milliseconds before each new attempt to load a failed dictionary. */
const PAUSES = [5000, 15_000, 60_000, 300_000];

const question = latest();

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
  const answered = question();
  const lay = answered(() => translate(...layers));
  translate();
  const load = (name: string, index: number, [pause, ...later]: number[], done: () => void): void => {
    const take = (texts: Dictionary): void => {
      layers[index] = withPhrases(texts);
      lay();
      done();
    };
    ask(user, language, name, index, take, (status) => {
      const again = answered(() => load(name, index, later, () => {}));
      // 404 means that the server does not know the language.
      if (pause && status !== 404) setTimeout(again, pause);
      done();
    });
  };
  each_a(
    names,
    (name, done, index) =>
      load(name, index, PAUSES, () => {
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
