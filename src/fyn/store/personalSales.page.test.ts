import { expect, test, vi } from 'vitest';
import { raise } from '../../platform/events.ts';
import { stage } from '../../widgets/testing.ts';
import { createApi } from '../api/fynAPI.ts';
import type { ActionReply } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import '../texts.ts';
import '../ui/texts.ts';
import { PersonalSales } from './personalSales.ts';
import { offer } from './testing.ts';
import './texts.ts';

test('an older response does not replace the deals that a player has paid for', () => {
  fyn.api = createApi();
  const answers: ((name: string) => void)[] = [];
  vi.spyOn(fyn.api, 'getPersonalSales').mockImplementation((_, success) => {
    const reply = (itemDisplayName: string): ActionReply => ({
      Misc: {
        personalizedStoreItems: {
          items: { 7: offer({ itemDisplayName, prices: { bb: 5 } }) },
          refreshPrice: { vcPrice: 1 },
        },
      },
    });
    answers.push((name) => success(reply(name)));
  });
  const sales = PersonalSales.on(stage());
  answers[0]?.('Corn');
  // The player has bought something.
  sales.read();
  for (const selector of ['.btnSwapPersonalSales', '#yesConfirm']) {
    const button = document.querySelector(selector);
    if (button) raise(button, 'gc.drag.click');
  }
  answers[2]?.('Peach');
  answers[1]?.('Corn');
  expect(sales.element.textContent).toContain('Peach');
});
