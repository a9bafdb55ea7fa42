import { appendFileSync } from 'node:fs';

/** Reports tests that passed only on a retry. Vitest and Playwright each call their own method. */
export default class SecondTries {
  onTestCaseResult(test) {
    if (test.diagnostic()?.flaky) note(`${test.module.relativeModuleId}: ${test.fullName}`);
  }

  onTestEnd(play) {
    if (play.outcome() === 'flaky') note(play.titlePath().filter(Boolean).join(' › '));
  }
}

const note = (name) => appendFileSync(process.env.SECOND_TRIES, `${name}\n`);
