import { expect, test, vi } from 'vitest';
import { raise } from '../../platform/events.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import { fyn } from '../fyn.ts';
import { theStoreSummary } from '../models/store.ts';
import '../texts.ts';
import '../ui/texts.ts';
import { showStore } from './storeView.ts';
import { offer } from './testing.ts';

function tap(selector: string): void {
  const button = document.querySelector(selector);
  if (!button) throw new Error(`There is no ${selector}`);
  raise(button, 'gc.drag.click');
}

test('a tab that is tapped repeatedly while it loads appears with the first response', () => {
  stage(390, 700).id = 'main';
  fyn.api = createApi();
  theStoreSummary.reset();
  const answers: (() => void)[] = [];
  vi.spyOn(fyn.api, 'getShopSummary').mockImplementation(([category = 1], success) => {
    answers.push(() =>
      success({ shopItems: { [category]: [offer({ prices: { bb: 5 } })] }, nextSalesTime: 0 }),
    );
  });
  showStore();
  answers.length = 0;
  for (let taps = 0; taps < 3; taps++) tap('[role=tab]:nth-of-type(2)');
  answers[0]?.();
  expect(document.querySelector('.offers .storeButton')).not.toBeNull();
  // When the tab has loaded, another tap loads it again.
  const asked = answers.length;
  tap('[role=tab]:nth-of-type(2)');
  expect(answers.length).toBe(asked + 1);
});
