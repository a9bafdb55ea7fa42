import { appendFileSync } from 'node:fs';

/** Reports tests that passed only on a retry. Vitest and Playwright each call their own method. */
export default class FlakyReporter {
  onTestCaseResult(test) {
    if (test.diagnostic()?.flaky) note(`${test.module.relativeModuleId}: ${test.fullName}`);
  }

  onTestEnd(test) {
    if (test.outcome() === 'flaky') note(test.titlePath().filter(Boolean).join(' › '));
  }
}

const note = (name) => appendFileSync(process.env.FLAKY_TESTS, `${name}\n`);
