import { each_a, type Next } from '../core/flow.ts';
import type { Fail, Ok } from '../core/http.ts';
import { type Dictionary, translate } from '../core/strings.ts';
import { latest } from '../platform/latest.ts';
import { withPhrases } from './phrases.ts';
import type { User } from './user.ts';

/** Milliseconds until a dictionary that failed is asked for again, and again. */
const PAUSES = [5000, 15_000, 60_000, 300_000];

const question = latest();

const nothing = (): void => {};

/** Has the first answers of `loadDictionaries` on their way before its step has come. */
export function askForDictionaries(user: User, language: string, names: readonly string[]): void {
  for (const [index, name] of names.entries()) ask(user, language, name, index, nothing, nothing);
}

/**
 * Lays dictionaries over the client's own texts, the later over the earlier. The game does not wait for one that fails:
 * it is asked for again, and serves what is drawn from then on.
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
      // A language that the service does not know stays unknown.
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

/** What lies on top changes only what it has words for. */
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
