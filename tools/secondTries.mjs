import { appendFileSync } from 'node:fs';

/** Writes down what has passed only when it was tried again. Vitest and Playwright each call their own method. */
export default class SecondTries {
  onTestCaseResult(test) {
    if (test.diagnostic()?.flaky) note(`${test.module.relativeModuleId}: ${test.fullName}`);
  }

  onTestEnd(play) {
    if (play.outcome() === 'flaky') note(play.titlePath().filter(Boolean).join(' › '));
  }
}

const note = (name) => appendFileSync(process.env.SECOND_TRIES, `${name}\n`);
